#pragma once

#include <memory>
#include <string>

namespace KIVO::QOR {

/// Conversions between the three kinds of text. An invalid sequence becomes U+FFFD, unless said
/// otherwise.
namespace TextUtils {

/// The usual `errorText` of U16ToString.
inline constexpr char U16_CONVERSION_ERROR[] = "Error in conversion from u16string to string.";

/// UTF-8 to UTF-16.
std::u16string StringToU16(const std::string& text);

/// UTF-16 to UTF-8; `errorText` when the text has an unpaired surrogate.
std::string U16ToString(const std::u16string& text, const std::string& errorText);

/// To UTF-8. A wide string that holds surrogates counts as UTF-16 units, any other as code
/// points.
std::string WstringToString(const std::wstring& text);

/// To UTF-16, read as by WstringToString. Units are taken over unchecked.
std::u16string WstringToU16(const std::wstring& text);

/// Each byte widened with its sign.
std::unique_ptr<uint16_t[]> ASCIIToUtf16(const char* text);

/// Each character cut to its low 16 bits.
std::unique_ptr<uint16_t[]> WstringToUtf16(const std::wstring& text);

}  // namespace TextUtils

}  // namespace KIVO::QOR
