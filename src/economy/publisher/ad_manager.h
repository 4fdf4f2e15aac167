#pragma once

#include <string_view>

/// Asks the phone's native side for ads. Each call returns false if no ad was shown.
struct ADManager {
  /// Shows a full-screen ad, using the native request specific to the current app store. Returns
  /// false if no ad was shown.
  static bool ShowBlackAd();
  /// Shows a full-screen ad, using the one native request that all app stores share. Returns false
  /// if no ad was shown.
  static bool ShowWhiteAd();
  /// Shows the publisher's "treasure box" ad format. Returns false if no ad was shown.
  static bool ShowBox();
};

/// The app store that the game was packaged for, as the phone's native side reports it.
struct AutoAdSettings {
  enum Platform { VIVO, OPPO, HuaWei, XiaoMi, RongYao, HongMeng };
  static inline Platform platform = VIVO;
  /// Receives a native message and sets `platform`: "SetPlatform Xm", "SetPlatform Vivo",
  /// "SetPlatform Oppo" or "SetPlatform Hw". Other messages are ignored.
  static void Receiver(std::string_view message);
};
