#pragma once

#include <string>
#include <string_view>

/// The regular expressions of the link recognizer, in ICU's syntax.
namespace KIVO::QOR::LinkPatterns {

std::u16string MakeWebUrl();
std::u16string MakeEmailAddress();
std::u16string MakePhoneNumber();
/// Postal addresses in China.
std::u16string MakeMapAddress();

inline std::u16string Group(std::u16string_view expression) {
    return std::u16string(u"(?:").append(expression).append(u")");
}

inline std::u16string Optional(std::u16string_view expression) {
    return Group(expression) + u'?';
}

}  // namespace KIVO::QOR::LinkPatterns
