#pragma once

#include <unicode/uchar.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace KIVO::QOR {

/// Finds the direction of a paragraph, and splits it into runs of one direction each.
///
/// A strong letter has a direction of its own, unlike a digit or a space. An isolate is a part of a
/// text, between two formatting characters, that does not influence the direction of the rest. An
/// empty `locale` stands for the default locale.
class BidiAnalyzer {
public:
    /// How the direction of a paragraph is found. Any other value means left to right.
    enum class BidiStrategy : uint8_t {
        FIRST_STRONG_LTR = 0,  // by the first strong letter; left to right without any
        FIRST_STRONG_RTL = 1,  // by the first strong letter; right to left without any
        LTR = 2,
        RTL = 3,
        LOCALE = 4,   // by the language of the locale
        ANY_RTL = 5,  // right to left if any letter outside of isolates is
    };

    /// The results of IsRtlCodePoint. Note that STRONG_RTL is 0.
    enum CodePointDirection : int { STRONG_RTL = 0, STRONG_LTR = 1, NEUTRAL = 2 };

    /// A part of a text with one embedding level. Odd levels run right to left.
    struct BidiRun {
        uint32_t start = 0;
        uint32_t length = 0;
        uint8_t level = 0;

        bool IsRtl() const { return level % 2 == 1; }
        bool operator==(const BidiRun&) const = default;
    };

    static bool IsRtl(BidiStrategy strategy, std::u16string_view text, const std::string& locale);
    /// Ignores text inside isolates. Returns `fallback` if there is no strong letter.
    static bool IsRtlByFirstStrong(std::u16string_view text, bool fallback);
    /// With `preferRtl`, returns true if any strong letter outside of isolates runs right to left.
    /// Without it, returns false if any runs left to right. Otherwise like IsRtlByFirstStrong.
    static bool IsRtlByAnyStrong(std::u16string_view text, bool fallback, bool preferRtl);
    static bool IsRtlByLocale(const std::string& locale);
    /// Despite its name, returns one of three directions.
    static CodePointDirection IsRtlCodePoint(int codePoint);

    /// Returns the paragraph level to pass to ICU.
    static uint8_t GetBidiLevel(BidiStrategy strategy, std::u16string_view text,
                                const std::string& locale);
    /// Appends the runs in the order of the text. Returns whether the paragraph runs right to left.
    /// If ICU fails, logs an error, appends nothing and returns false.
    static bool GetBidiRuns(BidiStrategy strategy, std::u16string_view text,
                            std::vector<BidiRun>& runs, const std::string& locale);
    /// Returns the bidi class of a code point. Emoji that ICU may not know yet are neutral. ICU
    /// calls this for each character; `context` is not used.
    static UCharDirection DoBidiCallback(const void* context, int codePoint);
};

}  // namespace KIVO::QOR
