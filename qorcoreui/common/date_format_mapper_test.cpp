#include "qorcoreui/common/date_format_mapper.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

struct Case {
    std::u16string format;
    std::u16string converted;
};

TEST(DateFormatMapper, PatternsBecomeSpecifiers) {
    // Of the patterns that match, the longest is used: some stand for a whole date or time.
    const Case cases[] = {
        {u"yyyy-MM-dd HH:mm:ss", u"%G-%m-%d %T"},
        {u"yyyy - MM - dd", u"%F"},
        {u"MMMM d", u"%B d"},  // d is no pattern of its own
        {u"EEEE", u"%A"},
        {u"EEE MMM d HH:mm:ss yyyy", u"%c"},
        {u"EEE MMM d HH:mm yyyy", u"%a %b d %R %G"},
        {u"hh:mm:ss a", u"%r"},
        {u"MMMMM", u"%BM"},
        {u"100%", u"100%%"},
        {u"SS", u"%S"},
        {u"?", u"?"},
        {u"", u""},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(DateFormatMapper::Convert(c.format, /*toPattern=*/false), c.converted);
    }
}

TEST(DateFormatMapper, SpecifiersBecomePatterns) {
    const Case cases[] = {
        {u"%F", u"yyyy - MM - dd"},
        {u"%S", u"ss"},
        {u"%%", u"%"},
        {u"%%d", u"%d"},  // the result is not converted again
        {u"%H.%M %Q", u"HH.mm %Q"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(DateFormatMapper::Convert(c.format, /*toPattern=*/true), c.converted);
    }
}

}  // namespace
}  // namespace KIVO::QOR
