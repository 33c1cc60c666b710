#include "qorcoreui/task/render_task_text_layer.h"

#include <map>

#include "gmock/gmock.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using ::testing::HasSubstr;

constexpr int WIDTH = 200;

// The alphas at the pixels 10 and 190 if both ends of the text fade over 20 pixels: 52.5 and 47.5 %
// of the full alpha.
constexpr int FADED_AT_10 = 134;
constexpr int FADED_AT_190 = 121;

/// Returns a line that shows as a solid bar, so that each pixel has the alpha of the paint. The bar
/// is wider than the view, whatever `width` the line claims to have.
TextLine Bar(float x, float width) {
    TextLine line;
    line.text = std::wstring(20, L'█');
    line.x = x;
    line.y = 20;
    line.width = width;
    return line;
}

/// Draws a bar from 0 to `width` as its only line.
class BarPlugin : public ILayoutRenderPlugin {
public:
    explicit BarPlugin(float width) : width_(width) {}

    void SetFadeEffectExecutor(FadeEffectExecutor executor) override { fade_ = executor; }
    void SetSelection(uint32_t, uint32_t, Colors::RgbColor) override {}
    void OnRender(CanvasHolder& holder, const Rect&) override {
        QORPaint paint;
        fade_(0, width_, paint);
        holder.DrawRect({0, 0, width_, 20}, paint);
    }

private:
    float width_;
    FadeEffectExecutor fade_;
};

class RenderTaskTextLayerTest : public ::testing::Test {
protected:
    RenderTaskTextLayerTest() {
        task_.SetWidth(WIDTH);
        task_.SetHeight(20);
    }

    void SetLines(std::initializer_list<TextLine> lines, bool rich = false) {
        TextInfo info;
        info.SetAsRichText(rich);
        for (const TextLine& line : lines) {
            info.AddLine(line);
            info.AddPaintForRichText(QORPaint());
        }
        task_.SetTextInfo(info);
    }

    void Scroll(const AutoScrollInfo& info, uint32_t alignment = QORPaint::ALIGN_LEFT) {
        QORPaint paint;
        paint.SetTextAlignment(alignment);
        paint.SetTruncationMode(QORPaint::MARQUEE);
        task_.SetPaint(paint);
        task_.SetAutoScrollInfo(info);
    }

    /// Scrolls so that only the text itself is in view, and not its copy.
    void ScrollFirst(float offset, uint32_t alignment = QORPaint::ALIGN_LEFT) {
        Scroll({.scrolling = true, .textVisible = true, .textOffset = offset}, alignment);
    }

    /// Draws the text, and returns the alpha at each x.
    std::array<int, WIDTH> Draw() {
        Testing::Raster raster(WIDTH, 20);
        CanvasHolder holder(&raster.GetCanvas());
        task_.Render(holder);
        std::array<int, WIDTH> alphas;
        for (int x = 0; x < WIDTH; ++x) {
            alphas[x] = SkColorGetA(raster.At(x, 12));
        }
        return alphas;
    }

    RenderTaskTextLayer task_;
};

TEST_F(RenderTaskTextLayerTest, PlainLineFadesWhereCutOff) {
    struct Case {
        int fade;     // the width over which the text fades
        float left;   // how much is cut off at the left edge
        float right;  // and at the right edge
        uint32_t color;
        std::array<int, 5> alphas;  // at 1, 15, 100, 150, 185
    };
    // With a fade of 30 pixels, the text has half of its alpha 15 pixels from the edge.
    for (const Case& c : {
             Case{0, 40, 40, SK_ColorBLACK, {255, 255, 255, 255, 255}},
             {30, 0, 0, SK_ColorBLACK, {255, 255, 255, 255, 255}},
             {30, 0, 40, SK_ColorBLACK, {255, 255, 255, 255, 128}},
             {30, 40, 0, SK_ColorBLACK, {13, 132, 255, 255, 255}},
             {150, 0, 200, SK_ColorBLACK, {255, 255, 255, 128, 38}},  // half the view at most
             {30, 0, 40, 0x80000000, {128, 128, 128, 128, 64}},
         }) {
        TextLine line = Bar(0, 240);
        line.leftOverflow = c.left;
        line.rightOverflow = c.right;
        SetLines({line});
        QORPaint paint;
        paint.SetColor(c.color);
        task_.SetPaint(paint);
        task_.SetFadeBoundaryWidth(c.fade);
        const auto alphas = Draw();
        const std::array<int, 5> found{alphas[1], alphas[15], alphas[100], alphas[150],
                                       alphas[185]};
        for (size_t i = 0; i < found.size(); ++i) {
            EXPECT_NEAR(found[i], c.alphas[i], 6)
                << c.fade << ' ' << c.left << ' ' << c.right << ' ' << i;
        }
    }
}

TEST_F(RenderTaskTextLayerTest, BothMarqueeCopiesFadeAtEdgesOfView) {
    const auto plugin = std::make_shared<BarPlugin>(300.0f);
    task_.SetRenderPlugin(plugin);
    task_.SetFadeBoundaryWidth(20);
    Scroll({.scrolling = true,
            .textVisible = true,
            .textOffset = -200,
            .copyVisible = true,
            .copyOffset = 150});
    const auto alphas = Draw();
    EXPECT_NEAR(alphas[10], FADED_AT_10, 6) << "the first copy leaves";
    EXPECT_EQ(alphas[90], 255);
    EXPECT_EQ(alphas[120], 0) << "the gap";
    EXPECT_EQ(alphas[160], 255);
    EXPECT_NEAR(alphas[190], FADED_AT_190, 6) << "the second copy enters";
}

