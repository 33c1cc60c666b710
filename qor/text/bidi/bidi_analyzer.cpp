/*
 * Decides whether a paragraph runs right to left and cuts it into runs of one embedding level
 * each. The direction comes from a fixed choice, from the locale, or from a scan for strong
 * characters that skips isolates. GetBidiRuns turns the strategy into a paragraph level, answers
 * plain left-to-right text at once, and has ICU analyse the rest. The functions share no state:
 * each analysis has its own ICU object, which is released on return.
 */
#include "qor/text/bidi/bidi_analyzer.h"

#include <algorithm>

#include "base/logger.h"
#include "qor/text/bidi/bidi_character.h"
#include "qor/text/bidi/bidi_res_guard.h"
#include "qor/text/util/emoji.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {
namespace {

constexpr uint32_t FIRST_ISOLATE_OPENER = 0x2066;
constexpr uint32_t POP_ISOLATE = 0x2069;
constexpr char16_t FIRST_RTL_CHARACTER = 0x0590;

/// Returns the direction of the first code point outside of isolates whose direction `matches`, or
/// NEUTRAL if there is none.
template <typename Matches>
BidiAnalyzer::CodePointDirection FindDirection(std::u16string_view text, Matches matches) {
    // The nesting depth of isolates. In ")((a)a)R" the first closer is ignored, the two openers
    // raise the depth to 2, both letters "a" are skipped, and R is the first character that
    // counts.
    uint32_t openIsolates = 0;
    for (uint32_t index = 0; index < text.size();) {
        const uint32_t c = BidiCharacter::CodePointAt(text, index);
        index += BidiCharacter::CharCount(c);
        if (c == POP_ISOLATE) {
            // A closer without an opener must leave the count at 0, because the unsigned value
            // would otherwise wrap around and hide the rest of the text.
            openIsolates -= openIsolates > 0 ? 1 : 0;
        } else if (c >= FIRST_ISOLATE_OPENER && c < POP_ISOLATE) {
            ++openIsolates;
        } else if (openIsolates == 0) {
            const auto direction = BidiAnalyzer::IsRtlCodePoint(static_cast<int>(c));
            if (matches(direction)) {
                return direction;
            }
        }
    }
    return BidiAnalyzer::NEUTRAL;
}

BidiAnalyzer::CodePointDirection FindFirstStrong(std::u16string_view text) {
    return FindDirection(text, [](auto direction) { return direction != BidiAnalyzer::NEUTRAL; });
}

// `strong` must not be NEUTRAL: FindDirection also returns that when nothing matches, so the
// comparison would then always be true.
bool ContainsStrong(std::u16string_view text, BidiAnalyzer::CodePointDirection strong) {
    return FindDirection(text, [strong](auto direction) { return direction == strong; }) == strong;
}

/// Returns whether all characters run left to right. This is true of most paragraphs, and spares
/// them the analysis by ICU.
bool IsPlainLtr(std::u16string_view text, UBiDiLevel level) {
    // UBIDI_DEFAULT_RTL does not qualify, since a text such as "123" would then run right to left.
    // Surrogates and the bidi formatting characters lie above the limit, so texts with emoji or
    // embeddings still go to ICU.
    return (level == UBIDI_LTR || level == UBIDI_DEFAULT_LTR) &&
           std::ranges::all_of(text, [](char16_t unit) { return unit < FIRST_RTL_CHARACTER; });
}

/// Appends a run for each part of the text with one level, in the order of the text.
void AppendRuns(std::span<const UBiDiLevel> levels, std::vector<BidiAnalyzer::BidiRun>& runs) {
    // The levels 1 1 1 2 2 1 1 1 give the runs {0, 3, 1}, {3, 2, 2} and {5, 3, 1}. A level equals
    // itself, so `end` moves at least one unit and the loop finishes.
    for (auto start = levels.begin(), end = start; start != levels.end(); start = end) {
        end = std::find_if(start, levels.end(),
                           [start](UBiDiLevel other) { return other != *start; });
        runs.push_back({static_cast<uint32_t>(start - levels.begin()),
                        static_cast<uint32_t>(end - start), *start});
    }
}

/// Logs an error if an ICU call has failed. Returns whether it has.
bool LogIfFailed(const char* format, UErrorCode error) {
    // `format` needs a %s for the method name, followed by a %d for the error code.
    if (U_FAILURE(error)) {
        LogError(format, "GetBidiRuns", error);
    }
    return U_FAILURE(error);
}

}  // namespace

bool BidiAnalyzer::IsRtl(BidiStrategy strategy, std::u16string_view text,
                         const std::string& locale) {
    switch (strategy) {
        case BidiStrategy::FIRST_STRONG_LTR:
            return IsRtlByFirstStrong(text, /*fallback=*/false);
        case BidiStrategy::FIRST_STRONG_RTL:
            return IsRtlByFirstStrong(text, /*fallback=*/true);
        case BidiStrategy::RTL:
            return true;
        case BidiStrategy::LOCALE:
            return IsRtlByLocale(locale);
        case BidiStrategy::ANY_RTL:
            return IsRtlByAnyStrong(text, /*fallback=*/false, /*preferRtl=*/true);
        default:
            return false;
    }
}

