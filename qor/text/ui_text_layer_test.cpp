#include "qor/text/ui_text_layer.h"

#include <chrono>
#include <cmath>
#include <functional>
#include <tuple>
#include <utility>

#include "gmock/gmock.h"
#include "qor/layer/ui_color_layer.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/rich_text.h"
#include "testing/box_paint.h"
#include "testing/window_fixture.h"

namespace KIVO::QOR {
namespace {

using std::chrono::milliseconds;
using testing::HasSubstr;
using Dirty = UITextLayer::LayoutDirty;

const auto BLUE = Colors::RgbColor::FromArgbInt(SK_ColorBLUE);

/// A text layer that fills the window. Each A is drawn as a red box 16 pixels wide, and takes 20.
/// So the two boxes of its text, "AA", start at 0 and 20.
class UITextLayerTest : public WindowFixture {
protected:
    UITextLayerTest() {
        paint_.SetTextSize(40);
        paint_.SetColor(SK_ColorRED);
        background_.SetRect(WHOLE);
        root_.AddChild(background_);
        background_.AddToScene();
        layer_->SetRect(WHOLE);
        layer_->SetWidthLimit(SIZE);
        layer_->SetText(u"AA");
    }

    void Show() {
        layer_->CreateOrUpdateLayout();
        if (layer_->GetParent() == nullptr) {
            root_.AddChild(*layer_);
            layer_->AddToScene();
        }
        Draw();
    }

    /// Returns the colour at `x` in the last frame, halfway up the boxes of the first line.
    SkColor At(int x) {
        return received.At(x, TruncToInt(layer_->CreateOrUpdateLayout()->GetLineBaseLine(0)) - 14);
    }

    /// Starts a marquee with a text of 200 pixels. It moves by 100 pixels per second, and its copy
    /// follows at a distance of 233 pixels: the text and a third of the layer.
    void StartMarquee(bool rtl = false, float widthLimit = 1000) {
        layer_->SetText(u"AAAAAAAAAA");
        layer_->SetWidthLimit(widthLimit);
        layer_->SetEllipsize(QORPaint::MARQUEE);
        layer_->SetAutoScrollDuration(2330);
        Show();
        layer_->StartAutoScroll(rtl, /*density=*/1);
        Pass(0);  // the time of the marquee counts from its first frame
    }

    void Pass(int ms) {
        Tick(milliseconds(ms));
        FinishDrawing();
    }

    /// Returns whether a marquee is running: after a frame, another one is requested and drawn.
    bool IsMoving() {
        Draw();
        return IsFrameRequested() && !Draw().IsEmpty();
    }

    /// Returns whether the second box is highlighted in blue. The pixel lies beside that box, so it
    /// has the colour of the selection only.
    static bool IsSecondBoxHighlighted() { return received.At(39, 1) == SK_ColorBLUE; }

