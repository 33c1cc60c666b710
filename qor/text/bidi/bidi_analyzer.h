#pragma once

#include <unicode/uchar.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace KIVO::QOR {

/// Decides which way a paragraph runs, and which way each stretch of it. An empty `locale` stands
/// for the default one.
class BidiAnalyzer {
public:
    /// How the direction of a paragraph is found. Any other value means left to right.
    enum class BidiStrategy : uint8_t {
        FIRST_STRONG_LTR = 0,  // the first letter that has a direction, else left to right
        FIRST_STRONG_RTL = 1,
        LTR = 2,
        RTL = 3,
        LOCALE = 4,
        ANY_RTL = 5,  // right to left as soon as one letter is
    };

    /// The answers of IsRtlCodePoint, which is no yes or no.
    enum CodePointDirection : int { STRONG_RTL = 0, STRONG_LTR = 1, NEUTRAL = 2 };

    /// A stretch of text on one level of embedding: 0 and even ones run left to right.
    struct BidiRun {
        uint32_t start = 0;
        uint32_t length = 0;
        uint8_t level = 0;

        bool IsRtl() const { return level % 2 == 1; }
        bool operator==(const BidiRun&) const = default;
    };

    static bool IsRtl(BidiStrategy strategy, std::u16string_view text, const std::string& locale);
    /// Skips what is inside isolates. `fallback` is returned for a text without a strong letter.
    static bool IsRtlByFirstStrong(std::u16string_view text, bool fallback);
    static bool IsRtlByAnyStrong(std::u16string_view text, bool fallback, bool preferRtl);
    static bool IsRtlByLocale(const std::string& locale);
    static CodePointDirection IsRtlCodePoint(int codePoint);

    /// The paragraph level as ICU takes it.
    static uint8_t GetBidiLevel(BidiStrategy strategy, std::u16string_view text,
                                const std::string& locale);
    /// Appends the runs in the order of the text, and returns whether the paragraph runs right to
    /// left. When ICU fails: a log line, no runs and false.
    static bool GetBidiRuns(BidiStrategy strategy, std::u16string_view text,
                            std::vector<BidiRun>& runs, const std::string& locale);
    /// ICU's class of a code point; emoji that ICU may not know yet are neutral.
    static UCharDirection DoBidiCallback(const void* context, int codePoint);
};

}  // namespace KIVO::QOR
