#include "base/text_utils.h"

#include <algorithm>
#include <cstring>

namespace KIVO::QOR {
namespace {

constexpr char32_t REPLACEMENT = 0xFFFD;
constexpr char32_t LAST_CODE_POINT = 0x10FFFF;

bool IsSurrogate(char32_t c) {
    return c >= 0xD800 && c <= 0xDFFF;
}

/// Returns whether the string holds UTF-16 units in place of whole characters: only units can be
/// surrogates.
bool HoldsUtf16Units(const std::wstring& text) {
    return std::any_of(text.begin(), text.end(), IsSurrogate);
}

std::u16string KeepLow16Bits(const std::wstring& text) {
    std::u16string units(text.size(), 0);
    std::transform(text.begin(), text.end(), units.begin(),
                   [](wchar_t c) { return static_cast<char16_t>(c); });
    return units;
}

/// Appends a character as one to four bytes. The first byte tells how many others follow. Each of
/// these holds six bits.
void AppendUtf8(char32_t c, std::string& out) {
    const auto append = [&out](char32_t byte) { out += static_cast<char>(byte); };
    const auto appendSixBits = [&](char32_t bits) { append(0x80 | (bits & 0x3F)); };
    if (c < 0x80) {
        append(c);
    } else if (c < 0x800) {
        append(0xC0 | c >> 6);
        appendSixBits(c);
    } else if (c < 0x10000) {
        append(0xE0 | c >> 12);
        appendSixBits(c >> 6);
        appendSixBits(c);
    } else {
        append(0xF0 | c >> 18);
        appendSixBits(c >> 12);
        appendSixBits(c >> 6);
        appendSixBits(c);
    }
}

void AppendUtf16(char32_t c, std::u16string& out) {
    if (c < 0x10000) {
        out += static_cast<char16_t>(c);
        return;
    }
    out += static_cast<char16_t>(0xD7C0 + (c >> 10));  // 0xD7C0 is 0xD800 - (0x10000 >> 10)
    out += static_cast<char16_t>(0xDC00 | (c & 0x3FF));
}

/// Returns the character at `position` and moves `position` behind it. Returns U+FFFD for an
/// invalid sequence, and moves behind its first byte and the valid ones that follow.
char32_t NextUtf8(const std::string& text, size_t& position) {
    const auto lead = static_cast<unsigned char>(text[position++]);
    if (lead < 0x80) {
        return lead;
    }
    if (lead < 0xC2 || lead > 0xF4) {
        return REPLACEMENT;
    }
    const int trailingBytes = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
    // The limits of the second byte exclude overlong forms, surrogates and values above the last
    // code point.
    unsigned char lowest = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    unsigned char highest = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    char32_t c = lead & (0x3F >> trailingBytes);
    for (int i = 0; i < trailingBytes; ++i) {
        const auto byte = static_cast<unsigned char>(position < text.size() ? text[position] : 0);
        if (byte < lowest || byte > highest) {
            return REPLACEMENT;
        }
        c = c << 6 | (byte & 0x3F);
        ++position;
        lowest = 0x80;
        highest = 0xBF;
    }
    return c;
}

}  // namespace

std::u16string TextUtils::StringToU16(const std::string& text) {
    std::u16string out;
    out.reserve(text.size());
    for (size_t position = 0; position < text.size();) {
        AppendUtf16(NextUtf8(text, position), out);
    }
    return out;
}

std::string TextUtils::U16ToString(const std::u16string& text, const std::string& errorText) {
    std::string out;
    out.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        const char32_t unit = text[i];
        if (!IsSurrogate(unit)) {
            AppendUtf8(unit, out);
            continue;
        }
        // A pair begins with a surrogate below 0xDC00 and ends with one from there on.
        const char32_t next = i + 1 < text.size() ? text[i + 1] : 0;
        if (unit >= 0xDC00 || next < 0xDC00 || next > 0xDFFF) {
            return errorText;
        }
        AppendUtf8(0x10000 + ((unit & 0x3FF) << 10 | (next & 0x3FF)), out);
        ++i;
    }
    return out;
}

std::string TextUtils::WstringToString(const std::wstring& text) {
    if (HoldsUtf16Units(text)) {
        return U16ToString(KeepLow16Bits(text), U16_CONVERSION_ERROR);
    }
    std::string out;
    out.reserve(text.size());
    for (const char32_t c : text) {
        AppendUtf8(c > LAST_CODE_POINT ? REPLACEMENT : c, out);
    }
    return out;
}

std::u16string TextUtils::WstringToU16(const std::wstring& text) {
    const auto isOneUnit = [](char32_t c) { return c < 0x10000; };
    if (std::all_of(text.begin(), text.end(), isOneUnit) || HoldsUtf16Units(text)) {
        return KeepLow16Bits(text);
    }
    return StringToU16(WstringToString(text));
}

std::unique_ptr<uint16_t[]> TextUtils::ASCIIToUtf16(const char* text) {
    const size_t length = std::strlen(text);
    auto units = std::make_unique<uint16_t[]>(length);
    std::transform(text, text + length, units.get(),
                   [](char c) { return static_cast<uint16_t>(static_cast<signed char>(c)); });
    return units;
}

std::unique_ptr<uint16_t[]> TextUtils::WstringToUtf16(const std::wstring& text) {
    auto units = std::make_unique<uint16_t[]>(text.size());
    std::transform(text.begin(), text.end(), units.get(),
                   [](wchar_t c) { return static_cast<uint16_t>(c); });
    return units;
}

}  // namespace KIVO::QOR
