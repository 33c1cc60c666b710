#include "qor/text/util/text_utils.h"

#include <unicode/uchar.h>
#include <unicode/uloc.h>
#include <unicode/ustring.h>
#include <unicode/utf16.h>

#include <algorithm>
#include <cctype>
#include <climits>
#include <cmath>
#include <optional>

#include "base/logger.h"
#include "platform/minikin/GraphemeBreak.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR::TextUtils {
namespace {

const char* GetLocaleName(const std::string& locale) {
    return locale.empty() ? uloc_getDefault() : locale.c_str();
}

/// Steps back from `index` while `isSkipped` is true for the character before it.
template <typename Predicate>
size_t SkipBack(const std::u16string& text, size_t index, Predicate isSkipped) {
    index = std::min(index, text.size());
    while (index > 0 && isSkipped(text[index - 1])) {
        --index;
    }
    return index;
}

bool IsQuoteOr(UCharCategory bracket, char16_t c) {
    return c == u'"' || c == u'\'' || u_charType(c) == bracket;
}

bool EndsSentence(const std::u16string& text, size_t end) {
    end = SkipBack(text, end, [](char16_t c) { return IsQuoteOr(U_END_PUNCTUATION, c); });
    if (end == 0) {
        return false;
    }
    // The last period of an abbreviation, such as "e.g.", ends no sentence.
    const char16_t last = text[end - 1];
    return (last == u'.' || last == u'?' || last == u'!') && !IsDotMark(text, last, end);
}

struct CaseMapping {
    decltype(&u_strToUpper) map;
    // The names in the log message, which stays as it is.
    const char* function;
    const char* call;
};
const CaseMapping TO_UPPER = {u_strToUpper, "InnerUpperCase", "u_strToUpper"};
const CaseMapping TO_LOWER = {u_strToLower, "InnerLowerCase", "u_strToLower"};

std::optional<std::u16string> MapCase(const CaseMapping& mapping, std::u16string_view text,
                                      const std::string& locale) {
    std::u16string result(text.size(), 0);
    UErrorCode status;
    do {  // if the result is longer than the text, the first call only returns its length
        status = U_ZERO_ERROR;
        result.resize(mapping.map(result.data(), static_cast<int32_t>(result.size()), text.data(),
                                  static_cast<int32_t>(text.size()), GetLocaleName(locale),
                                  &status));
    } while (status == U_BUFFER_OVERFLOW_ERROR);
    if (U_FAILURE(status)) {
        LogError("TextUtils::[%s]::%s:error[%d].", mapping.function, mapping.call, status);
        return std::nullopt;
    }
    return result;
}

void MapCase(const CaseMapping& mapping, RichText& text, const std::string& locale) {
    // The offsets at which a style begins or ends, and both ends of the text.
    std::vector<uint32_t> edges = {0};
    text.FindAllTransitionPointsByCapability(0, text.Length(), RichStyle::ANY, edges);
    // From the end, because a segment may change its length.
    for (size_t i = edges.size() - 1; i > 0; --i) {
        const auto segment =
            std::u16string_view(text.GetText()).substr(edges[i - 1], edges[i] - edges[i - 1]);
        if (const auto mapped = MapCase(mapping, segment, locale)) {
            text.Replace(edges[i - 1], edges[i], *mapped);
        }
    }
}

/// Maps the characters up to 0xFF, since `map` takes no others.
std::wstring MapBytes(std::wstring text, int (*map)(int)) {
    for (wchar_t& c : text) {
        if (c >= 0 && c <= UCHAR_MAX) {
            c = map(c);
        }
    }
    return text;
}

bool IsLetterStart(const std::u16string& text, size_t at, const float* advances) {
    return minikin::GraphemeBreak::isGraphemeBreak(
        advances, reinterpret_cast<const uint16_t*>(text.data()), 0, text.size(), at);
}

/// Returns the end of the part of `letter` that contains `offset`. Some fonts show the parts of a
/// sequence side by side, each as if it were alone. With other fonts, the letter has only one part.
size_t GetEndOfPart(const std::u16string& letter, size_t offset, const QORPaint& paint) {
    constexpr float ROUNDING_ERROR = 0.01f;
    std::vector<float> advances(letter.size());
    const float width = paint.GetAdvanceWidths(letter, advances.data(), /*rtl=*/false);
    // If one picture shows the text on both sides of `at`, the sides are wider when each is alone.
    const auto isEndOfPart = [&](size_t at) {
        return IsLetterStart(letter, at, advances.data()) &&
               std::fabs(paint.MeasureText(letter.substr(0, at), /*rtl=*/false) +
                         paint.MeasureText(letter.substr(at), /*rtl=*/false) - width) <
                   ROUNDING_ERROR;
    };
    while (offset < letter.size() && !isEndOfPart(offset)) {
        ++offset;
    }
    return offset;
}

}  // namespace

bool IsRtlLocaleDirection(const std::string& locale) {
    return uloc_isRightToLeft(GetLocaleName(locale)) != 0;
}

