#include "qor/label/text_conversion.h"

#include <string_view>

#include "qor/text/rich/rich_text.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

namespace {

constexpr char16_t BULLET = u'\u2022';
constexpr char16_t INVISIBLE = u'\uFEFF';

// The line ends, and what is shown in their place. The carriage return comes last.
constexpr char16_t LINE_ENDS[] = {u'\n', u'\r'};
constexpr char16_t SHOWN_LINE_ENDS[] = {u' ', INVISIBLE};
constexpr unsigned CARRIAGE_RETURN = 1;

/// Replaces the line ends from the one at `first` on.
bool HideLineEnds(std::u16string& text, unsigned first) {
    const unsigned count = std::size(LINE_ENDS) - first;
    if (TextConversion::IsContained(text, LINE_ENDS + first, count)) {
        text = TextConversion::Replace(text, LINE_ENDS + first, SHOWN_LINE_ENDS + first, count);
    }
    return true;
}

/// Unit by unit, so that the styles stay where they are.
bool HideLineEnds(RichText& text, unsigned first) {
    for (unsigned i = first; i < std::size(LINE_ENDS); ++i) {
        for (uint32_t at = 0; at < text.Length(); ++at) {
            if (text.GetText()[at] == LINE_ENDS[i]) {
                text.Replace(at, at + 1, std::u16string_view(SHOWN_LINE_ENDS + i, 1));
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
    return HideLineEnds(text, CARRIAGE_RETURN);
}

bool TextConversion::CRLF2LFConvert(RichText& text) {
    return HideLineEnds(text, CARRIAGE_RETURN);
}

bool TextConversion::SingleLineConvert(std::u16string& text) {
    return HideLineEnds(text, 0);
}

bool TextConversion::SingleLineConvert(RichText& text) {
    return HideLineEnds(text, 0);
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
