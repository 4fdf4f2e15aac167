#pragma once

/// What the game was built for. Some of its rules ask.
namespace SymbolsHelper {
inline constexpr bool isAndroid = true, isIOS = false, isEditor = false, isWebGL = false,
                      isIAPEnabled = false, isGPGS = true;
}  // namespace SymbolsHelper
