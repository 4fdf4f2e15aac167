#pragma once

#include <string>
#include <string_view>

namespace Common::Utils::Hash {

/// The MD5 digest of a text as 32 hexadecimal digits. It serves as an id and is not secure.
/// Characters beyond ASCII count as "?".
std::string CalculateMD5Hash(std::string_view input);

}  // namespace Common::Utils::Hash
