/*
 * Checks the meshes and colliders that are made from the cells of a chunk. The fixture starts a
 * world with extra blocks and two neighbouring chunks. The tests place blocks in them, run a mesh
 * creator directly and examine the vertices of the chunk's model. Both the regular creator, which
 * draws each face by itself, and the greedy one, which merges equal faces, are tested, and one
 * test compares what they draw. Others cover the shader for merged faces, custom meshes, ray hits
 * on colliders and blueprint cells.
 */
#include <random>

#include "engine/bodies/physics.h"
#include "tests/engine/drawing.h"
#include "tests/voxel/world.h"
#include "voxel/mesh/chunk_mesh_creator.h"

namespace glm {
void PrintTo(const vec3& v, std::ostream* out);  // defined in bodies_test.cpp
// Lets GoogleTest print the values when a comparison fails. It is found because it is in the
// namespace of the type.
void PrintTo(const vec2& v, std::ostream* out) { *out << v.x << " " << v.y; }
}  // namespace glm

namespace {
using namespace Dunmarl;
using engine::vec2, engine::vec3, engine::Vertex;

/// Replaces the blueprint block. It looks like a slab in cells with an even x, and else like a
/// cube.
class TestGhost : public Voxel {
 public:
  DESCRIBE(TestGhost, Voxel)
  void PrepareVoxel(vec3 position) override {
    // The block object is changed for each cell, so the mesh must also be cleared for odd x, or
    // the slab of the cell before would remain.
    VCustomMesh = int(position.x) % 2 == 0;
    VMesh = VCustomMesh ? Engine::GetVoxelType(31).VMesh : nullptr;
    // The column of the tile is the cell's x, which lets a test tell from the uv which cell a face
    // belongs to.
    VTexture = {{position.x, 0}};
  }
};
REGISTER_COMPONENT(TestGhost)

/// A world with two chunks, `right` being the right neighbour of `chunk`.
class Meshes : public VoxelTest {
 protected:
  explicit Meshes(MeshingAlgorithm algorithm = MeshingAlgorithm::REGULAR) {
    // The template must be set before chunks are spawned from it. The name is qualified because
    // this class has a `chunk` of its own.
    VoxelTest::chunk = engine::Template::FromText(
        "<object name='Chunk'> <Chunk/> <Model/> <CellCollider/> <MeshCollider/> </object>",
        "chunk of the test");
    StartWorld([&](Engine& engine) {
      for (Voxel* block : more_->Blocks()) engine.lVoxels.push_back({*block, nullptr, 0});
      engine.meshingAlgorithm = algorithm;
    });
    chunk = ChunkManager::SpawnChunkFromServer({0, 0, 0});
    right = ChunkManager::SpawnChunkFromServer({1, 0, 0});
    slab_->AddQuad({-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f}, {0, 0},
                   {1, 1});
    slab_->path = "slab";
    // The three blocks share one mesh, so a test that edits `slab_` changes all of them.
    for (int id : {31, 32, 33}) Engine::GetVoxelType(id).VMesh = slab_;
  }

  const engine::Mesh& Generate() {
    // Works on `chunk` alone. Blocks in `right` affect which faces are hidden, but add no faces
    // themselves.
    Engine::MeshCreator->Generate(*chunk, false);
    return *chunk->Owner().Get<engine::Model>()->mesh;
  }
  /// Returns the four corners of the only face with this normal.
  std::vector<Vertex> Face(vec3 normal) {
    std::vector<Vertex> corners;
    for (const Vertex& vertex : Generate().vertices)
      if (vertex.normal == normal) corners.push_back(vertex);
    EXPECT_EQ(corners.size(), 4u);
    // Keeps the callers' access to corners 0 to 3 in bounds even if the check above has failed.
    corners.resize(4);
    return corners;
  }
  // Converts tile coordinates to uv. The tileset has 32 tiles on each axis.
  static constexpr vec2 Tile(float x, float y) { return vec2(x, y) / 32.0f; }

