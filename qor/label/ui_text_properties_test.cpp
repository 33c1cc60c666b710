// The limits, truncation, marquee, font, input type, shadow, links and filters of a text component.
//
// In the texts of TextFixture, a line is 20 pixels high, and a letter A is 10 pixels wide.
#include <gmock/gmock.h>

#include <cmath>
#include <functional>
#include <tuple>

#include "qor/device/barrierfree_records.h"
#include "qor/editing/char_set_input_filters.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/element/ui_state_color.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/interactive_styles.h"
#include "qor/text/rich/rich_text.h"
#include "testing/capture_log.h"
#include "testing/fixed_width_paint.h"
#include "testing/list_items.h"
#include "testing/text_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Conversion = UIText::ConversionType;

// Stands in for a height or width, so that the measured size counts.
constexpr int CONTENT = MATCH_CONTENT;
// The class bits are part of it, because only a type of the text class can allow several lines
// when the multi-line flag is added.
constexpr uint32_t PASSWORD = UIText::INPUT_CLASS_TEXT | UIText::INPUT_VARIATION_TEXT_PASSWORD;

// Judges a marquee by the pixels of the drawn frames and not by its state, so one that runs
// without changing the picture counts as still.
class TextPropertiesTest : public TextFixture {
protected:
    /// Adds a wrapped text in the default font, which has all letters, without font padding.
    UIText& AddProse(const std::u16string& source, int width) {
        UIText& text = AddText(source, {0, 0, width, CONTENT});
        text.SetFont(nullptr);
        // A text has a single line by default. Without this call, the prose would not wrap at
        // `width`, and changes to the breaks or the spacing between lines could not show.
        text.SetMultipleLine(true, /*updateConversion=*/true);
        return text;
    }

