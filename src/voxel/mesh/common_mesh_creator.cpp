/*
 * Builds a chunk's render mesh and its collider mesh in scratch arrays. Generate finds the visible
 * faces, lets the derived class add the cubes, appends the blocks with custom meshes, and then has
 * UpdateMesh and UpdateCollider copy the arrays out and clear them. GenerateLook takes the same
 * path without colliders or extra objects. InitSubmeshArrays must run before either, because it
 * creates the index list for each material that FacesOf picks from.
 */
#include "voxel/mesh/common_mesh_creator.h"

#include "engine/core/log.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

using engine::vec2, engine::vec3, engine::Vertex;

void CommonMeshCreator::Init() {
  // These are starting sizes, not limits. Adding 4 vertices to 16384 makes WorkList::Add resize
  // the array to 2 * 16388 = 32776.
  Vertices.Reserve(16384);
  SolidColliderVertices.Reserve(8192);
  SolidColliderFaces.Reserve(8192);
}

void CommonMeshCreator::InitSubmeshArrays(
    std::span<const std::shared_ptr<engine::Material>> sharedMaterials, Chunk&) {
  materialsCache.assign(sharedMaterials.begin(), sharedMaterials.end());
  // At least one entry is needed, even a null one, so that FacesOf has a list to return and a
  // valid range to clamp to.
  if (materialsCache.empty()) materialsCache.push_back(nullptr);
  // A derived class may replace entries of this copy, but must keep their order: both lists and
  // `Faces` share one index.
  chunkMaterials = materialsCache;
  Faces.resize(materialsCache.size());
  for (Triangles& list : Faces) list.Reserve(32768);
}

void CommonMeshCreator::Generate(Chunk& chunk, bool triggerVoxelEvents) {
  PrepareChunk(chunk, triggerVoxelEvents);
  auto* model = chunk.Owner().Get<engine::Model>();
  if (!model) return;
  // This must come first: AddCubes reads the result, and so does FindMeshType for the block ids.
  visibleFaces_.Find(chunk, Rules());
  AddCubes(chunk, visibleFaces_);
  for (int cell : visibleFaces_.Meshes()) CreateCustomMesh(chunk, cell);
  UpdateMesh(*model);
  if (auto* collider = chunk.Owner().Get<engine::MeshCollider>()) UpdateCollider(*collider);
}

CommonMeshCreator::Triangles& CommonMeshCreator::FacesOf(const Voxel& type) {
  // With three materials, an index of 7 gives the last list and -1 the first.
  return Faces[std::clamp(type.VSubmeshIndex, 0, int(Faces.size()) - 1)];
}

bool CommonMeshCreator::NeedsOwnObject(const Voxel& type) const {
  return type.VMesh->vertices.size() > MAX_VERTEX_COUNT;
}

namespace {
/// Rotates a vector about the vertical axis.
vec3 Turned(vec3 v, MeshRotation rotation) {
  switch (rotation) {
    case MeshRotation::right:
      // Forward (0, 0, 1) becomes right (1, 0, 0).
      return {v.z, v.y, -v.x};
    case MeshRotation::back:
      return {-v.x, v.y, -v.z};
    case MeshRotation::left:
      return {-v.z, v.y, v.x};
    default:
      return v;
  }
}

MeshRotation RotationOf(const ChunkCells& chunk, int cell, const Voxel& type) {
  return RotationsUtility::RotateMeshRotation(chunk.GetVoxelRotationSimple(cell), type.VRotation);
}

/// Appends the triangles of `mesh` to `to`, for a mesh in which its vertices begin at index
/// `first`.
void AddTriangles(const engine::Mesh& mesh, std::size_t first, WorkList<std::uint32_t>& to) {
  // All submeshes of the source go into one list, so a custom mesh is drawn with a single
  // material.
  for (const auto& list : mesh.triangles)
    std::ranges::transform(list, to.Add(list.size()),
                           [&](std::uint32_t corner) { return std::uint32_t(first) + corner; });
}
}  // namespace

const Voxel* CommonMeshCreator::FindMeshType(const ChunkCells& chunk, int cell) const {
  const Index cellIndex = chunk.IndexOf(cell);
  const std::uint16_t id = visibleFaces_.Block(cellIndex.x, cellIndex.y, cellIndex.z);
  const Voxel& type =
      Engine::GetVoxelType(id, chunk.InWorld(cellIndex.x, cellIndex.y, cellIndex.z).ToVector3());
  if (type.VMesh) return &type;
  engine::Log::Error("Dunmarl: The voxel id ", id,
                     " uses a custom mesh, but no mesh has been assigned!");
  return nullptr;
}

