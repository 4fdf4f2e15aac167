// Records that outlive the game: each is a JSON text under a key of its own.
//
//   StoredRecord<std::vector<Skin>> skins{"player.skins"};   // one for the game
//   WorldRecord<Pets> pets{"pets"};                          // one for each world: world_record.h
//
//   pets->names.push_back("Rex");   // read when it is first asked for, and anew in another world
//   pets.Save();                    // on disk when the store writes next, or the world is saved
//   pets.SaveNow();                 // on disk when it returns; false if the disk refuses
//
// Without a stored text, the record is as T begins. One that is damaged is kept under a second key.
// To look at what is stored, make another record with the same key.
#pragma once

#include "common/core/json.h"
#include "engine/store/store.h"

namespace Common::Utils {

/// Logs why a text can't be read. Returns the key to keep it under, so that the next save does not
/// end it.
std::string KeyForDamaged(const std::string& key, const std::string& why);

/// Where the records of the game lie. A world's have another home.
struct GameRecords {
  static std::string Read(const std::string& key) { return engine::Store::GetText(key); }
  static void Write(const std::string& key, std::string text) {
    engine::Store::Set(key, std::move(text));
  }
  static bool Flush() { return engine::Store::Flush(); }
  /// Another number once other texts are there.
  static int Generation() { return engine::Store::Generation(); }
};

enum class RecordForm { ManyLines, OneLine };

template <class T, class Home = GameRecords>
class StoredRecord {
 public:
  explicit StoredRecord(std::string key, RecordForm form = RecordForm::ManyLines)
      : key_(std::move(key)), form_(form) {}

  T& operator*() { return Value(); }
  const T& operator*() const { return Value(); }
  T* operator->() { return &Value(); }
  const T* operator->() const { return &Value(); }

  void Save() const { Home::Write(key_, Text()); }
  /// In place of the record, which needn't be read for that.
  void Save(T value) {
    generation_ = Home::Generation();
    value_ = std::move(value);
    Save();
  }
  /// What Save stores.
  std::string Text() const { return Print(Value()); }
  bool SaveNow() const {
    Save();
    return Home::Flush();
  }

 private:
  std::string Print(const T& value) const {
    return form_ == RecordForm::OneLine ? JSONHelper::ToCompactJSON(value)
                                        : JSONHelper::ToJSON(value);
  }
  T& Value() const {
    if (int now = Home::Generation(); std::exchange(generation_, now) != now) value_ = Read();
    return value_;
  }
  T Read() const {
    const std::string text = Home::Read(key_);
    std::string why = "it is no JSON text";
    try {
      if (auto record = JSONHelper::Deserialize<T>(text)) return std::move(*record);
    } catch (const std::exception& error) {
      why = error.what();
    }
    if (!text.empty() && text != "null") Home::Write(KeyForDamaged(key_, why), text);
    return T();
  }

  std::string key_;
  RecordForm form_;
  mutable T value_{};
  mutable int generation_ = -1;  // that it was read in
};

}  // namespace Common::Utils