    UIColorLayer background_;
    QORPaint paint_ = Testing::MakeBoxPaint();
    std::unique_ptr<UITextLayer> layer_ = std::make_unique<UITextLayer>(&paint_);
};

TEST_F(UITextLayerTest, TextIsDrawn) {
    Show();
    EXPECT_EQ(At(30), SK_ColorRED);
    EXPECT_EQ(At(50), SK_ColorWHITE);
}

TEST_F(UITextLayerTest, NewTextColorIsDrawn) {
    Show();
    layer_->SetTextColor(BLUE);
    Draw();
    EXPECT_EQ(At(30), SK_ColorBLUE);
}

TEST_F(UITextLayerTest, TextPositionMovesTheText) {
    Show();
    layer_->SetTextPosition({20, 0});
    Draw();
    EXPECT_EQ(At(10), SK_ColorWHITE);
    EXPECT_EQ(At(50), SK_ColorRED);
}

TEST_F(UITextLayerTest, ShadowIsDrawnAfterUpdatePaint) {
    Show();
    // The shadow lies 40 to the right, so its boxes start at 40 and 60.
    layer_->GetPaintRef().SetBlurDrawLooper({40, 0, 1, SK_ColorGREEN});
    layer_->UpdatePaint(/*relayout=*/false);
    Draw();
    EXPECT_EQ(At(70), SK_ColorGREEN);
}

TEST_F(UITextLayerTest, RichTextReplacesPlainText) {
    layer_->SetTextColor(BLUE);
    Show();
    RichText rich(u"A");  // a single box
    ForegroundColorRichStyle style(SK_ColorRED);
    rich.SetRichStyle(&style, 0, 1);
    layer_->SetRichText(&rich);
    Show();
    EXPECT_EQ(At(10), SK_ColorRED);
    EXPECT_EQ(At(30), SK_ColorWHITE);
}

TEST_F(UITextLayerTest, LinesOfTextInfoShowWithoutALayout) {
    TextLine line;
    line.text = L"A";
    line.x = 60;
    line.y = 90;
    TextInfo info;
    info.AddLine(line);
    layer_->SetTextInfo(info);
    root_.AddChild(*layer_);
    layer_->AddToScene();
    Draw();
    // The box reaches from x = 60 to 76, and ends at the baseline, y = 90.
    EXPECT_EQ(received.At(70, 80), SK_ColorRED);
}

TEST_F(UITextLayerTest, VerticalAlignmentMovesLayoutAndPicture) {
    // `share` is the part of the free height that lies above the text.
    for (const auto& [flags, share] :
         {std::pair(QORPaint::ALIGN_BOTTOM, 1.0f), {QORPaint::ALIGN_VERTICAL_CENTER, 0.5f}}) {
        layer_->SetTextAlignment(flags);
        Show();
        const auto layout = layer_->CreateOrUpdateLayout();
        EXPECT_FLOAT_EQ(layout->GetLineStartY(0), (SIZE - layout->GetHeight()) * share);
        EXPECT_EQ(At(10), SK_ColorRED);
    }
}

TEST_F(UITextLayerTest, SettersMarkWhatTheNextLayoutHasToDo) {
    using Layer = UITextLayer&;
    const std::vector<std::pair<std::function<void(Layer)>, Dirty>> cases{
        {[](Layer l) { l.SetTextColor(BLUE); }, Dirty::NOTHING},
        {[](Layer l) {
             l.SetTextPosition({1, 1});
         },
         Dirty::NOTHING},
        {[](Layer l) { l.SetWidthLimit(50); }, Dirty::LINES},
        {[](Layer l) { l.SetMultipleLine(true); }, Dirty::LINES},
        {[](Layer l) { l.SetLineSpacing(2, 1); }, Dirty::LINES},
        {[](Layer l) { l.SetFontPaddingStrategy(FontPaddingStrategy::NONE); }, Dirty::LINES},
        {[](Layer l) { l.SetFallbackFontMetricsEnabled(false); }, Dirty::LINES},
        {[](Layer l) { l.SetText(u"b"); }, Dirty::EVERYTHING},
        {[](Layer l) { l.SetTextSize(9); }, Dirty::EVERYTHING},
        {[](Layer l) { l.SetTextHorizontalScale(2); }, Dirty::EVERYTHING},
        {[](Layer l) { l.SetTextAlignment(QORPaint::ALIGN_HORIZONTAL_CENTER); }, Dirty::EVERYTHING},
        {[](Layer l) { l.SetLocaleList(0); }, Dirty::EVERYTHING},
        {[](Layer l) { l.SetMaxLines(2); }, Dirty::EVERYTHING},
        {[](Layer l) { l.SetEllipsize(QORPaint::MARQUEE); }, Dirty::EVERYTHING},
        {[](Layer l) { l.SetBidiStrategy(BidiAnalyzer::BidiStrategy::RTL); }, Dirty::EVERYTHING},
        {[](Layer l) { l.SetLineBreakStrategy(LineBreakStrategy::BALANCED); }, Dirty::EVERYTHING},
        {[](Layer l) { l.SetHyphenationStrategy(HyphenationStrategy::FULL); }, Dirty::EVERYTHING},
        {[](Layer l) { l.SetJustifyStrategy(JustifyStrategy::INTER_WORD); }, Dirty::EVERYTHING},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases.data());
        UITextLayer layer;
        layer.CreateOrUpdateLayout();
        c.first(layer);
        EXPECT_EQ(layer.GetLayoutDirtyFlag(), c.second);

        // The same value again changes nothing.
        layer.CreateOrUpdateLayout();
        layer.AddToScene();
        layer.ResetDirty();
        c.first(layer);
        EXPECT_EQ(layer.GetLayoutDirtyFlag(), Dirty::NOTHING);
        EXPECT_TRUE(layer.IsClean());
    }
}

TEST_F(UITextLayerTest, OnlyADifferentFontIsLaidOut) {
    layer_->CreateOrUpdateLayout();
    layer_->SetFont(layer_->GetFont());
    EXPECT_EQ(layer_->GetLayoutDirtyFlag(), Dirty::NOTHING);

    // The default font draws letters instead of the two boxes, which take 40 pixels.
    layer_->SetFont(nullptr);
    EXPECT_NE(layer_->CreateOrUpdateLayout()->GetWidth(/*trailing=*/true), 40);
}

TEST_F(UITextLayerTest, NewWidthKeepsParagraphsUnlessTextIsShortened) {
    EXPECT_EQ(layer_->CreateAndCalcuParagraphInfos()->GetWidthOfLongestParagraph(), 40);
    paint_.SetTextSize(20);  // no UpdatePaint: only measuring again shows it
    layer_->SetWidthLimit(30);
    // The layout still uses the old letters, which are 20 wide.
    EXPECT_EQ(layer_->CreateOrUpdateLayout()->GetLineCount(), 2u);

    // A new ellipsis mode measures again: each of the two letters is now 10 wide.
    layer_->SetEllipsize(QORPaint::TRUNCATE_END);
    layer_->SetWidthLimit(90);
    EXPECT_EQ(layer_->CreateOrUpdateLayout()->GetWidth(/*trailing=*/true), 20);

    // With that mode, even a new width alone does so.
    layer_->SetWidthLimit(80);
    EXPECT_EQ(layer_->GetLayoutDirtyFlag(), Dirty::EVERYTHING);
}

TEST_F(UITextLayerTest, PlainTextReplacesADestroyedRichText) {
    auto rich = std::make_unique<RichText>(u"A");
    layer_->SetRichText(rich.get());
    Show();
    EXPECT_EQ(layer_->GetText(), u"A");

    rich.reset();
    layer_->SetTextColor(BLUE);
    Draw();  // must not read the destroyed text

    // The plain text has been "AA" all the time, but is only now shown.
    layer_->SetText(u"AA");
    EXPECT_EQ(layer_->CreateOrUpdateLayout()->GetWidth(/*trailing=*/true), 40);
}

TEST_F(UITextLayerTest, ScaleAndLineCountOfZeroAreIgnored) {
    testing::internal::CaptureStdout();
    layer_->SetTextHorizontalScale(0);
    layer_->SetMaxLines(0);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::AllOf(HasSubstr("Invalid text ratio [0.000000]."),
                               HasSubstr("SetMaxLines 0 value is invalid")));
    EXPECT_EQ(layer_->GetTextHorizontalScale(), 1);
    EXPECT_NE(layer_->GetMaxLines(), 0u);
}

