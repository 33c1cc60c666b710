#include "platform/minikin/Words.h"

#include <unicode/ubidi.h>

#include <algorithm>

namespace minikin {
namespace {

constexpr uint16_t FIRST_RTL_CHARACTER = 0x0590;

UBiDi* threadBidi() {
    struct Holder {
        Holder() : bidi(ubidi_open()) {}
        ~Holder() { ubidi_close(bidi); }
        UBiDi* bidi;
    };
    thread_local const Holder holder;
    return holder.bidi;
}

UBiDiLevel paragraphLevel(Bidi bidi) {
    switch (bidi) {
        case Bidi::LTR:
            return UBIDI_LTR;
        case Bidi::RTL:
            return UBIDI_RTL;
        case Bidi::DEFAULT_RTL:
            return UBIDI_DEFAULT_RTL;
        default:
            return UBIDI_DEFAULT_LTR;
    }
}

/// Returns whether the paragraph and all of its characters run from left to right.
bool isPlainLtr(const U16StringPiece& text, Bidi bidi) {
    return (bidi == Bidi::LTR || bidi == Bidi::DEFAULT_LTR) &&
           std::all_of(text.data(), text.data() + text.size(),
                       [](uint16_t unit) { return unit < FIRST_RTL_CHARACTER; });
}

/// Returns whether the character is a space, a control or a direction mark. Each of these is a word
/// of its own.
inline bool standsAlone(uint16_t c) {
    if (c > 0x0020 && c < 0x007F) {
        return false;
    }
    if (c < 0x2000) {
        return c < 0x00A0;  // the space and the controls
    }
    // Spaces, direction marks, line separators and embeddings, isolates, and the ideographic space.
    return c <= 0x200A || c == 0x200E || c == 0x200F || (c >= 0x2028 && c <= 0x202E) ||
           (c >= 0x2066 && c <= 0x2069) || c == 0x3000;
}

inline bool beginsWord(uint16_t c) {
    return standsAlone(c) || (c >= 0x3400 && c <= 0x9FFF);  // ideographs
}

}  // namespace

BidiRuns findBidiRuns(const U16StringPiece& text, const Range& range, Bidi bidi) {
    const Range all(0, text.size());
    if (bidi == Bidi::FORCE_LTR || bidi == Bidi::FORCE_RTL || isPlainLtr(text, bidi)) {
        return BidiRuns(1, {all, range, bidi == Bidi::FORCE_RTL});
    }
    UBiDi* analysis = threadBidi();
    UErrorCode error = U_ZERO_ERROR;
    ubidi_setPara(analysis, text.chars(), static_cast<int32_t>(text.size()), paragraphLevel(bidi),
                  /*embeddingLevels=*/nullptr, &error);
    const int32_t count = ubidi_countRuns(analysis, &error);
    if (U_FAILURE(error)) {
        return BidiRuns(1, {all, range, bidi == Bidi::RTL || bidi == Bidi::DEFAULT_RTL});
    }
    BidiRuns runs;
    for (int32_t i = 0; i < count; ++i) {
        int32_t start = 0;
        int32_t length = 0;
        const bool rtl = ubidi_getVisualRun(analysis, i, &start, &length) == UBIDI_RTL;
        const Range whole(start, start + length);
        const Range wanted = whole.intersection(range);
        if (!wanted.isEmpty()) {
            runs.push_back({whole, wanted, rtl});
        }
    }
    return runs;
}

bool isWordEdge(const U16StringPiece& text, uint32_t offset) {
    return offset == 0 || offset >= text.size() || beginsWord(text[offset]) ||
           standsAlone(text[offset - 1]);
}

Range findWord(const U16StringPiece& text, const Range& run, uint32_t position) {
    uint32_t start = position;
    while (start > run.getStart() && !isWordEdge(text, start)) {
        --start;
    }
    uint32_t end = start + 1;
    if (!standsAlone(text[start])) {
        while (end < run.getEnd() && !beginsWord(text[end])) {
            ++end;
        }
    }
    return {start, end};
}

}  // namespace minikin
