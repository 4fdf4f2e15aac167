#include "mobs/pets/pets_fragment.h"

#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/animation/animator.h"
#include "engine/core/utf.h"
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

/// What is seen of the creature, without its mind.
engine::Object& Figure(const MobsContainer::Kind& kind, float turn) {
  const engine::Object* figure = kind->Prototype().Find("figure");
  engine::Object& copy = engine::Instantiate(figure ? *figure : kind->Prototype());
  copy.SetLocalAngles({0, turn, 0});
  return copy;
}
}  // namespace

void PetItem::SetValues(const PetsList::Pets& pet) {
  const std::string& kind = pet.kind->Prototype().Name();
  engine::Object& figure = Figure(pet.kind, picture->turn);
  if (auto* animator = figure.GetInChildren<engine::Animator>()) animator->SetEnabled(false);
  picture->Show(figure);
  const std::string key = "pet.name." + engine::Utf::ToLower(kind);
  petName->translationKey = key;
  petName->defaultText = pet.pet->petName.empty() ? kind : pet.pet->petName;
  petName->ForceRefresh();
  speciality->sprite =
      pet.pet->speciality() == Pettable::Speciality::MOUNTABLE
          ? mountable
          : CraftingCatalogue::get().GetResourceImage(static_cast<int>(pet.pet->searchingForVoxel));
}

void PetItem::Revalidate(const PetsList::Pets& pet) {
  unknown->SetActive(pet.status == Status::HIDDEN);
  locked->SetActive(pet.status == Status::LOCKED);
  numberOfAdsNeeded->text = std::to_string(pet.videosNeeded);
}

void PetsFragment::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  Fragment::Init(std::move(parameter));
  for (const auto& pet : PetsList::All()) {
    const std::string& kind = pet.kind->Prototype().Name();
    engine::Object& tile = engine::Instantiate(petsElementTemplate->Owner(), petsScrollParent);
    tile.SetActive(true);
    tile.Get<engine::Button>()->clicked.Add(*this, [this, kind] { Choose(kind); });
    items_[kind] = *tile.Get<PetItem>();
    items_[kind]->SetValues(pet);
  }
  if (const Pettable* pet = Manager::Get<PetManager>().currentPet()) Show(pet->KindName());
  UpdateFragment();
}

void PetsFragment::UpdateFragment() {
  const engine::Color plain = petsElementTemplate->Owner().Get<engine::Image>()->color;
  for (const auto& pet : PetsList::All()) {
    const std::string& kind = pet.kind->Prototype().Name();
    items_[kind]->Revalidate(pet);
    items_[kind]->Owner().Get<engine::Image>()->color = kind == chosen_ ? chosenColor : plain;
  }
}

void PetsFragment::Show(const std::string& kind) {
  chosen_ = kind;
  preview->Show(Figure(MobsContainer::GetMobByName(kind), preview->turn));
}

void PetsFragment::Choose(const std::string& kind) {
  const auto pets = PetsList::All();
  const auto pet =
      std::ranges::find(pets, kind, [](const auto& one) { return one.kind->Prototype().Name(); });
  auto& screens = Manager::Get<StateMachineManager>();
  if (pet->status == Status::UNLOCKED) {
    Show(kind);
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
    screens.PushState<States::GenericPopupState>(hint);
  } else {
    auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
    offer->reason = Common::Managers::StatsManager::AdReason::PELLMOR_PETS;
    offer->translationKey = "pets.popup.locked.message";
    offer->description = "Watch {0} more ads to unlock this pet!";
    offer->numberOfAdsNeeded = pet->videosNeeded;
    offer->onSuccess = [panel = engine::Ref(*this)](bool granted) {
      if (!granted) return;
      PetsList::OnVideoWatched();
      if (panel) panel->UpdateFragment();
    };
    screens.PushState<States::WatchXAdsPopUpState>(offer);
  }
}

void PetsFragment::Destroy() {
  auto& pets = Manager::Get<PetManager>();
  const Pettable* current = pets.currentPet();
  if (!chosen_.empty() && !(current && current->KindName() == chosen_)) pets.Call(chosen_);
}
