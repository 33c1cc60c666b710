#pragma once

#include <memory>
#include <string>

namespace KIVO::QOR {

/// Conversions between UTF-8 (std::string), UTF-16 (std::u16string) and wide strings. An invalid
/// sequence becomes U+FFFD, unless a function says otherwise.
namespace TextUtils {

/// The usual `errorText` of U16ToString.
inline constexpr char U16_CONVERSION_ERROR[] = "Error in conversion from u16string to string.";

/// Converts UTF-8 to UTF-16.
std::u16string StringToU16(const std::string& text);

/// Converts UTF-16 to UTF-8. Returns `errorText` if the text has an unpaired surrogate.
std::string U16ToString(const std::u16string& text, const std::string& errorText);

/// Converts a wide string to UTF-8. If it contains surrogates, its elements are read as UTF-16
/// units, and an unpaired one makes the result U16_CONVERSION_ERROR. Otherwise they are read as
/// code points.
std::string WstringToString(const std::wstring& text);

/// Converts a wide string to UTF-16. Reads it like WstringToString, but copies UTF-16 units without
/// a check.
std::u16string WstringToU16(const std::wstring& text);

/// Converts ASCII to UTF-16. Widens any other byte with its sign: 0x80 becomes 0xFF80. Adds no
/// terminating zero.
std::unique_ptr<uint16_t[]> ASCIIToUtf16(const char* text);

/// Despite its name, does not convert: keeps the low 16 bits of each character. Adds no terminating
/// zero.
std::unique_ptr<uint16_t[]> WstringToUtf16(const std::wstring& text);

}  // namespace TextUtils

}  // namespace KIVO::QOR
