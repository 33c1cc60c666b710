#include "qorcoreui/task/render_task_text_layer.h"

#include <array>
#include <functional>
#include <map>
#include <utility>

#include "gmock/gmock.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using ::testing::HasSubstr;

constexpr int WIDTH = 200;

/// Returns the alpha of a pixel in a fade that is `fadeWidth` pixels wide. `distance` is the
/// distance of the pixel's centre from the edge of the view.
constexpr int FadedAlpha(float distance, float fadeWidth) {
    return static_cast<int>(255 * distance / fadeWidth + 0.5f);
}

/// How far the alpha of a faded pixel may be off.
constexpr int TOLERANCE = 6;

// The alphas at the pixels 10 and 190 if both ends of the text fade over 20 pixels.
constexpr int FADED_AT_10 = FadedAlpha(10.5f, 20);
constexpr int FADED_AT_190 = FadedAlpha(9.5f, 20);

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

    /// Scrolls so that only the text itself is in view, and not the copy that follows it.
    void ScrollWithoutCopy(float offset, uint32_t alignment = QORPaint::ALIGN_LEFT) {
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
    // The centres of the first two pixels are 1.5 and 15.5 from the left edge of the view. Those of
    // the last two are 49.5 and 14.5 from the right edge.
    constexpr std::array<int, 5> PIXELS{1, 15, 100, 150, 185};
    const struct {
        const char* name;
        int fadeWidth = 30;
        float leftOverflow = 0;
        float rightOverflow = 0;
        uint32_t color = SK_ColorBLACK;
        std::array<int, 5> alphas;  // at PIXELS
    } cases[] = {
        {.name = "no fade",
         .fadeWidth = 0,
         .leftOverflow = 40,
         .rightOverflow = 40,
         .alphas = {255, 255, 255, 255, 255}},
        {.name = "nothing cut off", .alphas = {255, 255, 255, 255, 255}},
        {.name = "cut off at the right",
         .rightOverflow = 40,
         .alphas = {255, 255, 255, 255, FadedAlpha(14.5f, 30)}},
        {.name = "cut off at the left",
         .leftOverflow = 40,
         .alphas = {FadedAlpha(1.5f, 30), FadedAlpha(15.5f, 30), 255, 255, 255}},
        {.name = "a fade wider than half the view counts as half",
         .fadeWidth = 150,
         .rightOverflow = 200,
         .alphas = {255, 255, 255, FadedAlpha(49.5f, 100), FadedAlpha(14.5f, 100)}},
        {.name = "translucent paint",
         .rightOverflow = 40,
         .color = 0x80000000,
         .alphas = {128, 128, 128, 128, FadedAlpha(14.5f, 30) / 2}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TextLine line = Bar(0, 240);
        line.leftOverflow = c.leftOverflow;
        line.rightOverflow = c.rightOverflow;
        SetLines({line});
        QORPaint paint;
        paint.SetColor(c.color);
        task_.SetPaint(paint);
        task_.SetFadeBoundaryWidth(c.fadeWidth);
        const auto alphas = Draw();
        for (size_t i = 0; i < PIXELS.size(); ++i) {
            EXPECT_NEAR(alphas[PIXELS[i]], c.alphas[i], TOLERANCE) << "pixel " << PIXELS[i];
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
    // The text covers the pixels up to 100, and its copy those from 150 on.
    const auto alphas = Draw();
    EXPECT_NEAR(alphas[10], FADED_AT_10, TOLERANCE) << "the text leaves the view";
    EXPECT_EQ(alphas[90], 255);
    EXPECT_EQ(alphas[120], 0) << "the gap";
    EXPECT_EQ(alphas[160], 255);
    EXPECT_NEAR(alphas[190], FADED_AT_190, TOLERANCE) << "the copy enters the view";
}

TEST_F(RenderTaskTextLayerTest, MarqueeFadeDependsOnCutWidthNotOnAlignment) {
    // A fade is as wide as what is cut off, up to 30 pixels. The pixels 5 and 194 have their
    // centres 5.5 pixels from the edges of the view.
    const auto faded = [](float fadeWidth) { return FadedAlpha(5.5f, fadeWidth); };
    // The line is 35 pixels wider than the view.
    struct Case {
        const char* name;
        float x;       // where the line begins before it moves
        float offset;  // how far it has moved to the right
        int at5;
        int at194;
    };
    task_.SetFadeBoundaryWidth(30);
    for (const bool rich : {false, true}) {
        for (const Case& c : {
                 Case{"left to right, at the start", 0, 0, 255, faded(30)},
                 {"left to right, 25 pixels further", 0, -25, faded(25), faded(10)},
                 {"right to left, at the start", -35, 0, faded(30), 255},
                 {"right to left, 10 pixels further", -35, 10, faded(25), faded(10)},
             }) {
            SetLines({Bar(c.x, WIDTH + 35)}, rich);
            for (const uint32_t alignment : {QORPaint::ALIGN_LEFT, QORPaint::ALIGN_RIGHT}) {
                SCOPED_TRACE(testing::Message() << c.name << ", rich: " << rich);
                ScrollWithoutCopy(c.offset, alignment);
                const auto alphas = Draw();
                EXPECT_NEAR(alphas[5], c.at5, TOLERANCE);
                EXPECT_EQ(alphas[100], 255);
                EXPECT_NEAR(alphas[194], c.at194, TOLERANCE);
            }
        }
    }
}

TEST_F(RenderTaskTextLayerTest, GlyphsBeyondWidthOfFadedRunFadeToo) {
    task_.SetFadeBoundaryWidth(40);
    SetLines({Bar(0, 60)}, /*rich=*/true);
    ScrollWithoutCopy(-50);
    // The run ends at 10, but its glyphs go on. So does the fade, which is 40 pixels wide.
    EXPECT_NEAR(Draw()[12], FadedAlpha(12.5f, 40), TOLERANCE);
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
        ScrollWithoutCopy(-100);
        const auto alphas = Draw();
        // Each fade is half as wide as the view.
        EXPECT_NEAR(alphas[50], FadedAlpha(50.5f, 100), TOLERANCE);
        EXPECT_NEAR(alphas[100], 255, TOLERANCE);
        EXPECT_NEAR(alphas[150], FadedAlpha(49.5f, 100), TOLERANCE);
    }
}

TEST_F(RenderTaskTextLayerTest, RunsThatOnlyTouchTheViewAreNotDrawn) {
    SetLines({Bar(0, 50), Bar(50, 200), Bar(250, 50)}, /*rich=*/true);
    task_.SetFadeBoundaryWidth(20);
    ScrollWithoutCopy(-50);
    const auto alphas = Draw();
    // The first run ends where the view begins, and the last begins where it ends. If they were
    // drawn, their bars would cover the fades of the second.
    EXPECT_NEAR(alphas[10], FADED_AT_10, TOLERANCE);
    EXPECT_EQ(alphas[100], 255);
    EXPECT_NEAR(alphas[190], FADED_AT_190, TOLERANCE);
}

TEST_F(RenderTaskTextLayerTest, RichTextFadesOnlyAsSingleLine) {
    task_.SetFadeBoundaryWidth(20);
    SetLines({Bar(10, 250)}, /*rich=*/true);
    EXPECT_NEAR(Draw()[190], FADED_AT_190, TOLERANCE);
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
