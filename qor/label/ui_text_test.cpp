// The source and the shown text of a text component, its observers and its colours.
//
// In the texts of TextFixture, a line is 20 pixels high, and a letter A takes up 10 pixels of it.
// The ink of an A is 8 wide and 14 high, and begins 2 below the top of the line.
#include "qor/label/ui_text.h"

#include <tuple>

#include "gmock/gmock.h"
#include "qor/accessibility/accessibility_client.h"
#include "qor/device/barrierfree_records.h"
#include "qor/editing/char_input_filter.h"
#include "qor/editing/length_filter.h"
#include "qor/editing/upper_case_filter.h"
#include "qor/element/ui_state_color.h"
#include "qor/text/rich/interactive_styles.h"
#include "qor/text/rich/rich_text.h"
#include "testing/host_owned.h"
#include "testing/text_fixture.h"

namespace KIVO::QOR {

namespace {

using testing::ElementsAre;
using Conversion = UIText::ConversionType;
using Box = RectT<int>;

class TextTest : public TextFixture {
protected:
    /// The arguments of TextObserver::onTextChanged_: text, start, before and count.
    using Change = std::tuple<std::u16string, uint32_t, uint32_t, int>;

    static std::shared_ptr<UIText::TextObserver> Observe(UIText& text,
                                                         std::function<void()> action) {
        auto observer = std::make_shared<UIText::TextObserver>();
        observer->onTextChanged_ = [action](const auto&...) { action(); };
        text.AddTextObserver(observer);
        return observer;
    }

    /// Adds an observer that stores its arguments in `changes_`.
    std::shared_ptr<UIText::TextObserver> Record(UIText& text) {
        auto observer = std::make_shared<UIText::TextObserver>();
        observer->onTextChanged_ = [this](const auto&... all) { changes_.emplace_back(all...); };
        text.AddTextObserver(observer);
        return observer;
    }

    /// Calls `action` with the old and the new value when the text's colour or size changes.
    /// `property` is the name of one of these two.
    static void Watch(UIText& text, std::u16string property,
                      std::function<void(const std::vector<int>&)> action) {
        text.SetObserverManager(std::make_shared<UIComponent::ObserverManager>(
            [=](const std::u16string& changed, const std::vector<int>& values) {
                if (changed == property) {
                    action(values);
                }
            }));
    }

    /// Checks what the two filters, one after the other, leave of a plain and of a rich text.
    void ExpectFiltered(InputFilter& first, InputFilter& second, const std::u16string& source,
                        const std::u16string& filtered) {
        UIText text;
        text.AddInputFilter(&first);
        text.AddInputFilter(&second);
        Record(text);
        text.SetText(source);
        EXPECT_EQ(text.GetText(), filtered);
        EXPECT_THAT(changes_, ElementsAre(Change(filtered, 0, 0, filtered.size())));

        RichText rich(source);
        text.SetRichText(&rich);
        EXPECT_EQ(rich.GetText(), filtered);
    }

    /// Returns the ink of a line of `count` letters A.
    static Box InkOfLetters(int count) { return {0, 2, 10 * count - 2, 14}; }

