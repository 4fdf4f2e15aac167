#include "engine/graphics/figure.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/graphics/shader.h"

namespace engine {

REGISTER_COMPONENT(Figure)

/// One of a mesh's triangle lists, as it was at the time.
struct Piece {
  std::shared_ptr<const Mesh> mesh;
  int list, version;
  bool operator==(const Piece&) const = default;
};

struct FigureMesh : Mesh {
  std::vector<Piece> pieces;  // kept, so that no other mesh gets the place of one of them
};

namespace {
std::shared_ptr<const FigureMesh> PutTogether(const std::vector<Piece>& pieces) {
  auto all = std::make_shared<FigureMesh>();
  all->pieces = pieces;
  constexpr auto None = ~std::uint32_t(0);
  std::vector<std::uint32_t> places;
  for (const Piece& piece : pieces) {
    places.assign(piece.mesh->vertices.size(), None);
    for (std::uint32_t corner : piece.mesh->triangles[piece.list]) {
      if (corner >= places.size()) {  // reported when it is drawn
        all->triangles[0].push_back(None);
        continue;
      }
      if (places[corner] == None) {
        places[corner] = static_cast<std::uint32_t>(all->vertices.size());
        all->vertices.push_back(piece.mesh->vertices[corner]);
      }
      all->triangles[0].push_back(places[corner]);
    }
    all->partEnds.push_back(static_cast<std::uint32_t>(all->vertices.size()));
  }
  all->Changed();
  return all;
}

/// The same one for all figures of the same pieces.
std::shared_ptr<const FigureMesh> MeshOf(const std::vector<Piece>& pieces) {
  static std::vector<std::weak_ptr<const FigureMesh>> known;
  std::erase_if(known, [](const auto& one) { return one.expired(); });
  for (const auto& one : known)
    if (auto mesh = one.lock(); mesh->pieces == pieces) return mesh;
  auto mesh = PutTogether(pieces);
  known.push_back(mesh);
  return mesh;
}

/// One that waits for others of the same look.
struct Found {
  const Model* model;
  const std::shared_ptr<Mesh>* mesh;
  int list;
  const Material* material;  // none once it is in a mesh
};
std::vector<Found> found;

bool LetsLightThrough(const Material& material) {
  return material.surface >= Surface::Blended || !material.depth;
}

/// Half as far away, only details of half the size are left out.
const std::shared_ptr<Mesh>& Simpler(const std::shared_ptr<Mesh>& mesh, int steps) {
  return steps > 0 && mesh->far ? Simpler(mesh->far, steps - 1) : mesh;
}

void Find(const Object& object, const Figure& figure, int steps, DrawList& list) {
  if (!object.Active()) return;
  for (const auto& component : object.Components()) {
    if (!component->Alive()) continue;
    if (auto* other = As<Figure>(component.get()); other && other != &figure) return;
    auto* model = As<Model>(component.get());
    if (!model || !model->Running() || !model->visible || !model->mesh) continue;
    if (!(Layer::Mask(object.Layer()) & list.layers)) continue;
    const auto& mesh = Simpler(model->mesh, steps);
    const auto& lists = mesh->triangles;
    for (int i = 0; i < static_cast<int>(lists.size()); ++i) {
      const Material& material = model->MaterialOf(i);
      if (LetsLightThrough(material))
        list.Add(*mesh, i, material, object.Matrix());
      else if (!lists[i].empty())
        found.push_back({model, &mesh, i, &material});
    }
  }
  for (int i = 0, count = object.ChildCount(); i < count; ++i)
    Find(object.Child(i), figure, steps, list);
}
}  // namespace

void Figure::Draw(DrawList& list) {
  if (std::exchange(drawnIn_, list.number) == list.number) return;
  const vec3 origin = Owner().Position();  // keeps the numbers on the card small
  const float away = glm::distance(origin, list.eye);
  const int steps = (away > list.far / 2) + (away > list.far);
  found.clear();
  Find(Owner(), *this, steps, list);

  auto& meshes = meshes_[steps > 0];
  static std::vector<Piece> pieces;
  std::size_t calls = 0;
  for (auto first = found.begin(); first != found.end(); ++first) {
    const Material* material = first->material;
    if (!material) continue;
    pieces.clear();
    const std::size_t firstPlace = list.places.size();
    Bounds bounds = first->model->WorldBounds();
    for (auto one = first; one != found.end() && pieces.size() < Shader::Parts; ++one) {
      if (!one->material || !one->material->LooksLike(*material)) continue;
      one->material = nullptr;
      pieces.push_back({*one->mesh, one->list, (*one->mesh)->Version()});
      bounds = bounds.Union(one->model->WorldBounds());
      mat4 place = one->model->Owner().Matrix();
      place[3] -= vec4(origin, 0);
      list.places.emplace_back(glm::transpose(place));
    }
    if (meshes.size() == calls) meshes.emplace_back();
    auto& mesh = meshes[calls++];
    if (!mesh || mesh->pieces != pieces) mesh = MeshOf(pieces);
    list.entries.push_back({mesh.get(), 0, material, glm::translate(mat4(1), origin), bounds,
                            glm::distance(bounds.center, list.eye), static_cast<int>(firstPlace),
                            static_cast<int>(pieces.size())});
  }
  meshes.resize(calls);
}

}  // namespace engine
