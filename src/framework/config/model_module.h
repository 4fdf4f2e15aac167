// The configuration is made of modules: each declares some keys and answers questions about them.
//
//   class TicketsModule : public ModelModule {
//    public:
//     const Setting<int> GetTicketsForAd{this, "tickets.per.ad", 20};
//   };
//
//   int tickets = module.GetTicketsForAd();    // the configured number, or else 20
//
//   REGISTER_MODULE(TicketsModule)             // in its .cpp: now ModelManager finds it
#pragma once

#include "common/scene/misc.h"
#include "engine/core/event.h"
#include "framework/config/model_description.h"

namespace Common::Managers {

/// The facts about the player that all modules can read.
struct ModelModuleContext {
  /// True if ads are removed, by videos, a purchase or a gift; many modules then lift their limits.
  bool isAdsFree = false;
};

/// Returns an enumerator's name as settings keys spell it, in lower case.
template <engine::DescribedEnum E>
std::string KeyPart(E value) {
  return Utils::Misc::CustomNameToKey(engine::NameOf(value));
}

/// Base of all configuration modules. A module without a manager answers with its defaults.
class ModelModule {
 public:
  ModelModule();
  ModelModule(const ModelModule&) = delete;
  virtual ~ModelModule();

  /// Declares the module's keys with their defaults.
  void FillModelDescription(Model::ModelDescription& description) const {
    description.AddDescriptions(declared_);
  }
  void AssignSettings(const Model::Settings& settings) { settings_ = &settings; }
  void AssignIAPContext(const ModelModuleContext& context) { context_ = &context; }
  const ModelModuleContext& contextIAP() const { return *context_; }

  /// Raises `onModelDownloaded`. Called once in a run, some seconds after the start, when the
  /// configuration is final. All getters work long before.
  virtual void OnModelDownloaded() { onModelDownloaded(); }
  engine::Event<> onModelDownloaded;

 protected:
  /// A member that declares one key. Call it to get the value. T is std::string, int, float or
  /// bool.
  template <class T>
  class Setting {
   public:
    Setting(ModelModule* module, std::string key, T defaultValue)
        : module_(module), key_(std::move(key)) {
      module->Declare(key_, std::move(defaultValue));
    }
    const T& operator()() const { return module_->settings().Get<T>(key_); }

   private:
    const ModelModule* module_;
    const std::string key_;
  };

  /// A Setting for a series of keys that differ only in a number, which replaces "{0}".
  template <class T>
  class SettingSeries {
   public:
    /// Declares the keys for the numbers 0 to `count` - 1. Any other number gives the value
    /// `beyond`.
    SettingSeries(ModelModule* module, std::string_view pattern, int count, const T& defaultValue,
                  T beyond = {})
        : beyond_(std::move(beyond)) {
      auto number = pattern.find("{0}");
      for (int i = 0; i < count; ++i)
        settings_.emplace_back(module, std::string(pattern).replace(number, 3, std::to_string(i)),
                               defaultValue);
    }
    const T& operator()(int i) const {
      return i < 0 || i >= std::ssize(settings_) ? beyond_ : settings_[i]();
    }

   private:
    std::vector<Setting<T>> settings_;
    const T beyond_;
  };

  /// Declares a key whose name is computed. Call it in the module's constructor.
  void Declare(const std::string& key, auto defaultValue) {
    declared_.AddDescription(key, std::move(defaultValue));
  }
  const Model::Settings& settings() const { return *settings_; }

 private:
  static constexpr ModelModuleContext NoContext{};

  Model::ModelDescription declared_{""};
  // The values that the getters read: the declared defaults, until AssignSettings is called.
  const Model::Settings* settings_ = &declared_.GetDefaultSettings();
  const ModelModuleContext* context_ = &NoContext;
};

/// The registry entry of a module class; REGISTER_MODULE adds one.
struct ModelModuleKind {
  std::string name;
  std::unique_ptr<ModelModule> (*make)();

  /// All registered modules, sorted by name.
  static const std::vector<ModelModuleKind>& All();
  static bool Add(ModelModuleKind kind);
};
/// Registers a module class, so that ModelManager creates it. Arguments for its constructor may
/// follow its name.
#define REGISTER_MODULE(Module, ...)                                           \
  [[maybe_unused]] static const bool ENGINE_JOIN(moduleKind, __COUNTER__) =    \
      ::Common::Managers::ModelModuleKind::Add(                                \
          {#Module, []() -> std::unique_ptr<::Common::Managers::ModelModule> { \
             return std::make_unique<Module>(__VA_ARGS__);                     \
           }});

}  // namespace Common::Managers
