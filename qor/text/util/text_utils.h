#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/text_utils.h"

namespace KIVO::QOR {

class QORPaint;
class RichText;

/// Shown in place of text that was cut off.
inline constexpr wchar_t ELLIPSIS_NORMAL[] = L"\u2026";

/// Functions for capitals, searches and single characters. More conversions between encodings are
/// in base/text_utils.h. Can be used on any thread. An empty locale means the default one.
namespace TextUtils {

/// Makes the text engine log what it does.
inline constexpr bool IS_DEBUG_LOG_ON = false;

/// Returns whether `c` may extend beyond the end of a line, as most spaces may.
constexpr bool IsLineEndSpace(char16_t c) {
    return c == u'\n' || c == u' ' || c == 0x1680 || (c >= 0x2000 && c <= 0x200A && c != 0x2007) ||
           c == 0x205F || c == 0x3000;
}

/// Returns whether `c` is the space or a control character below it.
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

/// Returns which of the requested modes apply to a character typed at `offset`. Returns 0 for a
/// negative offset. An offset beyond the text means its end.
///
/// Two cases are odd, and callers rely on them. At the start of the text or of a line, a request
/// for sentences alone returns CAPS_WORDS. Elsewhere, a request for words and sentences never
/// returns CAPS_WORDS.
int DetermineCapsMode(const std::u16string& text, int offset, uint32_t reqModes);
/// Steps back from `index` over quotes and opening brackets, and returns where they begin.
size_t GetNoQuotationIndex(const std::u16string& text, size_t index);
/// Despite its name, steps back from `index` over spaces and tabs, and returns where they begin.
size_t GetSpaceIndex(const std::u16string& text, size_t index);
/// Returns whether `c`, the character before `pos`, is the last period of an abbreviation such as
/// "e.g.".
bool IsDotMark(const std::u16string& text, char16_t c, size_t pos);

// Case. -------------------------------------------------------------------------------------------

/// On failure, these functions log an error and return an empty text.
std::u16string UpperCase(const std::u16string& text, const std::string& locale);
std::u16string LowerCase(const std::u16string& text, const std::string& locale);

/// These functions change the text in place. They convert each piece between two changes of style
/// by itself, so that the styles stay on their characters. A piece that can't be converted keeps
/// its case.
void UpperCase(RichText& text, const std::string& locale);
void LowerCase(RichText& text, const std::string& locale);

/// These functions use the C library and its locale. By default, that changes only A to Z.
std::wstring ToUpper(const std::wstring& text);
std::wstring ToLower(const std::wstring& text);

// Searching and cutting. --------------------------------------------------------------------------

/// Returns the end of the letter that contains `offset`. Returns `offset` if that lies between two
/// letters. A letter and its marks, a syllable, and a sequence that the paint's font shows as one
/// picture count as one letter.
uint32_t GetLetterEnd(const std::u16string& text, uint32_t offset, const QORPaint& paint);

/// These functions remove the characters in `chars` from both ends of the text, or from one.
std::wstring Trim(const std::wstring& text, const std::wstring& chars);
std::wstring TrimLeft(const std::wstring& text, const std::wstring& chars);
std::wstring TrimRight(const std::wstring& text, const std::wstring& chars);

bool StartsWith(const std::wstring& text, const std::wstring& prefix);
bool EndsWith(const std::wstring& text, const std::wstring& suffix);
/// Returns whether the text contains one of the first `count` characters of `chars`.
bool IsContained(const std::u16string& text, const std::vector<char16_t>& chars, uint32_t count);
/// Replaces each `from[i]` by `to[i]`, for the first `count` pairs. A pair works on the result of
/// those before it.
std::u16string Replace(std::u16string text, const std::vector<char16_t>& from,
                       const std::vector<char16_t>& to, uint32_t count);

// Conversions. ------------------------------------------------------------------------------------

/// Converts to code points. If the text has an unpaired surrogate, returns an error message
/// instead: callers rely on that.
std::wstring U16ToWstring(const std::u16string& text);
/// Keeps only the low 16 bits of each character.
std::u16string WstringToChar16(const std::wstring& text);

}  // namespace TextUtils

}  // namespace KIVO::QOR
