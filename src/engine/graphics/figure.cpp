#include "engine/graphics/figure.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/graphics/shader.h"

namespace engine {

REGISTER_COMPONENT(Figure)

/// One triangle list of a mesh. The mesh gets a new version number whenever it changes, so an old
/// number shows that the combined mesh is outdated.
struct Piece {
  std::shared_ptr<const Mesh> mesh;
  int list, version;
  bool operator==(const Piece&) const = default;
};

struct FigureMesh : Mesh {
  // Keeps the meshes alive, so that no new mesh can get the address of one.
  std::vector<Piece> pieces;
};

namespace {
std::shared_ptr<const FigureMesh> Combine(const std::vector<Piece>& pieces) {
  auto all = std::make_shared<FigureMesh>();
  all->pieces = pieces;
  constexpr auto None = ~std::uint32_t(0);
  // For each vertex of the piece, its index in the combined mesh.
  std::vector<std::uint32_t> newIndices;
  for (const Piece& piece : pieces) {
    newIndices.assign(piece.mesh->vertices.size(), None);
    for (std::uint32_t corner : piece.mesh->triangles[piece.list]) {
      if (corner >= newIndices.size()) {  // an invalid index, which Mesh::Bind reports
        all->triangles[0].push_back(None);
        continue;
      }
      if (newIndices[corner] == None) {
        newIndices[corner] = static_cast<std::uint32_t>(all->vertices.size());
        all->vertices.push_back(piece.mesh->vertices[corner]);
      }
      all->triangles[0].push_back(newIndices[corner]);
    }
    all->partEnds.push_back(static_cast<std::uint32_t>(all->vertices.size()));
  }
  all->Changed();
  return all;
}

/// Returns the combined mesh of the pieces, which all figures with the same pieces share.
std::shared_ptr<const FigureMesh> CombinedMeshOf(const std::vector<Piece>& pieces) {
  static std::vector<std::weak_ptr<const FigureMesh>> known;
  std::erase_if(known, [](const auto& entry) { return entry.expired(); });
  for (const auto& entry : known)
    if (auto mesh = entry.lock(); mesh->pieces == pieces) return mesh;
  auto mesh = Combine(pieces);
  known.push_back(mesh);
  return mesh;
}

/// A triangle list of a model that is to be combined with others of the same material.
struct ModelPiece {
  const Model* model;
  const std::shared_ptr<Mesh>* mesh;
  int list;
  const Material* material;  // null once the piece is in a combined mesh
};
std::vector<ModelPiece> modelPieces;

bool IsTransparent(const Material& material) {
  return material.surface >= Surface::Blended || !material.depth;
}

/// Collects the visible models of the figure below `object`. Transparent ones go to `list`
/// directly.
void CollectModels(const Object& object, const Figure& figure, float distance, DrawList& list) {
  if (!object.Active()) return;
  for (const auto& component : object.Components()) {
    if (!component->Alive()) continue;
    if (auto* other = As<Figure>(component.get()); other && other != &figure) return;
    auto* model = As<Model>(component.get());
    if (!model || !model->Running() || !model->visible || !model->mesh) continue;
    if (!(Layer::Mask(object.Layer()) & list.layers)) continue;
    const auto& mesh = VersionAt(distance, model->mesh, list);
    const auto& lists = mesh->triangles;
    for (int i = 0; i < static_cast<int>(lists.size()); ++i) {
      const Material& material = model->MaterialOf(i);
      if (IsTransparent(material))
        list.Add(*mesh, i, material, object.Matrix());
      else if (!lists[i].empty())
        modelPieces.push_back({model, &mesh, i, &material});
    }
  }
  for (int i = 0, count = object.ChildCount(); i < count; ++i)
    CollectModels(object.Child(i), figure, distance, list);
}
}  // namespace

const std::shared_ptr<Mesh>& VersionAt(float distance, const std::shared_ptr<Mesh>& mesh,
                                       const DrawList& list) {
  if (!mesh->far || distance <= list.far / 2) return mesh;
  return mesh->far->far && distance > list.far ? mesh->far->far : mesh->far;
}

void Figure::Draw(DrawList& list) {
  if (!visible || std::exchange(drawnIn_, list.number) == list.number) return;
  // The matrices are relative to the figure, so that the GPU computes with small numbers.
  const vec3 origin = Owner().Position();
  const float distance = glm::distance(origin, list.eye);
  modelPieces.clear();
  CollectModels(Owner(), *this, distance, list);

  auto& meshes = meshes_[distance > list.far / 2];
  static std::vector<Piece> pieces;
  std::size_t calls = 0;
  for (auto first = modelPieces.begin(); first != modelPieces.end(); ++first) {
    const Material* material = first->material;
    if (!material) continue;
    pieces.clear();
    const std::size_t firstPartMatrix = list.partMatrices.size();
    Bounds bounds = first->model->WorldBounds();
    for (auto next = first; next != modelPieces.end() && pieces.size() < Shader::Parts; ++next) {
      if (!next->material || !next->material->LooksLike(*material)) continue;
      next->material = nullptr;
      pieces.push_back({*next->mesh, next->list, (*next->mesh)->Version()});
      bounds = bounds.Union(next->model->WorldBounds());
      mat4 matrix = next->model->Owner().Matrix();
      matrix[3] -= vec4(origin, 0);
      list.partMatrices.emplace_back(glm::transpose(matrix));
    }
    if (meshes.size() == calls) meshes.emplace_back();
    auto& mesh = meshes[calls++];
    if (!mesh || mesh->pieces != pieces) mesh = CombinedMeshOf(pieces);
    list.entries.push_back({mesh.get(), 0, material, glm::translate(mat4(1), origin), bounds,
                            glm::distance(bounds.center, list.eye),
                            static_cast<int>(firstPartMatrix), static_cast<int>(pieces.size())});
  }
  meshes.resize(calls);
}

}  // namespace engine
