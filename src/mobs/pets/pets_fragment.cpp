/*
 * Shows friends and kinds of pets as tiles, and puts off the call to the chosen one until the
 * panel closes. Init makes the tiles and enters them in `items_` by name. A click on a friend or
 * an unlocked kind shows its figure, sets `markedTile_` and stores a call in `callOnClose_`, where
 * the latest choice replaces the one before; Destroy makes that call. Statuses are read afresh
 * from PetsList, so the tiles need UpdateFragment after an unlock.
 */
#include "mobs/pets/pets_fragment.h"

#include "economy/free_reward.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/animation/animator.h"
#include "framework/config/model_manager.h"
#include "mobs/pets/pet_manager.h"
#include "mobs/pets_settings_module.h"
#include "player/looks/player_graphic.h"
#include "ports/advertising.h"
#include "ports/crafting.h"
#include "screens/popups/generic_popup_state.h"

REGISTER_COMPONENT(PetItem)
REGISTER_COMPONENT(PetsFragment)

using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Status = PetsList::Pets::Status;

namespace {
class PetsTab : public States::FragmentTab {
 public:
  DESCRIBE(PetsTab, FragmentTab)
  bool Offered(const States::PauseState&) const override {
    return Gameplay::ModelManager::Of<Common::Managers::PetsSettingsModule>().GetPetsEnabled();
  }
};
REGISTER_COMPONENT(PetsTab)

/// Creates the figure of that kind of creature, without its behaviour.
engine::Object& Figure(const std::string& kind) {
  const engine::Object& creature = MobsContainer::GetMobByName(kind)->Prototype();
  // Copying just the child named "figure" leaves out the components on the creature's root. A
  // creature without such a child is copied whole.
  const engine::Object* figure = creature.Find("figure");
  return engine::Instantiate(figure ? *figure : creature);
}

/// A temporary copy of a stored friend, for the pictures in the list.
struct Portrait {
  engine::Ref<engine::Object> body;
  explicit Portrait(const STModule::Record& record)
      : body(engine::Instantiate(record.GetString(STModule::NAME, ""))) {
    person().Recall(record);
  }
  ~Portrait() { engine::DestroyNow(body); }
  HumanMob& person() const { return *body->Get<HumanMob>(); }
  // Detaches the figure first, because the destructor destroys the body together with its
  // children. The figure thus outlives the Portrait and can go to the preview.
  engine::Object& TakeFigure() const {
    engine::Object& figure = body->GetInChildren<PlayerGraphic>(engine::Search::All)->Owner();
    figure.SetParent(nullptr);
    return figure;
  }
};
}  // namespace

void PetItem::Revalidate(const PetsList::Pets& pet) {
  const bool hidden = pet.status == Status::HIDDEN;
  petImage->sprite = MobsContainer::GetMobSprite(pet.KindName());
  petImage->color = hidden ? outline : engine::Color(1);
  // The list shows the outlines of hidden pets, except of those that don't live in the wild.
  petImage->Owner().SetActive(!hidden || !pet.pet->hatched);
  petName->text = hidden ? "???" : PetsList::TitleOf(pet.KindName());
  speciality->sprite =
      pet.pet->speciality() == Pettable::Speciality::MOUNTABLE
          ? mountable
          : CraftingCatalogue::get().GetResourceImage(static_cast<int>(pet.pet->searchingForVoxel));
  speciality->Owner().SetActive(!hidden);
  unknown->SetActive(hidden);
  locked->SetActive(pet.status == Status::LOCKED);
  // The count stays blank without ads, since OfferVideo then gives a locked pet without a video.
  numberOfAdsNeeded->text =
      Advertising::get().IsThere() ? std::to_string(pet.videosNeeded) : std::string();
}

void PetItem::ShowFriend(const HumanMob& person) {
  petImage->sprite = PetsList::FaceOf(person);
  petName->text = person.Name();
  speciality->Owner().SetActive(false);
}

void PetsFragment::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  Fragment::Init(std::move(parameter));
  auto& manager = Manager::Get<PetManager>();
  for (const auto& record : manager.Friends()) AddFriend(record);
  for (const auto& pet : PetsList::All()) {
    const std::string& kind = pet.KindName();
    AddTile(kind).Get<engine::Button>()->clicked.Add(*this, [this, kind] { Choose(kind); });
  }
  // ShowKind, unlike Choose, stores no call, so closing the panel without a click calls nobody.
  // The loop above must have filled `items_` before this lookup.
  if (const std::string kind = manager.ChosenKind(); items_.contains(kind)) ShowKind(kind);
  UpdateFragment();
}

engine::Object& PetsFragment::AddTile(const std::string& name) {
  engine::Object& tile = engine::Instantiate(petsElementTemplate->Owner(), petsScrollParent);
  tile.SetName(name);
  tile.SetActive(true);
  items_[name] = *tile.Get<PetItem>();
  return tile;
}

