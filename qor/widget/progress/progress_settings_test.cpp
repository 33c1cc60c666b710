/*
 * Compares the pixels that progress widgets draw. Most tests hand a table of settings to
 * ExpectSameBeforeAndAfterFirstFrame, which tries each setting in eight shapes through
 * ExpectAlike. No expected picture is stored: a widget that got the setting early and one that got
 * it late are the measure of each other. The last test instead scrolls a list of bars and reads
 * one pixel of each row in view, to see whether a bar shows the value of its present row.
 */
#include "qor/widget/progress/ui_rating.h"
#include "qor/widget/progress/ui_round_progress_bar.h"
#include "qor/widget/progress/ui_slider.h"
#include "testing/list_fixture.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using Colors::RgbPalette;

/// Makes a horizontal bar vertical, and a vertical one horizontal.
void ChangeOrientation(UIProgressBar& bar) {
    bar.SetOrientation(bar.IsVertical() ? UIProgressBar::HORIZONTAL : UIProgressBar::VERTICAL);
}

/// Shows two widgets side by side and gives both the same setting: one before its first frame, the
/// other after it. Then both have to look the same.
class ProgressSettingsTest : public RootFixture {
protected:
    // The width and the height of the square for one widget. The window is two such squares wide,
    // 240 by 120, and the right one starts at x 120.
    static constexpr int CELL = 120;

    ProgressSettingsTest() : RootFixture(2 * CELL, CELL, 1) {}

    // One row of a table. `set` runs once for each of the two widgets, so elements made in it are
    // not shared between them. The name appears only in the message of a failure.
    template <typename Widget>
    struct Setting {
        const char* name;
        std::function<void(Widget&)> set;
    };
    // The conditions for one comparison. They are independent of each other, which gives eight
    // combinations.
    struct Shape {
        bool vertical;
        bool rtl;
        bool byContent;  // the widget is sized by its content
    };

    // The bounds carry the size that the widget is to use for the element. Most callers choose a
    // width that differs from the height, so that swapped axes change the picture.
    ShapeElement* Box(int width, int height, const Colors::RgbColor& color = RgbPalette::Red()) {
        ShapeElement& box = Make<ShapeElement>();
        box.SetBounds({0, 0, width, height});
        box.SetColor(color);
        return &box;
    }

    // An arc takes its thickness from the stroke, here 10, so it has no bounds set.
    ShapeElement* Arc() {
        ShapeElement& arc = Make<ShapeElement>();
        arc.SetShape(ShapeElement::ARC);
        arc.SetStroke(10, RgbPalette::Red());
        return &arc;
    }

    /// Checks each setting in all combinations of a Shape.
    template <typename Widget>
    void ExpectSameBeforeAndAfterFirstFrame(const std::vector<Setting<Widget>>& settings) {
        for (const Setting<Widget>& setting : settings) {
            for (int bits = 0; bits < 8; ++bits) {
                // Each bit of the number is one condition. For example, 5 is 101 in binary:
                // vertical, from left to right, and sized by content.
                const Shape shape{(bits & 1) != 0, (bits & 2) != 0, (bits & 4) != 0};
                ExpectAlike(setting, shape);
            }
        }
    }

private:
    /// Returns whether two colours are nearly the same. Smooth edges differ a little between two
    /// places.
    static bool LookAlike(SkColor a, SkColor b) {
        // A channel may differ by up to 31 of its 255 steps. Red against green or gray is far
        // beyond that, so a part in the wrong place still counts.
        constexpr int SHADES = 32;
        const auto isAlike = [=](int shift) {
            // Colours are unsigned, so the channels become int before the subtraction. Otherwise
            // 10 - 20 would wrap round to a huge number instead of giving -10.
            return std::abs(int(a >> shift & 0xFF) - int(b >> shift & 0xFF)) < SHADES;
        };
        // These are the three colour channels. The alpha in the top eight bits is not compared.
        return isAlike(0) && isAlike(8) && isAlike(16);
    }

