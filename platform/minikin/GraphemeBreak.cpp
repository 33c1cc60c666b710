#include "platform/minikin/GraphemeBreak.h"

#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include <algorithm>

namespace minikin {
namespace {

constexpr uint32_t ZERO_WIDTH_JOINER = 0x200D;
constexpr uint32_t THAI_SARA_AM = 0x0E33;
constexpr int VIRAMA_CLASS = 9;  // the combining class of all viramas

/// Returns whether the character is invisible, and so belongs to the letter before it.
bool isHidden(uint32_t c) {
    // Soft hyphen, direction marks, zero-width spaces and joiners, invisible operators, and tags.
    return c == 0x00AD || c == 0x061C || c == 0x180E || c == 0x200B || c == 0x200E || c == 0x200F ||
           (c >= 0x202A && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) || c == 0xFEFF ||
           (c >= 0xE0000 && c <= 0xE007F);
}

/// Returns the grapheme cluster class of a character, such as U_GCB_EXTEND. The classes of
/// neighbours decide whether they form one letter.
int classOf(uint32_t c) {
    if (isHidden(c)) {
        return U_GCB_EXTEND;
    }
    if (c == THAI_SARA_AM) {
        return U_GCB_OTHER;  // Unicode joins it to the letter before; here a cursor may part them
    }
    return u_getIntPropertyValue(c, UCHAR_GRAPHEME_CLUSTER_BREAK);
}

bool isControlClass(int clusterClass) {
    return clusterClass == U_GCB_CONTROL || clusterClass == U_GCB_CR || clusterClass == U_GCB_LF;
}

/// Returns whether characters of these classes, one after the other, are in the same syllable.
bool isHangulSyllable(int before, int after) {
    switch (before) {
        case U_GCB_L:
            return after == U_GCB_L || after == U_GCB_V || after == U_GCB_LV || after == U_GCB_LVT;
        case U_GCB_LV:
        case U_GCB_V:
            return after == U_GCB_V || after == U_GCB_T;
        case U_GCB_LVT:
        case U_GCB_T:
            return after == U_GCB_T;
        default:
            return false;
    }
}

/// Reads a run of text backwards, from an offset to the start of the run.
class Backwards {
public:
    Backwards(const uint16_t* text, size_t start, size_t offset)
        : text_(text), start_(start), offset_(offset) {}

    bool atStart() const { return offset_ == start_; }
    size_t offset() const { return offset_; }

    /// Moves to the start of the character before the offset, and returns that character.
    uint32_t next() {
        uint32_t c;
        U16_PREV_OR_FFFD(text_, start_, offset_, c);
        return c;
    }

private:
    const uint16_t* text_;
    size_t start_;
    size_t offset_;
};

/// Returns whether the text ends with an emoji. Characters that extend the emoji, such as a skin
/// colour, may follow it.
bool endsWithEmoji(Backwards reader) {
    while (!reader.atStart()) {
        const uint32_t c = reader.next();
        if (classOf(c) != U_GCB_EXTEND) {
            return u_hasBinaryProperty(c, UCHAR_EXTENDED_PICTOGRAPHIC);
        }
    }
    return false;
}

/// Returns whether the text ends with the first half of a flag. A flag consists of two regional
/// indicators, so their number is odd then.
bool endsWithHalfFlag(Backwards reader, const float* advances, size_t start) {
    bool isOdd = false;
    while (!reader.atStart() && classOf(reader.next()) == U_GCB_REGIONAL_INDICATOR) {
        isOdd = !isOdd;
        if (advances && advances[reader.offset() - start] != 0) {
            break;  // a glyph begins here, and with it a flag
        }
    }
    return isOdd;
}

/// Returns whether `c` is a virama, which joins two consonants, or a joiner after a virama. The
/// reader is at the start of `c`.
bool isVirama(uint32_t c, Backwards reader) {
    if (c == ZERO_WIDTH_JOINER && !reader.atStart()) {
        c = reader.next();
    }
    return u_getCombiningClass(c) == VIRAMA_CLASS;
}

}  // namespace

bool GraphemeBreak::isGraphemeBreak(const float* advances, const uint16_t* text, size_t start,
                                    size_t count, size_t offset) {
    const size_t end = start + count;
    if (offset <= start || offset >= end) {
        return true;
    }
    if (U16_IS_LEAD(text[offset - 1]) && U16_IS_TRAIL(text[offset])) {
        return false;
    }
    uint32_t after;
    U16_GET_OR_FFFD(text, start, offset, end, after);
    Backwards reader(text, start, offset);
    const uint32_t before = reader.next();
    const int afterClass = classOf(after);
    const int beforeClass = classOf(before);
    if ((beforeClass == U_GCB_CR && afterClass == U_GCB_LF) ||
        isHangulSyllable(beforeClass, afterClass)) {
        return false;
    }
    // A unit with an advance starts a glyph, even where a better font would join it to the letter
    // before.
    if (advances && advances[offset - start] != 0) {
        return true;
    }
    if (isControlClass(beforeClass) || isControlClass(afterClass)) {
        return true;
    }
    switch (afterClass) {
        case U_GCB_EXTEND:
        case U_GCB_ZWJ:
        case U_GCB_SPACING_MARK:
            return false;
        case U_GCB_REGIONAL_INDICATOR:
            return beforeClass != U_GCB_PREPEND &&
                   !endsWithHalfFlag(Backwards(text, start, offset), advances, start);
        default:
            break;
    }
    // A prefix sign belongs to the letter after it. A virama joins two consonants.
    if (beforeClass == U_GCB_PREPEND ||
        (u_charType(after) == U_OTHER_LETTER && isVirama(before, reader))) {
        return false;
    }
    // A joiner between two emoji makes them one.
    return !(beforeClass == U_GCB_ZWJ && u_hasBinaryProperty(after, UCHAR_EXTENDED_PICTOGRAPHIC) &&
             endsWithEmoji(reader));
}

size_t GraphemeBreak::getTextRunCursor(const float* advances, const uint16_t* text, size_t start,
                                       size_t count, size_t offset, MoveOpt opt) {
    const size_t end = start + count;
    const auto isBreak = [&](size_t position) {
        return isGraphemeBreak(advances, text, start, count, position);
    };
    offset = std::clamp(offset, start, end);
    switch (opt) {
        case AFTER:
            offset = std::min(offset + 1, end);
            [[fallthrough]];
        case AT_OR_AFTER:
            while (!isBreak(offset)) {
                ++offset;
            }
            return offset;
        case BEFORE:
            offset = std::max(offset, start + 1) - 1;
            [[fallthrough]];
        case AT_OR_BEFORE:
            while (!isBreak(offset)) {
                --offset;
            }
            return offset;
        case AT:
            break;
    }
    return isBreak(offset) ? offset : static_cast<size_t>(-1);
}

}  // namespace minikin