void PetsFragment::AddFriend(const STModule::Record& record) {
  const int id = PetRecords::IdOf(record);
  const std::string name = engine::Join("friend", id);
  engine::Object& tile = AddTile(name);
  tile.Get<PetItem>()->ShowFriend(Portrait(record).person());
  // The handler keeps its own copy of the record and builds a new Portrait at each click, because
  // TakeFigure takes the figure out of the old one.
  tile.Get<engine::Button>()->clicked.Add(*this, [this, id, name, record] {
    const Portrait portrait(record);
    Show(name, portrait.person().Name(), portrait.TakeFigure());
    callOnClose_ = [id] { Manager::Get<PetManager>().CallFriend(id); };
    Mark();
  });
}

void PetsFragment::UpdateFragment() {
  // Init must have made a tile for each kind by now: for an unknown key, `[]` would insert an
  // empty reference.
  for (const auto& pet : PetsList::All()) items_[pet.KindName()]->Revalidate(pet);
  Mark();
}

// Repaints all the tiles, which also clears the former mark. The template isn't in `items_` and is
// never marked itself, so its colour serves as the plain one.
void PetsFragment::Mark() {
  const engine::Color plain = petsElementTemplate->Owner().Get<engine::Image>()->color;
  for (const auto& [name, item] : items_)
    item->Owner().Get<engine::Image>()->color = name == markedTile_ ? chosenColor : plain;
}

// Only notes which tile is marked. The colours change when the caller runs Mark, directly or
// through UpdateFragment.
void PetsFragment::Show(const std::string& tile, const std::string& title, engine::Object& figure) {
  markedTile_ = tile;
  chosenName->text = title;
  nobody->SetActive(false);
  figure.SetLocalAngles({0, preview->turn, 0});
  for (auto* animator : figure.GetAllInChildren<engine::Animator>())
    animator->unscaled = true;  // the menu pauses the game's clock
  preview->Show(figure);
}

void PetsFragment::ShowKind(const std::string& kind) {
  Show(kind, PetsList::TitleOf(kind), Figure(kind));
}

// Expects a kind from PetsList::All(). If the pet is hidden or locked, the mark, the preview and
// the stored call stay as they were, and only a popup opens.
void PetsFragment::Choose(const std::string& kind) {
  const auto pets = PetsList::All();
  const auto pet = std::ranges::find(pets, kind, &PetsList::Pets::KindName);
  if (pet->status == Status::UNLOCKED) {
    ShowKind(kind);
    callOnClose_ = [kind] { Manager::Get<PetManager>().Call(kind); };
    Mark();
  } else if (pet->status == Status::HIDDEN) {
    using Popup = States::GenericPopupStateStartParameter;
    auto hint = std::make_shared<Popup>();
    hint->configureMessage =
        Popup::Text("pets.popup.hidden.message",
                    "You have to find and tame this pet in the game if you want to use him as your "
                    "pet!");
    hint->configureLeftButton = Popup::NoButton();
    hint->configureRightButton = Popup::Button("pets.popup.button.ok", "OK");
    Manager::Get<StateMachineManager>().PushState<States::GenericPopupState>(hint);
  } else {
    OfferVideo(*pet);
  }
}

void PetsFragment::ChooseByDefault() {
  const auto pets = PetsList::All();
  if (!pets.empty()) Choose(markedTile_.empty() ? pets.front().KindName() : markedTile_);
}

void PetsFragment::OfferVideo(const PetsList::Pets& pet) {
  auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  offer->voxelSpritesToUnlock = {MobsContainer::GetMobSprite(pet.KindName())};
  offer->reason = Common::Managers::StatsManager::AdReason::PELLMOR_PETS;
  const bool hasVideos = Advertising::get().IsThere();
  offer->translationKey = hasVideos ? "pets.popup.locked.message" : "pets.popup.free.message";
  offer->description =
      hasVideos ? "Watch {0} more ads to unlock this pet!" : "Shall this pet come along?";
  offer->numberOfAdsNeeded = pet.videosNeeded;
  // The panel may be gone when the popup reports back, so it is held by a Ref and checked. The
  // unlock comes before that check and counts even without the panel. `hasVideos` is copied, so
  // the reward matches the offer that the player saw.
  offer->onSuccess = [panel = engine::Ref(*this), kind = pet.KindName(), hasVideos](bool granted) {
    // Videos unlock the pets in their order. Without videos, the player gets the one he pressed.
    const bool isGiven = granted && FreeReward::Give("Pet", [&] {
                           hasVideos ? PetsList::OnVideoWatched() : PetsList::Unlock(kind);
                         });
    if (!panel) return;
    panel->UpdateFragment();
    // Choose reads the list again, finds the pet unlocked now, and selects it as a click would.
    if (isGiven && !hasVideos) panel->Choose(kind);
  };
  Manager::Get<StateMachineManager>().PushState<States::WatchXAdsPopUpState>(offer);
}

void PetsFragment::Destroy() {
  // Emptying the member before the call ensures that a second Destroy can't call the pet again.
  if (const auto call = std::exchange(callOnClose_, nullptr)) call();
}