  engine::Ref<Chunk> chunk, right;
  std::shared_ptr<engine::Mesh> slab_ = std::make_shared<engine::Mesh>();

 private:
  // Block 40 has another tile of row 5 on each side, which reveals the side that is drawn. Blocks
  // 31 to 33 differ in their colliders: half a cell high, shaped like the mesh, and one and a half
  // cells high.
  std::shared_ptr<BlockFile> more_ = BlockFile::FromText(R"(<blocks>
      <Voxel index="9" VTransparency="semiTransparent"/>
      <Voxel index="21" VTransparency="transparent"/>
      <Voxel index="31" VTransparency="transparent" VCustomMesh="true" VColliderHeight="0.5"/>
      <Voxel index="32" VTransparency="transparent" VCustomMesh="true" VColliderType="mesh"/>
      <Voxel index="33" VTransparency="transparent" VCustomMesh="true" VColliderHeight="1.5"/>
      <Voxel index="40" VCustomSides="true" VTexture="0 5, 1 5, 2 5, 3 5, 4 5, 5 5"/>
      <TestGhost index="1118" VTransparency="semiTransparent" VColliderType="none"/>
      <Voxel index="1555" VTransparency="semiTransparent"/>
    </blocks>)",
                                                         "more blocks of the test");
};
class GreedyMeshes : public Meshes {
 protected:
  GreedyMeshes() : Meshes(MeshingAlgorithm::GREEDY) {}
};

/// Blocks to place, and the expected number of faces that look up, down, right, left, forward and
/// back.
struct Case {
  const char* name;
  std::vector<std::pair<Index, int>> blocks;
  std::array<int, 6> faces;
};

void Check(Chunk& chunk, const Case& test) {
  // Empties this chunk for the next case but keeps its neighbours. A block placed at x = 16 goes
  // to the right chunk and stays there for later cases.
  chunk.Reset({0, 0, 0}, 16);
  for (auto [at, id] : test.blocks) chunk.SetVoxel(at, std::uint16_t(id), false, 0);
  Engine::MeshCreator->Generate(chunk, false);
  const engine::Mesh& mesh = *chunk.Owner().Get<engine::Model>()->mesh;
  std::array<int, 6> faces{};
  // Each face has four vertices of its own with the same normal, so the first one is enough to
  // count it.
  for (std::size_t i = 0; i < mesh.vertices.size(); i += 4)
    for (Direction face : Faces)
      if (mesh.vertices[i].normal == Index().GetAdjacentIndex(face).ToVector3()) ++faces[int(face)];
  EXPECT_EQ(faces, test.faces) << test.name;
}

constexpr int Stone = 5, Leaves = 9, Water = 12, Glass = 20, Clear = 21, Slab = 31, Ice = 1555;
const Index at{5, 5, 5}, above{5, 6, 5}, beside{6, 5, 5};

TEST_F(Meshes, OnlyFacesBehindSolidBlocksAreHidden) {
  // Two stones side by side lose the right face of one and the left face of the other, which gives
  // {2, 2, 1, 1, 2, 2}. With glass on the right, the stone keeps its right face, as it shows
  // through, and just the left face of the glass goes. Next to a chunk that isn't loaded, faces
  // are left out except those that look up: the stone at (0, 0, 0) has no bottom, left or back,
  // but the one at y = 15 has a top.
  const Case cases[] = {
      {"alone", {{at, Stone}}, {1, 1, 1, 1, 1, 1}},
      {"solid ones hide each other", {{at, Stone}, {beside, Stone}}, {2, 2, 1, 1, 2, 2}},
      {"through glass", {{at, Stone}, {beside, Glass}}, {2, 2, 2, 1, 2, 2}},
      {"glass is one piece", {{at, Glass}, {beside, Glass}}, {2, 2, 1, 1, 2, 2}},
      {"but not with leaves", {{at, Glass}, {beside, Leaves}}, {2, 2, 2, 2, 2, 2}},
      {"clear ones show where something is", {{at, Clear}, {above, Stone}}, {2, 1, 1, 1, 1, 1}},
      {"water against air", {{at, Water}}, {1, 1, 1, 1, 1, 1}},
      {"water below ice", {{at, Water}, {above, Ice}}, {2, 2, 2, 2, 2, 2}},
      {"water at stone and glass",
       {{at, Water}, {above, Stone}, {beside, Glass}},
       {2, 3, 2, 3, 3, 3}},
      {"a mesh hides nothing", {{at, Stone}, {above, Slab}}, {2, 1, 1, 1, 1, 1}},
      {"no chunk there but for tops",
       {{{0, 0, 0}, Stone}, {{3, 15, 15}, Stone}},
       {2, 1, 2, 1, 1, 1}},
      {"the next chunk", {{{15, 5, 5}, Stone}, {{16, 5, 5}, Stone}}, {1, 1, 0, 1, 1, 1}},
      {"no such block", {{at, 7}, {above, Stone}}, {1, 1, 1, 1, 1, 1}},
  };
  for (const Case& test : cases) Check(*chunk, test);
}

