#pragma once

#include "common/core/port.h"

/// The provider of ads, which screens ask when the ad rules call for one. Without a provider, no ad
/// is ever shown.
struct Advertising : Common::Port<Advertising> {
  virtual ~Advertising() = default;
  /// True if there is a provider that can show ads.
  virtual bool IsThere() { return false; }
  /// Shows the full-screen ad that is due. Returns false if none was shown.
  virtual bool ShowDue() { return false; }
  /// Shows or hides the banner at the top of the screen. Called whenever a screen comes on top.
  virtual void SetBanner(bool /*shown*/) {}
  /// The height in pixels of the banner that is shown now; 0 without one.
  virtual float BannerHeight() { return 0; }
};
