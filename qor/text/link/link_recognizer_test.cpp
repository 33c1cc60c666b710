/*
 * Tests link recognition from the text to the final list, and the deadlines and error logs of the
 * RegexUtils below it. Most tests go through ExpectTargets, which joins the targets into one
 * string and also requires an empty log. The fixture stops the clock, so time matters only in the
 * tests that release it or set it themselves.
 */
#include "qor/text/link/link_recognizer.h"

#include <tuple>

#include "base/clock.h"
#include "base/text_utils.h"
#include "gmock/gmock.h"
#include "qor/text/link/regex_utils.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using ::testing::HasSubstr;
using Link = LinkRecognizer::Link;
using enum LinkRecognizer::LinkCategoryMask;

/// What is logged when a search has reached its deadline.
constexpr char STOPPED[] = "LinkRecognizer::[Find]::uregex_find:error[66323].";

/// Stops the clock, so that no search reaches its deadline because the machine is busy.
class LinkRecognizerTest : public testing::Test {
protected:
    LinkRecognizerTest() { SteadyClock::Set(1); }
    ~LinkRecognizerTest() override { SteadyClock::Release(); }

    /// Returns the targets of all links in the text, each followed by a bar.
    static std::string Targets(const std::u16string& text, uint8_t mask) {
        std::vector<Link> links;
        LinkRecognizer::RecognizeLinks(text, mask, links);
        std::string targets;
        for (const Link& link : links) {
            targets += TextUtils::U16ToString(link.target, "?") + "|";
        }
        return targets;
    }

    /// Expects these targets, each followed by a bar, and that nothing is logged.
    static void ExpectTargets(const std::u16string& text, uint8_t mask, const char* targets) {
        // A search that fails keeps the links found so far and only logs. Without the check of the
        // log, such a failure could pass for a text without links.
        EXPECT_EQ(CaptureLog([&] { EXPECT_EQ(Targets(text, mask), targets); }), "");
    }
};

TEST_F(LinkRecognizerTest, FindsWebUrls) {
    ExpectTargets(u"see a.org, b.co.za and c.notatld.", WEB_URL, "http://a.org|http://b.co.za|");
    // The boundary behind the address rejects "com" here, as more letters follow.
    ExpectTargets(u"a.community", WEB_URL, "http://a.community|");
    // Behind a scheme, a host needs no dot and no known top-level domain.
    ExpectTargets(u"(https://me:pw@host:8080/a%20b?c=d#e f", WEB_URL,
                  "https://me:pw@host:8080/a%20b?c=d#e|");
    ExpectTargets(u"RTSP://Cam/1 WWW.A.COM", WEB_URL, "RTSP://Cam/1|http://WWW.A.COM|");
    // The second address is part of the first one's query, so it is no link of its own.
    ExpectTargets(u"a.org/?to=http://b.org", WEB_URL, "http://a.org/?to=http://b.org|");
    // The first number of an IPv4 address cannot be 0. In 256, the match could only stop after
    // "25", where no word ends.
    ExpectTargets(u"10.0.0.255:80 0.1.2.3 1.2.3.256", WEB_URL, "http://10.0.0.255:80|");
    // The no-break space is taken out of the international characters, so it separates the two
    // addresses.
    ExpectTargets(u"пример.рф\u00A0a.xn--p1ai", WEB_URL, "http://пример.рф|http://a.xn--p1ai|");
    ExpectTargets(u"ftp://a.org", WEB_URL, "");
    ExpectTargets(u"me@a.org", WEB_URL, "");  // the domain of an e-mail address
}

TEST_F(LinkRecognizerTest, PunctuationAroundAddressAtEndOfTextIsLeftOut) {
    ExpectTargets(u"see a.org/b.", WEB_URL, "http://a.org/b|");
    // The end of the text also counts as reached before a final line break.
    ExpectTargets(u"seen a.org/b?!\n", WEB_URL, "http://a.org/b|");
    ExpectTargets(u"看 a.org/b。", WEB_URL, "http://a.org/b|");
    ExpectTargets(u"(see a.org/b)", WEB_URL, "http://a.org/b|");
    // The last slash goes too: there is no word boundary between "/" and ")", so the match falls
    // back to the "b".
    ExpectTargets(u"(a.org/b/).", WEB_URL, "http://a.org/b|");
    ExpectTargets(u"(to me@a.org)", EMAIL_ADDRESS, "mailto:me@a.org|");
}

TEST_F(LinkRecognizerTest, PunctuationThatBelongsToAddressStays) {
    // The closing bracket may end the address because its pair encloses no "/", "?" or space. In
    // "(see a.org/b)" above, it encloses both a space and a slash.
    ExpectTargets(u"a.org/b_(c)", WEB_URL, "http://a.org/b_(c)|");
    ExpectTargets(u"a.org/b/?c=", WEB_URL, "http://a.org/b/?c=|");
}

TEST_F(LinkRecognizerTest, FindsEmailAddresses) {
    // Chinese characters count as letters, so without a space they belong to the name before the
    // "@".
    ExpectTargets(u"写信me@a.org。", EMAIL_ADDRESS, "mailto:写信me@a.org|");
    // The web search also matches mail.a.org, but FilterWebUrl drops it because of the "@" before
    // it.
    ExpectTargets(u"to o'b+c@mail.a.org.", WEB_URL | EMAIL_ADDRESS, "mailto:o'b+c@mail.a.org|");
    // The top-level domain is too short, the name ends in a full stop, and the host has no dot.
    ExpectTargets(u"me@a.b me.@a.org me@host", EMAIL_ADDRESS, "");
}

