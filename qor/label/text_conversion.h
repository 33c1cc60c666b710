#pragma once

#include <string>

namespace KIVO::QOR {

class RichText;

/// Turns a source into what is shown of it, in place. All but upper case keep the length, so that
/// offsets into the source hold for the result. Each returns true.
class TextConversion {
public:
    /// An empty locale stands for the default one.
    static bool UpperCaseConvert(std::u16string& text, const std::string& locale);
    static bool UpperCaseConvert(RichText& text, const std::string& locale);
    /// A bullet for each UTF-16 unit.
    static bool PasswordConvert(std::u16string& text);
    static bool PasswordConvert(RichText& text);
    /// Makes carriage returns invisible.
    static bool CRLF2LFConvert(std::u16string& text);
    static bool CRLF2LFConvert(RichText& text);
    /// Converts as for several lines, and turns line feeds into spaces.
    static bool SingleLineConvert(std::u16string& text);
    static bool SingleLineConvert(RichText& text);

    /// Whether one of the first `count` characters occurs in the text.
    static bool IsContained(const std::u16string& text, const char16_t* chars, unsigned count);
    /// Replaces each `from[i]` by `to[i]`. A pair works on the result of those before it.
    static std::u16string Replace(const std::u16string& text, const char16_t* from,
                                  const char16_t* to, unsigned count);
};

}  // namespace KIVO::QOR