int DetermineCapsMode(const std::u16string& text, int offset, uint32_t reqModes) {
    if (offset < 0) {
        return 0;
    }
    const auto mode = static_cast<int>(reqModes & CAPS_CHARACTERS);
    if ((reqModes & (CAPS_WORDS | CAPS_SENTENCES)) == 0) {
        return mode;
    }
    const size_t wordStart = GetNoQuotationIndex(text, offset);
    const size_t previousEnd = GetSpaceIndex(text, wordStart);
    if (previousEnd == 0 || text[previousEnd - 1] == u'\n') {
        return mode | CAPS_WORDS;  // also if only sentences are requested: callers rely on it
    }
    if (previousEnd == wordStart) {
        return mode;  // inside a word
    }
    if ((reqModes & CAPS_SENTENCES) == 0) {
        return mode | CAPS_WORDS;
    }
    return EndsSentence(text, previousEnd) ? mode | CAPS_SENTENCES : mode;
}

size_t GetNoQuotationIndex(const std::u16string& text, size_t index) {
    return SkipBack(text, index, [](char16_t c) { return IsQuoteOr(U_START_PUNCTUATION, c); });
}

size_t GetSpaceIndex(const std::u16string& text, size_t index) {
    return SkipBack(text, index, [](char16_t c) { return c == u' ' || c == u'\t'; });
}

bool IsDotMark(const std::u16string& text, char16_t c, size_t pos) {
    if (c != u'.' || pos < 2) {
        return false;
    }
    const size_t wordStart = SkipBack(text, pos - 1, u_isalpha);
    return wordStart > 0 && text[wordStart - 1] == u'.';
}

std::u16string UpperCase(const std::u16string& text, const std::string& locale) {
    return MapCase(TO_UPPER, text, locale).value_or(u"");
}

std::u16string LowerCase(const std::u16string& text, const std::string& locale) {
    return MapCase(TO_LOWER, text, locale).value_or(u"");
}

void UpperCase(RichText& text, const std::string& locale) {
    MapCase(TO_UPPER, text, locale);
}

void LowerCase(RichText& text, const std::string& locale) {
    MapCase(TO_LOWER, text, locale);
}

std::wstring ToUpper(const std::wstring& text) {
    return MapBytes(text, ::toupper);
}

std::wstring ToLower(const std::wstring& text) {
    return MapBytes(text, ::tolower);
}

uint32_t GetLetterEnd(const std::u16string& text, uint32_t offset, const QORPaint& paint) {
    // 1. Find the letter without regard to the font.
    if (IsLetterStart(text, offset, /*advances=*/nullptr)) {
        return offset;  // between two letters
    }
    uint32_t start = offset - 1;
    while (!IsLetterStart(text, start, /*advances=*/nullptr)) {
        --start;
    }
    uint32_t end = offset + 1;
    while (!IsLetterStart(text, end, /*advances=*/nullptr)) {
        ++end;
    }

    // 2. If the font shows it in several parts, each part counts as a letter.
    const std::u16string letter = text.substr(start, end - start);
    return start + static_cast<uint32_t>(GetEndOfPart(letter, offset - start, paint));
}

std::wstring Trim(const std::wstring& text, const std::wstring& chars) {
    return TrimLeft(TrimRight(text, chars), chars);
}

std::wstring TrimLeft(const std::wstring& text, const std::wstring& chars) {
    return text.substr(std::min(text.find_first_not_of(chars), text.size()));
}

std::wstring TrimRight(const std::wstring& text, const std::wstring& chars) {
    return text.substr(0, text.find_last_not_of(chars) + 1);  // npos + 1 is 0
}

bool StartsWith(const std::wstring& text, const std::wstring& prefix) {
    return text.starts_with(prefix);
}

bool EndsWith(const std::wstring& text, const std::wstring& suffix) {
    return text.ends_with(suffix);
}

bool IsContained(const std::u16string& text, const std::vector<char16_t>& chars, uint32_t count) {
    const std::u16string_view wanted(chars.data(), std::min<size_t>(count, chars.size()));
    return text.find_first_of(wanted) != std::u16string::npos;
}

std::u16string Replace(std::u16string text, const std::vector<char16_t>& from,
                       const std::vector<char16_t>& to, uint32_t count) {
    const size_t pairs = std::min({size_t{count}, from.size(), to.size()});
    for (size_t i = 0; i < pairs; ++i) {
        std::ranges::replace(text, from[i], to[i]);
    }
    return text;
}

std::wstring U16ToWstring(const std::u16string& text) {
    std::wstring result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        UChar32 c;
        U16_NEXT(text, at, text.size(), c);
        if (U_IS_SURROGATE(c)) {
            return L"Error in conversion from u16string to string.";
        }
        result += static_cast<wchar_t>(c);
    }
    return result;
}

std::u16string WstringToChar16(const std::wstring& text) {
    return {text.begin(), text.end()};
}

}  // namespace KIVO::QOR::TextUtils