TEST_F(LinkRecognizerTest, FindsPhoneNumbersExceptAtEndOfText) {
    ExpectTargets(u"call +86-13812345678 or (010)1234567, not 12", PHONE_NUMBER,
                  "tel:+86-13812345678|tel:(010)1234567|");
    // No shorter number is found either, since 555123 would end before a digit.
    ExpectTargets(u"call 5551234", PHONE_NUMBER, "");
}

TEST_F(LinkRecognizerTest, FindsPostalAddresses) {
    ExpectTargets(u"我在北京市海淀区中关村大街27号。", MAP_ADDRESS, "北京市海淀区中关村大街27号|");
    ExpectTargets(u"深圳市南山区科苑路8号2栋301室\n去延边朝鲜族自治州\n香港特别行政区", MAP_ADDRESS,
                  "深圳市南山区科苑路8号2栋301室|延边朝鲜族自治州|香港特别行政区|");
    // A city is found without its title 市. The two addresses stay apart because the text behind
    // the comma has none of the titles that could extend the first one.
    ExpectTargets(u"广西壮族自治区桂林, 海南省海口市", MAP_ADDRESS,
                  "广西壮族自治区桂林|海南省海口市|");
}

TEST_F(LinkRecognizerTest, FindsOnlyRequestedKinds) {
    ExpectTargets(u"a.org 5551234 北京", /*mask=*/0, "");
}

TEST_F(LinkRecognizerTest, FirstOrLongerOfOverlappingLinksStays) {
    constexpr uint8_t ALL_KINDS = WEB_URL | EMAIL_ADDRESS | PHONE_NUMBER | MAP_ADDRESS;
    // The web search finds a.org at 0-5, but the e-mail address at 0-14 is longer and sorts first.
    // The space at the end lets 678 match as a phone number, which is then dropped because it
    // begins inside the web address.
    EXPECT_EQ(Targets(u"a.org@mail.com 12345.com/678 ", ALL_KINDS),
              "mailto:a.org@mail.com|http://12345.com/678|");
}

TEST_F(LinkRecognizerTest, LinksAlreadyInTheListAreSortedAndChecked) {
    // The new link ends at 8, where "adjacent" starts. So "adjacent" is dropped.
    std::vector<Link> links = {{MAP_ADDRESS, u"adjacent", 8, 10}, {MAP_ADDRESS, u"first", 0, 1}};
    LinkRecognizer::RecognizeLinks(u"\U0001F600 a.org ....", WEB_URL, links);
    ASSERT_EQ(links.size(), 2u);
    EXPECT_EQ(links[0].target, u"first");
    // Positions count UTF-16 units: the emoji takes two and the space one, so a.org covers 3 to 8.
    EXPECT_EQ(std::tuple(links[1].category, links[1].start, links[1].end),
              std::tuple(WEB_URL, 3u, 8u));
}

TEST_F(LinkRecognizerTest, TextThatOverridesItsDirectionHasNoLinks) {
    // The text has two unsupported characters, but the check returns after logging the first one
    // in its table.
    EXPECT_THAT(CaptureLog([] { EXPECT_EQ(Targets(u"\u202E a.org \u202C", WEB_URL), ""); }),
                HasSubstr("LinkRecognizer::[ContainsUnsupportedCharacters]::Unsupported character "
                          "for applying links:[202c]."));
}

TEST_F(LinkRecognizerTest, EndlessSearchIsStopped) {
    SteadyClock::Release();  // these searches have to reach their deadlines
    // The letters can be split into host labels in a vast number of ways, and no label can end at
    // the underscore.
    EXPECT_THAT(CaptureLog([] { Targets(u"http://" + std::u16string(60, u'a') + u"_", WEB_URL); }),
                HasSubstr(STOPPED));
    // No number may end before a digit or at the end of the text, so every start fails after
    // trying many ways to divide the digits.
    EXPECT_THAT(CaptureLog([] { Targets(std::u16string(90'000, u'1'), PHONE_NUMBER); }),
                HasSubstr(STOPPED));
}

TEST_F(LinkRecognizerTest, LongerTextHasMoreTime) {
    // Searches in the short text have 100 ms, those in the long text 200 ms.
    const std::u16string shortText(100'000, u'a');
    const std::u16string longText(100'001, u'a');
    const RegexUtils letter(u"A");  // also matches "a"
    RegexUtils early(letter, shortText);
    RegexUtils late(letter, longText);
    SteadyClock::Set(99'000'000);
    EXPECT_TRUE(early.Find(0));
    SteadyClock::Set(199'000'000);
    // The clock stands still during a call, so this fails only because the deadline was set before
    // it and covers several searches.
    EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(early.Find(1)); }), HasSubstr(STOPPED));
    EXPECT_TRUE(late.Find(1));
}

TEST_F(LinkRecognizerTest, ExpressionFailuresAreLogged) {
    const std::u16string text = u"abc";
    int start = 0;
    int end = 0;
    const std::string log = CaptureLog([&] {
        // An unclosed bracket does not compile. The object made from the failed expression has to
        // stay usable: it holds null and finds nothing.
        RegexUtils broken(RegexUtils(u"("), text);
        EXPECT_EQ(broken.GetObject(), nullptr);
        EXPECT_FALSE(broken.Find(0));
        RegexUtils withoutMatch(RegexUtils(u"x"), text);
        // Without a Find before it, there is no match whose position could be read.
        EXPECT_FALSE(withoutMatch.GetStartAndEnd(start, end));
    });
    EXPECT_THAT(log, HasSubstr("LinkRecognizer::[RegexUtils]::uregex_open:error[66310]."));
    EXPECT_THAT(log, HasSubstr("LinkRecognizer::[GetStartAndEnd]::uregex_start:error[66306]."));
}

}  // namespace
}  // namespace KIVO::QOR
