#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/text_utils.h"

namespace KIVO::QOR {

class QORPaint;
class RichText;

/// What stands in for text that was cut off.
inline constexpr wchar_t ELLIPSIS_NORMAL[] = L"\u2026";

/// Characters, capitals and small searches, beside the conversions of base/text_utils.h. Any
/// thread. An empty locale stands for the default one.
namespace TextUtils {

/// Switches on the trace lines of the text engine.
inline constexpr bool IS_DEBUG_LOG_ON = false;

/// Whether it may hang at the end of a line without being measured.
constexpr bool IsLineEndSpace(char16_t c) {
    return c == u'\n' || c == u' ' || c == 0x1680 || (c >= 0x2000 && c <= 0x200A && c != 0x2007) ||
           c == 0x205F || c == 0x3000;
}

/// The space or a control character before it.
constexpr bool IsSpaceChar(char16_t c) {
    return c <= u' ';
}

bool IsRtlLocaleDirection(const std::string& locale);

// Capitals while typing. --------------------------------------------------------------------------

enum CapsMode : uint32_t {
    CAPS_CHARACTERS = 0x1000,
    CAPS_WORDS = 0x2000,
    CAPS_SENTENCES = 0x4000,
};

/// Which of the requested modes apply to a character typed at `offset`: 0 before the text, and
/// beyond it as at its end. The start of a text or line returns CAPS_WORDS, also when only
/// sentences were asked for; elsewhere a request for sentences never does.
int DetermineCapsMode(const std::u16string& text, int offset, uint32_t reqModes);
/// Steps back from `index` over quotes and opening brackets.
size_t GetNoQuotationIndex(const std::u16string& text, size_t index);
/// Despite its name, steps back from `index` over spaces and tabs, and returns where they begin.
size_t GetSpaceIndex(const std::u16string& text, size_t index);
/// Whether `c`, the character before `pos`, is the last period of an abbreviation such as "e.g.".
bool IsDotMark(const std::u16string& text, char16_t c, size_t pos);

// Case. -------------------------------------------------------------------------------------------

/// Empty, with a log line, on failure.
std::u16string UpperCase(const std::u16string& text, const std::string& locale);
std::u16string LowerCase(const std::u16string& text, const std::string& locale);
/// In place, segment by segment: the styles stay on their characters. A segment that fails stays
/// as it was.
void UpperCase(RichText& text, const std::string& locale);
void LowerCase(RichText& text, const std::string& locale);
/// By the C library and its locale, which by default knows only A to Z.
std::wstring ToUpper(const std::wstring& text);
std::wstring ToLower(const std::wstring& text);

// Searching and cutting. --------------------------------------------------------------------------

/// Where the letter that goes on at `offset` ends: a letter and its marks, a syllable, or a
/// sequence that the paint's font shows as one picture. Between two letters that is `offset`.
uint32_t GetLetterEnd(const std::u16string& text, uint32_t offset, const QORPaint& paint);

/// Without the characters at its ends, or at one of them, that occur in `chars`.
std::wstring Trim(const std::wstring& text, const std::wstring& chars);
std::wstring TrimLeft(const std::wstring& text, const std::wstring& chars);
std::wstring TrimRight(const std::wstring& text, const std::wstring& chars);
bool StartsWith(const std::wstring& text, const std::wstring& prefix);
bool EndsWith(const std::wstring& text, const std::wstring& suffix);
/// Whether one of the first `count` characters occurs in the text.
bool IsContained(const std::u16string& text, const std::vector<char16_t>& chars, uint32_t count);
/// Replaces each `from[i]` by `to[i]`, for the first `count` pairs. A pair works on the result of
/// those before it.
std::u16string Replace(std::u16string text, const std::vector<char16_t>& from,
                       const std::vector<char16_t>& to, uint32_t count);

// Conversions. ------------------------------------------------------------------------------------

/// To code points. A text with an unpaired surrogate gives the words of the conversion error.
std::wstring U16ToWstring(const std::u16string& text);
/// Each character cut to its low 16 bits.
std::u16string WstringToChar16(const std::wstring& text);

}  // namespace TextUtils

}  // namespace KIVO::QOR