TEST_F(UITextLayerTest, SelectionIsIgnoredOutsideTheScene) {
    layer_->SetSelection(1, 2, BLUE);
    Show();
    EXPECT_FALSE(IsSecondBoxHighlighted());
    layer_->SetSelection(1, 2, BLUE);  // the same one, now in the scene
    Draw();
    EXPECT_TRUE(IsSecondBoxHighlighted());
}

TEST_F(UITextLayerTest, SelectionShowsUntilReplacedByACursor) {
    Show();
    // In the second round, the same selection has to show again.
    for (int round = 0; round < 2; ++round) {
        layer_->SetSelection(1, 2, BLUE);
        Draw();
        EXPECT_TRUE(IsSecondBoxHighlighted());
        EXPECT_EQ(At(30), SK_ColorRED);

        layer_->SetSelection(2, 2, BLUE);
        Draw();
        EXPECT_FALSE(IsSecondBoxHighlighted());
    }
}

TEST_F(UITextLayerTest, RepeatedSelectionIsLogged) {
    Show();
    layer_->SetSelection(1, 2, BLUE);
    testing::internal::CaptureStdout();
    layer_->SetSelection(1, 2, BLUE);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                HasSubstr("Call SetSelection Without Changing Selection Area,Optimize it."));
}

TEST_F(UITextLayerTest, MovedCursorNeedsNoFrame) {
    Show();
    layer_->SetSelection(2, 2, BLUE);
    Draw();
    layer_->SetSelection(1, 1, BLUE);
    EXPECT_TRUE(layer_->IsClean());
}

TEST_F(UITextLayerTest, MarqueeShowsTextAndCopyWithFadedEdges) {
    layer_->SetFadeEffectBoundaryWidth(20);
    StartMarquee();
    // The text ends at 40, and its copy starts at 73.
    Pass(1600);
    EXPECT_EQ(At(30), SK_ColorRED);
    EXPECT_EQ(At(55), SK_ColorWHITE);
    EXPECT_EQ(At(78), SK_ColorRED);
    // At both edges of the layer, the red letters fade into the white background.
    for (const int edge : {5, 97}) {
        EXPECT_NE(At(edge), SK_ColorRED) << edge;
        EXPECT_NE(At(edge), SK_ColorWHITE) << edge;
    }

    Pass(2000);  // the end: the text is back in its place
    EXPECT_FALSE(IsMoving());
    EXPECT_EQ(At(5), SK_ColorRED);
    EXPECT_EQ(At(50), SK_ColorRED);
}

