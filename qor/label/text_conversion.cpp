/*
 * Rewrites the text of a component for display, in one version for plain strings and one for
 * RichText. Plain strings are changed with standard algorithms, rich ones through
 * RichText::Replace. The single-line conversion builds on the one for carriage returns, so both
 * treat those alike.
 */
#include "qor/label/text_conversion.h"

#include <algorithm>
#include <string_view>

#include "qor/text/rich/rich_text.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

namespace {

constexpr char16_t BULLET = u'\u2022';
constexpr char16_t INVISIBLE = u'\uFEFF';  // replaces a carriage return, to keep the length

void ReplaceEach(RichText& text, char16_t from, char16_t to) {
    // One by one, so that the styles keep their ranges.
    for (uint32_t offset = 0; offset < text.Length(); ++offset) {
        // The replacement is one unit long as well, so the length and the offsets still to visit
        // stay valid.
        if (text.GetText()[offset] == from) {
            text.Replace(offset, offset + 1, std::u16string_view(&to, 1));
        }
    }
}

}  // namespace

bool TextConversion::UpperCaseConvert(std::u16string& text, const std::string& locale) {
    text = TextUtils::UpperCase(text, locale);
    return true;
}

bool TextConversion::UpperCaseConvert(RichText& text, const std::string& locale) {
    TextUtils::UpperCase(text, locale);
    return true;
}

bool TextConversion::PasswordConvert(std::u16string& text) {
    // Counts UTF-16 units, not visible characters: an emoji made of a surrogate pair becomes two
    // bullets.
    text.assign(text.size(), BULLET);
    return true;
}

bool TextConversion::PasswordConvert(RichText& text) {
    text.Replace(0, text.Length(), std::u16string(text.Length(), BULLET));
    return true;
}

bool TextConversion::CRLF2LFConvert(std::u16string& text) {
    std::ranges::replace(text, u'\r', INVISIBLE);
    return true;
}

bool TextConversion::CRLF2LFConvert(RichText& text) {
    ReplaceEach(text, u'\r', INVISIBLE);
    return true;
}

bool TextConversion::SingleLineConvert(std::u16string& text) {
    std::ranges::replace(text, u'\n', u' ');
    // With both steps, "a\r\nb" becomes a, U+FEFF, space, b: still four units.
    return CRLF2LFConvert(text);
}

bool TextConversion::SingleLineConvert(RichText& text) {
    ReplaceEach(text, u'\n', u' ');
    return CRLF2LFConvert(text);
}

bool TextConversion::IsContained(const std::u16string& text, const char16_t* chars,
                                 unsigned count) {
    return TextUtils::IsContained(text, {chars, chars + count}, count);
}

std::u16string TextConversion::Replace(const std::u16string& text, const char16_t* from,
                                       const char16_t* to, unsigned count) {
    // Both arrays need at least `count` elements, since their ends are computed from it.
    return TextUtils::Replace(text, {from, from + count}, {to, to + count}, count);
}

}  // namespace KIVO::QOR
