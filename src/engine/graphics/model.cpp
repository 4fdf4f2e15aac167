/*
 * Turns descriptions of boxes and balls into triangle meshes. FromFile reads a model and hands it
 * to Build, which sends each part through AddBox or AddBall; these feed corners and faces to a
 * PartBuilder, whose Finish must come last because it moves and mirrors the whole part. In a model
 * without a texture, triangles buried in other closed parts are then removed. FromFile builds the
 * model again with less detail and, if that saves triangles, links the results through `far`.
 */
#include "engine/graphics/model.h"

#include "engine/graphics/material.h"

namespace engine {

namespace {
/// Adds one part of a model to a mesh. Equal vertices are shared.
class PartBuilder {
 public:
  // Remembers where the part begins. Corner shares vertices only from there on, because Finish
  // moves everything after first_ and must not touch the parts added earlier.
  PartBuilder(Mesh& mesh, const ModelPart& part) : mesh_(mesh), part_(part) {
    auto list = static_cast<std::size_t>(std::max(part.list, 0));
    if (mesh.triangles.size() <= list) mesh.triangles.resize(list + 1);
    // This points into mesh.triangles, so no lists may be added to the mesh while the builder is
    // in use.
    triangles_ = &mesh.triangles[list];
    first_ = mesh.vertices.size();
    firstIndex_ = triangles_->size();
  }

  // Returns the index of an equal vertex of this part, or appends the corner. The comparison is
  // exact and leaves out uv2. Positions are still relative to the part's centre here.
  std::uint32_t Corner(const Vertex& corner) {
    auto existing =
        std::find_if(mesh_.vertices.begin() + first_, mesh_.vertices.end(), [&](const Vertex& v) {
          return v.position == corner.position && v.normal == corner.normal && v.uv == corner.uv &&
                 v.color == corner.color;
        });
    if (existing == mesh_.vertices.end()) existing = mesh_.vertices.insert(existing, corner);
    return static_cast<std::uint32_t>(existing - mesh_.vertices.begin());
  }
  /// Adds a triangle, with its corners in the order that makes it face the way its normals point.
  void Triangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    const Vertex &va = mesh_.vertices[a], &vb = mesh_.vertices[b], &vc = mesh_.vertices[c];
    vec3 side = glm::cross(vb.position - va.position, vc.position - va.position);
    // The length of `side` is twice the triangle's area, so this drops areas below 0.0000005
    // square units.
    if (glm::dot(side, side) < 1e-12f) return;  // degenerate, as at the poles of a ball
    // Swapping two corners reverses the cross product. Callers can therefore list corners in
    // either direction, as long as their normals point outwards.
    if (glm::dot(side, va.normal + vb.normal + vc.normal) < 0) std::swap(b, c);
    triangles_->insert(triangles_->end(), {a, b, c});
  }
  // Each half is checked by itself, so a quad with two corners in one place still leaves one good
  // triangle.
  void Quad(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
    Triangle(a, b, c);
    Triangle(a, c, d);
  }

  /// Moves the finished part to its position, and adds its mirrored copy if it has one.
  void Finish() {
    // Both ends are noted before the mirrored copy is appended, so that the loops below don't run
    // on into what they add.
    std::size_t end = mesh_.vertices.size(), lastIndex = triangles_->size();
    for (std::size_t i = first_; i < end; ++i) {
      Vertex& v = mesh_.vertices[i];
      v.position = part_.at + part_.turn * v.position;
      v.normal = part_.turn * v.normal;
    }
    if (!part_.mirrored) return;
    // The vertices already have their final position, so a part at x = 0.2 gets its copy at x =
    // -0.2.
    for (std::size_t i = first_; i < end; ++i) {
      Vertex v = mesh_.vertices[i];
      v.position.x = -v.position.x;
      v.normal.x = -v.normal.x;
      mesh_.vertices.push_back(v);
    }
    auto offset = static_cast<std::uint32_t>(end - first_);
    for (std::size_t i = firstIndex_; i < lastIndex; i += 3) {
      std::uint32_t a = (*triangles_)[i], b = (*triangles_)[i + 1], c = (*triangles_)[i + 2];
      // A mirror image reverses the winding, so b and c change places to keep the copy visible
      // from outside.
      triangles_->insert(triangles_->end(), {a + offset, c + offset, b + offset});
    }
  }

