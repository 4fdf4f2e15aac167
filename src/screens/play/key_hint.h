#pragma once

/// Explains keys in a toast for some seconds. `key` is the text's translation key. Does nothing
/// while the player uses the touch screen.
void ShowKeyHint(const char* key, const char* english);
/// Hides the latest hint when its keys don't apply any more: the player has got off.
void HideKeyHint();
