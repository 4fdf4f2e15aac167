/*
 * Keeps the player's facts in the engine's store under one key, as the XML that Facts writes and
 * SetFacts reads.
 */
#include "chatbot/chatbot_mobile_web.h"

#include "engine/core/log.h"
#include "engine/store/store.h"

void ChatbotMobileWeb::SaveBrain() const { engine::Store::Set(keyUserSettings, Facts()); }

void ChatbotMobileWeb::LoadBrain() {
  const std::string stored = engine::Store::GetText(keyUserSettings);
  if (stored.empty()) return;
  try {
    SetFacts(stored);
  } catch (const std::exception& error) {
    engine::Log::Warning("Brain not loaded: ", error.what());
  }
}

void ChatbotMobileWeb::ClearBrain() {
  engine::Store::Delete(keyUserSettings);
  myUser.LoadDefaultPredicates();
  // LoadDefaultPredicates leaves the earlier answers in place; BeginTalk drops them.
  BeginTalk();
}