 private:
  Mesh& mesh_;
  const ModelPart& part_;
  std::vector<std::uint32_t>* triangles_;
  std::size_t first_, firstIndex_;
};

// What one side of a box shows. The uv fields stay 0 without a texture; `tile` is a column and
// row.
struct FaceLook {
  Color color;
  vec2 uvLow{0}, uvSize{0}, tile{0};
};
// The box's own picture comes first, its net replaces that, and a matching ModelFace replaces
// both. A face sets colour, picture and tile together, even those its author left at their
// defaults, and the last face that names the side wins.
FaceLook LookOf(const ModelBox& box, Side side, const Texture* texture) {
  FaceLook look{box.color};
  look.tile = box.tile;
  vec4 picture = box.picture;
  if (box.pixels != vec3(0)) {
    picture = PictureInNet(box.net, box.pixels, side);
    // In the picture of the unfolded box, the top and bottom sides have their front edge below.
    if (side == Side::Top)
      picture = {picture.x + picture.z, picture.y + picture.w, -picture.z, -picture.w};
    // A negative size runs through the rectangle backwards. With the net at 0 48 and pixels 8 8 8,
    // the bottom's 16 56 8 8 becomes 24 56 -8 8, which flips it from left to right.
    if (side == Side::Bottom) picture = {picture.x + picture.z, picture.y, -picture.z, picture.w};
  }
  for (const auto& face : box.face) {
    if (std::find(face.sides.begin(), face.sides.end(), side) == face.sides.end()) continue;
    look.color = face.color;
    picture = face.picture;
    look.tile = face.tile;
  }
  if (texture) {
    vec2 size(texture->Width(), texture->Height());
    look.uvLow = vec2(picture) / size;
    look.uvSize = vec2(picture.z, picture.w) / size;
  }
  return look;
}
}  // namespace

// With the net at 0 48 and pixels 8 8 8, the row starts at x = 0, 8, 16 and 24 for right, front,
// left and back. The top lies at 8 56 and the bottom at 16 56.
vec4 PictureInNet(vec2 net, vec3 pixels, Side side) {
  float wide = pixels.x, high = pixels.y, deep = pixels.z;
  switch (side) {
    case Side::Right:
      return {net, deep, high};
    case Side::Front:
      return {net.x + deep, net.y, wide, high};
    case Side::Left:
      return {net.x + deep + wide, net.y, deep, high};
    case Side::Back:
      return {net.x + 2 * deep + wide, net.y, wide, high};
    case Side::Top:
      return {net.x + deep, net.y + high, wide, deep};
    case Side::Bottom:
      return {net.x + deep + wide, net.y + high, wide, deep};
  }
  return vec4(0);
}

