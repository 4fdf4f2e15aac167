#include "mobs/pets/pets_fragment.h"

#include "economy/free_reward.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/animation/animator.h"
#include "framework/config/model_manager.h"
#include "mobs/pets/pet_manager.h"
#include "mobs/pets_settings_module.h"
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

/// What is seen of the creature, without its mind. It moves while the world waits.
engine::Object& Figure(const MobsContainer::Kind& kind, float turn) {
  const engine::Object* figure = kind->Prototype().Find("figure");
  engine::Object& copy = engine::Instantiate(figure ? *figure : kind->Prototype());
  copy.SetLocalAngles({0, turn, 0});
  for (auto* animator : copy.GetAllInChildren<engine::Animator>()) animator->unscaled = true;
  return copy;
}
}  // namespace

void PetItem::Revalidate(const PetsList::Pets& pet) {
  const bool hidden = pet.status == Status::HIDDEN;
  petImage->sprite = MobsContainer::GetMobSprite(pet.KindName());
  petImage->color = hidden ? outline : engine::Color(1);
  petImage->Owner().SetActive(!hidden || !pet.pet->hatched);  // not even an outline tells of those
  petName->text = hidden ? "???" : PetsList::TitleOf(pet.KindName());
  speciality->sprite =
      pet.pet->speciality() == Pettable::Speciality::MOUNTABLE
          ? mountable
          : CraftingCatalogue::get().GetResourceImage(static_cast<int>(pet.pet->searchingForVoxel));
  speciality->Owner().SetActive(!hidden);
  unknown->SetActive(hidden);
  locked->SetActive(pet.status == Status::LOCKED);
  numberOfAdsNeeded->text = std::to_string(pet.videosNeeded);
}

void PetsFragment::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  Fragment::Init(std::move(parameter));
  for (const auto& pet : PetsList::All()) {
    const std::string& kind = pet.KindName();
    engine::Object& tile = engine::Instantiate(petsElementTemplate->Owner(), petsScrollParent);
    tile.SetName(kind);
    tile.SetActive(true);
    tile.Get<engine::Button>()->clicked.Add(*this, [this, kind] { Choose(kind); });
    items_[kind] = *tile.Get<PetItem>();
  }
  if (const Pettable* pet = Manager::Get<PetManager>().currentPet()) Show(pet->KindName());
  UpdateFragment();
}

void PetsFragment::UpdateFragment() {
  const engine::Color plain = petsElementTemplate->Owner().Get<engine::Image>()->color;
  for (const auto& pet : PetsList::All()) {
    const std::string& kind = pet.KindName();
    items_[kind]->Revalidate(pet);
    items_[kind]->Owner().Get<engine::Image>()->color = kind == chosen_ ? chosenColor : plain;
  }
}

void PetsFragment::Show(const std::string& kind) {
  chosen_ = kind;
  chosenName->text = PetsList::TitleOf(kind);
  nobody->SetActive(false);
  preview->Show(Figure(MobsContainer::GetMobByName(kind), preview->turn));
}

void PetsFragment::Choose(const std::string& kind) {
  const auto pets = PetsList::All();
  const auto pet = std::ranges::find(pets, kind, &PetsList::Pets::KindName);
  if (pet->status == Status::UNLOCKED) {
    Show(kind);
    comesAlong_ = true;
    UpdateFragment();
  } else if (pet->status == Status::HIDDEN) {
    using Popup = States::GenericPopupStateStartParameter;
    auto hint = std::make_shared<Popup>();
    hint->configureMessage =
        Popup::Text("pets.popup.hidden.message",
                    "You have to find and tame this pet in the game if you want to use him as your "
                    "pet!");
    hint->configureLeftButton = Popup::NoButton();
    hint->configureRightButton = Popup::Button("pets.popup.button.ok", "yes");
    Manager::Get<StateMachineManager>().PushState<States::GenericPopupState>(hint);
  } else {
    OfferVideo(*pet);
  }
}

void PetsFragment::OfferVideo(const PetsList::Pets& pet) {
  auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  offer->voxelSpritesToUnlock = {MobsContainer::GetMobSprite(pet.KindName())};
  offer->reason = Common::Managers::StatsManager::AdReason::PELLMOR_PETS;
  offer->translationKey = "pets.popup.locked.message";
  offer->description = "Watch {0} more ads to unlock this pet!";
  offer->numberOfAdsNeeded = pet.videosNeeded;
  offer->onSuccess = [panel = engine::Ref(*this)](bool granted) {
    if (granted) FreeReward::Give("Pet", PetsList::OnVideoWatched);
    if (panel) panel->UpdateFragment();
  };
  Manager::Get<StateMachineManager>().PushState<States::WatchXAdsPopUpState>(offer);
}

void PetsFragment::Destroy() {
  if (std::exchange(comesAlong_, false)) Manager::Get<PetManager>().Call(chosen_);
}
