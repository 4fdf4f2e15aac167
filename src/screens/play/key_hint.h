#pragma once

/// Explains keys in a toast for some seconds. `key` is the text's translation key. A player who
/// uses a touch screen isn't told.
void ShowKeyHint(const char* key, const char* english);
