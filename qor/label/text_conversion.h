#pragma once

#include <string>

namespace KIVO::QOR {

class RichText;

/// Converts the source of a text component into the text that it shows. The conversions work in
/// place and always return true. All except upper case keep the length, so that offsets in the
/// source are valid in the result.
class TextConversion {
public:
    /// An empty locale stands for the default one.
    static bool UpperCaseConvert(std::u16string& text, const std::string& locale);
    static bool UpperCaseConvert(RichText& text, const std::string& locale);
    /// Replaces each UTF-16 unit by a bullet.
    static bool PasswordConvert(std::u16string& text);
    static bool PasswordConvert(RichText& text);
    /// Despite its name, keeps the length: replaces each carriage return by an invisible character.
    static bool CRLF2LFConvert(std::u16string& text);
    static bool CRLF2LFConvert(RichText& text);
    /// Makes carriage returns invisible like CRLF2LFConvert, and turns line feeds into spaces.
    static bool SingleLineConvert(std::u16string& text);
    static bool SingleLineConvert(RichText& text);

    /// Returns whether one of the first `count` characters in `chars` occurs in the text.
    static bool IsContained(const std::u16string& text, const char16_t* chars, unsigned count);
    /// Replaces each `from[i]` by `to[i]`, one pair after another.
    static std::u16string Replace(const std::u16string& text, const char16_t* from,
                                  const char16_t* to, unsigned count);
};

}  // namespace KIVO::QOR