TEST_F(GreedyMeshes, EqualFacesMergeAndWaterHasNoBottom) {
  // A merged face is a rectangle. The three stones around a corner form an L seen from above,
  // which takes two faces, while their right sides lie in one plane and need one. Compared with
  // the regular creator, water lacks its bottom face, and clear blocks add no faces.
  const Case cases[] = {
      {"two are one", {{at, Stone}, {beside, Stone}}, {1, 1, 1, 1, 1, 1}},
      {"two kinds", {{at, Stone}, {beside, Glass}}, {2, 2, 2, 1, 2, 2}},
      {"both sides of a border", {{at, Glass}, {beside, Leaves}}, {2, 2, 2, 2, 2, 2}},
      {"around a corner", {{at, Stone}, {beside, Stone}, {{6, 5, 6}, Stone}}, {2, 2, 1, 2, 2, 1}},
      {"falling water", {{at, Water}, {beside, Water}}, {1, 0, 1, 1, 1, 1}},
      {"water below ice", {{at, Water}, {above, Ice}}, {2, 1, 2, 2, 2, 2}},
      {"clear ones don't show", {{at, Clear}, {above, Stone}}, {1, 1, 1, 1, 1, 1}},
  };
  for (const Case& test : cases) Check(*chunk, test);
}

TEST_F(GreedyMeshes, FarLandDrawsTheSideFacesOfGroundButNotOfWater) {
  // This chunk has no neighbours. The regular rule would leave out its sides, but far land needs
  // them.
  ChunkCells land({0, 0, 0}, 16);
  auto sides = [&](int block) {
    std::ranges::fill(land.VoxelData, std::uint16_t(block));
    auto& model = engine::CreateObject("far land").Add<engine::Model>();
    object->Get<CommonMeshCreator>()->GenerateLook(land, model, CommonMeshCreator::Detail::Coarse);
    // Side faces are those with a level normal. Each side of solid stone merges into one face of
    // four vertices.
    return std::ranges::count(model.mesh->vertices, 0.0f,
                              [](const Vertex& vertex) { return vertex.normal.y; }) /
           4;
  };
  EXPECT_EQ(sides(Stone), 4);
  EXPECT_EQ(sides(Water), 0);
}