void CommonMeshCreator::GenerateLook(const ChunkCells& cells, engine::Model& model, Detail detail) {
  visibleFaces_.Find(cells, Rules(), VisibleFaces::Sides::Open);
  // The derived class may read the level while it adds cubes. It is reset right afterwards, so
  // that the next Generate builds in full detail.
  detail_ = detail;
  AddCubes(cells, visibleFaces_);
  detail_ = Detail::All;
  for (int cell : visibleFaces_.Meshes()) {
    const Voxel* type = FindMeshType(cells, cell);
    // Below full detail, blocks without a collider are left out, and so are meshes of more than
    // 200 vertices. In full detail even those are merged, as no separate objects are made here.
    if (type && (detail == Detail::All ||
                 (type->VColliderType != ColliderType::none && !NeedsOwnObject(*type))))
      AddMesh(*type, cells.IndexOf(cell).ToVector3(), RotationOf(cells, cell, *type));
  }
  UpdateMesh(model);
}

void CommonMeshCreator::CreateCustomMesh(Chunk& chunk, int cell) {
  const Voxel* type = FindMeshType(chunk, cell);
  if (!type) return;
  const vec3 center = chunk.IndexOf(cell).ToVector3();
  const MeshRotation rotation = RotationOf(chunk, cell, *type);
  // The collider always goes into the chunk's own, even if the block's look gets a separate
  // object.
  AddCollider(*type, center, rotation);
  if (NeedsOwnObject(*type))
    AddAdditionalCustomMeshObject(chunk, center, *type, rotation);
  else
    AddMesh(*type, center, rotation);
}

void CommonMeshCreator::AddMesh(const Voxel& type, vec3 center, MeshRotation rotation) {
  // The texture holds the pictures of all blocks as square tiles. This is the side of a tile, as a
  // fraction of the texture's side.
  constexpr float Tile = 0.03125f;
  const vec2 tile = Engine::GetTextureOffset(type, 0);
  // The index offset is the vertex count before this mesh, so this must precede Vertices.Add.
  AddTriangles(*type.VMesh, Vertices.size(), FacesOf(type));
  const auto& source = type.VMesh->vertices;
  Vertex* const added = Vertices.Add(source.size());
  for (std::size_t i = 0; i < source.size(); ++i) {
    added[i] = source[i];
    added[i].position += center;
    added[i].uv2 = vec2(-1);  // tells the shader not to repeat a tile
  }
  // The source's coordinates count in tiles: (0.5, 0.5) on tile (3, 5) becomes (0.109375,
  // 0.171875).
  if (type.moveUvsByVTexture)
    for (std::size_t i = 0; i < source.size(); ++i) added[i].uv = (tile + source[i].uv) * Tile;
  if (rotation != MeshRotation::none)
    for (std::size_t i = 0; i < source.size(); ++i) {
      // Starts again from the source position, since the copy already includes `center` and would
      // turn about the chunk's origin.
      added[i].position = center + Turned(source[i].position, rotation);
      added[i].normal = Turned(source[i].normal, rotation);
    }
}

void CommonMeshCreator::AddCollider(const Voxel& type, vec3 center, MeshRotation rotation) {
  if (type.VColliderType == ColliderType::cube) {
    if (!Engine::Traits[type.index].solidHeight) AddCubeMesh(center, type.VColliderHeight);
  } else if (type.VColliderType == ColliderType::mesh) {
    // Without a collider mesh the visible one serves; FindMeshType has made sure that it exists.
    const engine::Mesh& mesh = type.VColliderMesh ? *type.VColliderMesh : *type.VMesh;
    AddTriangles(mesh, SolidColliderVertices.size(), SolidColliderFaces);
    vec3* corner = SolidColliderVertices.Add(mesh.vertices.size());
    for (const Vertex& vertex : mesh.vertices)
      *corner++ = center + Turned(vertex.position, rotation);
  }
}

