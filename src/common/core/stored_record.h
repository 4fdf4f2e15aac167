// Records that are kept between runs. Each is a JSON text under its own key of the store.
//
//   StoredRecord<std::vector<Skin>> skins{"player.skins"};   // one for the game
//   WorldRecord<Pets> pets{"pets"};                          // one for each world: world_record.h
//
//   pets->names.push_back("Rex");   // read at the first access, and again in another world
//   pets.Save();                    // on disk when the store is next written, or the world saved
//   pets.SaveNow();                 // on disk when it returns; false if writing has failed
//
// Without a stored text, the record is a default T. A damaged text is backed up under a second key.
// To read what is stored, make another record with the same key.
#pragma once

#include "common/core/json.h"
#include "engine/store/store.h"

namespace Common::Utils {

/// Logs why a record can't be read. Returns the key for a backup of its text, which the next save
/// would otherwise overwrite.
std::string KeyForDamaged(const std::string& key, const std::string& why);

/// The storage of records that belong to the whole game. WorldRecord has a storage of its own.
struct GameRecords {
  static std::string Read(const std::string& key) { return engine::Store::GetText(key); }
  static void Write(const std::string& key, std::string text) {
    engine::Store::Set(key, std::move(text));
  }
  static bool Flush() { return engine::Store::Flush(); }
  /// A counter that changes whenever the store is opened or closed, so that cached records are read
  /// again.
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
  /// Replaces the record and saves it, without reading the stored one.
  void Save(T value) {
    generation_ = Home::Generation();
    value_ = std::move(value);
    Save();
  }
  /// The JSON text that Save would store.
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
  /// Home::Generation() when the record was last read or replaced; -1 before that.
  mutable int generation_ = -1;
};

}  // namespace Common::Utils
