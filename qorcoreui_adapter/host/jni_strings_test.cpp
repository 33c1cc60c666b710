/*
 * Checks the conversions against real host strings: round trips, characters that are too wide, a
 * failing NewString, and null.
 */
#include "qorcoreui_adapter/host/jni_strings.h"

#include "gmock/gmock.h"
#include "testing/capture_log.h"
#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

using JniStrings = HostFixture;

TEST_F(JniStrings, ConversionsKeepUtf16UnitsBothWays) {
    struct Case {
        std::u16string text;
        std::string modifiedUtf8;
        std::wstring wide;
    };
    // U+1F600 is the surrogate pair D83D DE00. Modified UTF-8 encodes each half by itself in three
    // bytes, ED A0 BD and ED B8 80, which is why a lone half survives as well.
    const Case cases[] = {
        {u"", "", L""},
        {u"caf\u00e9s", "caf\xC3\xA9s", L"caf\u00e9s"},
        {u"\U0001F600", "\xED\xA0\xBD\xED\xB8\x80", {0xD83D, 0xDE00}},
        {u"\xD83D!", "\xED\xA0\xBD!", {0xD83D, L'!'}},  // half a surrogate pair
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.modifiedUtf8);
        jstring text = U16StringToJString(env_, c.text);
        EXPECT_EQ(JStringToU16String(env_, text), c.text);
        EXPECT_EQ(JStringToWString(env_, text), c.wide);
        EXPECT_EQ(JStringToString(env_, text), c.modifiedUtf8);
        // Each wide character in the table fits into 16 bits, so narrowing loses nothing here.
        EXPECT_EQ(JStringToU16String(env_, WStringToJString(env_, c.wide)), c.text);
    }
}

TEST_F(JniStrings, WideCharactersAreCutTo16Bits) {
    EXPECT_EQ(JStringToU16String(env_, WStringToJString(env_, {0x1F600})), u"\xF600");
}

TEST_F(JniStrings, ConversionReturnsEmptyStringIfHostHasNoMemory) {
    // Only NewString is replaced, because the empty string that the conversions fall back to comes
    // from NewStringUTF.
    calls_.NewString = Fail<jstring>;
    const std::string log = CaptureLog([this] {
        EXPECT_EQ(env_->GetStringLength(U16StringToJString(env_, u"text")), 0);
        EXPECT_EQ(env_->GetStringLength(WStringToJString(env_, L"text")), 0);
    });
    const std::string end = " to JString failed, returning an empty string instead.\n";
    EXPECT_THAT(log, testing::HasSubstr("Converting from U16String" + end));
    EXPECT_THAT(log, testing::HasSubstr("Converting from WString" + end));
    // A leftover exception would take effect in the host although the caller got a usable string.
    EXPECT_FALSE(env_->ExceptionCheck());
}

TEST_F(JniStrings, NullBecomesEmptyString) {
    EXPECT_EQ(JStringToU16String(env_, nullptr), u"");
    EXPECT_EQ(JStringToWString(env_, nullptr), L"");
    EXPECT_EQ(JStringToString(env_, nullptr), "");
}

}  // namespace
}  // namespace KIVO::QOR