TEST_F(RenderTaskTextLayerTest, MarqueeFadeDependsOnCutWidthNotOnAlignment) {
    // A fade is as wide as what is cut off, up to 30 pixels. The pixels 5 and 194 have their
    // centres 5.5 pixels from the edges, so they have 5.5 / 30 of the alpha (47), 5.5 / 25 (56) or
    // 5.5 / 10 (140).
    struct Case {
        float x;
        float offset;
        int at5;
        int at194;
    };
    task_.SetFadeBoundaryWidth(30);
    for (const bool rich : {false, true}) {
        for (const Case& c : {
                 Case{0, 0, 255, 47},  // at the start, only the right end is cut off
                 {0, -25, 56, 140},
                 {-35, 0, 47, 255},  // a right-to-left line, which moves to the right
                 {-35, 10, 56, 140},
             }) {
            SetLines({Bar(c.x, 235)}, rich);
            for (const uint32_t alignment : {QORPaint::ALIGN_LEFT, QORPaint::ALIGN_RIGHT}) {
                SCOPED_TRACE(testing::Message() << rich << ' ' << c.x << ' ' << c.offset);
                ScrollFirst(c.offset, alignment);
                const auto alphas = Draw();
                EXPECT_NEAR(alphas[5], c.at5, 6);
                EXPECT_EQ(alphas[100], 255);
                EXPECT_NEAR(alphas[194], c.at194, 6);
            }
        }
    }
}

TEST_F(RenderTaskTextLayerTest, GlyphsBeyondWidthOfFadedRunFadeToo) {
    task_.SetFadeBoundaryWidth(40);
    SetLines({Bar(0, 60)}, /*rich=*/true);
    ScrollFirst(-50);
    // The run ends at 10, but its glyphs go on. So does the fade, which is 40 pixels wide: the
    // centre of pixel 12 has 12.5 / 40 of the alpha.
    EXPECT_NEAR(Draw()[12], 80, 6);
}

TEST_F(RenderTaskTextLayerTest, WideFadesMeetInMiddleOfView) {
    const auto plugin = std::make_shared<BarPlugin>(900.0f);
    task_.SetFadeBoundaryWidth(WIDTH);
    const std::pair<const char*, std::function<void()>> kinds[] = {
        {"plain", [&] { SetLines({Bar(0, 900)}); }},
        {"rich", [&] { SetLines({Bar(0, 900)}, /*rich=*/true); }},
        {"plugin", [&] { task_.SetRenderPlugin(plugin); }},  // the last: it replaces all lines
    };
    for (const auto& [kind, setText] : kinds) {
        SCOPED_TRACE(kind);
        setText();
        ScrollFirst(-100);
        const auto alphas = Draw();
        // Each fade is half as wide as the view, and so has half of the alpha at a quarter.
        EXPECT_NEAR(alphas[50], 129, 6);
        EXPECT_NEAR(alphas[100], 255, 6);
        EXPECT_NEAR(alphas[150], 126, 6);
    }
}

TEST_F(RenderTaskTextLayerTest, RunsThatOnlyTouchTheViewAreNotDrawn) {
    SetLines({Bar(0, 50), Bar(50, 200), Bar(250, 50)}, /*rich=*/true);
    task_.SetFadeBoundaryWidth(20);
    ScrollFirst(-50);
    const auto alphas = Draw();
    // The first run ends where the view begins, and the last begins where it ends. If they were
    // drawn, their bars would cover the fades of the second.
    EXPECT_NEAR(alphas[10], FADED_AT_10, 6);
    EXPECT_EQ(alphas[100], 255);
    EXPECT_NEAR(alphas[190], FADED_AT_190, 6);
}

TEST_F(RenderTaskTextLayerTest, RichTextFadesOnlyAsSingleLine) {
    task_.SetFadeBoundaryWidth(20);
    SetLines({Bar(10, 250)}, /*rich=*/true);
    EXPECT_NEAR(Draw()[190], FADED_AT_190, 6);
    TextLine below = Bar(0, 250);
    below.y = 100;
    SetLines({Bar(10, 250), below}, /*rich=*/true);
    EXPECT_EQ(Draw()[190], 255) << "lines below each other";
}

TEST_F(RenderTaskTextLayerTest, LogsInvalidCalls) {
    ::testing::internal::CaptureStdout();
    Draw();
    task_.SetRenderPlugin(nullptr);
    task_.SetSelection(/*start=*/0, /*end=*/1, /*color=*/{});

    TextInfo info;
    for (int i = 0; i < 3; ++i) {
        info.AddLine(Bar(0, 1));
    }
    EXPECT_EQ(info.GetLine(5).text, L"");
    info.GetPaint(0);  // no paint was added

    const std::string log = ::testing::internal::GetCapturedStdout();
    for (const char* line : {
             "No text or a null string or no render plugin was set",
             "The render plugin is null!",
             "Only render plugin support text selection!",
             "Index 5 out-of-bounds for size 3",
             "Index out-of-bounds.",
         }) {
        EXPECT_THAT(log, HasSubstr(line));
    }
}

}  // namespace
}  // namespace KIVO::QOR
