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

    std::vector<Change> changes_;
};

TEST_F(TextTest, LabelTakesLittleMoreMemoryThanAComponent) {
    // Screens have many labels, so each new member of a text has to be worth its memory.
    EXPECT_LE(sizeof(UIText), sizeof(UIComponent) + 400);
}

TEST_F(TextTest, ConversionsChangeOnlyTheShownText) {
    const struct {
        Conversion conversion;
        bool multiple;
        std::u16string source;
        std::u16string shown;
    } cases[] = {
        // U+FEFF has no width, and replaces a carriage return. A password has a dot for each UTF-16
        // unit.
        {Conversion::NONE, true, u"a\r\nb", u"a\r\nb"},
        {Conversion::NONE, false, u"a\r\nb\n", u"a\uFEFF b "},
        {Conversion::SINGLE_LINE, true, u"a\r\nb", u"a\uFEFF b"},
        {Conversion::CRLF_TO_LF, true, u"a\r\nb\r", u"a\uFEFF\nb\uFEFF"},
        {Conversion::UPPER_CASE, false, u"a\u00DF\nb", u"ASS B"},
        {Conversion::PASSWORD, true, u"a\n\U0001F600", u"\u2022\u2022\u2022\u2022"},
        {Conversion::PASSWORD, false, u"", u"a\nhint"},
    };
    for (const auto& [conversion, multiple, source, shown] : cases) {
        SCOPED_TRACE(testing::PrintToString(shown));
        UIText text;
        text.SetHint(u"a\nhint");
        text.SetText(source);
        text.SetTextConversion(conversion);
        text.SetMultipleLine(multiple, /*updateConversion=*/false);
        EXPECT_EQ(text.GetDisplayText(), shown);
        EXPECT_EQ(text.GetText(), source);

        // A rich text is converted in the same way.
        RichText rich(source);
        text.SetText(u"other");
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
        EXPECT_EQ(GetInkBounds(), Box(0, 2, 28, 14));
    }
    EXPECT_EQ(text.Length(), 0u);
    text.SetTextConversion(Conversion::UPPER_CASE);
    EXPECT_EQ(GetInkBounds(), Box());
    text.SetText(u"A");  // the same plain text as before the rich text
    EXPECT_EQ(GetInkBounds(), Box(0, 2, 8, 14));
}

TEST_F(TextTest, EachFilterGetsTheResultOfThePrevious) {
    CharInputFilter letters(u"[a-z]");
    UpperCaseFilter capitals;
    LengthFilter limit(10);
    // The first filter makes the text shorter in one case, and longer in the other.
    const struct {
        InputFilter* first;
        InputFilter* second;
        std::u16string source;
        std::u16string filtered;
    } cases[] = {{&letters, &capitals, u"a1b2", u"AB"}, {&capitals, &limit, u"\u00DFa", u"SSA"}};
    for (const auto& [first, second, source, filtered] : cases) {
        UIText text;
        text.AddInputFilter(first);
        text.AddInputFilter(second);
        changes_.clear();
        Record(text);
        text.SetText(source);
        EXPECT_EQ(text.GetText(), filtered);
        EXPECT_THAT(changes_, ElementsAre(Change(filtered, 0, 0, filtered.size())));

        RichText rich(source);
        text.SetRichText(&rich);
        EXPECT_EQ(rich.GetText(), filtered);
    }
}

