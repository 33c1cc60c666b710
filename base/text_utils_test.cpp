#include "base/text_utils.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(TextUtils, ConvertsCharactersOfEveryLength) {
    const std::string utf8 = "a\u00E9\u20AC\U0001F600\U0010FFFF";
    const std::u16string utf16 = u"a\u00E9\u20AC\U0001F600\U0010FFFF";
    const std::wstring wide = L"a\u00E9\u20AC\U0001F600\U0010FFFF";
    EXPECT_EQ(TextUtils::StringToU16(utf8), utf16);
    EXPECT_EQ(TextUtils::U16ToString(utf16, /*errorText=*/""), utf8);
    EXPECT_EQ(TextUtils::WstringToString(wide), utf8);
    EXPECT_EQ(TextUtils::WstringToU16(wide), utf16);
}

TEST(TextUtils, InvalidUtf8BecomesReplacementCharacters) {
    const struct {
        std::string utf8;
        std::u16string expected;
    } cases[] = {
        {"\x80z", u"\uFFFDz"},                              // a trailing byte alone
        {"\xE2\x82", u"\uFFFD"},                            // cut short by the end
        {"\xE2\x82z", u"\uFFFDz"},                          // cut short by another character
        {"\xC0\xAF", u"\uFFFD\uFFFD"},                      // an overlong form
        {"\xE0\x80\xAF", u"\uFFFD\uFFFD\uFFFD"},            // an overlong form
        {"\xED\xA0\x80", u"\uFFFD\uFFFD\uFFFD"},            // a surrogate
        {"\xF4\x90\x80\x80", u"\uFFFD\uFFFD\uFFFD\uFFFD"},  // above the last code point
    };
    for (const auto& c : cases) {
        EXPECT_EQ(TextUtils::StringToU16(c.utf8), c.expected);
    }
}

TEST(TextUtils, ZeroDoesNotEndUtf8) {
    EXPECT_EQ(TextUtils::StringToU16(std::string("a\0b", 3)), std::u16string(u"a\0b", 3));
}

TEST(TextUtils, U16ToStringReturnsErrorTextForUnpairedSurrogate) {
    for (const std::u16string& text : {std::u16string{u'a', 0xD83D}, std::u16string{0xDE00, u'a'},
                                       std::u16string{0xD83D, 0xD83D, 0xDE00}}) {
        EXPECT_EQ(TextUtils::U16ToString(text, /*errorText=*/"no"), "no");
    }
}

TEST(TextUtils, WstringToStringReturnsBuiltInErrorTextForUnpairedSurrogate) {
    EXPECT_EQ(TextUtils::WstringToString({L'a', 0xD83D}),
              "Error in conversion from u16string to string.");
}

TEST(TextUtils, WideStringWithSurrogateIsReadAsUtf16) {
    const std::wstring units{0x61, 0xD83D, 0xDE00};
    EXPECT_EQ(TextUtils::WstringToU16(units), u"a\U0001F600");
    EXPECT_EQ(TextUtils::WstringToString(units), "a\U0001F600");
    // A single unpaired surrogate is enough, even if another element needs more than 16 bits.
    EXPECT_EQ(TextUtils::WstringToU16({0x1F600, 0xDE00}), (std::u16string{0xF600, 0xDE00}));
}

TEST(TextUtils, InvalidCodePointsInWideStringAreReplaced) {
    EXPECT_EQ(TextUtils::WstringToU16({L'a', 0x110000, -1}), u"a\uFFFD\uFFFD");
}

TEST(TextUtils, ASCIIToUtf16ReadsBytesAsSignedNumbers) {
    const auto units = TextUtils::ASCIIToUtf16("a\x80");
    EXPECT_EQ(units[0], 0x61);
    EXPECT_EQ(units[1], 0xFF80);  // 0x80 as a negative number
}

TEST(TextUtils, WstringToUtf16KeepsLow16Bits) {
    EXPECT_EQ(TextUtils::WstringToUtf16({0x1F600})[0], 0xF600);
}

}  // namespace
}  // namespace KIVO::QOR
