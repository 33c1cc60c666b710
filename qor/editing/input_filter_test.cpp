#include <gtest/gtest.h>

#include <optional>

#include "qor/editing/char_set_input_filters.h"
#include "qor/editing/length_filter.h"
#include "qor/editing/upper_case_filter.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {
namespace {

constexpr auto REFUSED = std::nullopt;

/// A filter gets `range` of `source`, which is to replace `destRange` of `dest`. It leaves
/// `result`, or returns false if that is REFUSED.
struct Case {
    std::u16string source;
    std::optional<std::u16string> result;
    StringIndex range{0, static_cast<int>(source.size())};
    std::u16string dest = {};
    StringIndex destRange = {};
};

/// Checks each case twice: with strings and with rich texts.
void Expect(InputFilter&& filter, std::initializer_list<Case> cases) {
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.source));
        std::u16string plain = c.source;
        RichText rich(c.source);
        EXPECT_EQ(filter.Filter(plain, c.range, c.dest, c.destRange), c.result.has_value());
        EXPECT_EQ(filter.Filter(rich, c.range, RichText(c.dest), c.destRange),
                  c.result.has_value());
        EXPECT_EQ(plain, c.result.value_or(c.source));
        EXPECT_EQ(rich.GetText(), plain);
    }
}

TEST(InputFilter, PatternChecksEachUnitSeparately) {
    Expect(CharInputFilter(u"[0-9]"), {{u"a1b2", u"12"}, {u"ab", u""}, {u"1😀2", u"12"}});
    Expect(CharInputFilter(u"[a-z]+"), {{u"aBc", u"ac"}, {u"abcd", u"bc", {1, 3}}});
    Expect(CharInputFilter(u"."), {{u"aéb", u"aéb"}});
    Expect(CharInputFilter(u"[^0-9]"), {{u"1שלום2 é3字😀", u"שלום é字😀"}});
    Expect(CharInputFilter(u"[א-ת]"), {{u"aשלום1", u"שלום"}});
    Expect(CharInputFilter(u"é"), {{u"aéb", u"é"}});
    Expect(CharInputFilter(u"[a-zA-Z0-9 .]+"), {{u"a😀b", u"ab"}});
    Expect(CharInputFilter(u"[^ ]+"), {{u"a 😀", u"a😀"}});
}

TEST(InputFilter, PatternFilterRefusesEmptySourceAndInvalidRange) {
    Expect(CharInputFilter(u"[a-z]+"), {{u"", REFUSED},
                                        {u"aB", REFUSED, {1, 3}},
                                        {u"aB", REFUSED, {2, 1}},
                                        {u"aB", REFUSED, {-1, 1}}});
}

TEST(InputFilter, InvalidPatternAcceptsNothing) {
    Expect(CharInputFilter(u"[a"), {{u"[a", u""}});
}

TEST(InputFilter, TooComplexPatternAcceptsNothing) {
    constexpr int DEPTH = 90'000;
    const std::u16string letters(DEPTH, u'a');
    std::u16string groups(DEPTH, u'(');
    groups.append(u"a").append(DEPTH, u')');
    for (const std::u16string& pattern : {letters, groups, std::u16string(u"(a?){30000}")}) {
        Expect(CharInputFilter(pattern), {{u"ab", u""}});
    }
    // A set in brackets may have any length.
    Expect(CharInputFilter(u"[" + letters + u"]"), {{u"ab", u"a"}});
}

TEST(InputFilter, PatternMayListThousandsOfAlternatives) {
    std::u16string pattern = u"[a|]|(b|c)|\\.";
    for (char16_t letter = u'\u4e00'; letter < u'\u7000'; ++letter) {
        pattern.append(u"|").append(1, letter);
    }
    Expect(CharInputFilter(pattern + u"|(y|z)"),
           {{u"a|bcd.,\u4e00\u5f00\u6fff\u7000xyz", u"a|bc.\u4e00\u5f00\u6fffyz"}});
    Expect(CharInputFilter(pattern + u"|(x"), {{u"abx\u4e00", u""}});  // no valid expression
}

TEST(InputFilter, CustomCharacterSetReplacesDefault) {
    Expect(NumberInputFilter(), {{u"+1,5e-0.9", u"+15-0.9"}});
    Expect(NumberInputFilter(u"01234567"), {{u"-1081", u"101"}});
    Expect(NumberInputFilter(u""), {{u"12", u""}});
    Expect(AlphabetInputFilter(), {{u"a_Z1@é.x-", u"a_Z@.x"}});
}

TEST(InputFilter, LengthFilterCutsSourceRange) {
    Expect(LengthFilter(5), {{u"abcdefgh", u"abcde"},
                             {u"abcdefgh", u"bcdef", {1, 8}},
                             {u"abcdefgh", u"cd", {2, 4}},
                             {u"", u""}});
    Expect(LengthFilter(0), {{u"a", u""}});
}

TEST(InputFilter, LengthFilterCountsRemainingDestination) {
    // Only the y is replaced, so x and z take 2 of the 5 units.
    Expect(LengthFilter(5), {{u"abcdefgh", u"abc", {0, 8}, u"xyz", {1, 2}},
                             {u"ab", u"", {0, 2}, u"too long", {0, 0}}});
    Expect(LengthFilter(UINT32_MAX), {{u"ab", u"ab", {0, 2}, u"x", {0, 0}}});
}

TEST(InputFilter, LengthFilterRefusesInvalidRanges) {
    Expect(LengthFilter(5), {{u"ab", REFUSED, {0, 3}}, {u"ab", REFUSED, {0, 2}, u"x", {0, 2}}});
}

TEST(InputFilter, LengthFilterNeverSplitsEmoji) {
    Expect(LengthFilter(3), {{u"ab😀", u"ab"}, {u"a😀b", u"a😀"}});  // an emoji has two units
    Expect(LengthFilter(1), {{u"😀", u""}});
}

TEST(InputFilter, UpperCaseFilterFollowsLocale) {
    Expect(UpperCaseFilter(),
           {{u"maße", u"MASSE"}, {u"abc", u"B", {1, 2}}, {u"a", REFUSED, {0, 2}}, {u"", u""}});
    Expect(UpperCaseFilter(u"tr"), {{u"i", u"İ"}});
}

TEST(InputFilter, StylesStayOnTheirCharacters) {
    UnderlineRichStyle style(0);
    RichText text(u"1a2b3c4");
    text.SetRichStyle(&style, 3, 6);  // on "b3c"
    AlphabetInputFilter().Filter(text, {0, 7}, RichText(), {});
    UpperCaseFilter().Filter(text, {0, 3}, RichText(), {});
    LengthFilter(2).Filter(text, {0, 3}, RichText(), {});

    EXPECT_EQ(text.GetText(), u"AB");
    const auto range = text.GetRangedRichStyle(&style);
    ASSERT_NE(range, nullptr);
    EXPECT_EQ(range->start, 1u);
    EXPECT_EQ(range->end, 2u);
}

}  // namespace
}  // namespace KIVO::QOR