    template <typename Widget>
    void ExpectAlike(const Setting<Widget>& setting, const Shape& shape) {
        // `late` gets the setting after some frames, and `early` before its first one.
        Widget early, late;
        // `late` is drawn alone first, so that it has laid out and recorded everything for its old
        // settings. Anything it keeps from then and does not renew shows as a difference later.
        Show(late, /*x=*/CELL, shape);
        Draw();
        Draw();
        Show(early, /*x=*/0, shape);
        // `early` has been added to the root but not drawn yet, so the setting meets a widget
        // without any layout from a frame.
        setting.set(early);
        setting.set(late);
        // There is only one frame after the setting. It is the first one for `early`, and `late`
        // has to show the change in it too, so a setting that needs a second frame fails.
        Draw();

        int differences = 0;
        for (int y = 0; y < CELL; ++y) {
            for (int x = 0; x < CELL; ++x) {
                // The same point is read in both squares, 120 pixels apart. Each pair that does
                // not match adds one.
                differences += !LookAlike(received.At(x, y), received.At(x + CELL, y));
            }
        }
        // The count is checked once, after the loops. So a failure gives one message with the
        // setting and the shape, not up to 14400 of them.
        EXPECT_EQ(differences, 0) << setting.name << (shape.vertical ? " vertical" : "")
                                  << (shape.rtl ? " right to left" : "")
                                  << (shape.byContent ? " sized by content" : "");
        // Both widgets are local to this method, so they leave the root before they are destroyed.
        // The next comparison then starts with an empty window.
        root_.RemoveComponent(&early);
        root_.RemoveComponent(&late);
    }

