#pragma once

/// Tells which platform and store the game was built for.
namespace SymbolsHelper {
inline constexpr bool isAndroid = true, isIOS = false, isEditor = false, isWebGL = false,
                      isIAPEnabled = false, isGPGS = true;
}  // namespace SymbolsHelper