TEST_F(TextTest, ObserversGetEachNewSourceWithLengths) {
    UIText text;
    const auto observer = Record(text);
    RichText rich(u"rich!");
    text.SetText(u"abc");
    text.SetText(L"abc");  // the same text: not reported
    text.SetHint(u"hint");
    text.SetRichText(&rich);
    text.SetText(u"x");
    observer->enabled_ = false;
    text.SetText(u"unheard");
    // The third number is the length of the last plain text or, for a rich text, its own length.
    EXPECT_THAT(changes_, ElementsAre(Change(u"abc", 0, 0, 3), Change(u"rich!", 0, 5, 5),
                                      Change(u"x", 0, 3, 1)));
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
    for (const bool byColor : {false, true}) {
        auto text = MakeHostOwned<UIText>();
        text->SetHint(u"hint");  // the text that replaces the hint reports its colour
        if (byColor) {
            Watch(*text, UIText::TEXT_COLOR_OBSERVERS_HANDLER, [&](auto&) { text.reset(); });
        } else {
            Observe(*text, [&] { text.reset(); });
        }
        Record(*text);
        text->SetText(u"a");
        EXPECT_EQ(text, nullptr);
        EXPECT_THAT(std::exchange(changes_, {}), ElementsAre(Change(u"a", 0, 0, 1)));
    }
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

TEST_F(TextTest, OnlyTextsWithoutAPaintHaveDefaultColours) {
    UIText text;
    text.SetObjectBound();  // a text with a host object has them too
    text.SetEnabled(false);
    EXPECT_EQ(text.GetPaint()->GetColor(), 0x61000000u);  // translucent black
    text.SetEnabled(true);
    EXPECT_EQ(text.GetPaint()->GetColor(), SK_ColorBLACK);
    text.SetHint(u"hint");
    EXPECT_EQ(text.GetPaint()->GetColor(), 0xFF888888u);  // gray

    QORPaint paint;
    paint.SetColor(SK_ColorRED);
    UIText painted(&paint);
    painted.SetText(u"a");
    painted.SetEnabled(false);
    EXPECT_EQ(paint.GetColor(), SK_ColorRED);
    EXPECT_EQ(painted.GetTextStateColor(), nullptr);
}

TEST_F(TextTest, TextStartsWithTheColourOfThePaint) {
    QORPaint& paint = Make<QORPaint>();
    paint.SetColor(SK_ColorRED);
    UIText text(&paint);
    EXPECT_EQ(text.GetTextColor(), Rgb(SK_ColorRED));
    for (const SkColor color : {SK_ColorRED, SK_ColorGREEN}) {
        paint.SetColor(color);
        text.UpdatePaint();
        text.SetHint(u"hint");
        text.SetText(u"a");
        EXPECT_EQ(text.GetTextLayer()->GetTextColor(), Rgb(color)) << "after the hint";
        // The next round has to begin with a hint again.
        text.SetText(u"");
        text.SetHint(u"");
    }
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
    EXPECT_EQ(GetInkBounds(SK_ColorGREEN), Box(0, 2, 18, 14));
    EXPECT_THAT(reports, testing::IsEmpty());

    text.SetText(u"A");
    EXPECT_EQ(GetInkBounds(SK_ColorRED), Box(0, 2, 8, 14));
    // The old colour is the default colour of a text, and not that of the hint.
    EXPECT_THAT(reports, ElementsAre(ElementsAre(int(SK_ColorBLACK), int(SK_ColorRED))));
}

TEST_F(TextTest, ColourListIsCopiedAndFollowsTheState) {
    UIText& text = AddText(u"A");
    {
        UIStateColor colors;
        colors.AddState({.required = STATE_SELECTED}, int(SK_ColorRED));
        colors.AddState(UIComponentStateMask::ANY_STATE, int(SK_ColorBLUE));
        text.SetTextColor(&colors);
    }
    // These three calls keep the list: its own colours, null, and the present colour.
    text.SetTextColor(text.GetTextStateColor());
    text.SetTextColor(nullptr);
    text.SetTextColor(Rgb(SK_ColorBLUE));  // shown already
    EXPECT_EQ(GetInkBounds(SK_ColorBLUE), Box(0, 2, 8, 14));
    text.SetSelected(true);
    EXPECT_EQ(GetInkBounds(SK_ColorRED), Box(0, 2, 8, 14));
    text.SetTextColor(Rgb(SK_ColorBLUE));  // the colour of another state
    EXPECT_EQ(GetInkBounds(SK_ColorBLUE), Box(0, 2, 8, 14));
}

TEST_F(TextTest, DisabledTextTakesANewColour) {
    UIText text;  // has the default colours: black, and gray while disabled
    text.SetEnabled(false);
    ASSERT_NE(text.GetTextColor(), Rgb(SK_ColorBLACK));
    text.SetTextColor(Rgb(SK_ColorBLACK));
    EXPECT_EQ(text.GetTextColor(), Rgb(SK_ColorBLACK));
}

TEST_F(TextTest, LinksMakeTextClickableAndUseTheLinkColour) {
    ClickRichStyle link;
    UrlRichStyle redLink(u"url");
    redLink.SetLinkColor(SK_ColorRED);
    RichText rich(u"AAA");
    UIText& text = AddText(u"");
    text.SetRichText(&rich);
    EXPECT_FALSE(text.IsClickable());

    rich.SetRichStyle(&link, 1, 2);
    rich.SetRichStyle(&redLink, 2, 3);
    text.SetRichText(&rich);
    EXPECT_TRUE(text.IsClickable());
    EXPECT_EQ(GetInkBounds(), Box(0, 2, 8, 14));  // the first letter is no link
    EXPECT_EQ(GetInkBounds(SK_ColorBLUE).x, 10);  // the default link colour
    EXPECT_EQ(GetInkBounds(SK_ColorRED).x, 20);
}

TEST_F(TextTest, SizeSpacingAndScaleReachTheNextFrame) {
    UIText& text = AddText(u"AA");
    std::vector<std::vector<int>> reports;
    Watch(text, UIText::TEXT_SIZE_OBSERVERS_HANDLER,
          [&](auto& values) { reports.push_back(values); });
    Draw();
    // Only the first call changes the size. It doubles all lengths.
    for (const int size : {40, 40, -1}) {
        text.SetTextSize(size);
    }
    EXPECT_EQ(GetInkBounds(), Box(0, 4, 36, 28));
    EXPECT_THAT(reports, ElementsAre(ElementsAre(20, 40)));

    text.SetTextHorizontalScale(2);
    EXPECT_EQ(GetInkBounds(), Box(0, 4, 72, 28));

    text.SetTextHorizontalScale(1);
    Draw();
    text.SetLetterSpacing(0.5f);
    Draw();
    EXPECT_EQ(text.GetWidth(), 80);  // two letters of 20, each with a space of 0.5 em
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

TEST(TextInputType, PasswordTypesAreRecognizedByClassAndVariation) {
    constexpr uint32_t TEXT = UIText::INPUT_CLASS_TEXT;
    constexpr uint32_t NUMBER = UIText::INPUT_CLASS_NUMBER;
    constexpr uint32_t PASSWORD = UIText::INPUT_CLASS_PASSWORD;
    constexpr uint32_t MULTI = UIText::INPUT_FLAG_MULTI_LINE;
    constexpr uint32_t PASSWORDS[] = {
        PASSWORD,
        PASSWORD | MULTI | 0x50000,  // with an unknown variation
        NUMBER | UIText::INPUT_VARIATION_NUMBER_PASSWORD,
        TEXT | UIText::INPUT_VARIATION_TEXT_PASSWORD,
        TEXT | MULTI | UIText::INPUT_VARIATION_TEXT_WEB_PASSWORD,
    };
    for (const uint32_t type : PASSWORDS) {
        EXPECT_TRUE(UIText::IsPasswordTextInputType(type)) << type;
    }
    constexpr uint32_t OTHERS[] = {
        UIText::INPUT_CLASS_NONE,
        TEXT,
        TEXT | UIText::INPUT_VARIATION_NUMBER_PASSWORD,
        NUMBER | UIText::INPUT_VARIATION_TEXT_PASSWORD,
        TEXT | 0x90000,  // with an unknown variation
    };
    for (const uint32_t type : OTHERS) {
        EXPECT_FALSE(UIText::IsPasswordTextInputType(type)) << type;
    }
}

}  // namespace

}  // namespace KIVO::QOR