    std::vector<Change> changes_;
};

TEST_F(TextTest, LabelTakesLittleMoreMemoryThanAComponent) {
    // Screens have many labels, so each new member of a text has to be worth its memory.
    EXPECT_LE(sizeof(UIText), sizeof(UIComponent) + 400);
}

const struct {
    const char* name;
    Conversion conversion;
    bool multiple;
    std::u16string source;
    std::u16string shown;
} CONVERSIONS[] = {
    // U+FEFF has no width, and replaces a carriage return.
    {"none", Conversion::NONE, true, u"a\r\nb", u"a\r\nb"},
    {"none, but a single line", Conversion::NONE, false, u"a\r\nb\n", u"a\uFEFF b "},
    {"single line", Conversion::SINGLE_LINE, true, u"a\r\nb", u"a\uFEFF b"},
    {"line feeds only", Conversion::CRLF_TO_LF, true, u"a\r\nb\r", u"a\uFEFF\nb\uFEFF"},
    {"upper case", Conversion::UPPER_CASE, false, u"a\u00DF\nb", u"ASS B"},
    {"a dot for each UTF-16 unit", Conversion::PASSWORD, true, u"a\n\U0001F600",
     u"\u2022\u2022\u2022\u2022"},
    {"the hint is not converted", Conversion::PASSWORD, false, u"", u"a\nhint"},
};

TEST_F(TextTest, ConversionsChangeOnlyTheShownText) {
    for (const auto& [name, conversion, multiple, source, shown] : CONVERSIONS) {
        SCOPED_TRACE(name);
        UIText text;
        text.SetHint(u"a\nhint");
        text.SetText(source);
        text.SetTextConversion(conversion);
        text.SetMultipleLine(multiple, /*updateConversion=*/false);
        EXPECT_EQ(text.GetDisplayText(), shown);
        EXPECT_EQ(text.GetText(), source);
    }
}

TEST_F(TextTest, RichTextIsConvertedLikePlainText) {
    for (const auto& [name, conversion, multiple, source, shown] : CONVERSIONS) {
        SCOPED_TRACE(name);
        UIText text;
        text.SetHint(u"a\nhint");
        text.SetText(u"other");
        text.SetTextConversion(conversion);
        text.SetMultipleLine(multiple, /*updateConversion=*/false);
        RichText rich(source);
        text.SetRichText(&rich);
        EXPECT_EQ(text.GetDisplayText(), shown);
        EXPECT_EQ(text.GetText(), source);
    }
}

TEST_F(TextTest, SetMultipleLineWithConversionRevealsPassword) {
    for (const bool multiple : {true, false}) {
        UIText text;
        text.SetText(u"key");
        text.SetTextConversion(Conversion::PASSWORD);
        text.SetMultipleLine(multiple, /*updateConversion=*/true);
        EXPECT_EQ(text.GetDisplayText(), u"key");
        EXPECT_EQ(text.GetTextConversion(), multiple ? Conversion::NONE : Conversion::SINGLE_LINE);
    }
}

TEST_F(TextTest, NullRichTextIsIgnored) {
    UIText& text = AddText(u"A");
    text.SetRichText(nullptr);
    EXPECT_EQ(text.GetText(), u"A");
}

TEST_F(TextTest, DestroyedRichTextCountsAsEmpty) {
    UIText& text = AddText(u"A");
    {
        RichText rich(u"AAA");
        text.SetRichText(&rich);
        EXPECT_EQ(GetInkBounds(), InkOfLetters(3));
    }
    EXPECT_EQ(text.Length(), 0u);
    text.SetTextConversion(Conversion::UPPER_CASE);  // shows the source again
    EXPECT_EQ(GetInkBounds(), Box());
    text.SetText(u"A");  // the same plain text as before the rich text
    EXPECT_EQ(GetInkBounds(), InkOfLetters(1));
}

TEST_F(TextTest, SecondFilterGetsTheShorterResultOfTheFirst) {
    CharInputFilter letters(u"[a-z]");
    UpperCaseFilter capitals;
    ExpectFiltered(letters, capitals, /*source=*/u"a1b2", /*filtered=*/u"AB");
}

TEST_F(TextTest, SecondFilterGetsTheLongerResultOfTheFirst) {
    UpperCaseFilter capitals;
    LengthFilter limit(10);
    ExpectFiltered(capitals, limit, /*source=*/u"\u00DFa", /*filtered=*/u"SSA");
}

TEST_F(TextTest, ObserversGetEachNewSourceWithLengths) {
    UIText text;
    Record(text);
    RichText rich(u"rich!");
    text.SetText(u"abc");
    text.SetRichText(&rich);
    text.SetText(u"x");
    // `before` is the length of the last plain text or, for a rich text, its own length.
    EXPECT_THAT(changes_, ElementsAre(Change(u"abc", /*start=*/0, /*before=*/0, /*count=*/3),
                                      Change(u"rich!", /*start=*/0, /*before=*/5, /*count=*/5),
                                      Change(u"x", /*start=*/0, /*before=*/3, /*count=*/1)));
}

TEST_F(TextTest, ObserversAreNotCalledForTheSameTextOrAHint) {
    UIText text;
    text.SetText(u"abc");
    Record(text);
    text.SetText(L"abc");
    text.SetHint(u"hint");
    EXPECT_THAT(changes_, testing::IsEmpty());
}

TEST_F(TextTest, DisabledObserverIsNotCalled) {
    UIText text;
    const auto observer = Record(text);
    text.SetText(u"abc");
    ASSERT_EQ(changes_.size(), 1u);
    observer->enabled_ = false;
    text.SetText(u"unheard");
    EXPECT_EQ(changes_.size(), 1u);
}

TEST_F(TextTest, ObserverMayRemoveAndAddObservers) {
    UIText text;
    std::shared_ptr<UIText::TextObserver> first;
    // The observer clears its own function while that runs. Reading `name` afterwards checks that
    // the closure still exists.
    first = Observe(text, [&, name = std::string(40, 'n')] {
        first->onTextChanged_ = nullptr;
        text.ClearTextObservers();
        for (int i = 0; i < 8; ++i) {
            Observe(text, [] { FAIL() << "added during the change"; });
        }
        EXPECT_EQ(name, std::string(40, 'n'));
    });
    Record(text);  // this observer is removed too, but still gets the present report
    text.SetText(u"a");
    EXPECT_THAT(changes_, ElementsAre(Change(u"a", 0, 0, 1)));
}

TEST_F(TextTest, AllObserversAreCalledIfTheFirstReleasesTheText) {
    auto text = MakeHostOwned<UIText>();
    text->SetHint(u"hint");
    Observe(*text, [&] { text.reset(); });
    Record(*text);
    text->SetText(u"a");
    EXPECT_EQ(text, nullptr);
    EXPECT_THAT(changes_, ElementsAre(Change(u"a", 0, 0, 1)));
}

TEST_F(TextTest, ObserversAreCalledIfTheColourObserverReleasesTheText) {
    auto text = MakeHostOwned<UIText>();
    text->SetHint(u"hint");  // the text that replaces the hint reports its colour
    Watch(*text, UIText::TEXT_COLOR_OBSERVERS_HANDLER, [&](auto&) { text.reset(); });
    Record(*text);
    text->SetText(u"a");
    EXPECT_EQ(text, nullptr);
    EXPECT_THAT(changes_, ElementsAre(Change(u"a", 0, 0, 1)));
}

TEST_F(TextTest, AccessibilityEventReportsTheReplacedText) {
    struct Service : AccessibilitySystemAbilityClient {
        bool IsAccessibilityEnabled() override { return true; }
    };
    struct Spy : UIText {
        using UIText::UIText;
        void SendBarrierfreeEventImpl(std::unique_ptr<BarrierfreeEvent>& event) override {
            last = *event;
        }
        BarrierfreeEvent last;
    };
    Spy& text = AddText<Spy>(u"old");
    Draw();
    AccessibilityClient& client = *AccessibilityClient::GetInstance();
    _jobject context;  // only its address matters
    client.SetServiceSource([](jobject) { return std::make_shared<Service>(); });
    client.RegisterAbilityContext(&context);
    client.MarkNewFrame();  // makes the client ask the service again

    text.SetText(u"newer");

    // Restores the usual service, for the other tests.
    client.ReleaseAbilityContext(&context);
    client.SetServiceSource(AccessibilitySystemAbilityClient::GetInstance);
    client.MarkNewFrame();

    const BarrierfreeEvent& event = text.last;
    EXPECT_EQ(event.type, BarrierfreeEvent::TEXT_CHANGED);
    EXPECT_EQ(std::tie(event.index, event.beforeText, event.removedCount, event.addedCount),
              std::tuple(0, L"old", 3, 5));
}

// Colours and size. ------------------------------------------------------------------------------

TEST_F(TextTest, TextWithoutAPaintHasDefaultColours) {
    UIText text;
    text.SetObjectBound();  // a text with a host object has them too
    text.SetEnabled(false);
    EXPECT_EQ(text.GetPaint()->GetColor(), 0x61000000u);  // translucent black
    text.SetEnabled(true);
    EXPECT_EQ(text.GetPaint()->GetColor(), SK_ColorBLACK);
    text.SetHint(u"hint");
    EXPECT_EQ(text.GetPaint()->GetColor(), 0xFF888888u);  // gray
}

TEST_F(TextTest, TextWithAPaintHasNoDefaultColours) {
    QORPaint paint;
    paint.SetColor(SK_ColorRED);
    UIText text(&paint);
    text.SetText(u"a");
    text.SetEnabled(false);
    EXPECT_EQ(paint.GetColor(), SK_ColorRED);
    EXPECT_EQ(text.GetTextStateColor(), nullptr);
}

TEST_F(TextTest, TextAfterAHintHasTheColourOfThePaint) {
    QORPaint& paint = Make<QORPaint>();
    paint.SetColor(SK_ColorRED);
    UIText text(&paint);
    EXPECT_EQ(text.GetTextColor(), Rgb(SK_ColorRED));
    text.SetHint(u"hint");
    text.SetText(u"a");
    EXPECT_EQ(text.GetTextLayer()->GetTextColor(), Rgb(SK_ColorRED));

    text.SetText(u"");
    text.SetHint(u"");
    paint.SetColor(SK_ColorGREEN);
    text.UpdatePaint();
    text.SetHint(u"hint");
    text.SetText(u"a");
    EXPECT_EQ(text.GetTextLayer()->GetTextColor(), Rgb(SK_ColorGREEN));
}

TEST_F(TextTest, NewTextColourReplacesTheColourOfThePaint) {
    QORPaint& paint = Make<QORPaint>();
    paint.SetColor(SK_ColorRED);
    UIText text(&paint);
    text.SetTextColor(Rgb(SK_ColorBLACK));
    EXPECT_EQ(text.GetTextLayer()->GetTextColor(), Rgb(SK_ColorBLACK));
}

TEST_F(TextTest, HintKeepsTheHintColourUntilTextIsSet) {
    UIText& text = AddText(u"");
    std::vector<std::vector<int>> reports;
    Watch(text, UIText::TEXT_COLOR_OBSERVERS_HANDLER,
          [&](auto& values) { reports.push_back(values); });
    text.SetHint(u"AA");
    text.SetHintTextColor(Rgb(SK_ColorGREEN));
    text.SetTextColor(Rgb(SK_ColorRED));
    EXPECT_EQ(GetInkBounds(SK_ColorGREEN), InkOfLetters(2));
    EXPECT_THAT(reports, testing::IsEmpty());

    text.SetText(u"A");
    EXPECT_EQ(GetInkBounds(SK_ColorRED), InkOfLetters(1));
    // The old colour is the default colour of a text, and not that of the hint.
    EXPECT_THAT(reports, ElementsAre(ElementsAre(int(SK_ColorBLACK), int(SK_ColorRED))));
}

/// Sets a list of colours, and destroys it: blue, and red while the text is selected.
void SetBlueAndSelectedRed(UIText& text) {
    UIStateColor colors;
    colors.AddState({.required = STATE_SELECTED}, int(SK_ColorRED));
    colors.AddState(UIComponentStateMask::ANY_STATE, int(SK_ColorBLUE));
    text.SetTextColor(&colors);
}

TEST_F(TextTest, ColourListIsCopiedAndFollowsTheState) {
    UIText& text = AddText(u"A");
    SetBlueAndSelectedRed(text);
    EXPECT_EQ(GetInkBounds(SK_ColorBLUE), InkOfLetters(1));
    text.SetSelected(true);
    EXPECT_EQ(GetInkBounds(SK_ColorRED), InkOfLetters(1));
}

TEST_F(TextTest, ColourListStaysIfNothingNewIsSet) {
    UIText& text = AddText(u"A");
    SetBlueAndSelectedRed(text);
    text.SetTextColor(text.GetTextStateColor());
    text.SetTextColor(nullptr);
    text.SetTextColor(Rgb(SK_ColorBLUE));  // the present colour
    EXPECT_EQ(GetInkBounds(SK_ColorBLUE), InkOfLetters(1));
    text.SetSelected(true);
    EXPECT_EQ(GetInkBounds(SK_ColorRED), InkOfLetters(1));
}

TEST_F(TextTest, ColourOfAnotherStateReplacesTheColourList) {
    UIText& text = AddText(u"A");
    SetBlueAndSelectedRed(text);
    text.SetSelected(true);
    EXPECT_EQ(GetInkBounds(SK_ColorRED), InkOfLetters(1));
    text.SetTextColor(Rgb(SK_ColorBLUE));
    EXPECT_EQ(GetInkBounds(SK_ColorBLUE), InkOfLetters(1));
}

TEST_F(TextTest, DisabledTextTakesANewColour) {
    UIText text;  // has the default colours: black, and gray while disabled
    text.SetEnabled(false);
    ASSERT_NE(text.GetTextColor(), Rgb(SK_ColorBLACK));
    text.SetTextColor(Rgb(SK_ColorBLACK));
    EXPECT_EQ(text.GetTextColor(), Rgb(SK_ColorBLACK));
}

TEST_F(TextTest, LinksMakeTextClickable) {
    ClickRichStyle link;
    RichText rich(u"AAA");
    UIText& text = AddText(u"");
    text.SetRichText(&rich);
    EXPECT_FALSE(text.IsClickable());

    rich.SetRichStyle(&link, 1, 2);
    text.SetRichText(&rich);
    EXPECT_TRUE(text.IsClickable());
}

TEST_F(TextTest, LinksHaveTheirOwnOrTheDefaultColour) {
    ClickRichStyle link;
    UrlRichStyle redLink(u"url");
    redLink.SetLinkColor(SK_ColorRED);
    RichText rich(u"AAA");
    UIText& text = AddText(u"");
    text.SetRichText(&rich);

    rich.SetRichStyle(&link, 1, 2);
    rich.SetRichStyle(&redLink, 2, 3);
    text.SetRichText(&rich);
    EXPECT_EQ(GetInkBounds(), InkOfLetters(1));   // the first letter is no link
    EXPECT_EQ(GetInkBounds(SK_ColorBLUE).x, 10);  // the default link colour
    EXPECT_EQ(GetInkBounds(SK_ColorRED).x, 20);
}

TEST_F(TextTest, NewTextSizeIsReportedAndReachesTheNextFrame) {
    UIText& text = AddText(u"AA");
    std::vector<std::vector<int>> reports;
    Watch(text, UIText::TEXT_SIZE_OBSERVERS_HANDLER,
          [&](auto& values) { reports.push_back(values); });
    EXPECT_EQ(GetInkBounds(), Box(0, 2, 18, 14));
    text.SetTextSize(40);  // twice the size
    EXPECT_EQ(GetInkBounds(), Box(0, 4, 36, 28));
    EXPECT_THAT(reports, ElementsAre(ElementsAre(20, 40)));
}

TEST_F(TextTest, PresentOrNegativeTextSizeIsIgnored) {
    UIText& text = AddText(u"AA");
    std::vector<std::vector<int>> reports;
    Watch(text, UIText::TEXT_SIZE_OBSERVERS_HANDLER,
          [&](auto& values) { reports.push_back(values); });
    Draw();
    text.SetTextSize(20);
    text.SetTextSize(-1);
    EXPECT_EQ(GetInkBounds(), InkOfLetters(2));
    EXPECT_THAT(reports, testing::IsEmpty());
}

TEST_F(TextTest, HorizontalScaleReachesTheNextFrame) {
    UIText& text = AddText(u"AA");
    EXPECT_EQ(GetInkBounds(), Box(0, 2, 18, 14));
    text.SetTextHorizontalScale(2);
    EXPECT_EQ(GetInkBounds(), Box(0, 2, 36, 14));
    text.SetTextHorizontalScale(1);
    EXPECT_EQ(GetInkBounds(), Box(0, 2, 18, 14));
}

TEST_F(TextTest, LetterSpacingReachesTheNextFrame) {
    UIText& text = AddText(u"AA");
    Draw();
    text.SetLetterSpacing(0.5f);
    Draw();
    EXPECT_EQ(text.GetWidth(), 40);  // two letters of 10, each with a space of 0.5 em
}

TEST_F(TextTest, DirectionComesFromTextThenHintThenLayout) {
    UIText text;
    text.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_TRUE(text.IsFirstCharRTL());
    text.SetHint(u"hint");
    EXPECT_FALSE(text.IsFirstCharRTL());
    text.SetText(u"\u05D0a");  // begins with a Hebrew letter
    EXPECT_TRUE(text.IsFirstCharRTL());
    text.SetText(u"1\u05D0");  // the number runs from left to right, the text as a whole does not
    EXPECT_FALSE(text.IsFirstCharRTL());
    EXPECT_TRUE(text.IsTextRtl());
}

TEST(TextInputType, PasswordClassIsAPasswordWithAnyVariation) {
    constexpr uint32_t UNKNOWN_VARIATION = 0x50000;
    for (const uint32_t rest : {0u, UIText::INPUT_FLAG_MULTI_LINE | UNKNOWN_VARIATION}) {
        EXPECT_TRUE(UIText::IsPasswordTextInputType(UIText::INPUT_CLASS_PASSWORD | rest)) << rest;
    }
}

TEST(TextInputType, OtherClassesArePasswordsOnlyWithTheirOwnVariations) {
    using enum UIText::InputType;
    constexpr uint32_t PASSWORDS[] = {
        INPUT_CLASS_NUMBER | INPUT_VARIATION_NUMBER_PASSWORD,
        INPUT_CLASS_TEXT | INPUT_VARIATION_TEXT_PASSWORD,
        INPUT_CLASS_TEXT | INPUT_FLAG_MULTI_LINE | INPUT_VARIATION_TEXT_WEB_PASSWORD,
    };
    for (const uint32_t type : PASSWORDS) {
        EXPECT_TRUE(UIText::IsPasswordTextInputType(type)) << type;
    }
    constexpr uint32_t UNKNOWN_VARIATION = 0x90000;
    constexpr uint32_t OTHERS[] = {
        INPUT_CLASS_NONE,
        INPUT_CLASS_TEXT,
        INPUT_CLASS_TEXT | INPUT_VARIATION_NUMBER_PASSWORD,
        INPUT_CLASS_NUMBER | INPUT_VARIATION_TEXT_PASSWORD,
        INPUT_CLASS_TEXT | UNKNOWN_VARIATION,
    };
    for (const uint32_t type : OTHERS) {
        EXPECT_FALSE(UIText::IsPasswordTextInputType(type)) << type;
    }
}

}  // namespace

}  // namespace KIVO::QOR
