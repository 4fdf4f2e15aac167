/*
 * Turns the XML text of a block file into prototype objects. Gather first pushes the defaults of
 * the groups down and lists the records; then AsObject wraps each record for the engine's reader.
 * References are linked only after the whole list has been read. The BlockFile owns the resulting
 * objects and destroys them with itself.
 */
#include "voxel/types/block_file.h"

#include "engine/core/template_reader.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

namespace {
pugi::xml_node GetOrAppend(pugi::xml_node parent, const char* name) {
  auto found = parent.child(name);
  return found ? found : parent.append_child(name);
}

// Attributes that are already there win, so the innermost value counts.
void AddMissing(pugi::xml_node to, const pugi::xml_node& from) {
  for (const auto& attribute : from.attributes())
    if (!to.attribute(attribute.name())) to.append_copy(attribute);
}

/// Collects the block records in `group`, and copies the defaults of their groups into them.
void Gather(const pugi::xml_node& group, std::vector<pugi::xml_node>& records) {
  // Defaults move down one level per call: a nested group receives them first and passes them on
  // when it is gathered itself.
  auto each = group.child("each");
  for (auto node : group.children()) {
    if (node.type() != pugi::node_element || node == each) continue;
    bool isGroup = node.name() == std::string_view("group");
    AddMissing(node, group);
    // A group gets the components in its own <each>, which is created if needed, so that they
    // reach its records and aren't taken for records themselves.
    auto holder = isGroup && each ? GetOrAppend(node, "each") : node;
    for (const auto& component : each.children()) {
      // A component that the record already has is only completed with missing attributes; its
      // children aren't merged.
      if (auto own = holder.child(component.name()))
        AddMissing(own, component);
      else
        holder.append_copy(component);
    }
    if (isGroup)
      Gather(node, records);
    else
      records.push_back(node);
  }
}

/// Replaces a record by an <object name="block_6"> whose first component is the block type,
/// followed by the record's children.
pugi::xml_node AsObject(pugi::xml_node record) {
  auto object = record.parent().insert_child_before("object", record);
  auto id = std::string("block_") + record.attribute("index").value();
  object.append_attribute("name").set_value(id.c_str());
  // The move keeps the node, so `record` stays valid and its children can be moved out after it.
  object.append_move(record);
  while (auto inside = record.first_child()) object.append_move(inside);
  return object;
}
}  // namespace

std::shared_ptr<BlockFile> BlockFile::FromText(std::string_view text, const std::string& name) {
  engine::ReadContext context(name, text);
  pugi::xml_document document;
  pugi::xml_node top = context.Parse(document);
  if (!top) return nullptr;
  auto file = std::make_shared<BlockFile>();
  std::vector<pugi::xml_node> records;
  Gather(top, records);
  for (auto record : records) {
    context.At(record);
    if (!record.attribute("index")) {
      context.Problem("a block without an index");
      continue;
    }
    engine::Object& object = engine::ReadObject(AsObject(record), nullptr, true, context);
    auto* block = object.Get<Voxel>();
    // A bad record is reported and dropped, and the other records are still read.
    if (!block) {
      context.Problem(std::string(record.name()) + " is not a type of block");
      engine::Destroy(&object);
      continue;
    }
    if (block->index != 0 && !object.Get<VoxelEvents>()) object.Add<DefaultVoxelEvents>();
    std::string icon = "blocks/icons/" + std::to_string(block->index);
    // A sprite that the record names itself wins over the icon file.
    if (!block->voxelSprite && (block->voxelSprite = engine::Load<engine::Sprite>(icon)))
      block->useCustomSprite = true;
    file->blocks_.push_back(*block);
  }
  context.LinkAll();
  for (Voxel* block : file->blocks_) engine::BindFields(block->Owner(), context);
  // Counted last, so that problems found while linking are included.
  file->problems_ = context.Problems();
  return file;
}

std::vector<std::shared_ptr<BlockFile>> BlockFile::All(std::string_view folder) {
  auto files = engine::LoadAll<BlockFile>(folder);
  // The slash matters: a file such as "sandblock" must not match.
  for (const auto& [path, file] : engine::Resources::List("", Extensions))
    if (path.ends_with("/block"))
      if (auto own = engine::Load<BlockFile>(path)) files.push_back(std::move(own));
  return files;
}

std::shared_ptr<BlockFile> BlockFile::FromFile(const std::string& file) {
  return FromText(engine::Resources::ReadFile(file), file);
}

BlockFile::~BlockFile() {
  for (Voxel* block : blocks_)
    if (block) engine::Destroy(&block->Owner());
}

}  // namespace Dunmarl