bool BidiAnalyzer::IsRtlByFirstStrong(std::u16string_view text, bool fallback) {
    const CodePointDirection first = FindFirstStrong(text);
    return first == NEUTRAL ? fallback : first == STRONG_RTL;
}

bool BidiAnalyzer::IsRtlByAnyStrong(std::u16string_view text, bool fallback, bool preferRtl) {
    if (ContainsStrong(text, preferRtl ? STRONG_RTL : STRONG_LTR)) {
        return preferRtl;
    }
    // No character of the preferred direction was found, so the first strong one, if there is any,
    // has the other direction.
    return IsRtlByFirstStrong(text, fallback);
}

bool BidiAnalyzer::IsRtlByLocale(const std::string& locale) {
    return TextUtils::IsRtlLocaleDirection(locale);
}

BidiAnalyzer::CodePointDirection BidiAnalyzer::IsRtlCodePoint(int codePoint) {
    switch (u_charDirection(codePoint)) {
        case U_LEFT_TO_RIGHT:
        case U_LEFT_TO_RIGHT_EMBEDDING:
        case U_LEFT_TO_RIGHT_OVERRIDE:
        case U_LEFT_TO_RIGHT_ISOLATE:
            return STRONG_LTR;
        case U_RIGHT_TO_LEFT:
        case U_RIGHT_TO_LEFT_ARABIC:
        case U_RIGHT_TO_LEFT_EMBEDDING:
        case U_RIGHT_TO_LEFT_OVERRIDE:
        case U_RIGHT_TO_LEFT_ISOLATE:
            return STRONG_RTL;
        default:
            return NEUTRAL;
    }
}

uint8_t BidiAnalyzer::GetBidiLevel(BidiStrategy strategy, std::u16string_view text,
                                   const std::string& locale) {
    switch (strategy) {
        case BidiStrategy::FIRST_STRONG_LTR:
            // With the two default levels, ICU looks for the first strong character itself, which
            // saves a scan here. The other strategies are settled before the analysis.
            return UBIDI_DEFAULT_LTR;
        case BidiStrategy::FIRST_STRONG_RTL:
            return UBIDI_DEFAULT_RTL;
        default:
            return IsRtl(strategy, text, locale) ? UBIDI_RTL : UBIDI_LTR;
    }
}

bool BidiAnalyzer::GetBidiRuns(BidiStrategy strategy, std::u16string_view text,
                               std::vector<BidiRun>& runs, const std::string& locale) {
    if (text.empty()) {
        // There is nothing to split, so no run is added, but an empty paragraph still has a
        // direction.
        return IsRtl(strategy, text, locale);
    }
    const UBiDiLevel level = GetBidiLevel(strategy, text, locale);
    if (IsPlainLtr(text, level)) {
        runs.push_back({0, static_cast<uint32_t>(text.size()), UBIDI_LTR});
        return false;
    }

    const BidiResGuard guard;
    UBiDi* const bidi = guard.Get();
    UErrorCode error = U_ZERO_ERROR;
    // The callback must be in place before ubidi_setPara, which asks for the class of the
    // characters.
    ubidi_setClassCallback(bidi, &DoBidiCallback, /*newContext=*/nullptr, /*oldFn=*/nullptr,
                           /*oldContext=*/nullptr, &error);
    if (LogIfFailed("BidiAnalyzer::[%s]::ubidi_setClassCallback:error[%d].", error)) {
        return false;
    }
    ubidi_setPara(bidi, text.data(), static_cast<int32_t>(text.size()), level,
                  /*embeddingLevels=*/nullptr, &error);
    if (LogIfFailed("BidiAnalyzer::[%s]::ubidi_setPara:error[%d].", error)) {
        return false;
    }
    const int32_t count = ubidi_countRuns(bidi, &error);
    if (LogIfFailed("BidiAnalyzer::[%s]::ubidi_countRuns:error[%d].", error)) {
        return false;
    }
    // The count only sizes the vector, which may already hold runs of the caller.
    runs.reserve(runs.size() + count);
    // ICU would list the runs in the order of the screen. The callers need the order of the text.
    AppendRuns(guard.GetLevels(), runs);
    // ICU has replaced a default level by the one it found, so the parity now tells the direction.
    return ubidi_getParaLevel(bidi) % 2 == 1;
}

UCharDirection BidiAnalyzer::DoBidiCallback(const void* /*context*/, int codePoint) {
    // Emoji are neutral, but older versions of ICU do not know the new ones.
    return Emoji::IsNewEmoji(static_cast<uint32_t>(codePoint)) ? U_OTHER_NEUTRAL
                                                               : u_charDirection(codePoint);
}

}  // namespace KIVO::QOR
