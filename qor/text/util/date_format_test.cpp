#include "qor/text/util/date_format.h"

#include <utility>

#include "gmock/gmock.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/rich_text.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using ::testing::HasSubstr;

/// 15 March 2021, 12:00 UTC: the same month in every time zone.
constexpr double TIME = 1615809600000;

TEST(DateFormat, TextFollowsPatternAndLocale) {
    EXPECT_EQ(DateFormat::Format(TIME, u"MMMM yyyy", "de"), u"März 2021");
    // An empty pattern means the full date and time. The day depends on the time zone.
    EXPECT_NE(DateFormat::Format(TIME, u"", "en").find(u"day, March 1"), std::u16string::npos);
}

TEST(DateFormat, DateIsReadWithOnePatternAndWrittenWithOther) {
    EXPECT_EQ(DateFormat::Format(u"05.01.2020", u"EEEE, d MMM", u"dd.MM.yyyy", "en"),
              u"Sunday, 5 Jan");
    // An empty pattern means the one with which the date was read.
    EXPECT_EQ(DateFormat::Format(u"5.1.2020", u"", u"dd.MM.yyyy", "en"), u"05.01.2020");
}

TEST(DateFormat, RichTextPatternKeepsLiterals) {
    const std::pair<const char16_t*, const char16_t*> cases[] = {
        {u"yyyy'y'MM'M'dd", u"2020y01M05"},
        {u"h 'o''clock' a", u"3 o'clock PM"},
        {u"''yy''", u"'20'"},
        {u"d 'of MMM", u"5 of MMM"},         // the quoted text has no end
        {u"B r 12 HH:mm", u"B r 12 15:07"},  // B and r are not replaced
        {u"MMMM M", u"January January"},     // both get the value of the first
        {u"LLL QQQ b", u"Jan Q1 PM"},
        {u"", u""},
    };
    for (const auto& [pattern, expected] : cases) {
        RichText text(pattern);
        DateFormat::Format(u"2020-01-05 15:07", text, u"yyyy-MM-dd HH:mm", "en");
        EXPECT_EQ(text.GetText(), expected);
    }
}

TEST(DateFormat, FieldValuesTakeStylesOfPatternLetters) {
    UnderlineRichStyle month, year;
    RichText text(u"'in' MMMM y");
    text.SetRichStyle(&month, 5, 9);
    text.SetRichStyle(&year, 10, 11);

    DateFormat::Format(TIME, text, "en");
    EXPECT_EQ(text.GetText(), u"in March 2021");
    const auto rangeOf = [&](const RichStyle& style) {
        const auto range = text.GetRangedRichStyle(&style);
        return std::pair(range->start, range->end);
    };
    EXPECT_EQ(rangeOf(month), std::pair(3u, 8u));
    EXPECT_EQ(rangeOf(year), std::pair(9u, 13u));
}

TEST(DateFormat, TextThatIsNoDateIsLoggedAndLeavesRichText) {
    RichText text(u"yyyy 'x'");
    const std::string log = CaptureLog([&] {
        EXPECT_EQ(DateFormat::Format(u"never", u"yyyy", u"dd.MM.yyyy", "en"), u"");
        DateFormat::Format(u"never", text, u"dd.MM.yyyy", "en");
    });
    EXPECT_EQ(text.GetText(), u"yyyy 'x'");
    // 9 is U_PARSE_ERROR.
    EXPECT_THAT(log, HasSubstr("DateFormat::[ParseDate]::udat_parse:error[9]."));
}

TEST(DateFormat, MalformedLocaleIsLoggedAndLeavesRichText) {
    RichText text(u"yyyy 'x'");
    const std::string log = CaptureLog([&] {
        EXPECT_EQ(DateFormat::Format(TIME, u"yyyy", "Brazilian Portuguese"), u"");
        DateFormat::Format(TIME, text, "en@=");
    });
    EXPECT_EQ(text.GetText(), u"yyyy 'x'");
    // 1 is U_ILLEGAL_ARGUMENT_ERROR.
    EXPECT_THAT(log, HasSubstr("DateFormat::[Format]::udat_open:error[1]."));
}

TEST(DateFormat, EmptyResultIsLoggedAsFailure) {
    constexpr char16_t ONLY_QUOTE[] = u"'";  // a pattern that gives an empty text
    RichText text(ONLY_QUOTE);
    const std::string log = CaptureLog([&] {
        EXPECT_EQ(DateFormat::Format(TIME, ONLY_QUOTE, "en"), u"");
        DateFormat::Format(TIME, text, "en");
    });
    EXPECT_THAT(log, HasSubstr("DateFormat::[FormatDate]::udat_format:error["));
    EXPECT_THAT(log, HasSubstr("DateFormat::[GetDateReplacement]::udat_format:error["));
}

}  // namespace
}  // namespace KIVO::QOR
