#include "qor/label/text_conversion.h"

#include <string_view>

#include "qor/text/rich/rich_text.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

namespace {

constexpr char16_t BULLET = u'\u2022';
constexpr char16_t INVISIBLE = u'\uFEFF';

// The line ends, and the characters that are shown in their place.
constexpr char16_t LINE_ENDS[] = {u'\n', u'\r'};
constexpr char16_t SHOWN_LINE_ENDS[] = {u' ', INVISIBLE};
// The first index in both tables that a conversion uses.
constexpr unsigned ALL_LINE_ENDS = 0;
constexpr unsigned ONLY_CARRIAGE_RETURNS = 1;

/// Replaces the line ends in LINE_ENDS from index `first` on. Returns true, like all conversions.
bool HideLineEnds(std::u16string& text, unsigned first) {
    const unsigned count = std::size(LINE_ENDS) - first;
    if (TextConversion::IsContained(text, LINE_ENDS + first, count)) {
        text = TextConversion::Replace(text, LINE_ENDS + first, SHOWN_LINE_ENDS + first, count);
    }
    return true;
}

/// Replaces the same line ends in a rich text, one by one, so that the styles keep their ranges.
bool HideLineEnds(RichText& text, unsigned first) {
    for (unsigned i = first; i < std::size(LINE_ENDS); ++i) {
        for (uint32_t offset = 0; offset < text.Length(); ++offset) {
            if (text.GetText()[offset] == LINE_ENDS[i]) {
                text.Replace(offset, offset + 1, std::u16string_view(SHOWN_LINE_ENDS + i, 1));
            }
        }
    }
    return true;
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
    text.assign(text.size(), BULLET);
    return true;
}

bool TextConversion::PasswordConvert(RichText& text) {
    text.Replace(0, text.Length(), std::u16string(text.Length(), BULLET));
    return true;
}

bool TextConversion::CRLF2LFConvert(std::u16string& text) {
    return HideLineEnds(text, ONLY_CARRIAGE_RETURNS);
}

bool TextConversion::CRLF2LFConvert(RichText& text) {
    return HideLineEnds(text, ONLY_CARRIAGE_RETURNS);
}

bool TextConversion::SingleLineConvert(std::u16string& text) {
    return HideLineEnds(text, ALL_LINE_ENDS);
}

bool TextConversion::SingleLineConvert(RichText& text) {
    return HideLineEnds(text, ALL_LINE_ENDS);
}

bool TextConversion::IsContained(const std::u16string& text, const char16_t* chars,
                                 unsigned count) {
    return TextUtils::IsContained(text, {chars, chars + count}, count);
}

std::u16string TextConversion::Replace(const std::u16string& text, const char16_t* from,
                                       const char16_t* to, unsigned count) {
    return TextUtils::Replace(text, {from, from + count}, {to, to + count}, count);
}

}  // namespace KIVO::QOR