TEST_F(Meshes, AFaceHasThePositionAndTileOfItsBlock) {
  chunk->SetVoxel(at, 40, false, 0);
  // The uv is moved inwards by 2% of a tile, which keeps neighbouring tiles from bleeding in.
  const float pad = 0.02f / 32;
  auto up = Face({0, 1, 0});
  // Faces extend 0.0001 beyond the cell within their own plane, but not along their normal.
  EXPECT_EQ(up[0].position, vec3(5 - 0.5001f, 5.5f, 5 + 0.5001f));
  EXPECT_EQ(up[2].position, vec3(5 + 0.5001f, 5.5f, 5 - 0.5001f));
  // The upper side uses tile (0, 5), which spans 0 to 1 and 5 to 6. Corner 0 gets (0, 6) and
  // corner 2 the opposite (1, 5), both moved inwards.
  EXPECT_EQ(up[0].uv, Tile(0, 6) + vec2(pad, -pad));
  EXPECT_EQ(up[2].uv, Tile(1, 5) + vec2(-pad, pad));
  auto front = Face({0, 0, -1});  // the texture isn't mirrored
  EXPECT_EQ(front[0].position, vec3(5 - 0.5001f, 5 + 0.5001f, 4.5f));
  EXPECT_EQ(front[0].uv, Tile(5, 6) + vec2(pad, -pad));

  // After half a turn, the top is turned around, the right side shows the left tile (3, 5), and
  // the back shows the front tile (4, 5).
  chunk->SetRotation(5, 5, 5, 2);
  EXPECT_EQ(Face({0, 1, 0})[2].uv, up[0].uv);
  EXPECT_EQ(Face({1, 0, 0})[3].uv, Tile(3, 5) + pad);
  EXPECT_EQ(Face({0, 0, -1})[3].uv, Tile(4, 5) + pad);
  chunk->SetRotation(5, 5, 5, 1);
  EXPECT_EQ(Face({-1, 0, 0})[3].uv, Tile(5, 5) + pad) << "the back looks left";
}

TEST_F(Meshes, AllTrianglesFaceOutwards) {
  chunk->SetVoxel(at, Stone, false, 0);
  const engine::Mesh& mesh = Generate();
  const auto& corners = mesh.triangles.at(0);
  // Six faces of two triangles with three corners each.
  ASSERT_EQ(corners.size(), 36u);
  for (std::size_t i = 0; i < corners.size(); i += 3) {
    auto position = [&](int corner) { return mesh.vertices[corners[i + corner]].position; };
    // The order of the corners decides the sign of the cross product. For a unit face its length
    // is about 1, so the product with the normal is near 1, or near -1 if the triangle is turned
    // around.
    vec3 outward = glm::cross(position(1) - position(0), position(2) - position(0));
    EXPECT_GT(glm::dot(outward, mesh.vertices[corners[i]].normal), 0.9f);
  }
}

/// Maps sample points on the faces of cells to the tile, and the quarter of it, that is drawn
/// there.
std::map<std::string, std::string> Picture(const engine::Mesh& mesh) {
  std::map<std::string, std::string> picture;
  for (std::size_t i = 0; i < mesh.vertices.size(); i += 4) {
    const Vertex* corner = &mesh.vertices[i];
    const vec3 across = corner[1].position - corner[0].position;
    const vec3 along = corner[3].position - corner[0].position;
    // The size in cells, without the slight enlargement. A merged face can be up to 16 cells wide.
    const float wide = std::round(glm::length(across)), high = std::round(glm::length(along));
    // Steps of a half starting at a quarter give four samples per cell, so merged and single faces
    // are sampled at the same points.
    for (float x = 0.25f; x < wide; x += 0.5f)
      for (float y = 0.25f; y < high; y += 0.5f) {
        const vec3 position = corner[0].position + across * (x / wide) + along * (y / high);
        const vec2 uv = (corner[0].uv + (corner[1].uv - corner[0].uv) * (x / wide) +
                         (corner[3].uv - corner[0].uv) * (y / high)) *
                        32.0f;
        // Merged faces store their tile in uv2 and repeat it.
        const vec2 tile = corner->uv2 == vec2(0) ? glm::floor(uv) : glm::round(corner->uv2 * 32.0f);
        const vec2 quarter = glm::floor(glm::fract(uv) * 2.0f);
        // Samples lie on multiples of a quarter, give or take the tiny enlargement of faces.
        // Adding 0.25 before rounding down keeps such a deviation from changing the key.
        const vec3 at = glm::floor(position * 4.0f + 0.25f);
        // The normal is part of the key because two blocks can both draw a face at their common
        // border.
        picture[engine::Join(at.x, " ", at.y, " ", at.z, " ", corner->normal.x, corner->normal.y,
                             corner->normal.z)] =
            engine::Join(tile.x, " ", tile.y, " at ", quarter.x, " ", quarter.y);
      }
  }
  return picture;
}

