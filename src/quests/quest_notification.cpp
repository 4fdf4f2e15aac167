/*
 * Fills the play screen's notification with a translated line, a name and a picture: the static
 * Show() packs and queues the content, and SetElement() copies it into the widgets.
 */
#include "quests/quest_notification.h"

#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"

REGISTER_COMPONENT(QuestNotification)

void QuestNotification::Show(const char* translationKey, const char* english, std::string name,
                             std::shared_ptr<engine::Sprite> sprite) {
  auto* notice = engine::FindFirst<QuestNotification>();
  if (!notice) return;
  auto information = std::make_shared<QuestUnlockInfo>();
  information->information =
      Common::Managers::TranslationsManager::GetText(translationKey, english);
  information->timeToHide = 2;
  information->name = std::move(name);
  information->sprite = std::move(sprite);
  // The qualified name is needed because the static Show() of this class hides the inherited one.
  notice->TopNotification::Show(std::move(information));
}

void QuestNotification::SetElement(const ShowInformation& information) {
  auto* news = dynamic_cast<const QuestUnlockInfo*>(&information);
  if (!news) return;
  text->text = news->information;
  name->text = news->name;
  // Without the fallback, the picture of the previous notification would stay.
  image->sprite = news->sprite ? news->sprite : empty;
  Gameplay::Audio::MixersManager::Play("quest_done");
}
