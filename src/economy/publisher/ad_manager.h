#pragma once

#include <string_view>

/// Asks the publisher for what is shown between screens. False: nothing was shown.
struct ADManager {
  /// A whole page, of the kind that the phone's shop wants.
  static bool ShowBlackAd();
  /// A whole page, the same in all shops.
  static bool ShowWhiteAd();
  /// A box of offers.
  static bool ShowBox();
};

/// For which shop the game was packed. The phone's side tells.
struct AutoAdSettings {
  enum Platform { VIVO, OPPO, HuaWei, XiaoMi, RongYao, HongMeng };
  static inline Platform platform = VIVO;
  /// "SetPlatform Xm", "SetPlatform Vivo", "SetPlatform Oppo" or "SetPlatform Hw"; others change
  /// nothing.
  static void Receiver(std::string_view message);
};