TEST_F(Meshes, BothMeshCreatorsDrawTheSamePicture) {
  // Air is listed twice to leave more faces open. Water and clear blocks are missing because the
  // two creators treat them differently.
  const int blocks[] = {0, 0, 1, Stone, Glass, Leaves, 40};
  // Each kind of block gets a tile of its own. Tile (0, 0) must stay unused, since `Picture` takes
  // a uv2 of zero to mean that a face isn't merged.
  float tile = 1;
  for (int id : blocks)
    if (id != 40) Engine::GetVoxelType(id).VTexture = {{tile++, 1}};
  std::mt19937 random(7);
  // Blocks change on average every 1, 3 or 9 cells. Longer runs give the greedy creator more to
  // merge.
  for (unsigned runs : {1, 3, 9}) {
    // The right chunk is filled too, so that the faces at the border are compared as well.
    for (Chunk* target : {&*chunk, &*right})
      for (int i = 0, id = 0, rotation = 0; i < int(target->VoxelData.size()); ++i) {
        if (random() % runs == 0) {
          id = blocks[random() % std::size(blocks)];
          rotation = int(random() % 4);
        }
        target->SetVoxelSimple(i, std::uint16_t(id));
        target->SetRotation(i, std::uint8_t(rotation));
      }
    auto single = Picture(Generate());
    auto& greedy = object->Add(*engine::Type::Find("GreedyMeshCreator"));
    auto* creator = engine::As<IMeshCreator>(&greedy);
    // This creator is added by hand beside the one of the world, so it has to be set up here
    // before it can generate.
    creator->Init();
    creator->InitSubmeshArrays({}, *chunk);
    creator->Generate(*chunk, false);
    EXPECT_EQ(Picture(*chunk->Owner().Get<engine::Model>()->mesh), single);
    engine::Destroy(&greedy);
  }
}

TEST_F(GreedyMeshes, AFloorMergesIntoOneFaceThatRepeatsItsTile) {
  for (int x = 0; x < 16; ++x)
    for (int z = 0; z < 16; ++z) chunk->SetVoxel(x, 3, z, 40, false, 0);
  auto top = Face({0, 1, 0});
  EXPECT_LT(glm::distance(top[0].position, {-0.5f, 3.5f, -0.5f}), 0.001f);
  EXPECT_LT(glm::distance(top[2].position, {15.5f, 3.5f, 15.5f}), 0.001f);
  const float pad = 0.02f / 32;
  EXPECT_EQ(top[0].uv, Tile(0, 5) + pad);
  // The uv runs on for 16 tiles from (0, 5) to (16, 21). uv2 tells the shader which tile to
  // repeat.
  EXPECT_EQ(top[2].uv, Tile(16, 21) - pad);
  EXPECT_EQ(top[2].uv2, Tile(0, 5));
}

TEST_F(GreedyMeshes, MaterialsThatUseTheTilesetGetAShaderThatRepeatsTiles) {
  auto sheet = std::make_shared<engine::Material>(), wood = std::make_shared<engine::Material>();
  sheet->name = "Sheet with holes";
  Engine::MeshCreator->InitSubmeshArrays(std::vector{wood, sheet}, *chunk);
  // Block 5 uses the second material. The first one has no faces, so the model ends up with one
  // material.
  Engine::GetVoxelType(Stone).VSubmeshIndex = 1;
  chunk->SetVoxel(at, Stone, false, 0);
  // Another world may bring another tileset.
  sheet->texture = std::make_shared<engine::Texture>(1, 1);
  Generate();
  const auto& materials = chunk->Owner().Get<engine::Model>()->materials;
  ASSERT_EQ(materials.size(), 1u);
  EXPECT_EQ(materials[0]->shader, "lit-tiles");
  EXPECT_EQ(materials[0]->texture, sheet->texture);
  // The shader is changed on a copy, as the original material may be used elsewhere.
  EXPECT_EQ(sheet->shader, "lit");
}

