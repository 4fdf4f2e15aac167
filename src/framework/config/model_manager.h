// The game's configuration.
//
//   int price = Manager::Get<Gameplay::ModelManager>().ticketsSettings->GetFillBlueprintPrice();
//
// The values are the texts in content/setting/, a file for each part of the game. A key that they
// don't mention has the default that its module declares.
#pragma once

#include "framework/config/abstract_model_manager.h"

class WhatsNewModule;
class WorldsSettingsModule;

namespace Common::Managers {

class AdventureQuestModule;
class BlocksUnlockingModule;
class ChatBotSettingsModule;
class ChestSettingsModule;
class ClothesSettingsModule;
class CookingModule;
class CraftingSettings;
class DailyChestSettingsModule;
class DailyRewardsModule;
class DressupModule;
class EngineSettingsModule;
class ExperienceModule;
class FishingModule;
class GlobalBannerModule;
class HospitalModule;
class IOSAppURLModule;
class LevelBasedAdRequirementsModule;
class OfferSettingsModule;
class PauseAdTimerModule;
class PetsSettingsModule;
class ProgressModule;
class RetentionNotificationsTextsModule;
class TicketsModule;
class TimeBasedAdRequirementsModule;
class TimeBasedDidYouKnowModule;
class VideoPackageModule;

class ModelManager : public AbstractModelManager {
 public:
  DESCRIBE(ModelManager, AbstractModelManager)

  RetentionNotificationsTextsModule* retentionNotificationsTexts = nullptr;
  IOSAppURLModule* iOSAppURL = nullptr;
  TimeBasedDidYouKnowModule* timeBasedDidYouKnow = nullptr;
  BlocksUnlockingModule* blocksUnlocking = nullptr;
  ClothesSettingsModule* clothesSetting = nullptr;
  ChatBotSettingsModule* chatbotSettings = nullptr;
  CraftingSettings* craftingSettings = nullptr;
  WorldsSettingsModule* worldsSettings = nullptr;
  PauseAdTimerModule* pauseAdTimer = nullptr;
  FishingModule* fishingSettings = nullptr;
  ChestSettingsModule* chestSettings = nullptr;
  PetsSettingsModule* petSetting = nullptr;
  VideoPackageModule* videoPackage = nullptr;
  DailyChestSettingsModule* dailyChestSettings = nullptr;
  EngineSettingsModule* engineSettings = nullptr;
  OfferSettingsModule* offerPackSettings = nullptr;
  CookingModule* cookingSettings = nullptr;
  DailyRewardsModule* dailyRewardsSettings = nullptr;
  WhatsNewModule* whatsNewSettings = nullptr;
  ProgressModule* progressSettings = nullptr;
  HospitalModule* hospitalSettings = nullptr;
  DressupModule* dressupSettings = nullptr;
  AdventureQuestModule* adventureQuestSettings = nullptr;
  TicketsModule* ticketsSettings = nullptr;
  ExperienceModule* experienceSettings = nullptr;
  LevelBasedAdRequirementsModule* levelBasedAdRequirements = nullptr;
  TimeBasedAdRequirementsModule* timeBasedAdRequirements = nullptr;
  GlobalBannerModule* globalBanner = nullptr;

 protected:
  int modelVersion() const override { return 8; }
  void ConstructModelModules() override;
};

}  // namespace Common::Managers

namespace Gameplay {
using Common::Managers::ModelManager;
}
