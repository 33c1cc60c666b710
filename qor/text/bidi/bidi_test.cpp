#include <map>
#include <tuple>

#include "gmock/gmock.h"
#include "qor/text/bidi/bidi_analyzer.h"
#include "qor/text/bidi/bidi_utils.h"
#include "qor/text/bidi/bidi_wrapper.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using Strategy = BidiAnalyzer::BidiStrategy;
using Direction = BidiWrapper::Direction;
using Runs = std::vector<BidiAnalyzer::BidiRun>;

/// Returns the text that a sketch stands for:
/// R, P   a Hebrew letter, and a Phoenician letter, which takes two units;
/// <, >   begin an embedding that runs to that side;
/// |      ends an embedding;
/// (, )   begin and end a right-to-left isolate;
/// l, r   the left-to-right and the right-to-left mark.
std::u16string Spell(std::string_view sketch) {
    static const std::map<char, std::u16string> meanings{
        {'R', u"\u05D0"}, {'P', u"\U00010900"}, {'<', USTR_RLE}, {'>', USTR_LRE}, {'|', USTR_PDF},
        {'(', u"\u2067"}, {')', u"\u2069"},     {'l', USTR_LRM}, {'r', USTR_RLM}};
    std::u16string text;
    for (const char c : sketch) {
        text += meanings.contains(c) ? meanings.at(c) : std::u16string(1, c);
    }
    return text;
}

TEST(BidiAnalyzer, EachStrategyFindsTheDirectionOfAParagraph) {
    // `expected` has the direction that each strategy finds, in the order of BidiStrategy:
    // 1. that of the first strong letter, or L if there is none;
    // 2. that of the first strong letter, or R if there is none;
    // 3. always L;
    // 4. always R;
    // 5. that of the locale, here Hebrew;
    // 6. R if any letter runs from right to left;
    // 7. L, because there is no such strategy.
    for (const auto& [sketch, expected] : std::vector<std::pair<std::string, std::string>>{
             {"", "LRLRRLL"},
             {"123", "LRLRRLL"},
             {"1aR", "LLLRRRL"},
             {"1Pa", "RRLRRRL"},
             // Letters inside isolates do not count.
             {"(R)a", "LLLRRLL"},
             {")((a)a)R", "RRLRRRL"},
         }) {
        for (uint8_t value = 0; value < expected.size(); ++value) {
            SCOPED_TRACE(sketch + " by " + std::to_string(value));
            const auto strategy = static_cast<Strategy>(value);
            Runs runs;
            EXPECT_EQ(BidiAnalyzer::IsRtl(strategy, Spell(sketch), "he"), expected[value] == 'R');
            EXPECT_EQ(BidiAnalyzer::GetBidiRuns(strategy, Spell(sketch), runs, "he"),
                      expected[value] == 'R');
        }
    }
    EXPECT_FALSE(BidiAnalyzer::IsRtl(Strategy::LOCALE, Spell("R"), "en"));
}

TEST(BidiAnalyzer, AnyLetterOfThePreferredDirectionDecides) {
    EXPECT_FALSE(
        BidiAnalyzer::IsRtlByAnyStrong(Spell("Ra"), /*fallback=*/true, /*preferRtl=*/false));
    EXPECT_TRUE(
        BidiAnalyzer::IsRtlByAnyStrong(Spell("R"), /*fallback=*/false, /*preferRtl=*/false));
}

TEST(BidiAnalyzer, RunsComeInTheOrderOfTheText) {
    // Each expected run has its start, its length and its level.
    for (const auto& [strategy, sketch, expected] :
         std::vector<std::tuple<Strategy, std::string, Runs>>{
             {Strategy::FIRST_STRONG_LTR, "RR ab P", {{0, 3, 1}, {3, 2, 2}, {5, 3, 1}}},
             {Strategy::FIRST_STRONG_LTR, "ab!", {{0, 3, 0}}},
             {Strategy::RTL, "ab!", {{0, 2, 2}, {2, 1, 1}}},
             {Strategy::RTL, "", {}},
         }) {
        Runs runs;
        BidiAnalyzer::GetBidiRuns(strategy, Spell(sketch), runs, "");
        EXPECT_EQ(runs, expected) << sketch;
    }
}

