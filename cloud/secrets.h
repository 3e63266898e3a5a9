// Random ids and tokens, and the slow hash that guards passwords.
#pragma once

#include <string>

namespace cloud {

std::string RandomId();                       // 24 letters and digits, impossible to guess
std::string Fingerprint(const std::string&);  // what is stored of a token
std::string Base64(const std::string& bytes);

// With its own salt and cost in it. One pass takes 16 MB and about 50 ms.
std::string HashPassword(const std::string& password, int passes);
// One that no password has; finding that out takes as long.
std::string HashOfNobody(int passes);
bool IsPassword(const std::string& password, const std::string& hash);

}  // namespace cloud
