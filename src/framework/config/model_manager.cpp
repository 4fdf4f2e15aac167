#include "framework/config/model_manager.h"

#include "chatbot/chat_bot_settings_module.h"
#include "cooking/cooking_module.h"
#include "crafting/crafting_settings.h"
#include "economy/ads_context.h"
#include "economy/daily_chest_settings_module.h"
#include "economy/daily_rewards_module.h"
#include "economy/global_banner_module.h"
#include "economy/level_based_ad_requirements_module.h"
#include "economy/offer_settings_module.h"
#include "economy/offer_wall_placements_module.h"
#include "economy/pause_ad_timer_module.h"
#include "economy/retention_notifications_texts_module.h"
#include "economy/tickets_module.h"
#include "economy/time_based_ad_requirements_module.h"
#include "economy/video_package_module.h"
#include "framework/config/modules/blocks_unlocking_module.h"
#include "framework/config/modules/ios_app_url_module.h"
#include "framework/config/modules/time_based_did_you_know_module.h"
#include "framework/config/modules/whats_new_module.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "minigames/fishing/fishing_module.h"
#include "minigames/hospital/hospital_module.h"
#include "mobs/pets_settings_module.h"
#include "options/engine_settings_module.h"
#include "player/interactive/chest_settings_module.h"
#include "player/looks/clothes_settings_module.h"
#include "player/looks/dressup_module.h"
#include "player/progress/experience_module.h"
#include "player/progress/progress_module.h"
#include "quests/adventure_quest_module.h"

namespace Common::Managers {

REGISTER_COMPONENT(ModelManager)

void ModelManager::ConstructModelModules() {
  using Context = Gameplay::AdsContext::ContextType;
  auto id = Gameplay::AdsContext::ContextTypeToStringId;
  Add(retentionNotificationsTexts);
  Add(iOSAppURL);
  Add(timeBasedDidYouKnow);
  Add(blocksUnlocking);
  Add(clothesSetting);
  Add(chatbotSettings);
  Add(craftingSettings);
  Add(worldsSettings);
  Add(pauseAdTimer);
  Add(fishingSettings);
  Add(chestSettings);
  Add(petSetting);
  Add(videoPackage);
  Add(dailyChestSettings);
  Add(engineSettings);
  Add(offerPackSettings);
  Add(cookingSettings);
  Add(dailyRewardsSettings, "1,3,4,5,6,7", WrappingMode::Loop);
  Add(whatsNewSettings);
  Add(progressSettings);
  Add(hospitalSettings);
  Add(dressupSettings);
  Add(adventureQuestSettings);
  Add(ticketsSettings);
  Add(experienceSettings);
  Add(levelBasedAdRequirements,
      std::vector{id(Context::TITLE), id(Context::GAMEPLAY), id(Context::COOKING)});
  Add(timeBasedAdRequirements, std::vector{id(Context::PAUSE)});
  Add(globalBanner);
  OfferWallPlacementsModule* offerWallPlacements;  // nobody asks it
  Add(offerWallPlacements, std::vector<std::string>{"Common", "Rewarded", "Title", "Pause",
                                                    "Gameplay", "Getblocks", "Getworldslot"});
}

}  // namespace Common::Managers
