/*
 * Packs a draft into a mailto link and hands it to SDL, which opens it in the desktop's mail
 * program. Success means only that the link was opened, not that anything was sent.
 */
#include "engine/email.h"

#include <SDL2/SDL_error.h>
#include <SDL2/SDL_misc.h>

#include <cctype>

#include "engine/core/log.h"

namespace engine {

namespace {
/// Percent-encodes a text for a URL.
std::string UrlEncoded(const std::string& text) {
  std::string result;
  for (const char c : text) {
    // isalnum is undefined for negative values, which a plain char can hold.
    const auto byte = static_cast<unsigned char>(c);
    if (std::isalnum(byte) || c == '.' || c == '-' || c == '_') {
      result += c;
    } else {
      result += '%';
      // Byte 195 gives 12 and 3, so "%C3".
      for (const int digit : {byte / 16, byte % 16}) result += "0123456789ABCDEF"[digit];
    }
  }
  return result;
}
}  // namespace

bool ComposeEmail(const std::string& address, const std::string& subject, const std::string& text) {
  const std::string link =
      "mailto:" + address + "?subject=" + UrlEncoded(subject) + "&body=" + UrlEncoded(text);
  if (SDL_OpenURL(link.c_str()) == 0) return true;
  Log::Error("No email to ", address, " can be written: ", SDL_GetError());
  return false;
}

}  // namespace engine