struct TileDrawing : DrawingTest {};

TEST_F(TileDrawing, TheShaderRepeatsOneTileAcrossAFace) {
  // Each tile is two pixels wide. The tile that is drawn is red and green, and the others are blue.
  auto sheet = std::make_shared<engine::Texture>(64, 64, engine::Pixel{0, 0, 255, 255});
  // Tile (10, 5) covers the pixels 20 to 21 and 10 to 11.
  for (int y : {10, 11}) {
    sheet->Set(20, y, {255, 0, 0, 255});
    sheet->Set(21, y, {0, 255, 0, 255});
  }
  auto mesh = std::make_shared<engine::Mesh>();
  const vec2 tile = vec2(10, 5) / 32.0f;
  // The wall is 4 wide and its uv spans four tiles, so without repetition the blue tiles beside it
  // would appear.
  mesh->AddQuad({-2, -2, 1}, {-2, 2, 1}, {2, 2, 1}, {2, -2, 1}, tile, tile + 4 / 32.0f);
  for (Vertex& vertex : mesh->vertices) vertex.uv2 = tile;
  // The vertices were edited directly, which the mesh has to be told.
  mesh->Changed();
  auto& model = engine::CreateObject("wall").Add<engine::Model>();
  model.mesh = mesh;
  camera->orthographicSize = 2;
  auto material = std::make_shared<engine::Material>();
  material->shader = "lit-tiles";
  material->texture = sheet;
  model.materials = {material};
  auto picture = Picture();
  std::string colors;
  // Each of the four repetitions is 16 pixels wide, half red and half green, so there is one
  // sample in the middle of each half.
  for (int x = 4; x < 64; x += 8) {
    engine::Pixel p = picture->Get(x, 30);
    colors += p.r > p.g && p.r > p.b ? 'r' : p.g > p.b ? 'g' : 'b';
  }
  EXPECT_EQ(colors, "rgrgrgrg");
}

TEST_F(Meshes, ACustomMeshIsRotatedAndMovedToItsCell) {
  slab_->vertices[0].position = {0, 0, 1};
  Engine::GetVoxelType(Slab).moveUvsByVTexture = true;
  Engine::GetVoxelType(Slab).VTexture = {{3, 4}};
  // Where the corner at (0, 0, 1) goes with each quarter turn: forward, right, back, left.
  const vec3 turned[] = {{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}};
  for (std::uint8_t rotation = 0; rotation < 4; ++rotation) {
    chunk->SetVoxel(at, Slab, false, rotation);
    const engine::Mesh& mesh = Generate();
    ASSERT_EQ(mesh.vertices.size(), 4u);
    EXPECT_EQ(mesh.vertices[0].position, vec3(5) + turned[rotation]);
    EXPECT_EQ(mesh.vertices[0].uv, Tile(3, 4));
  }
  for (Direction face : Faces) chunk->SetVoxel(at.GetAdjacentIndex(face), Stone, false, 0);
  // The slab is left out when solid blocks surround it. The six stones keep all their faces, as a
  // custom mesh hides nothing.
  EXPECT_EQ(Generate().vertices.size(), 6u * 6 * 4) << "it is walled in";
}

TEST_F(Meshes, ALargeCustomMeshGetsAnObjectOfItsOwn) {
  engine::Resources::MountContent();
  chunk->SetVoxel(at, Slab, false, 1);
  // 200 vertices is the most that is still merged into the chunk's mesh.
  slab_->vertices.resize(200);
  EXPECT_EQ(Generate().vertices.size(), 200u);
  slab_->vertices.resize(201);
  // The second pass shows that generating again doesn't leave the previous object behind.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(Generate().vertices.size(), 0u);
    ASSERT_EQ(chunk->Owner().ChildCount(), 1);
  }
  engine::Object& object = chunk->Owner().Child(0);
  EXPECT_EQ(object.Name(), "custom mesh slab");
  EXPECT_EQ(object.Position(), vec3(5));
  // Rotation 1 turns forward to the right.
  EXPECT_NEAR(object.Forward().x, 1, 1e-5f);
}

