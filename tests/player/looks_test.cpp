// Tests of skins and of the figures that wear them.
#include "engine/graphics/renderer.h"
#include "engine/store/store.h"
#include "player/looks/player_graphic.h"
#include "player/looks/skin_manager.h"
#include "tests/framework/services.h"

namespace {
using namespace engine;

/// Makes a skin texture whose red and green values are the pixel's x and y.
std::shared_ptr<Texture> Map(const std::string& name) {
  // Each pixel carries its own coordinates, which fit into a byte because they end at 63. A test
  // can therefore read from a copied pixel where it was taken. The path serves as the name that
  // Worn returns.
  auto texture = std::make_shared<Texture>(64, 64);
  texture->path = name;
  for (int y = 0; y < 64; ++y)
    for (int x = 0; x < 64; ++x)
      texture->Set(x, y, {static_cast<std::uint8_t>(x), static_cast<std::uint8_t>(y), 0, 255});
  return texture;
}

// Makes skins named by their index, such as skin0 and skin1. Init comes after the skins have been
// added, and a test that changes a texture later calls it again.
SkinList& Catalogue(int skins, const std::string& name = "skin") {
  auto& list = CreateObject("catalogue").Add<SkinList>();
  for (int i = 0; i < skins; ++i) list.AddPossibleSkin({0, Map(name + std::to_string(i)), {}});
  list.Init();
  return list;
}

struct Looks : ServicesTest {
  Looks() { Resources::MountContent(); }
  PlayerGraphic& Person(bool isNPC) {
    auto person = Template::FromText(
        R"(<object template="people/person" name="person"> <PlayerGraphic/> </object>)", "person");
    // The flag is set on the template, before the figure is created from it, so it already holds
    // when the figure starts. With false the figure is the player, who puts on the saved clothes.
    person->Get<PlayerGraphic>()->isNPC = isNPC;
    return *Instantiate(*person).Get<PlayerGraphic>();
  }
  /// The name of the skin on an object's renderer.
  static std::string Worn(const Ref<Object>& part, int slot = 0) {
    return part->Get<Renderer>()->materials.at(slot)->texture->path;
  }
};

TEST_F(Looks, ClothesIconsAreCutFromTheSkinTexture) {
  SkinList& skins = Catalogue(2);
  // A single transparent pixel at this place decides that the skin has no skirt. Skin 0 keeps the
  // pixel and serves as the example with a skirt at the end of the test.
  skins.possibleSkins[1].texture->Set(51, 4, {0, 0, 0, 0});  // the second skin has no skirt
  skins.Init();
  EXPECT_EQ(skins.getSprite(BodyPart::Head, 0)->rectangle, vec4(8, 48, 8, 8));

  struct Case {
    BodyPart part;
    vec2 size;
    // The number of fully transparent pixels in the icon. Of the 16 x 12 pixels of the body icon,
    // 22 are empty and 170 show cloth.
    int holes;
    std::vector<std::pair<vec2, vec2>>
        from;  // pixels of the icon, and the skin's pixels that they show
  };
  for (const Case& expected :
       {Case{BodyPart::Body,
             {16, 12},
             22,
             {{{5, 3}, {21, 35}}, {{1, 2}, {45, 34}}, {{14, 9}, {38, 9}}}},
        Case{BodyPart::Legs,
             {8, 13},
             20,
             {{{1, 2}, {5, 34}}, {{6, 11}, {22, 11}}, {{2, 12}, {22, 32}}}}}) {
    auto icon = skins.getSprite(expected.part, 1);
    EXPECT_EQ(icon->Size(), expected.size);
    EXPECT_EQ(icon->pivot, vec2(0));
    auto& pixels = icon->texture->Pixels();
    EXPECT_EQ(std::count_if(pixels.begin(), pixels.end(), [](Pixel p) { return p.a == 0; }),
              expected.holes);
    // The icon is put together from several areas of the skin, and the points check one pixel in
    // each of three. For the body, (5, 3) shows (21, 35), which is an offset of (16, 32), while
    // (14, 9) shows (38, 9), an offset of (24, 0).
    for (auto [at, origin] : expected.from) {
      Pixel pixel = icon->texture->Get(int(at.x), int(at.y));
      EXPECT_EQ(vec2(pixel.r, pixel.g), origin);
    }
  }
  // A skirt makes the icon two pixels wider, 10 instead of 8, so the legs move one column to the
  // right. Pixel (1, 2) shows column 4 of the skin here, but column 5 in the icon without a skirt.
  auto skirt = skins.getSprite(BodyPart::Legs, 0);
  EXPECT_EQ(skirt->Size(), vec2(10, 13));
  const Pixel hem = skirt->texture->Get(9, 7), leg = skirt->texture->Get(1, 2);
  EXPECT_EQ(vec4(hem.r, hem.g, leg.r, leg.g), vec4(55, 0, 4, 34));
}

TEST_F(Looks, EachBodyPartCanWearADifferentSkin) {
  Catalogue(10);
  PlayerGraphic& person = Person(true);
  // With ten skins, 23 wraps around to 3. The figure still remembers the 23 it was given, as the
  // check of GetCurrentCloth shows.
  person.SetBodyPartMaterial(BodyPart::Head, 23);  // after the last skin comes the first again
  person.SetBodyPartMaterial(BodyPart::Body, 4);
  person.SetBodyPartMaterial(BodyPart::Legs, 5);
  EXPECT_EQ(Worn(person.head), "skin3");
  EXPECT_EQ(Worn(person.mainBody), "skin4");
  EXPECT_EQ(Worn(person.leftArm), "skin4");
  // The main body has two materials: slot 0 wears the skin of the body and slot 1 that of the
  // legs.
  EXPECT_EQ(Worn(person.mainBody, 1), "skin5");
  EXPECT_EQ(Worn(person.rightLeg), "skin5");
  EXPECT_EQ(person.GetCurrentCloth(BodyPart::Head), 23);

  person.leftLeg = person.rightLeg = nullptr;  // a mermaid has no legs
  // Without legs the second slot keeps skin5, but the chosen number 7 is remembered all the same.
  person.SetBodyPartMaterial(BodyPart::Legs, 7);
  EXPECT_EQ(Worn(person.mainBody, 1), "skin5");
  EXPECT_EQ(person.GetCurrentCloth(BodyPart::Legs), 7);
}

TEST_F(Looks, HandsTakeTheSkinColourOfTheFace) {
  auto& list = CreateObject("catalogue").Add<SkinList>();
  for (const std::uint8_t light : {200, 100}) {
    auto skin = Map("skin" + std::to_string(light));
    // Marks one pixel of the arm as bare skin by its alpha value. The two skins differ in its
    // colour: (200, 100, 0) and (100, 50, 0).
    skin->Set(44, 32, {light, std::uint8_t(light / 2), 0, SkinList::BareSkinAlpha});
    list.AddPossibleSkin({0, skin, {}});
  }
  list.Init();
  PlayerGraphic& person = Person(true);
  auto hand = [&](int y) {
    return person.rightArm->Get<Renderer>()->materials[0]->texture->Get(44, y);
  };
  person.SetWholeBodyl(0);
  // The body still wears skin 0, so the hand's pixel can only become (100, 50, 0) by taking the
  // colour from the head's skin.
  person.SetBodyPartMaterial(BodyPart::Head, 1);
  EXPECT_EQ(hand(32), Pixel(100, 50, 0, SkinList::BareSkinAlpha));
  EXPECT_EQ(hand(40), Pixel(44, 40, 0, 255)) << "the sleeve stays as it is";
  // Going back to the first head must bring back the first colour, so the recolouring can't have
  // spoilt the skin it started from.
  person.SetBodyPartMaterial(BodyPart::Head, 0);
  EXPECT_EQ(hand(32), Pixel(200, 100, 0, SkinList::BareSkinAlpha));

  for (const char* head : {"skins/doctor", "skins/heads/smile", "skins/heads/glasses"})
    EXPECT_TRUE(
        std::ranges::count(Load<Texture>(head)->Pixels(), SkinList::BareSkinAlpha, &Pixel::a))
        << head;
}

TEST_F(Looks, ThePlayersClothesAreSaved) {
  Catalogue(4);
  PlayerGraphic& player = Person(false);
  EXPECT_EQ(Worn(player.head), "skin0");
  player.SetWholeBodyl(2);
  // The legs are set after the whole body, which would otherwise overwrite them. The two different
  // numbers show later that the parts are stored separately.
  player.SetBodyPartMaterial(BodyPart::Legs, 3);
  player.SaveClothesToPlayerPrefs();
  EXPECT_EQ(Store::GetInt("clothes.legs"), 3);

  Person(true).SetWholeBodyl(1);  // another figure doesn't change the player's clothes
  PlayerGraphic& later = Person(false);
  EXPECT_EQ(Worn(later.mainBody, 0), "skin2");
  EXPECT_EQ(Worn(later.mainBody, 1), "skin3");
}

TEST_F(Looks, ThePlayerCanHaveSkinsThatOthersDontWear) {
  auto one = Template::FromText(
      R"(<object name="a"> <SkinList> <possibleSkins texture="skins/cook"/> </SkinList> </object>)",
      "a");
  auto two = Template::FromText(
      R"(<object name="b"> <SkinList> <possibleSkins texture="skins/panda"/> </SkinList> </object>)",
      "b");
  auto& manager = Add<SkinManager>();
  manager.skinListTemplate = Load<Template>("people/skins");
  // The player's skins are numbered through these lists in order: 0 is the cook and 1 the panda.
  // Other figures find their number 1 in the common list. The templates must be set before Start.
  manager.customPlayerSkinListsTemplate = {one, two};
  Start();
  PlayerGraphic &player = Person(false), &other = Person(true);
  player.SetWholeBodyl(1);
  other.SetWholeBodyl(1);
  EXPECT_EQ(Worn(player.head), "skins/panda");
  EXPECT_EQ(Worn(other.head), manager.skinListInstance()->possibleSkins[1].texture->path);
  // The weights add up to the number of skins, so they average 1.
  EXPECT_EQ(manager.skinListInstance()->sumOfWeights(),
            manager.skinListInstance()->possibleSkins.size());
}

TEST_F(Looks, AFigureCanHoldAnObjectAndSwingItsArm) {
  PlayerGraphic& person = Person(true);
  // The reference turns false when the cup is destroyed, which is how the test sees that UnGrab
  // doesn't just drop it.
  Ref<Object> cup = &CreateObject("cup");
  person.Grab(*cup);
  EXPECT_TRUE(cup->IsInside(*person.holdingPivot));
  Pass(0.5);
  EXPECT_EQ(person.animator()->StateName(), "Carry");
  person.Swing();  // the arm swings while the body keeps its animation
  Pass(0.1);
  // The arm has an animator of its own, so the swing doesn't interrupt the state of the whole
  // figure.
  EXPECT_EQ(person.rightArm->Get<Animator>()->StateName(), "Swing");
  EXPECT_EQ(person.animator()->StateName(), "Carry");
  person.UnGrab();
  EXPECT_FALSE(cup);
  Pass(0.5);
  EXPECT_EQ(person.animator()->StateName(), "Idle");
}

TEST_F(Looks, AllSkinTexturesAreUniqueCompleteAnd64PixelsWide) {
  auto skins = Load<Template>("people/skins")->Get<SkinList>()->possibleSkins;
  std::set<std::string> names;
  for (const Skin& skin : skins) {
    const Texture& texture = *skin.texture;
    EXPECT_TRUE(names.insert(texture.path).second) << texture.path << " is there twice";
    // Stops the test at a wrong size, because the loops below read pixels at fixed positions up to
    // column 55 and row 55.
    ASSERT_EQ(vec2(texture.Width(), texture.Height()), vec2(64)) << texture.path;
    // The areas for the sides of head, body, arms and legs must have no holes.
    for (vec4 area : {vec4(0, 48, 32, 8), {0, 32, 56, 12}, {16, 0, 32, 12}})
      for (int y = 0; y < area.w; ++y)
        for (int x = 0; x < area.z; ++x)
          ASSERT_GE(texture.Get(int(area.x) + x, int(area.y) + y).a, SkinList::BareSkinAlpha)
              << texture.path << " has a hole at " << area.x + x << " " << area.y + y;
  }
  // The expected number has to change together with the list of skins.
  EXPECT_EQ(names.size(), 20u);
}

}  // namespace