TEST(BidiWrapper, WrapsATextThatWouldDisturbItsContext) {
    struct Case {
        bool rtlContext;
        bool stereoReset;
        bool isolate;
        std::string text;
        std::string wrapped;
    };
    for (const Case& c : {
             // A text that runs against its context gets an embedding, and marks on both sides.
             Case{false, true, true, "R", "l<R|l"},
             {true, true, true, "a", "r>a|r"},
             // Without `stereoReset`, there is only the mark behind it. Without `isolate`, there is
             // none.
             {false, false, true, "R", "<R|l"},
             {false, true, false, "R", "<R|"},
             // A text that runs along with its context gets a mark only if it ends against it.
             {false, true, true, "a", "a"},
             {false, true, true, "aP1", "aP1l"},
             {true, true, true, "Ra", "Rar"},
         }) {
        const BidiWrapper wrapper(c.rtlContext, c.stereoReset, Strategy::FIRST_STRONG_LTR, "");
        EXPECT_EQ(wrapper.WrapUnicode(Spell(c.text), c.isolate), Spell(c.wrapped)) << c.wrapped;
    }
}

TEST(BidiWrapper, StylesStayOnTheirCharacters) {
    RichText text(Spell("RR"));
    UnderlineRichStyle style;
    text.SetRichStyle(&style, 0, 2);
    BidiWrapper(/*rtlContext=*/false, /*stereoReset=*/true, Strategy::FIRST_STRONG_LTR, "")
        .WrapUnicode(text);
    // Two formatting characters stand before the text.
    EXPECT_EQ(text.GetRangedRichStyle(&style)->start, 2u);
    EXPECT_EQ(text.GetRangedRichStyle(&style)->end, 4u);
}

TEST(BidiWrapper, HeadAndTailDirectionIgnoreEmptyEmbeddings) {
    for (const auto& [sketch, head, tail] :
         std::vector<std::tuple<std::string, Direction, Direction>>{
             {"", Direction::NONE, Direction::NONE},
             {"1 2", Direction::NONE, Direction::NONE},
             {"1aP!", Direction::LTR, Direction::RTL},
             // An embedding hides the direction of its letters. Of two, the inner one counts.
             {"<a|", Direction::RTL, Direction::RTL},
             {"<>R||", Direction::LTR, Direction::LTR},
             // Empty embeddings do not count.
             {"<|a<|", Direction::LTR, Direction::LTR},
             {"<>|1|", Direction::RTL, Direction::RTL},
             // Nor does the end of an embedding that never began.
             {"|1", Direction::NONE, Direction::NONE},
         }) {
        EXPECT_EQ(BidiWrapper::GetHeadDirection(Spell(sketch)), head) << sketch;
        EXPECT_EQ(BidiWrapper::GetTailDirection(Spell(sketch)), tail) << sketch;
    }
    // An emoji has no direction, so the letter before it counts.
    EXPECT_EQ(BidiWrapper::GetTailDirection(u"\u05D0\U0001F600"), Direction::RTL);
}

TEST(BidiUtils, WritesOneLevelForEachWideCharacter) {
    // The last 9 shows that nothing was written after the levels.
    const auto levels = [](const std::wstring& text) {
        std::vector<uint8_t> found(text.size() + 1, 9);
        BidiUtils(text).GetLevels(found.data());
        return found;
    };
    EXPECT_THAT(levels(L"a\U00010900\U0001F600\u05D0b"), ElementsAre(0, 1, 1, 1, 0, 9));
    // Two wide characters may also be the two UTF-16 units of one letter.
    EXPECT_THAT(levels({L'a', 0xD802, 0xDD00, L'b'}), ElementsAre(0, 1, 1, 0, 9));
}

TEST(BidiUtils, FirstStrongLetterTellsTheDirection) {
    EXPECT_TRUE(BidiUtils(L"\U00010900a").IsTextDirectionRTL());
    EXPECT_EQ(BidiUtils(L"").GetParaLevel(), 0);
}

}  // namespace
}  // namespace KIVO::QOR