TEST_F(UITextLayerTest, MarqueeFadesAlikeWhereverTheLineStarts) {
    // Returns the green of a row of pixels, `ms` after the marquee has started.
    const auto getRow = [this](float widthLimit, int ms) {
        layer_->SetWidthLimit(widthLimit);
        layer_->CreateOrUpdateLayout();
        layer_->StartAutoScroll(/*rtl=*/false, /*density=*/1);
        Pass(0);
        Pass(ms);
        std::vector<int> greens;
        for (int x = 0; x < SIZE; ++x) {
            greens.push_back(SkColorGetG(At(x)));
        }
        layer_->StopAutoScroll();
        return greens;
    };
    const auto near = testing::Truly([](const std::tuple<int, int>& pair) {
        return std::abs(std::get<0>(pair) - std::get<1>(pair)) <= 8;
    });
    layer_->SetFadeEffectBoundaryWidth(20);
    layer_->SetTextAlignment(QORPaint::ALIGN_HORIZONTAL_CENTER);
    StartMarquee();
    RichText rich(layer_->GetText());
    // Null stands for the plain text.
    for (RichText* text : {static_cast<RichText*>(nullptr), &rich}) {
        layer_->SetRichText(text);
        // In 200 pixels, the text starts at 0. Centred in 280 pixels, it starts at 40, and so takes
        // 400 ms longer to the same place.
        const std::vector<int> fromZero = getRow(200, 700);
        EXPECT_THAT(getRow(280, 1100), testing::Pointwise(near, fromZero)) << (text != nullptr);
    }
}

TEST_F(UITextLayerTest, RightToLeftMarqueeFadesAtTheEdgesOfTheView) {
    layer_->SetFadeEffectBoundaryWidth(20);
    layer_->SetBidiStrategy(BidiAnalyzer::BidiStrategy::RTL);
    StartMarquee();
    layer_->StopAutoScroll();
    StartMarquee(/*rtl=*/true, /*widthLimit=*/200);  // the other way, in the same layer
    Pass(1);
    // The fade is 20 wide. In its middle, 10 from an edge, half of the white background shows.
    EXPECT_EQ(At(90), SK_ColorRED) << "the first letter";
    EXPECT_NEAR(SkColorGetG(At(10)), 128, 12) << "where the text goes on";

    // After 40 pixels, the text is cut off at both edges.
    Pass(399);
    EXPECT_EQ(At(50), SK_ColorRED);
    for (const int edge : {10, 90}) {
        EXPECT_NEAR(SkColorGetG(At(edge)), 128, 12) << edge;
    }
}

TEST_F(UITextLayerTest, MarqueeStopsOnceDisabledOrTheTextFits) {
    const std::vector<std::pair<const char*, std::function<void()>>> changes{
        {"stopped", [this] { layer_->StopAutoScroll(); }},
        {"other ellipsis mode", [this] { layer_->SetEllipsize(QORPaint::TRUNCATE_NONE); }},
        {"short text", [this] { layer_->SetText(u"AAAAA"); }},
        // A marquee can be stopped in any mode, although it starts only in the mode MARQUEE.
        {"stopped after the paint has got another mode",
         [this] {
             paint_.SetTruncationMode(QORPaint::TRUNCATE_NONE);
             layer_->StopAutoScroll();
         }},
        {"several lines", [this] { layer_->SetMultipleLine(true); }},
    };
    for (const auto& [name, change] : changes) {
        SCOPED_TRACE(name);
        StartMarquee();
        EXPECT_TRUE(IsMoving());
        change();
        EXPECT_FALSE(IsMoving());
    }
}

TEST_F(UITextLayerTest, MarqueeNeverStartsInTextOfSeveralLines) {
    layer_->SetMultipleLine(true);
    StartMarquee();
    EXPECT_FALSE(IsMoving());
}

TEST_F(UITextLayerTest, MarqueeRestartsWithTheWidthOfANewLayout) {
    StartMarquee();
    Pass(500);
    layer_->SetText(std::u16string(20, u'A'));
    layer_->CreateOrUpdateLayout();
    Pass(0);
    // The text is now 400 pixels wide. After five sixths of 433 pixels, its end is at 39, and its
    // copy starts at 72.
    Pass(2330 * 5 / 6);
    EXPECT_EQ(At(30), SK_ColorRED);
    EXPECT_EQ(At(50), SK_ColorWHITE);
    EXPECT_EQ(At(65), SK_ColorWHITE);

    layer_->SetTextSize(10);  // the text is now 100 pixels wide, and fits
    layer_->CreateOrUpdateLayout();
    EXPECT_FALSE(IsMoving());
}

TEST_F(UITextLayerTest, LayoutOutlivesItsLayerAndMarquee) {
    StartMarquee();
    const std::shared_ptr<ConstLayout> layout = layer_->CreateOrUpdateLayout();
    layer_.reset();
    Pass(100);
    EXPECT_EQ(layout->GetPaint(), nullptr);
    EXPECT_EQ(layout->GetText(), nullptr);
    EXPECT_EQ(layout->GetCursorCoordsByOffset(2), Vector2<float>(40, 0));
}

}  // namespace
}  // namespace KIVO::QOR