    /// Adds a line of ten As, in a text that has space for five, and draws the first frame.
    UIText& AddLongLine() {
        // The line is 100 pixels wide in a space of 50, so SupportAutoScroll is true once there is
        // a layout.
        UIText& text = AddText(RepeatA(10), {0, 0, 50, CONTENT});
        text.SetAutoScrollDuration(10'000);  // far longer than Moves watches
        Draw();
        return text;
    }

    /// Returns whether the picture changes during 30 frames in which the test changes nothing.
    bool Moves() {
        // The first frames show what the test has changed before.
        Draw();
        Draw();
        // A copy, since received.last changes with the frames that follow.
        const std::vector<uint32_t> before = received.last.pixels;
        // 30 frames are about half a second, a small part of the round of 10 seconds that
        // AddLongLine sets. So a marquee cannot come back to its first position in the meantime
        // and pass for a still text.
        for (int i = 0; i < 30; ++i) {
            Tick();
        }
        FinishDrawing();
        return received.last.pixels != before;
    }
};

// The steps share one text and build on each other, so their order matters. A limit set in one
// unit replaces the same limit in the other unit, whose getter then returns -1, and leaves the
// opposite limit alone.
TEST_F(TextPropertiesTest, LimitsUseTheUnitThatWasSetLast) {
    UIText& text = AddText(RepeatA(6));
    text.SetMultipleLine(true, /*updateConversion=*/true);
    // Rounds up as MeasureWidth does. The width of an em comes from the font, so the expected
    // pixels cannot be written as plain numbers.
    const auto ems = [&](int count) {
        return static_cast<int>(std::ceil(count * text.GetTextEMSWidth()));
    };
    using Limits = std::pair<int, int>;  // minimum and maximum; -1 for none
    // The first limit of 30 pixels leaves space for 3 letters, so 6 of them take 2 lines and 40
    // pixels. The next step cuts these to 25. Nine ems are wide enough for one line of 20 again.
    // SetLines(3) adds two missing lines to it, 20 + 2 * 20 = 60, and the last step forces 11,
    // less than a single line needs.
    const struct {
        std::function<void()> set;
        int width, height;
        Limits widthLimits, widthLimitsInEms, heightLimits;
    } steps[] = {
        // Without limits, the text is 60 pixels wide and 20 high. Each step keeps the limits of the
        // last one that it does not replace.
        {[&] { text.SetMaxTextWidth(30); }, 30, 40, {0, 30}, {-1, -1}, {-1, -1}},
        {[&] { text.SetMaxTextHeight(25); }, 30, 25, {0, 30}, {-1, -1}, {-1, 25}},
        {[&] { text.SetMaxWidthInEms(9); }, 60, 20, {0, -1}, {-1, 9}, {-1, 25}},
        {[&] { text.SetMinWidthInEms(7); }, ems(7), 20, {-1, -1}, {7, 9}, {-1, 25}},
        {[&] { text.SetMinTextWidth(70); }, 70, 20, {70, -1}, {-1, 9}, {-1, 25}},
        {[&] { text.SetMinTextHeight(23); }, 70, 23, {70, -1}, {-1, 9}, {23, 25}},
        {[&] { text.SetTextWidthInEms(8); }, ems(8), 23, {-1, -1}, {8, 8}, {23, 25}},
        {[&] { text.SetLines(3); }, ems(8), 60, {-1, -1}, {8, 8}, {-1, -1}},
        {[&] { text.SetTextHeight(11); }, ems(8), 11, {-1, -1}, {8, 8}, {11, 11}},
    };
    for (const auto& step : steps) {
        // The index of the step. This works because `step` is a reference into the array; a copy
        // would have an unrelated address.
        SCOPED_TRACE(&step - steps);
        // Finishes the work of the step before, so that the new size can only come from a layout
        // that this step asks for itself.
        RunUntilIdle();
        step.set();
        RunUntilIdle();
        EXPECT_EQ(text.GetWidth(), step.width);
        EXPECT_EQ(text.GetHeight(), step.height);
        EXPECT_EQ(Limits(text.GetMinTextWidth(), text.GetMaxTextWidth()), step.widthLimits);
        EXPECT_EQ(Limits(text.GetMinWidthInEms(), text.GetMaxWidthInEms()), step.widthLimitsInEms);
        EXPECT_EQ(Limits(text.GetMinTextHeight(), text.GetMaxTextHeight()), step.heightLimits);
    }
}

// Each setter has to cause a new frame without any help from the test. The short and long words
// leave lines of uneven length, which gives justified and balanced text something to move.
TEST_F(TextPropertiesTest, EachPropertyChangesTheNextFrame) {
    const std::u16string prose = u"a b c d e f g hh understanding is a long word";
    // Declared outside the loop, because the change below hands out a plain pointer to it and the
    // text draws with it afterwards.
    const std::unique_ptr<Font> bold(
        FontManager::CreateFontByStyle(/*font=*/nullptr, /*weight=*/700, /*italic=*/0));
    const std::pair<const char*, std::function<void(UIText&)>> changes[] = {
        {"spacing", [](UIText& t) { t.SetLineSpacing(/*extra=*/5, /*multiplier=*/1); }},
        {"multiplier", [](UIText& t) { t.SetLineSpacing(/*extra=*/0, /*multiplier=*/1.5f); }},
        {"line height", [](UIText& t) { t.SetLineHeight(40); }},
        {"font", [&](UIText& t) { t.SetFont(bold.get()); }},
        {"justified", [](UIText& t) { t.SetJustifyStrategy(JustifyStrategy::INTER_WORD); }},
        {"balanced",
         [](UIText& t) { t.SetLineBreakStrategy(uint32_t(LineBreakStrategy::BALANCED)); }},
        {"direction",
         [](UIText& t) { t.SetTextDirectionStrategy(BidiAnalyzer::BidiStrategy::RTL); }},
        {"shadow", [](UIText& t) { t.SetTextShadow(2, 2, 1, SK_ColorRED); }},
        {"password", [](UIText& t) { t.SetTextInputType(PASSWORD); }},
    };
    for (const auto& [name, change] : changes) {
        // A new text for each change, so that the changes do not add up.
        UIText& text = AddProse(prose, 190);
        RunUntilIdle();
        const std::vector<uint32_t> before = received.last.pixels;
        change(text);
        RunUntilIdle();
        // EXPECT_NE would print the pixels when it fails.
        EXPECT_TRUE(received.last.pixels != before) << name;
        // Otherwise the next picture would show this text too.
        root_.RemoveComponent(&text);
    }
}

// For the hyphenation and the font family, the second call with the same value must not ask for a
// layout.
TEST_F(TextPropertiesTest, StrategiesAndFontFamilyRequestLayoutWhenChanged) {
    UIText& text = AddText(RepeatA(1));
    const auto asksForLayout = [&](const std::function<void()>& set) {
        // The frame satisfies earlier layout requests. If NeedLayout is true afterwards, the
        // request came from `set`.
        Draw();
        set();
        return text.NeedLayout();
    };
    constexpr auto FULL = static_cast<uint32_t>(HyphenationStrategy::FULL);
    constexpr uint32_t COMPACT = 1;  // a value of minikin's FamilyVariant
    EXPECT_TRUE(asksForLayout([&] { text.SetHyphenationStrategy(FULL); }));
    EXPECT_FALSE(asksForLayout([&] { text.SetHyphenationStrategy(FULL); }));
    EXPECT_TRUE(asksForLayout([&] { text.SetFontFamilyType(COMPACT); }));
    EXPECT_FALSE(asksForLayout([&] { text.SetFontFamilyType(COMPACT); }));
    EXPECT_TRUE(asksForLayout([&] { text.SetFallbackFontMetricsEnabled(false); }));
    EXPECT_TRUE(asksForLayout([&] { text.SetFadeEffectBoundaryWidth(7); }));
    // Asks the layer, because the layout depends on its value and not on the copy in the
    // component.
    EXPECT_EQ(text.GetTextLayer()->GetHyphenationStrategy(), HyphenationStrategy::FULL);
    EXPECT_FALSE(text.GetTextLayer()->IsFallbackFontMetricsEnabled());
    // The qualified call reads the copy of the base class. The getter of UIText would return that
    // of the layer and hide a missing call to the base.
    EXPECT_EQ(text.UIComponent::GetFadeEffectBoundaryWidth(), 7);
}

// The single line is both the first and the last one, so the padding above and below it counts in
// full.
TEST_F(TextPropertiesTest, FontPaddingIsPartOfTheHeight) {
    UIText& text = AddProse(u"a", CONTENT);
    const QORPaint::FontMetrics font = text.GetPaint()->GetFontMetrics();
    // Heights are rounded up to whole pixels. Metrics of 22.2 and 22.9 would both give 23, and the
    // test could not tell them apart. With a difference above 1, the rounded heights must differ.
    ASSERT_GT((font.bottom - font.top) - (font.descent - font.ascent), 1);
    text.SetPaddingForText(true);
    RunUntilIdle();
    EXPECT_EQ(text.GetHeight(), std::ceil(font.bottom - font.top));
    text.SetPaddingForText(false);
    RunUntilIdle();
    EXPECT_EQ(text.GetHeight(), std::ceil(font.descent - font.ascent));
}

TEST_F(TextPropertiesTest, ChangedPaintLaysTheTextOutAgain) {
    // Turns a change of the paint into a change of a text. Writing to the paint of the layer does
    // not lay the text out again, so UpdatePaint has to follow. `change` is captured by value,
    // because the parameter is gone when the inner function runs.
    const auto repaint = [](void (*change)(QORPaint&)) {
        return [change](UIText& text) {
            change(text.GetTextLayer()->GetPaintRef());
            text.UpdatePaint();
        };
    };
    const std::function<void(UIText&)> changes[] = {
        repaint([](QORPaint& paint) { paint.SetTextSize(40); }),
        repaint([](QORPaint& paint) { paint.SetLetterSpacing(0.5f); }),
        [](UIText& text) { text.SetFontFeatures(u"-kern"); },
    };
    for (const auto& change : changes) {
        // The letters A and V are usually kerned, that is, moved closer together. Switching this
        // off with "-kern" makes the text wider, as do larger letters and letter spacing. The
        // width follows the content, so it shows all three changes.
        UIText& text = AddProse(u"AVAVAV", CONTENT);
        Draw();
        const int before = text.GetWidth();
        change(text);
        Draw();
        const int after = text.GetWidth();
        EXPECT_GT(after, before) << "change " << &change - changes;

        // Without automatic sizes, a text has the font size that was set last: here by the paint.
        text.SetAutoFontSize(false, /*userSizeFirst=*/false);
        Draw();
        // Switching the automatic size off must not bring back a size from before the change.
        EXPECT_EQ(text.GetWidth(), after) << "change " << &change - changes;
    }
}

// The height is set once without any layout and once with a layout that is out of date. Both work
// because SetLineHeight takes its metrics from the paint.
TEST_F(TextPropertiesTest, LineHeightIsReachedBeforeAndAfterMeasuring) {
    UIText& text = AddText(RepeatA(1));
    text.SetLineHeight(30);
    EXPECT_EQ(text.GetLineSpacingExtra(), 10);  // 30 - 20
    Draw();
    EXPECT_EQ(text.GetLineHeight(), 30);

    text.SetTextSize(40);  // the layout still has the old size
    // The font is 40 high now, and the extra is still 10, so a line would have 50. The missing -14
    // makes the extra -4, and 40 - 4 = 36. With the 30 of the old layout, the extra would grow to
    // 16 instead and the lines to 56.
    text.SetLineHeight(36);
    Draw();
    EXPECT_EQ(text.GetLineHeight(), 36);
}

TEST_F(TextPropertiesTest, NewLineHeightResetsSpacingMultiplier) {
    UIText& text = AddText(RepeatA(1));
    text.SetLineSpacing(/*extra=*/0, /*multiplier=*/2);
    text.SetLineHeight(40);  // 2 * 20, as it is already
    // Nothing was missing, so SetLineHeight left the spacing as it was, including the multiplier.
    EXPECT_EQ(text.GetLineSpacingMultiplier(), 2);
    // The 4 pixels that are missing become the extra spacing. Without the multiplier, the lines do
    // not get the height of 44: hosts may rely on that.
    text.SetLineHeight(44);
    EXPECT_EQ(text.GetLineSpacingExtra(), 4);
    // A line now has 20 * 1 + 4 = 24 pixels.
    EXPECT_EQ(text.GetLineSpacingMultiplier(), 1);
}

TEST_F(TextPropertiesTest, EllipsisReplacesTextThatDoesNotFit) {
    UIText& text = AddText(u"abcdefghijklmnopqrst", {0, 0, 100, CONTENT});
    const QORPaint fixed = Testing::MakeFixedWidthPaint();
    // The letters have to differ but be equally wide, so that their number in 100 pixels is known:
    // 9 of 10 pixels each, and the ellipsis in the space of the tenth.
    text.SetFont(&fixed.GetFont());
    // Of the 20 letters, 9 have space beside the ellipsis. It replaces the other 11, from `first`
    // on.
    for (const auto& [mode, first] : {std::pair{QORPaint::TRUNCATE_START, 0u},
                                      {QORPaint::TRUNCATE_MIDDLE, 5u},
                                      {QORPaint::TRUNCATE_END, 9u}}) {
        // Finishes the layout of the mode before, so that the result read below belongs to the new
        // mode.
        RunUntilIdle();
        text.SetEllipsize(mode);
        RunUntilIdle();
        uint32_t start = 0;
        uint32_t count = 0;
        text.GetLayout()->GetTruncationResult(start, count);
        // In the middle, 4 or 5 letters may come before the ellipsis.
        EXPECT_NEAR(start, first, mode == QORPaint::TRUNCATE_MIDDLE ? 1 : 0) << mode;
        // At least 11 letters have to be replaced, since 20 - 9 do not fit.
        EXPECT_GT(count, 10u) << mode;
    }
}

TEST_F(TextPropertiesTest, UnknownEllipsisModesAreIgnored) {
    UIText& text = MakeText(u"");
    // A mode other than the default, so that an ignored call can be told from one that resets the
    // mode.
    text.SetEllipsize(QORPaint::TRUNCATE_END);
    // This number and the one below lie just outside the two ends of the accepted range.
    text.SetEllipsize(-1);
    text.SetEllipsize(int(QORPaint::MARQUEE) + 1);
    EXPECT_EQ(text.GetEllipsize(), int(QORPaint::TRUNCATE_END));
}

TEST_F(TextPropertiesTest, EditableTextTakesNoEllipsis) {
    UIText& text = MakeText(u"");
    text.SetEllipsize(QORPaint::TRUNCATE_END);
    text.SetEditable(true);
    text.SetEllipsize(QORPaint::TRUNCATE_START);
    // Says only that the last call had no effect. Which mode a text has after it became editable
    // is left open here.
    EXPECT_NE(text.GetEllipsize(), int(QORPaint::TRUNCATE_START));
}

// A marquee moves if the text is in marquee mode and was started. Focus or selection can replace
// the explicit start, but this text has neither.
TEST_F(TextPropertiesTest, MarqueeNeedsItsModeAndAStart) {
    UIText& text = AddLongLine();
    // This start is lost: the picture also stays still after the mode changes to MARQUEE below,
    // until the text is started again.
    text.StartAutoScroll();
    EXPECT_FALSE(Moves()) << "in another mode";
    text.SetEllipsize(QORPaint::MARQUEE);
    EXPECT_FALSE(Moves()) << "neither focused nor selected";
    text.StartAutoScroll();
    EXPECT_TRUE(Moves());
}

// Covers both halves of StopAutoScroll: first only the pending flag is set, later a marquee runs
// while another start is pending.
TEST_F(TextPropertiesTest, StoppedMarqueeForgetsAPendingStart) {
    UIText& text = AddLongLine();
    text.SetEllipsize(QORPaint::MARQUEE);
    text.StartAutoScroll();
    // No frame is drawn between the start and the stop, so the layer has not begun to move the
    // text.
    text.StopAutoScroll();
    EXPECT_FALSE(Moves()) << "stopped before it began";

    text.StartAutoScroll();
    EXPECT_TRUE(Moves());
    text.StartAutoScroll();
    text.StopAutoScroll();
    EXPECT_FALSE(Moves()) << "stopped with a second start waiting";
    // A stopped marquee must also stop asking for frames, or the device would keep drawing the
    // same picture.
    EXPECT_FALSE(IsFrameRequested());
}

// The text is started once, at the beginning, and the start has to survive until the text is both
// too long and in view.
TEST_F(TextPropertiesTest, MarqueeWaitsForLongTextInView) {
    UIText& text = AddText(RepeatA(2), {0, 0, 50, CONTENT});
    text.SetEllipsize(QORPaint::MARQUEE);
    text.StartAutoScroll();
    // The line takes 20 of 50 pixels.
    EXPECT_FALSE(Moves()) << "two letters fit";
    // Moves the text down by the size of the window, out of view.
    text.SetTranslationY(WINDOW);
    Draw();
    text.SetText(RepeatA(10));
    EXPECT_FALSE(Moves()) << "below the window";
    // Waiting must not cost frames. The marquee has to begin through the move back into view,
    // without polling.
    EXPECT_FALSE(IsFrameRequested());
    text.SetTranslationY(0);
    EXPECT_TRUE(Moves());
}

TEST_F(TextPropertiesTest, MarqueeModeMovesSelectedTextThatDoesNotFit) {
    // Either mode may be in force when the marquee is turned on. After TRUNCATE_END, the layout
    // holds a shortened line, so the marquee depends on the new layout that SetEllipsize requests.
    for (const int before : {QORPaint::TRUNCATE_NONE, QORPaint::TRUNCATE_END}) {
        UIText& text = AddLongLine();
        // Being selected takes the place of a call to StartAutoScroll: SetEllipsize starts the
        // marquee itself in the new mode.
        text.SetSelected(true);
        text.SetEllipsize(before);
        // Gives the text a finished layout in the old mode, so that the switch is tested and not a
        // first layout.
        Draw();
        text.SetEllipsize(QORPaint::MARQUEE);
        EXPECT_TRUE(Moves()) << before;
        text.OnWindowFocusChanged(false);  // stops the marquee
        EXPECT_FALSE(Moves());
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextPropertiesTest, MarqueePausesWhileTheTextIsInvisible) {
    auto& card = Add<UIComponentContainer>(root_, {0, 0, 100, 100});
    UIText& text = AddLongLine();
    // The text goes into a container of its own, so that it can also vanish together with its
    // parent.
    root_.RemoveComponent(&text);
    card.AddComponent(&text);
    text.SetEllipsize(QORPaint::MARQUEE);
    text.StartAutoScroll();
    EXPECT_TRUE(Moves());
    // The text can become invisible by itself or through its container, and either by its
    // visibility or by leaving the tree. In each pair, the second function undoes the first, so
    // the ways can follow one another.
    const std::pair<std::function<void()>, std::function<void()>> ways[] = {
        {[&] { text.SetVisibility(UIComponent::INVISIBLE); },
         [&] { text.SetVisibility(UIComponent::VISIBLE); }},
        {[&] { card.SetVisibility(UIComponent::HIDDEN); },
         [&] { card.SetVisibility(UIComponent::VISIBLE); }},
        {[&] { card.RemoveComponent(&text); }, [&] { card.AddComponent(&text); }},
        {[&] { root_.RemoveComponent(&card); }, [&] { root_.AddComponent(&card); }},
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(&way - ways);
        const auto& [hide, show] = way;
        hide();
        EXPECT_FALSE(Moves());
        // A hidden marquee has to rest completely and not just go unseen.
        EXPECT_FALSE(IsFrameRequested());
        show();
        // StartAutoScroll is not called again: the text has to remember that its marquee was
        // running.
        EXPECT_TRUE(Moves());
    }
}

// The marquee is only paused while the text is hidden. A stop in that time has to cancel the
// continuation as well, though nothing moves at that moment.
TEST_F(TextPropertiesTest, MarqueeStoppedWhileInvisibleDoesNotContinue) {
    UIText& text = AddLongLine();
    text.SetEllipsize(QORPaint::MARQUEE);
    text.StartAutoScroll();
    EXPECT_TRUE(Moves());
    text.SetVisibility(UIComponent::HIDDEN);
    text.StopAutoScroll();
    text.SetVisibility(UIComponent::VISIBLE);
    EXPECT_FALSE(Moves());
}

TEST_F(TextPropertiesTest, MarqueePausesWhileTheTextFits) {
    UIText& text = AddLongLine();
    // A copy, since the first way replaces the text and has to restore it.
    const std::u16string line = text.GetText();
    const int width = text.GetWidth();
    text.SetEllipsize(QORPaint::MARQUEE);
    text.StartAutoScroll();
    EXPECT_TRUE(Moves());
    // A line fits if it gets shorter, if its letters shrink or if the component grows. At a text
    // size of 1 in place of 20, the ten letters take about 5 of the 50 pixels. Each second
    // function makes the line too wide again.
    const std::pair<std::function<void()>, std::function<void()>> ways[] = {
        {[&] { text.SetText(u"A"); }, [&] { text.SetText(line); }},
        {[&] { text.SetTextSize(1); }, [&] { text.SetTextSize(20); }},
        {[&] { text.SetWidth(10000); }, [&] { text.SetWidth(width); }},
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(&way - ways);
        const auto& [fit, overflow] = way;
        fit();
        EXPECT_FALSE(Moves());
        overflow();
        // Continues without another start.
        EXPECT_TRUE(Moves());

        // A marquee that is started while the text fits waits in the same way.
        text.StopAutoScroll();
        fit();
        // Lays the text out while it fits, so that the start below meets a line that needs no
        // marquee.
        Draw();
        text.StartAutoScroll();
        EXPECT_FALSE(Moves());
        overflow();
        EXPECT_TRUE(Moves());
    }
}

// No call to StartAutoScroll: the focus is the reason to start. The short text has to keep that
// start waiting until it gets too long.
TEST_F(TextPropertiesTest, MarqueeOfFocusedTextStartsWhenTheTextGrows) {
    UIText& text = AddText(u"A", {0, 0, 50, CONTENT});
    text.SetEllipsize(QORPaint::MARQUEE);
    text.SetFocusable(UIComponent::FOCUSABLE);
    // Without focus, the marquee would have no reason to start, and the checks below would say
    // nothing.
    ASSERT_TRUE(text.RequestFocus());
    EXPECT_FALSE(Moves());
    text.SetText(RepeatA(10));
    EXPECT_TRUE(Moves());
    text.ClearFocus();
    EXPECT_FALSE(Moves());
}

TEST_F(TextPropertiesTest, DestroyedPaintAndContainerDoNotHarmMarquee) {
    // The text has space for 5 letters. So the marquee moves 20 of them, but not a single one.
    for (const size_t letters : {1, 20}) {
        // On the heap, so that it can be destroyed before the text, which lives until the end of
        // the loop body.
        auto paint = std::make_unique<QORPaint>(Testing::MakeBoxPaint());
        UIText text(paint.get());
        text.SetText(RepeatA(letters));
        // Also on the heap and declared after the text, so the text outlives it and has to cope
        // with losing its parent in the middle of a marquee.
        auto box = std::make_unique<UIComponentContainer>();
        Place(root_, *box, {0, 0, 50, 50});
        Place(*box, text, {0, 0, 50, 20});
        text.SetEllipsize(QORPaint::MARQUEE);
        text.StartAutoScroll();
        // Checks that the two cases do differ: 10 pixels fit into 50, but 200 do not. So the
        // destruction below meets both a resting and a moving text.
        EXPECT_EQ(Moves(), letters == 20);
        // Without its container, the text leaves the scene. That must not use the destroyed paint.
        paint.reset();
        box.reset();
    }
}

TEST_F(TextPropertiesTest, MarqueeFillsAWiderText) {
    UIText& text = AddLongLine();
    text.SetEllipsize(QORPaint::MARQUEE);
    // 100 frames are more than three rounds of half a second, so the gap comes by at various
    // positions.
    text.SetAutoScrollDuration(500);
    text.SetAutoScrollCount(-1);
    text.StartAutoScroll();
    Draw();
    // The component grows while the marquee runs. The marquee has to use the new width at once and
    // not go on drawing into the 50 pixels it started with.
    text.SetWidth(90);
    for (int frame = 0; frame < 100; ++frame) {  // GetInkBounds draws each frame
        // The gap before the next copy takes a third of the 90 pixels, so ink always reaches
        // past 50.
        EXPECT_GT(GetInkBounds().Right(), 50);
    }
}

// A change of one row lays out the list again. This must not restart the marquee in a row that did
// not change.
TEST_F(TextPropertiesTest, MarqueeContinuesWhenAnotherListRowChanges) {
    RichText line(RepeatA(40));
    // Only the letter with the index 10 is red. Its position tells how far the marquee has moved.
    ForegroundColorRichStyle red(SK_ColorRED);
    line.SetRichStyle(&red, 10, 11);
    UIText& text = MakeText(u"");
    text.SetRichText(&line);
    text.SetWidth(MATCH_PARENT);
    text.SetHeight(20);
    text.SetEllipsize(QORPaint::MARQUEE);
    text.SetAutoScrollDuration(10'000);
    VectorProvider& provider = Make<VectorProvider>();
    provider.Fill(3);
    // Puts the text into the row at position 1 when that is bound. The check of the parent keeps a
    // second binding from adding the text while it already belongs to a row.
    provider.onBind = [&](ItemOwner& owner, int position) {
        if (position == 1 && text.GetParent() == nullptr) {
            QorDynamicCast<UIComponentContainer>(owner.view.get())->AddComponent(&text);
        }
    };
    auto& list = Add<UIListComponent>(root_, {0, 0, 150, 100});
    list.SetListCachedPool(&Make<HoldingPool>());
    list.SetListLayoutManager(&Make<UIListLinearLayoutManager>());
    list.SetProvider(&provider);
    text.StartAutoScroll();
    Draw();
    // The marquee has not moved yet in the first frame, so the red letter stands at 10 * 10
    // pixels.
    int x = GetInkBounds(SK_ColorRED).x;
    EXPECT_EQ(x, 100);  // behind ten letters
    for (int second = 0; second < 3; ++second) {
        // About one second, long enough for a clear move between two checks.
        for (int frame = 0; frame < 60; ++frame) {
            Tick();
        }
        const int next = GetInkBounds(SK_ColorRED).x;
        // The text moves to the left, so x shrinks. After a restart, the letter would be back near
        // 100 and this would fail in the next second.
        EXPECT_LT(next, x);
        x = next;
        provider.Change(2);                              // another row
        EXPECT_NEAR(GetInkBounds(SK_ColorRED).x, x, 2);  // one frame further, not at the start
    }
}

TEST_F(TextPropertiesTest, MarqueeEndsAfterTheSetCount) {
    UIText& text = AddLongLine();
    text.SetEllipsize(QORPaint::MARQUEE);
    text.SetAutoScrollDuration(100);
    text.SetAutoScrollCount(2);
    // Taken before the start, to check later that the text has returned to its place.
    const RectT<int> atRest = GetInkBounds();
    text.StartAutoScroll();
    int frames = 0;
    // Tick returns false when no more frame is due, which ends the loop once the marquee is over.
    // The limit lets the test fail instead of running forever if the marquee does not end.
    while (Tick() && frames < 1000) {
        ++frames;
    }
    // Two rounds of 100 ms last 12 frames. A marquee without an end would reach 1000.
    EXPECT_THAT(frames, testing::AllOf(testing::Gt(12), testing::Lt(1000)));
    EXPECT_EQ(GetInkBounds(), atRest);
}

TEST_F(TextPropertiesTest, ElementsAndPaddingsMakeTheLineTooWide) {
    UIText& text = AddText(RepeatA(5), {0, 0, 50, CONTENT});
    // There is no line to measure yet, and GetLineCount returns 0.
    EXPECT_FALSE(text.SupportAutoScroll()) << "before the first layout";
    Draw();
    // 5 letters of 10 pixels in a space of 50: the line has to be wider than the space, not just
    // as wide.
    EXPECT_FALSE(text.SupportAutoScroll()) << "the line fits exactly";
    text.SetPadding(1, 0, 0, 0);
    // The space is 49 now. No frame is drawn in between, so the answer follows the paddings at
    // once and not with the next layout.
    EXPECT_TRUE(text.SupportAutoScroll());
    text.SetPadding(0, 0, 0, 0);
    EXPECT_FALSE(text.SupportAutoScroll());
    auto& icon = Make<ShapeElement>();
    icon.SetBounds({0, 0, 1, 1});
    // The icon stands beside the text and takes its one pixel from the 50.
    text.SetAroundElements(nullptr, nullptr, &icon, nullptr);
    EXPECT_TRUE(text.SupportAutoScroll());
    // The icon and its padding take 1 + 49 pixels. With a space of 0, SupportAutoScroll is false
    // although the line is wider.
    text.SetAroundElementsPadding(49);  // leaves no space for the text at all
    EXPECT_FALSE(text.SupportAutoScroll());
}

TEST_F(TextPropertiesTest, FontVariationsReachTheCallbackUnlessEmpty) {
    UIText& text = MakeText(u"");
    // Returns true without a callback, because the result depends on the settings alone.
    EXPECT_TRUE(text.SetFontVariations(u"'wght' 700"));
    std::vector<std::u16string> reports;
    // The callback removes itself and the settings while it runs. Its argument has to stay valid.
    text.SetFontVariationFunctionCallback([&](const std::u16string& variations) {
        text.SetFontVariationFunctionCallback(nullptr);
        // Empty settings are not reported, so this call does not lead back into the callback.
        EXPECT_FALSE(text.SetFontVariations(u""));
        reports.push_back(variations);
    });
    // Nothing has changed since the settings were stored, but they are reported all the same.
    text.CheckFontVariationsChanged();

    // The test fails if this callback runs.
    text.SetFontVariationFunctionCallback([](const std::u16string&) { ADD_FAILURE(); });
    text.CheckFontVariationsChanged();  // the settings are empty now
    EXPECT_THAT(reports, ElementsAre(u"'wght' 700"));
}

// The steps are applied to one text in turn, so the results also depend on the type before. The
// last step shows this: TEXT keeps a single line in the fourth step, but gets the multi-line flag
// after a password with several lines.
TEST_F(TextPropertiesTest, InputTypeSetsConversionAndLines) {
    constexpr uint32_t TEXT = UIText::INPUT_CLASS_TEXT;
    constexpr uint32_t NUMBER = UIText::INPUT_CLASS_NUMBER;
    constexpr uint32_t MULTI = UIText::INPUT_FLAG_MULTI_LINE;
    UIText& text = AddText(u"ab");
    Draw();
    int restarts = 0;
    Window().SetRestartInputMethodCallback([&] { ++restarts; });
    // A conversion that has nothing to do with passwords. The two number types have to leave it
    // alone. The password replaces it, and the text type after that leads to NONE and not back to
    // UPPER_CASE.
    text.SetTextConversion(Conversion::UPPER_CASE);
    // Only text types can have several lines. A text type without the flag for these gets it if the
    // text already has several lines.
    const struct {
        // `stored` is the type that the getter returns, which may have gained the multi-line flag.
        uint32_t type, stored;
        Conversion conversion;
        bool multiple;
    } steps[] = {{NUMBER, NUMBER, Conversion::UPPER_CASE, false},
                 {NUMBER | MULTI, NUMBER | MULTI, Conversion::UPPER_CASE, false},
                 {PASSWORD, PASSWORD, Conversion::PASSWORD, false},
                 {TEXT, TEXT, Conversion::NONE, false},
                 {PASSWORD | MULTI, PASSWORD | MULTI, Conversion::PASSWORD, true},
                 {TEXT, TEXT | MULTI, Conversion::NONE, true}};
    for (const auto& step : steps) {
        SCOPED_TRACE(&step - steps);
        text.SetTextInputType(step.type);
        EXPECT_EQ(text.GetTextInputType(), step.stored);
        EXPECT_EQ(text.GetTextConversion(), step.conversion);
        EXPECT_EQ(text.IsAllUpperCase(), step.conversion == Conversion::UPPER_CASE);
        // Upper case shows "AB", and a password hides the letters, so the text looks unchanged
        // only without a conversion.
        EXPECT_EQ(text.GetDisplayText() == u"ab", step.conversion == Conversion::NONE);
        EXPECT_EQ(text.IsMultipleLine(), step.multiple);
    }
    // One restart for each call, also for those that change neither the conversion nor the lines.
    EXPECT_EQ(restarts, std::ssize(steps));
    Window().SetRestartInputMethodCallback([] {});  // the window outlives `restarts`
}

// Shadow, links, filters and styles. --------------------------------------------------------------

TEST_F(TextPropertiesTest, SingleShadowPropertiesReplaceTheWholeShadow) {
    // The text is wider than its letter, so that shadows moved by 20 and by 40 pixels are still
    // inside.
    UIText& text = AddText(RepeatA(1), {0, 0, 60, 20});
    text.SetTextShadow(/*dx=*/20, /*dy=*/0, /*radius=*/0.5f, SK_ColorRED);
    Draw();
    // The letter reaches from x 0 to 8, and so its shadow from 20 to 28.
    EXPECT_EQ(received.At(24, 9), SK_ColorRED);

    // The setters of single properties have a shadow of their own, which is white and without an
    // offset at first. Each call draws that shadow in place of the red one.
    text.SetTextShadowRadius(0.5f);
    // The getters tell about the separate shadow of the single setters and not about the red one
    // set above.
    EXPECT_EQ(text.GetTextShadowOffsetX(), 0);
    EXPECT_EQ(text.GetTextShadowColor(), SK_ColorWHITE);
    text.SetTextShadowColor(Rgb(SK_ColorBLUE));
    text.SetTextShadowOffsetX(40);
    text.SetTextShadowOffsetY(1);
    RunUntilIdle();
    // The red shadow is gone, and the background shows.
    EXPECT_EQ(received.At(24, 9), SK_ColorWHITE);
    // With an offset of 40, the shadow reaches from 40 to 48, and 44 is in its middle.
    EXPECT_EQ(received.At(44, 9), SK_ColorBLUE);
    EXPECT_EQ(text.GetTextShadowOffsetY(), 1);
}

TEST_F(TextPropertiesTest, ShadowFadeStylesAndBackgroundCauseOverlaps) {
    RichText rich(u"A");
    // Each reason has to be enough by itself, so each gets a text of its own.
    const std::function<void(UIText&)> reasons[] = {
        [](UIText& t) { t.SetTextShadowRadius(1); },
        [](UIText& t) { t.SetBoundaryFadeEffectEnabled(true); },
        [&](UIText& t) { t.SetRichText(&rich); },
        [&](UIText& t) { Paint(t, SK_ColorRED); },
    };
    for (const auto& reason : reasons) {
        UIText& text = MakeText(u"A");
        text.SetTextShadow(/*dx=*/1, /*dy=*/1, /*radius=*/1, SK_ColorRED);
        // Starting from a removed shadow also checks that a radius of 0 counts as no shadow,
        // whatever was set before.
        text.SetTextShadowRadius(0);  // removes the shadow
        // Without this check, an overlap that was there from the start could be credited to the
        // reason.
        EXPECT_FALSE(text.HasOverlaps());
        reason(text);
        EXPECT_TRUE(text.HasOverlaps()) << &reason - reasons;
    }
}

// Even with all flags set, an address in plain text does not become a link. Links come from the
// styles of a rich text.
TEST_F(TextPropertiesTest, PlainTextHasNoLinks) {
    UIText& text = AddText(u"www.example.com");
    text.SetHyperLinkFlag(UINT32_MAX);
    text.SetHyperLinkColor(SK_ColorRED);
    // The colour is dropped as well, since there is no link to use it.
    EXPECT_EQ(text.GetHyperLinkStateColor(), nullptr);
    EXPECT_THAT(text.GetUrls(), IsEmpty());
}

TEST_F(TextPropertiesTest, UrlsAreListedInTheOrderOfTheirStyles) {
    UrlRichStyle first(u"one");
    UrlRichStyle second(u"two");
    RichText rich(RepeatA(2));
    // The style of the later letter is set first, so that the order of the styles is the reverse
    // of that of the text.
    rich.SetRichStyle(&second, 1, 2);
    rich.SetRichStyle(&first, 0, 1);
    UIText& text = AddText(u"");
    text.SetRichText(&rich);
    // GetUrls returns the very style objects that were set, so comparing the pointers is enough.
    EXPECT_THAT(text.GetUrls(), ElementsAre(&second, &first));  // not in the order of the text
}

TEST_F(TextPropertiesTest, UrlsAndClickableTextsHaveTheLinkColour) {
    UrlRichStyle url(u"one");
    ClickRichStyle click;
    RichText rich(RepeatA(2));
    rich.SetRichStyle(&url, 0, 1);
    rich.SetRichStyle(&click, 1, 2);
    UIText& text = AddText(u"");
    text.SetHyperLinkColor(SK_ColorRED);  // ignored, since the text has no links yet
    text.SetRichText(&rich);
    // A letter takes 10 pixels, of which the first 8 have ink, so 10 * index + 4 hits the middle
    // of its ink: x 4 for the first letter and x 14 for the second.
    const auto colourOfLetter = [&](int index) {
        RunUntilIdle();
        return received.At(10 * index + 4, 9);
    };
    EXPECT_EQ(colourOfLetter(0), SK_ColorBLUE);  // the default colour
    // The same call as above. It works now because the text has links.
    text.SetHyperLinkColor(SK_ColorRED);
    EXPECT_EQ(colourOfLetter(0), SK_ColorRED);

    UIStateColor green;
    // The colour holds in any state, so the test does not need to bring the text into a certain
    // one.
    green.AddState(UIComponentStateMask::ANY_STATE, static_cast<int>(SK_ColorGREEN));
    text.SetHyperLinkColor(&green);
    // This is the clickable letter without a URL, so it has to follow the link colour too.
    EXPECT_EQ(colourOfLetter(1), SK_ColorGREEN);
}

// A new filter is applied at once to the text that is already there, which turns "a1" into "1".
// The null pointer added before it must have no effect.
TEST_F(TextPropertiesTest, FilterRunsUntilFiltersAreCleared) {
    NumberInputFilter digits;
    UIText& text = MakeText(u"a1");
    text.AddInputFilter(nullptr);
    text.AddInputFilter(&digits);
    text.SetMaxCharacters(4);
    EXPECT_EQ(text.GetText(), u"1");

    text.ClearInputFilters();  // also removes the limit
    // The letter b would have been removed by the filter, had it stayed.
    text.SetText(u"b2");
    EXPECT_EQ(text.GetText(), u"b2");
    BarrierfreeNodeInfo info;
    text.InitBarrierfreeNodeInfoImpl(info);
    // The limit of 4 is not reported to accessibility services any more.
    EXPECT_EQ(info.maxTextLength, UIText::NO_CHARACTER_LIMIT);
}

// Destroying the filter means that later input is no longer filtered. What it removed before stays
// removed: "a1" became "1" when it was added.
TEST_F(TextPropertiesTest, DestroyedFilterChangesNothing) {
    UIText& text = MakeText(u"a1");
    text.SetEditable(true);
    auto digits = std::make_unique<NumberInputFilter>();
    text.AddInputFilter(digits.get());
    digits.reset();
    // Inserts behind the remaining 1. With the filter still at work, both letters would vanish.
    text.Insert(u"bc", 1);
    EXPECT_EQ(text.GetText(), u"1bc");
    // The cursor stands behind the inserted letters, at 1 + 2.
    EXPECT_EQ(text.GetCursorPosition(), 3u);
}

TEST_F(TextPropertiesTest, NewFilterReportsShorterTextAndKeepsCursorAtLetter) {
    NumberInputFilter digits;
    UIText& text = AddText(u"1ab2c");
    text.SetEditable(true);
    // The filter removes a and b before the cursor and c behind it. The cursor has to stay behind
    // the 2, which moves it from 4 to 2.
    text.SetSelectText(4, 4);  // the cursor is behind the 2
    std::vector<std::u16string> reports;
    // Observers get the start of the change, the length of the replaced part and the length of the
    // new one. The filter counts as one replacement of the whole text, even though the 1 stays
    // where it was.
    text.AddTextObserver(std::make_shared<UIText::TextObserver>(UIText::TextObserver{
        [&](const std::u16string& now, uint32_t start, uint32_t before, int count) {
            // The filter replaces all 5 characters by 2.
            EXPECT_EQ(std::tuple(start, before, count), std::tuple(0u, 5u, 2));
            reports.push_back(now);
        }}));
    Draw();
    UITextFieldHelper& editor = *text.GetEditor();
    editor.SetEditingCapability(/*token=*/0, UITextFieldHelper::CAPABILITY_REPORT_TEXT);
    // Pretends that an input method is there to receive the reports.
    editor.GetIMWrapper()->isAvailable = [] { return true; };
    // Captures `reports` by reference, so the wrapper is emptied again before that variable goes
    // out of scope. The range refers to the text before the change, hence the end of 5.
    editor.GetIMWrapper()->notifyEditingTextChanged = [&](const auto& report) {
        EXPECT_EQ(std::tuple(report.changedStart, report.changedEnd), std::tuple(0, 5));
        reports.push_back(report.text);
    };
    text.AddInputFilter(&digits);
    // Nothing changes this time, so neither receiver may get another report. The exact list below
    // would show one.
    text.AddInputFilter(&digits);  // finds nothing to remove
    Draw();
    *editor.GetIMWrapper() = {};
    // The first report comes from the observer, the second from the input method.
    EXPECT_THAT(reports, ElementsAre(u"12", u"12"));
    EXPECT_EQ(text.GetCursorPosition(), 2u);
}

TEST_F(TextPropertiesTest, FocusedSelectableLabelLogsNoWarning) {
    // A label has no cursor, even if its text can be selected. An attempt to move it is logged.
    for (const bool selectsAll : {false, true}) {
        UIText& text = AddText(RepeatA(3));
        text.SetTextSelectable(true);
        // Selecting all text on focus is another path that could try to move a cursor, so the test
        // runs with and without it.
        text.SetAutoSelectEnabled(selectsAll);
        const std::string log = CaptureLog([&] {
            // The text gets the focus once with an empty selection and once with two letters
            // selected.
            for (const uint32_t selectionEnd : {0, 2}) {
                Draw();
                text.SetSelectText(0, selectionEnd);
                text.RequestFocus();
                Draw();
                // Collapses the selection while the text has the focus, which in an editable text
                // would place the cursor.
                text.SetSelectText(1, 1);
                Draw();
                text.ClearFocus();
            }
        });
        // Looks for the names of the levels and not for a certain message, so any warning or error
        // in the captured log fails the test.
        EXPECT_THAT(log, testing::Not(testing::ContainsRegex("WARN|ERROR"))) << selectsAll;
        root_.RemoveComponent(&text);
    }
}

// Accessibility. ----------------------------------------------------------------------------------

TEST_F(TextPropertiesTest, AccessibilityNodeDescribesTheText) {
    UIText& text = MakeText(u"");
    text.SetHint(u"hint");
    BarrierfreeNodeInfo label;
    text.InitBarrierfreeNodeInfoImpl(label);
    EXPECT_EQ(label.className, "UIText");
    // An empty text is described by its hint, so that there is something to read out.
    EXPECT_EQ(label.text, L"hint");
    EXPECT_TRUE(label.focusable);
    EXPECT_FALSE(label.password || label.editable || label.scrollable);

    // The emoji takes two units in UTF-16. It has to arrive in the wide string as one character
    // and not as two broken halves.
    RichText rich(u"a😀");
    text.SetRichText(&rich);
    text.SetTextInputType(PASSWORD);
    text.SetEditable(true);
    text.SetScrollable(true);
    text.SetMaxCharacters(8);
    // A new record, so that no value filled in for the label can make the checks below pass.
    BarrierfreeNodeInfo field;
    text.InitBarrierfreeNodeInfoImpl(field);
    EXPECT_EQ(field.text, L"a😀");
    // Now that there is a text, the hint has its own field and no longer takes the place of the
    // text.
    EXPECT_EQ(field.hint, L"hint");
    EXPECT_EQ(field.inputType, PASSWORD);
    EXPECT_EQ(field.maxTextLength, 8u);
    EXPECT_TRUE(field.password && field.editable && field.scrollable);

    BarrierfreeEvent event;
    text.InitBarrierfreeEventImpl(event);
    text.FillDispatchBarrierfreeEventImpl(event);
    EXPECT_TRUE(event.password);
    // The list must hold the text exactly once, although two calls fill the event.
    EXPECT_THAT(event.text, ElementsAre(L"a😀"));
}

}  // namespace
}  // namespace KIVO::QOR