void CommonMeshCreator::AddCubeMesh(vec3 center, float height) {
  // Corners are numbered by their bits: 1 right, 2 up, 4 forward.
  constexpr std::uint32_t cubeTriangles[] = {2, 6, 7, 2, 7, 3, 0, 1, 5, 0, 5, 4, 1, 3, 7, 1, 7, 5,
                                             0, 4, 6, 0, 6, 2, 4, 5, 7, 4, 7, 6, 0, 2, 3, 0, 3, 1};
  const auto first = std::uint32_t(SolidColliderVertices.size());
  std::ranges::transform(cubeTriangles, SolidColliderFaces.Add(std::size(cubeTriangles)),
                         [&](std::uint32_t corner) { return first + corner; });
  vec3* added = SolidColliderVertices.Add(8);
  // The box stands on the cell's floor: with a height of 0.5, corner 7 lies at `center` + (0.5, 0,
  // 0.5).
  for (int corner = 0; corner < 8; ++corner)
    *added++ = center - 0.5f + vec3(corner & 1, corner & 2 ? height : 0, corner >> 2);
}

void CommonMeshCreator::AddAdditionalCustomMeshObject(Chunk& chunk, vec3 center, const Voxel& type,
                                                      MeshRotation rotation) {
  engine::Object* object = engine::Instantiate("additionalCustomMesh", &chunk.Owner());
  if (!object) return;
  object->SetName("custom mesh " + type.VMesh->path);
  object->SetLocalPosition(center);
  object->SetLocalAngles({0, RotationsUtility::MeshRotationToDegrees(rotation), 0});
  auto* model = object->Get<engine::Model>();
  model->mesh = type.VMesh;
  // FacesOf returns an element of `Faces`, so its offset is the material's index. The block's own
  // material is used, as these vertices lack the uv2 mark that AddMesh sets.
  model->materials = {materialsCache[&FacesOf(type) - Faces.data()]};
}

void CommonMeshCreator::UpdateMesh(engine::Model& model) {
  if (!model.mesh) model.mesh = std::make_shared<engine::SidedMesh>();
  // The cast requires that a mesh already in the model is a SidedMesh, such as one made here
  // earlier.
  auto& mesh = static_cast<engine::SidedMesh&>(*model.mesh);
  auto& lists = mesh.triangles;
  // Only materials in use get a submesh: lists of 12, 0 and 6 indices give two, with materials 0
  // and 2.
  const auto used = std::ranges::count_if(Faces, [](const auto& list) { return list.size() > 0; });
  lists.resize(used);
  mesh.sideEnds.clear();
  model.materials.resize(used);
  for (std::size_t from = 0, to = 0; from < Faces.size(); ++from) {
    if (!Faces[from].size()) continue;
    model.materials[to] = chunkMaterials[from];
    lists[to++].assign(Faces[from].begin(), Faces[from].end());
    // Stays empty for a mesher that doesn't sort its faces by direction.
    if (!SideEnds.empty()) mesh.sideEnds.push_back(SideEnds[from]);
    Faces[from].Clear();
  }
  mesh.vertices.assign(Vertices.begin(), Vertices.end());
  Vertices.Clear();
  model.visible = used > 0;
  mesh.Changed();
}

void CommonMeshCreator::UpdateCollider(engine::MeshCollider& collider) {
  auto& mesh = collider.mesh;
  const bool empty = !SolidColliderFaces.size();
  // Most rebuilds don't change the few blocks with special shapes. The collider is kept then.
  bool same =
      mesh ? std::ranges::equal(mesh->triangles[0], SolidColliderFaces) &&
                 std::ranges::equal(mesh->vertices, SolidColliderVertices, {}, &Vertex::position)
           : empty;
  if (!same) {
    // No faces means no mesh at all, which the comparison above relies on when `mesh` is null.
    mesh = empty ? nullptr : std::make_shared<engine::Mesh>();
    if (mesh) {
      for (vec3 corner : SolidColliderVertices) mesh->vertices.emplace_back().position = corner;
      mesh->triangles[0].assign(SolidColliderFaces.begin(), SolidColliderFaces.end());
    }
    collider.Changed();
  }
  // Needed even if the collider was kept, or the next chunk's shapes would be appended to these.
  SolidColliderVertices.Clear();
  SolidColliderFaces.Clear();
}

void CommonMeshCreator::LogSizes() {
  using engine::Log::Warning;
  Warning("SolidColliderVertices.Capacity: ", SolidColliderVertices.capacity());
  Warning("SolidColliderFaces.Capacity: ", SolidColliderFaces.capacity());
  Warning("Vertices.Capacity: ", Vertices.capacity());
  // Requires at least one list, so InitSubmeshArrays must have run.
  Warning("Faces max capacity: ", std::ranges::max(Faces, {}, &Triangles::capacity).capacity());
}

}  // namespace Dunmarl