    // The common base class is enough here, since rings, sliders and ratings are progress bars
    // too.
    void Show(UIProgressBar& widget, int x, const Shape& shape) {
        widget.SetOrientation(shape.vertical ? UIProgressBar::VERTICAL : UIProgressBar::HORIZONTAL);
        widget.SetLayoutDirection(shape.rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        // The secondary progress is larger than the progress, so that a part of it stays visible
        // beyond the 40.
        widget.SetSecondaryProgress(70);
        widget.SetProgress(40);
        Place(root_, widget, {x, 0, CELL, CELL});
        // This comes after Place, which gives the widget the fixed size of its square. The size by
        // content has to replace that one.
        if (shape.byContent) {
            widget.SetWidth(MATCH_CONTENT);
            widget.SetHeight(MATCH_CONTENT);
        }
    }
};

// Settings that belong together, such as a hint and its size, are made in different orders.

TEST_F(ProgressSettingsTest, BarSettingsWorkBeforeAndAfterFirstFrame) {
    // The first entry changes nothing. It shows that the two widgets look the same to begin with,
    // so a failure of another entry is due to its setting. The new minimum 20 and maximum 50 leave
    // the progress 40 inside, while the secondary progress 70 lies above that maximum.
    ExpectSameBeforeAndAfterFirstFrame<UIProgressBar>({
        {"nothing", [](auto&) {}},
        {"min", [](auto& bar) { bar.SetMin(20); }},
        {"max", [](auto& bar) { bar.SetMax(50); }},
        {"progress", [](auto& bar) { bar.SetProgress(60); }},
        {"secondary progress", [](auto& bar) { bar.SetSecondaryProgress(90); }},
        {"step", [](auto& bar) { bar.SetStep(30); }},
        {"orientation", [](auto& bar) { ChangeOrientation(bar); }},
        {"max width", [](auto& bar) { bar.SetMaxWidth(20); }},
        {"max height", [](auto& bar) { bar.SetMaxHeight(20); }},
        {"back element", [this](auto& bar) { bar.SetBackElement(Box(50, 40)); }},
        {"progress element", [this](auto& bar) { bar.SetProgressElement(Box(50, 40)); }},
        {"no progress element", [](auto& bar) { bar.SetProgressElement(nullptr); }},
        {"secondary element", [this](auto& bar) { bar.SetSecondaryProgressElement(Box(50, 40)); }},
        {"progress width", [](auto& bar) { bar.SetProgressWidth(30); }},
        {"progress colour", [](auto& bar) { bar.SetProgressColor(RgbPalette::Red()); }},
        {"divider lines", [](auto& bar) { bar.EnableDividerLines(true); }},
        {"few divider lines",
         [](auto& bar) {
             // Here the lines are on, with their default number, before they get another one. The
             // next entry does it the other way round.
             bar.EnableDividerLines(true);
             bar.SetDividerLinesNumber(3);
         }},
        {"thick divider lines",
         [](auto& bar) {
             // The number arrives while the lines are still off, and has to be kept until they are
             // turned on.
             bar.SetDividerLinesNumber(3);
             bar.EnableDividerLines(true);
             bar.SetDividerLineThickness(4);
             bar.SetDividerLineColor(RgbPalette::Red());
         }},
        {"hint", [](auto& bar) { bar.SetHintText(u"Hint"); }},
        {"small hint",
         [](auto& bar) {
             bar.SetHintText(u"Hint");
             bar.SetHintTextSize(20);
             bar.SetHintTextColor(RgbPalette::Red());
         }},
        {"hint above",
         [](auto& bar) {
             // The size comes before there is a text, so it must not get lost when the text is
             // set.
             bar.SetHintTextSize(20);
             bar.SetHintText(u"Hint");
             bar.SetHintTextAlignment(CaptionLayer::TOP);
         }},
        {"hint below",
         [](auto& bar) {
             // Both the alignment and the size have to wait for the text here.
             bar.SetHintTextAlignment(CaptionLayer::BOTTOM);
             bar.SetHintTextSize(20);
             bar.SetHintText(u"Hint");
         }},
        {"padding", [](auto& bar) { bar.SetPadding(10, 20, 0, 0); }},
    });
}

TEST_F(ProgressSettingsTest, RingSettingsWorkBeforeAndAfterFirstFrame) {
    // A ring takes arcs where a bar takes boxes. The start angle and the maximum angle exist only
    // here, so they are tried in this table alone.
    ExpectSameBeforeAndAfterFirstFrame<UIRoundProgressBar>({
        {"nothing", [](auto&) {}},
        {"min", [](auto& ring) { ring.SetMin(20); }},
        {"max", [](auto& ring) { ring.SetMax(50); }},
        {"progress", [](auto& ring) { ring.SetProgress(60); }},
        {"secondary progress", [](auto& ring) { ring.SetSecondaryProgress(90); }},
        {"step", [](auto& ring) { ring.SetStep(30); }},
        {"start angle", [](auto& ring) { ring.SetStartAngle(90); }},
        {"max angle", [](auto& ring) { ring.SetMaxAngle(180); }},
        {"back arc", [this](auto& ring) { ring.SetBackElement(Arc()); }},
        {"progress arc", [this](auto& ring) { ring.SetProgressElement(Arc()); }},
        {"secondary arc", [this](auto& ring) { ring.SetSecondaryProgressElement(Arc()); }},
        {"progress width", [](auto& ring) { ring.SetProgressWidth(30); }},
        {"progress colour", [](auto& ring) { ring.SetProgressColor(RgbPalette::Red()); }},
        {"divider lines", [](auto& ring) { ring.EnableDividerLines(true); }},
        {"few divider lines",
         [](auto& ring) {
             ring.EnableDividerLines(true);
             ring.SetDividerLinesNumber(10);
         }},
        {"hint",
         [](auto& ring) {
             // All settings of the hint are in one entry, with the text first, so each later one
             // has to change a hint that is there already.
             ring.SetHintText(u"Hint");
             ring.SetHintTextSize(20);
             ring.SetHintTextColor(RgbPalette::Red());
             ring.SetHintTextAlignment(CaptionLayer::TOP);
         }},
        {"padding", [](auto& ring) { ring.SetPadding(10, 20, 0, 0); }},
    });
}

TEST_F(ProgressSettingsTest, SliderSettingsWorkBeforeAndAfterFirstFrame) {
    ExpectSameBeforeAndAfterFirstFrame<UISlider>({
        {"nothing", [](auto&) {}},
        {"progress", [](auto& slider) { slider.SetProgress(60); }},
        {"orientation", [](auto& slider) { ChangeOrientation(slider); }},
        {"thumb", [this](auto& slider) { slider.SetThumbElement(Box(20, 30)); }},
        {"large thumb", [this](auto& slider) { slider.SetThumbElement(Box(90, 80)); }},
        {"no thumb", [](auto& slider) { slider.SetThumbElement(nullptr); }},
        {"thumb text",
         // The text is a solid block, whose edges show clearly where it is.
         [](auto& slider) { slider.SetProgressTextFormatter([](int) { return u"\u2588"; }); }},
        {"buttons",
         [this](auto& slider) {
             // The two buttons differ in colour and have width and height exchanged. So a button
             // at the wrong end, or one laid out with the size of the other, changes the picture.
             slider.SetIncreaseButton(Box(10, 16), /*callback=*/nullptr);
             slider.SetDecreaseButton(Box(16, 10, RgbPalette::Green()), /*callback=*/nullptr);
         }},
        {"buttons and a thumb",
         [this](auto& slider) {
             // Only one button is set, so the two ends of the slider are not alike. The thumb is
             // green to stand out from the red button.
             slider.SetIncreaseButton(Box(10, 16), /*callback=*/nullptr);
             slider.SetThumbElement(Box(20, 30, RgbPalette::Green()));
         }},
        {"buttons and another orientation",
         [this](auto& slider) {
             // The button is there before the slider turns, so it has to move to its place along
             // the other axis.
             slider.SetDecreaseButton(Box(10, 16), /*callback=*/nullptr);
             ChangeOrientation(slider);
         }},
        {"hint above",
         [](auto& slider) {
             slider.SetHintTextSize(20);
             slider.SetHintText(u"Hint");
             slider.SetHintTextAlignment(CaptionLayer::TOP);
         }},
        {"padding", [](auto& slider) { slider.SetPadding(10, 20, 0, 0); }},
    });
}

TEST_F(ProgressSettingsTest, RatingSettingsWorkBeforeAndAfterFirstFrame) {
    // Filled stars are red and the others gray, so that a different score changes the colour of
    // whole stars.
    const auto setSmallStars = [this](UIRating& rating) {
        rating.SetFilledElement(Box(12, 12));
        rating.SetUnfilledElement(Box(12, 12, RgbPalette::Gray()));
    };
    const auto smallStarsAnd = [&](const std::function<void(UIRating&)>& set) {
        // The returned function keeps copies of both functions, so it does not depend on how long
        // the argument `set` lives. The small stars come first, and the setting under test then
        // meets a rating that has them.
        return [=](UIRating& rating) {
            setSmallStars(rating);
            set(rating);
        };
    };
    ExpectSameBeforeAndAfterFirstFrame<UIRating>({
        {"nothing", [](auto&) {}},
        {"small stars", setSmallStars},
        {"score", smallStarsAnd([](auto& rating) { rating.SetRating(2); })},
        {"stars", smallStarsAnd([](auto& rating) { rating.SetStarsNum(3); })},
        {"half stars", smallStarsAnd([this](auto& rating) {
             // The step has to allow halves before the score is set: 1.5 is three steps of 0.5,
             // which needs the half-filled element for the second star.
             rating.SetHalfFilledElement(Box(12, 12, RgbPalette::Green()));
             rating.SetStepSize(0.5f);
             rating.SetRating(1.5f);
         })},
        {"thumb", smallStarsAnd([this](auto& rating) {
             rating.SetRating(2);
             rating.SetThumbElement(Box(16, 20, RgbPalette::Green()));
         })},
        {"indicator", smallStarsAnd([this](auto& rating) {
             // The thumb is there already when the rating becomes an indicator, so the change has
             // to deal with a thumb in place.
             rating.SetThumbElement(Box(16, 20, RgbPalette::Green()));
             rating.SetIsIndicator(true);
         })},
        {"padding", smallStarsAnd([](auto& rating) { rating.SetPadding(10, 20, 0, 0); })},
    });
}

using ProgressBarInAList = ListFixture;

// A row that comes into view may get a bar that showed another row before. The bar then has to
// show its new value in the same frame, without a trace of the old one.
TEST_F(ProgressBarInAList, ShowsValueOfRowInEachFrame) {
    provider_.makeView = [](int) { return std::make_unique<UIProgressBar>(); };
    provider_.onBind = [](const ItemOwner& owner, int position) {
        // The bars of odd rows are full, which is cyan by default, and those of even rows empty.
        static_cast<UIProgressBar&>(*owner.view).SetProgress(position % 2 * 100);
    };
    Show(50);
    for (int step = 0; step < 60; ++step) {
        // The list moves on by 40 times 7, which is 280, and then back by 20 times 11, which is
        // 220. Neither 7 nor 11 divides the row height of 20, so the rows cross the edges at
        // changing offsets.
        list_.ScrollBy(0, step < 40 ? 7 : -11);
        Draw();
        for (const ItemOwner* owner : OwnersIn(list_)) {
            // The rows are 20 high, and the list 100.
            const int middle = owner->view->GetTop() + 10;
            // A row at an edge may have its middle outside the list, where there is no pixel of it
            // to read. With its top at -15, the middle is at -5, and the row is left out.
            if (middle >= 0 && middle < 100) {
                // Comparing the two conditions checks both ways: odd rows have to be cyan, and
                // even ones must not be.
                EXPECT_EQ(received.At(50, middle) == SK_ColorCYAN, owner->GetPosition() % 2 == 1)
                    << owner->Name() << " in step " << step;
            }
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
