#pragma once

/// Fixed flags for the platform and app store. They say Android on every build, also on a desktop.
namespace SymbolsHelper {
inline constexpr bool isAndroid = true, isIOS = false, isEditor = false, isWebGL = false,
                      isIAPEnabled = false, isGPGS = true;
}  // namespace SymbolsHelper