TEST_F(Meshes, AMissingCustomMeshIsLogged) {
  Engine::GetVoxelType(Slab).VMesh = nullptr;
  chunk->SetVoxel(at, Slab, false, 0);
  chunk->SetVoxel(beside, Stone, false, 0);
  // These are the six faces of the stone. The slab without a mesh adds nothing, and doesn't hide
  // the stone's left side.
  EXPECT_EQ(Generate().vertices.size(), 24u);
  EXPECT_NE(log.find("Dunmarl: The voxel id 31 uses a custom mesh, but no mesh has been assigned!"),
            log.npos);
}

TEST_F(Meshes, OnlyBlocksThatArentBoxesNeedAMeshCollider) {
  auto hit = [&](vec3 from, vec3 direction) {
    auto hit = engine::Physics::Ray(from, direction, 20,
                                    {engine::Layer::Everything, engine::Triggers::Ignored});
    // A miss gives -1 on each axis, which no expected hit uses.
    return hit ? hit->point : vec3(-1);
  };
  auto& shapes = *chunk->Owner().Get<engine::MeshCollider>();
  const vec3 over{5.1f, 9, 5.2f}, under{5.1f, 1, 5.2f}, down = -engine::Up;
  chunk->SetVoxel(at, Slab, false, 0);
  Generate();
  EXPECT_FALSE(shapes.mesh);
  // The cell starts at y = 4.5, and its collider is 0.5 high.
  EXPECT_EQ(hit(over, down).y, 5) << "half a cell high";

  chunk->SetVoxel(at, 33, false, 0);  // a fence, whose collider is higher than its cell
  Generate();
  // 4.5 + 1.5 = 6. The level rays below run at y = 5.9, between the top of the cell at 5.5 and
  // that of the fence, so they hit the part that stands out.
  EXPECT_EQ(hit(over, down).y, 6);
  EXPECT_EQ(hit(under, engine::Up).y, 4.5f);
  EXPECT_EQ(hit({1, 5.9f, 5.2f}, engine::Right).x, 4.5f);
  EXPECT_EQ(hit({9, 5.9f, 5.2f}, -engine::Right).x, 5.5f);
  EXPECT_EQ(hit({5.1f, 5.9f, 9}, -engine::Forward).z, 5.5f);
  auto before = shapes.mesh;
  chunk->SetVoxel(beside, Stone, false, 0);
  Generate();
  // Compares pointers, so building an equal mesh anew would fail as well.
  EXPECT_EQ(shapes.mesh, before) << "nothing changed for it";

  chunk->SetVoxel(at, 32, false, 0);
  Generate();
  // The flat slab lies in the middle of the cell and is used as the collider itself.
  EXPECT_EQ(hit(over, down).y, 5);
  EXPECT_EQ(hit(under, engine::Up).y, -1) << "solid from above alone";
  chunk->SetVoxel(at, 0, false, 0);
  Generate();
  EXPECT_FALSE(shapes.mesh);
}

TEST_F(Meshes, ABlueprintCellLooksLikeTheBlockThatBelongsThere) {
  // The cell at x = 4 shows a slab, and the others show cubes.
  for (int x : {4, 5, 7}) chunk->SetVoxel(x, 5, 5, 1118, false, 0);
  std::map<float, int> facesOfTile;
  for (const Vertex& vertex : Generate().vertices) {
    // The slab's own uv reaches 1, which would be tile 32, so those corners are skipped below.
    float tile = std::floor(vertex.uv.x * 32);
    if (vertex.position.x > 4.49f && tile < 32) ++facesOfTile[tile];
  }
  // Six faces of four vertices. A cube at x = 4 would have hidden the left one.
  EXPECT_EQ(facesOfTile[5], 24) << "the slab hides nothing of it";
  EXPECT_EQ(facesOfTile[7], 24);
}

}  // namespace