// Builds the box around the origin: first the flat sides, then the bevels along the edges, then a
// small triangle at each corner.
void AddBox(Mesh& mesh, const ModelBox& box, const Texture* texture, int tiles) {
  const std::size_t first = mesh.vertices.size();
  PartBuilder builder(mesh, box);
  vec3 half = glm::abs(box.size) * 0.5f;
  // A bevel can't be wider than half the thinnest side, or the flat faces would turn inside out.
  float cut = std::clamp(box.round, 0.0f, std::min({half.x, half.y, half.z}));

  // With bevelled edges, each corner of the box has three vertices, one on each face that meets
  // there. `face` is the axis of the face that the vertex is on, and `look` the axis of the face
  // whose texture it shows.
  auto corner = [&](vec3 signs, int face, int look) {
    Vertex v;
    // All axes are pulled in by the bevel, then the face's own axis is pushed back out. For size
    // 0.8 0.6 0.6 and round 0.1, the corner on the x face is 0.4 0.2 0.2 and on the y face 0.3 0.3
    // 0.2.
    v.position = signs * (half - cut);
    v.position[face] = signs[face] * half[face];
    v.normal = vec3(0);
    v.normal[face] = signs[face];

    // Relies on the order of Side, which lists the negative and then the positive side of x, y and
    // z: axis 1 with a positive sign is 3, Top.
    auto side = static_cast<Side>(look * 2 + (signs[look] > 0));
    FaceLook shown = LookOf(box, side, texture);
    v.color = shown.color;
    // The texture is upright when seen from outside, and continues over the bevelled edges.
    vec3 p = tiles > 0 ? glm::clamp(box.at - glm::round(box.at) + v.position, -0.5f, 0.5f)
                       : v.position / glm::max(half, 1e-6f);
    // `at` covers -0.5..0.5 with tiles and -1..1 without, hence the two formulas below. In a sheet
    // of 32 tiles, the middle of tile 4 25 is at 4.5 / 32 and 25.5 / 32.
    vec2 at = side == Side::Left     ? vec2(-p.z, p.y)
              : side == Side::Right  ? vec2(p.z, p.y)
              : side == Side::Bottom ? vec2(p.x, -p.z)
              : side == Side::Top    ? vec2(p.x, p.z)
              : side == Side::Back   ? vec2(p.x, p.y)
                                     : vec2(-p.x, p.y);
    at *= 0.99f;  // stays off the tile's edge, where the colours of the next tile would show
    v.uv = tiles > 0 ? (shown.tile + 0.5f + at) / float(tiles)
                     : shown.uvLow + (at * 0.5f + 0.5f) * shown.uvSize;

    // This is 0 at the bottom and 1 at the top, so the bottom keeps its size and the top is scaled
    // by the whole taper. The texture coordinates are already set and narrow with the box.
    float height = half.y > 0 ? v.position.y / half.y * 0.5f + 0.5f : 0;
    for (int axis : {0, 2}) {
      float taper = box.taper[axis / 2];
      v.position[axis] *= 1 + (taper - 1) * height;
      // A unit cube with taper 0.5 leans in by 0.25 on each side over a height of 1, so the
      // normal's y is 0.25 before it is normalized.
      if (axis == face && half.y > 0)
        // Tilts the normal with the tapered side.
        v.normal.y = half[axis] * (1 - taper) / (2 * half.y);
    }
    v.normal = glm::normalize(v.normal);
    return builder.Corner(v);
  };

  for (int face = 0; face < 3; ++face) {
    int u = (face + 1) % 3, v = (face + 2) % 3;
    for (float end : {-1.0f, 1.0f}) {
      auto side = static_cast<Side>(face * 2 + (end > 0));
      // This skips only the flat face; the bevels around it are still built.
      if (std::find(box.without.begin(), box.without.end(), side) != box.without.end()) continue;
      auto at = [&](float first, float second) {
        vec3 signs;
        signs[face] = end;
        signs[u] = first;
        signs[v] = second;
        return corner(signs, face, face);
      };
      builder.Quad(at(-1, -1), at(1, -1), at(1, 1), at(-1, 1));
    }
    if (cut <= 0) continue;
    // The four bevels along this axis, between the faces of the two other axes.
    int look = std::max(u, v);
    // Since the higher axis wins, bevels along x and y show the front or back, and those along z
    // the top or bottom.
    for (float first : {-1.0f, 1.0f})
      for (float second : {-1.0f, 1.0f}) {
        vec3 low, high;
        low[face] = -1;
        high[face] = 1;
        low[u] = high[u] = first;
        low[v] = high[v] = second;
        // The strip joins the edges of two flat faces and uses their normals, so the light changes
        // smoothly across it.
        builder.Quad(corner(low, u, look), corner(high, u, look), corner(high, v, look),
                     corner(low, v, look));
      }
  }
  if (cut > 0)
    for (int i = 0; i < 8; ++i) {
      // The bits of i choose the signs of x, y and z: 5 gives 1, -1, 1.
      vec3 signs(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
      builder.Triangle(corner(signs, 0, 2), corner(signs, 1, 2), corner(signs, 2, 2));
    }
  builder.Finish();
  // This has to wait until the end: Triangle needs the true normals to find the winding, and
  // Finish would turn these away from Up.
  if (box.litAsGround)
    for (std::size_t i = first; i < mesh.vertices.size(); ++i) mesh.vertices[i].normal = Up;
}

namespace {
float SizeOf(const ModelBall& ball) {
  const vec3 size = glm::abs(ball.size);
  return std::max({size.x, size.y, size.z});
}
// A smoothness of 0 means 8 segments for balls up to 0.25 units and 12 for larger ones.
int SmoothnessOf(const ModelBall& ball) {
  return ball.smoothness ? ball.smoothness : SizeOf(ball) <= 0.25f ? 8 : 12;
}
}  // namespace

// Lays rings from the bottom pole to the top one. With 12 segments there are 6 rings, each 30
// degrees high.
void AddBall(Mesh& mesh, const ModelBall& ball) {
  PartBuilder builder(mesh, ball);
  int around = std::clamp(SmoothnessOf(ball), 3, 64), rings = std::max(around / 2, 2);
  auto corner = [&](int ring, int step) {
    float up = glm::radians(180.0f * ring / rings), turn = glm::radians(360.0f * step / around);
    Vertex v;
    vec3 direction(std::sin(up) * std::sin(turn), -std::cos(up), std::sin(up) * std::cos(turn));
    v.position = direction * ball.size * 0.5f;
    // Dividing by the size gives the true normal of a stretched ball: a flat one faces mostly
    // along its short axis. The lower limit avoids dividing by 0.
    v.normal = glm::normalize(direction / glm::max(glm::abs(ball.size), vec3(1e-4f)));
    // The last step lies on the first but has u = 1 instead of 0, so the seam keeps vertices of
    // its own and the texture doesn't run backwards there.
    v.uv = {static_cast<float>(step) / around, static_cast<float>(ring) / rings};
    v.color = ball.color;
    return builder.Corner(v);
  };
  for (int ring = 0; ring < rings; ++ring)
    for (int step = 0; step < around; ++step)
      builder.Quad(corner(ring, step), corner(ring + 1, step), corner(ring + 1, step + 1),
                   corner(ring, step + 1));
  builder.Finish();
}

namespace {
/// A closed convex part, which hides everything inside it.
class Solid {
 public:
  // Stores a plane for each triangle, with its outward normal in xyz. The product with (p, 1) is
  // then the distance from the plane, negative inside: the right side of a unit cube is 1 0 0
  // -0.5.
  explicit Solid(const Mesh& part) {
    for (const auto& list : part.triangles)
      for (std::size_t i = 0; i < list.size(); i += 3) {
        vec3 a = part.vertices[list[i]].position, b = part.vertices[list[i + 1]].position,
             c = part.vertices[list[i + 2]].position;
        vec3 outward = Normalized(glm::cross(b - a, c - a));
        sides_.emplace_back(outward, -glm::dot(outward, a));
      }
  }
  // Only the normal's x changes, because a mirror at x = 0 keeps each plane's distance from the
  // origin.
  Solid Mirrored() const {
    Solid other = *this;
    for (vec4& side : other.sides_) side.x = -side.x;
    return other;
  }
  // The point must be inside by more than 0.0001, so what lies on the surface, as a part's own
  // triangles do, isn't hidden.
  bool Hides(vec3 p) const {
    return std::all_of(sides_.begin(), sides_.end(),
                       [&](vec4 side) { return glm::dot(side, vec4(p, 1)) < -1e-4f; });
  }

 private:
  std::vector<vec4> sides_;
};

bool Closed(const ModelBox& box) {
  return box.without.empty() && std::all_of(box.face.begin(), box.face.end(),
                                            [](const auto& face) { return face.color.a >= 1; });
}
bool Closed(const ModelBall&) { return true; }
void Add(Mesh& mesh, const ModelBox& box) { AddBox(mesh, box); }
void Add(Mesh& mesh, const ModelBall& ball) { AddBall(mesh, ball); }

template <class Part>
void AddSolids(std::vector<Solid>& solids, const std::vector<Part>& parts) {
  // Each part is copied so that its mirror flag can be cleared. The two halves must be separate
  // solids, since together they aren't convex.
  for (Part part : parts) {
    if (part.color.a < 1 || !Closed(part)) continue;
    bool mirrored = std::exchange(part.mirrored, false);
    Mesh alone;
    Add(alone, part);
    solids.emplace_back(alone);
    if (mirrored) solids.push_back(solids.back().Mirrored());
  }
}

/// Removes the triangles that lie inside another part of the model.
void RemoveHidden(Mesh& mesh, const ModelFile& model) {
  std::vector<Solid> solids;
  AddSolids(solids, model.box);
  AddSolids(solids, model.ball);
  for (auto& list : mesh.triangles) {
    auto end = list.begin();
    for (auto corner = list.begin(); corner != list.end(); corner += 3) {
      // All three corners must lie in the same solid; as it is convex, the rest of the triangle
      // does too. Corners in two different solids prove nothing about the area between them.
      bool hidden = std::any_of(solids.begin(), solids.end(), [&](const Solid& solid) {
        return std::all_of(corner, corner + 3,
                           [&](std::uint32_t i) { return solid.Hides(mesh.vertices[i].position); });
      });
      // Kept triangles move down over the removed ones within the list. The vertices stay, even if
      // no triangle uses them now.
      if (!hidden) end = std::copy(corner, corner + 3, end);
    }
    list.erase(end, list.end());
  }
}

std::shared_ptr<Mesh> Build(const ModelFile& model) {
  auto mesh = std::make_shared<Mesh>();
  for (const auto& box : model.box) AddBox(*mesh, box, model.texture.get(), model.tiles);
  for (const auto& ball : model.ball) AddBall(*mesh, ball);
  if (!model.texture) RemoveHidden(*mesh, model);
  mesh->Changed();
  return mesh;
}

std::size_t IndexCountOf(const Mesh& mesh) {
  std::size_t count = 0;
  for (const auto& list : mesh.triangles) count += list.size();
  return count;
}

/// Returns the model without bevels and curves that are smaller than `detail`, in world units.
ModelFile Simpler(ModelFile model, float detail) {
  for (ModelBox& box : model.box) {
    const vec3 size = glm::abs(box.size);
    const float thick = std::min({size.x, size.y, size.z});
    // The bevels of a pipe make it round, so that its outline would change without them.
    const bool isPipe = thick > 3 * detail && box.round > 0.3f * thick;
    // With a detail of 0.1, a bar 0.32 thick keeps a bevel of 0.1, which is more than 0.096, but a
    // box 0.8 thick loses it.
    if (box.round <= detail && !isPipe) box.round = 0;
  }
  for (ModelBall& ball : model.ball) {
    const float details = SizeOf(ball) / detail;
    const int maxSmoothness = details < 1.5f ? 4 : details < 3 ? 6 : details < 12 ? 8 : 12;
    // With a detail of 0.1, a ball of size 0.25 spans 2.5 details and gets at most 6 segments. The
    // minimum keeps a coarse ball from becoming finer.
    ball.smoothness = std::min(SmoothnessOf(ball), maxSmoothness);
  }
  return model;
}
}  // namespace

std::shared_ptr<Mesh> Mesh::FromFile(const std::string& file) {
  auto model = ReadDataRecord<ModelFile>(file);
  if (!model) return nullptr;
  auto mesh = Build(*model);
  if (model->texture) {
    mesh->material = std::make_shared<Material>();
    mesh->material->texture = model->texture;
  }
  auto middle = Build(Simpler(*model, Mesh::FineDetail / 2));
  auto far = Build(Simpler(*model, Mesh::FineDetail));
  // The chain runs from the full mesh to the middle one to the coarsest. If the coarsest saves
  // nothing, `far` stays null and both are dropped.
  if (IndexCountOf(*far) < IndexCountOf(*mesh)) {
    middle->material = far->material = mesh->material;
    middle->far = far;
    mesh->far = middle;
  }
  return mesh;
}

}  // namespace engine
