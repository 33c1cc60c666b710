#include "qorcoreui_adapter/pdf/pdf_generator.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sanitizer/lsan_interface.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <functional>
#include <sstream>
#include <utility>

#include "include/codec/SkCodec.h"
#include "include/core/SkColorFilter.h"
#include "include/core/SkMaskFilter.h"
#include "include/core/SkRRect.h"
#include "include/core/SkRegion.h"
#include "include/effects/Sk1DPathEffect.h"
#include "include/effects/SkCornerPathEffect.h"
#include "include/effects/SkDashPathEffect.h"
#include "include/effects/SkGradientShader.h"
#include "platform/font/font_manager.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "testing/box_font.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using Scene = std::function<void(SkCanvas&)>;

constexpr int SIZE = 100;
constexpr SkColor RED = 0xFFE03020;
constexpr SkColor GREEN = 0xFF20B040;
constexpr SkColor BLUE = 0xFF2050D0;
constexpr SkColor HALF_BLUE = 0x802050D0;

/// How many pixels per point are drawn. Shrink then reduces them to 1 pixel per point, which is
/// compared.
constexpr int OVERSAMPLING = 4;

/// Returns a bitmap in which each pixel is the mean of `factor` x `factor` pixels. `getColor`
/// returns the colour of each of these, and must return opaque colours.
SkBitmap Shrink(int width, int height, int factor,
                const std::function<SkColor(int, int)>& getColor) {
    SkBitmap bitmap;
    bitmap.allocN32Pixels(width, height);
    const int count = factor * factor;
    for (int i = 0; i < width * height; ++i) {
        const int x = i % width;
        const int y = i / width;
        int sum[3] = {};
        for (int k = 0; k < count; ++k) {
            const SkColor color = getColor(x * factor + k % factor, y * factor + k / factor);
            sum[0] += SkColorGetR(color);
            sum[1] += SkColorGetG(color);
            sum[2] += SkColorGetB(color);
        }
        *bitmap.getAddr32(x, y) = SkColorSetRGB(sum[0] / count, sum[1] / count, sum[2] / count);
    }
    return bitmap;
}

/// Writes a PDF document to a file, and lets other programs read and draw it.
class PdfFile {
public:
    explicit PdfFile(const PdfGenerator& generator) { Write(generator); }
    explicit PdfFile(const Scene& scene, SkISize size = {SIZE, SIZE}) {
        PdfGenerator generator;
        const SkIRect all = SkIRect::MakeSize(size);
        scene(*generator.BeginDrawing(size.width(), size.height(), all)->GetSkiaCanvas());
        generator.EndDrawing();
        Write(generator);
    }
    ~PdfFile() { std::remove(path_.c_str()); }

    /// Runs a command on the file. `lastArguments` follow the path of the file. Returns the output
    /// of the command with its error messages.
    std::string Run(const std::string& command, const std::string& lastArguments = "") const {
        FILE* pipe = popen((command + " " + path_ + " " + lastArguments + " 2>&1").c_str(), "r");
        std::string output;
        char buffer[4096];
        while (const size_t count = fread(buffer, 1, sizeof(buffer), pipe)) {
            output.append(buffer, count);
        }
        EXPECT_EQ(pclose(pipe), 0) << command << ": " << output;
        return output;
    }

    /// Returns the text of the document, with single spaces between words and without the
    /// characters that mark a direction.
    std::string GetText() const {
        std::string all = Run("pdftotext -raw", "-");
        for (const std::string mark : {"\u202A", "\u202B", "\u202C"}) {
            for (size_t at; (at = all.find(mark)) != std::string::npos;) {
                all.erase(at, mark.size());
            }
        }
        std::istringstream words(all);
        std::string text;
        for (std::string word; words >> word;) {
            text += (text.empty() ? "" : " ") + word;
        }
        return text;
    }

    /// Returns the width, the height and the object number for each use of an image. If an image is
    /// embedded once and used twice, the object numbers are equal.
    std::vector<std::array<int, 3>> GetImages() const {
        std::istringstream lines(Run("pdfimages -list"));
        std::vector<std::array<int, 3>> images;
        for (std::string line; std::getline(lines, line);) {
            std::array<int, 3> image;
            if (sscanf(line.c_str(), "%*d %*d image %d %d %*s %*d %*d %*s %*s %d", &image[0],
                       &image[1], &image[2]) == 3) {
                images.push_back(image);
            }
        }
        return images;
    }

    /// Returns the first page on a white background, with 1 pixel per point.
    SkBitmap Render() const {
        // There are 72 points to the inch. pdftocairo needs "-" to write to the standard output.
        const std::string png =
            Run(renderer + " -png -singlefile -r " + std::to_string(72 * OVERSAMPLING),
                renderer == "pdftoppm" ? "" : "-");
        SkBitmap fine;
        if (const auto codec =
                SkCodec::MakeFromData(SkData::MakeWithCopy(png.data(), png.size()))) {
            fine.allocPixels(codec->getInfo());
            codec->getPixels(fine.pixmap());
        }
        return Shrink(fine.width() / OVERSAMPLING, fine.height() / OVERSAMPLING, OVERSAMPLING,
                      [&](int x, int y) { return fine.getColor(x, y); });
    }

    std::string renderer = "pdftoppm";

private:
    void Write(const PdfGenerator& generator) {
        close(mkstemp(path_.data()));
        SkFILEWStream file(path_.c_str());
        generator.WriteTo(file);
    }

    std::string path_ = testing::TempDir() + "qor-pdf-XXXXXX";
};

/// Returns the largest difference of a colour channel.
int Distance(SkColor a, SkColor b) {
    int most = 0;
    for (int shift : {0, 8, 16}) {
        most = std::max(most, std::abs(int(a >> shift & 255) - int(b >> shift & 255)));
    }
    return most;
}

/// Returns the largest difference between a pixel and its neighbours, which is high at edges.
int ContrastAt(const SkBitmap& bitmap, int x, int y) {
    const SkColor color = bitmap.getColor(x, y);
    int contrast = 0;
    for (int i = 0; i < 9; ++i) {
        contrast =
            std::max(contrast, Distance(color, bitmap.getColor(x + i % 3 - 1, y + i / 3 - 1)));
    }
    return contrast;
}

/// Expects that the page looks like the scene that Skia draws. Allows larger differences at edges.
/// A scene with text needs a `zoom`: without it, Skia fits the text to the pixels.
void ExpectLooksLike(const PdfFile& pdf, const Scene& scene, int zoom = 1) {
    const SkBitmap page = pdf.Render();
    Testing::Raster raster(page.width() * zoom, page.height() * zoom);
    raster->save();
    raster->scale(zoom, zoom);
    scene(raster.GetCanvas());
    raster->restoreToCount(1);  // draws the layers that the scene has left open
    raster->drawColor(SK_ColorWHITE, SkBlendMode::kDstOver);
    const SkBitmap drawn =
        Shrink(page.width(), page.height(), zoom, [&](int x, int y) { return raster.At(x, y); });

    int inked = 0;
    int wrong = 0;
    std::ostringstream first;
    for (int y = 1; y < page.height() - 1; ++y) {
        for (int x = 1; x < page.width() - 1; ++x) {
            const SkColor expected = drawn.getColor(x, y);
            const int tolerance = 12 + ContrastAt(drawn, x, y) * 2 / 3;
            inked += expected != SK_ColorWHITE;
            if (Distance(page.getColor(x, y), expected) > tolerance && ++wrong == 1) {
                first << x << ", " << y << ": " << std::hex << page.getColor(x, y) << " for "
                      << expected;
            }
        }
    }
    // On an almost white page, the comparison would show nothing.
    EXPECT_GT(inked, 50);
    EXPECT_EQ(wrong, 0) << "the first at " << first.str();
}

SkPaint Fill(SkColor color, SkBlendMode mode = SkBlendMode::kSrcOver) {
    SkPaint paint;
    paint.setAntiAlias(true);
    paint.setColor(color);
    paint.setBlendMode(mode);
    return paint;
}

SkPaint Fill(sk_sp<SkShader> shader, float alpha = 1) {
    SkPaint paint = Fill(SK_ColorBLACK);
    paint.setShader(std::move(shader));
    paint.setAlphaf(alpha);
    return paint;
}

SkPaint Pen(float width, SkPaint::Cap cap = SkPaint::kButt_Cap,
            SkPaint::Join join = SkPaint::kMiter_Join, sk_sp<SkPathEffect> effect = nullptr) {
    SkPaint paint = Fill(BLUE);
    paint.setStroke(true);
    paint.setStrokeWidth(width);
    paint.setStrokeCap(cap);
    paint.setStrokeJoin(join);
    paint.setPathEffect(std::move(effect));
    return paint;
}

SkPath Star(SkPathFillType fill) {
    return SkPath::Polygon({{50, 5}, {78, 92}, {4, 38}, {96, 38}, {22, 92}}, /*isClosed=*/true,
                           fill);
}

SkPath Peak(float x, float y) {
    return SkPath::Polygon({{x, y + 25}, {x + 10, y}, {x + 20, y + 25}}, /*isClosed=*/false);
}

constexpr SkColor COLORS[] = {RED, HALF_BLUE, GREEN};

sk_sp<SkShader> Radial(SkTileMode mode) {
    return SkGradientShader::MakeRadial({40, 45}, /*radius=*/30, COLORS, /*pos=*/nullptr,
                                        /*count=*/3, mode);
}

/// Returns an image of 40 x 20 pixels, with a colour in each quarter.
sk_sp<SkImage> Flag() {
    SkBitmap bitmap;
    bitmap.allocN32Pixels(40, 20);
    bitmap.eraseColor(RED);
    bitmap.erase(GREEN, SkIRect::MakeLTRB(20, 0, 40, 10));
    bitmap.erase(HALF_BLUE, SkIRect::MakeLTRB(0, 10, 20, 20));
    bitmap.erase(SK_ColorTRANSPARENT, SkIRect::MakeLTRB(20, 10, 40, 20));
    return bitmap.asImage();
}

sk_sp<SkColorFilter> SwapRedAndBlue() {
    constexpr float MATRIX[] = {0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1, 0};
    return SkColorFilters::Matrix(MATRIX);
}

struct Case {
    const char* name;
    /// How many images the document has to contain: those of the scene, and one for each part of it
    /// that PDF can't express.
    size_t images;
    Scene scene;
};

void PrintTo(const Case& given, std::ostream* out) {
    *out << given.name;
}

// clang-format off
const Case CASES[] = {
    {"Shapes", 0, [](SkCanvas& c) {
        c.drawRect({5, 5, 30, 30}, Fill(RED));
        c.drawOval({20, 10, 70, 40}, Fill(HALF_BLUE));
        c.drawRoundRect({60, 5, 95, 45}, 15, 8, Fill(GREEN));
        c.drawArc({5, 50, 45, 95}, 30, -250, /*useCenter=*/true, Fill(RED));
        c.drawArc({50, 50, 75, 75}, 0, 400, /*useCenter=*/false, Fill(GREEN));
        c.drawPath(SkPath().moveTo(50, 95).conicTo(95, 55, 95, 95, 5), Fill(BLUE));
        c.drawRegion(SkRegion(SkIRect{40, 42, 55, 50}), Fill(BLUE));
    }},
    {"FillRules", 0, [](SkCanvas& c) {
        c.scale(0.5, 0.5);
        for (int i = 0; i < 4; ++i) {
            const SkAutoCanvasRestore restore(&c, /*doSave=*/true);
            c.translate(i % 2 * 100, i / 2 * 100);
            c.clipRect({0, 0, 100, 100});
            c.drawPath(Star(SkPathFillType(i)), Fill(RED));
        }
    }},
    {"CapsAndJoins", 0, [](SkCanvas& c) {
        for (int i = 0; i < 3; ++i) {
            c.drawPath(Peak(7 + 32 * i, 18), Pen(10, SkPaint::Cap(i), SkPaint::Join(i)));
            c.drawPoint(12 + 16 * i, 70, Pen(12, SkPaint::Cap(i)));
        }
        SkPaint blunt = Pen(10);
        blunt.setStrokeMiter(2);
        c.drawPath(Peak(70, 68), blunt);
    }},
    {"StrokesFollowTheMatrixAndHairlinesDoNot", 0, [](SkCanvas& c) {
        c.scale(8, 2);
        c.drawCircle(3, 25, 2, Pen(1));
        // The hairlines run through the middle of pixels.
        c.drawRect({6.5625, 5.25, 9.0625, 40.25}, Pen(0));
        c.drawLine(11.0625, 5, 11.0625, 40, Pen(0, SkPaint::kSquare_Cap));
    }},
    {"PathEffects", 0, [](SkCanvas& c) {
        constexpr float DASHES[] = {10, 6};
        const auto with = [](auto effect) { return Pen(4, {}, {}, effect); };
        c.drawRect({8, 8, 45, 45}, with(SkDashPathEffect::Make(DASHES, 2, 3)));
        c.drawRect({55, 8, 92, 45}, with(SkCornerPathEffect::Make(15)));
        c.drawLine(10, 70, 90, 80, with(SkPath1DPathEffect::Make(
            SkPath::Circle(0, 0, 4), 14, 0, SkPath1DPathEffect::kRotate_Style)));
    }},
    {"Clips", 0, [](SkCanvas& c) {
        c.save();
        c.clipRRect(SkRRect::MakeOval({2, 2, 98, 98}), /*doAntiAlias=*/true);
        c.clipPath(Star(SkPathFillType::kWinding), SkClipOp::kDifference, /*doAntiAlias=*/true);
        c.translate(10, 0);
        c.clipRegion(SkRegion(SkIRect{0, 60, 30, 75}), SkClipOp::kDifference);
        c.clipRect({50, 10, 70, 30}, SkClipOp::kDifference);
        c.drawPaint(Fill(GREEN));
        c.restore();
        c.drawRect({0, 0, 20, 20}, Fill(RED));
    }},
    // Coordinates that are too large for cairo, and shapes that Skia does not draw.
    {"NumbersOutOfReach", 0, [](SkCanvas& c) {
        c.clipRect({-3e7, 10, 3e7, 3e7});
        c.drawRect({-1e9, -1e9, 50, 1e9}, Fill(RED));
        c.drawLine(-2e7, 50, 2e7, 50, Pen(8));
        c.drawPath(SkPath().moveTo(60, 20).lineTo(1e8, 20).lineTo(1e8, 1e7), Fill(GREEN));
        c.drawCircle(NAN, 5, 5, Fill(GREEN));
        c.save();
        c.scale(0, 1);
        c.drawCircle(20, 20, 20, Pen(4));
        c.restore();
        c.drawRect({70, 70, 90, 90}, Fill(GREEN));
    }},
    {"Layers", 0, [](SkCanvas& c) {
        c.drawRect({0, 40, 100, 60}, Fill(GREEN));
        const SkRect bounds = {10, 10, 80, 90};
        c.saveLayerAlpha(&bounds, 128);
        c.drawCircle(35, 45, 30, Fill(RED));
        const SkPaint multiply = Fill(0xC0000000, SkBlendMode::kMultiply);
        c.saveLayer(nullptr, &multiply);
        c.drawCircle(65, 55, 30, Fill(BLUE));
    }},
    // Several drawings in a row with the same blend mode. Cairo leaves out a mode that equals the
    // last one, although a new clip has reset it in the document.
    {"SeveralBlendedAlike", 1, [](SkCanvas& c) {
        c.drawRect({0, 20, 100, 80}, Fill(GREEN));
        const SkPaint multiply = Fill(RED, SkBlendMode::kMultiply);
        for (const float x : {0, 20, 40}) {
            c.drawRect({x, 10, x + 15, 40}, multiply);
        }
        for (const float x : {0, 20, 40}) {
            const SkAutoCanvasRestore restore(&c, /*doSave=*/true);
            c.clipRect({x, 0, x + 15, 100});
            c.drawCircle(x + 5, 65, 12, multiply);
        }
        const SkAutoCanvasRestore restore(&c, /*doSave=*/true);
        c.clipRect({70, 0, 90, 100});
        c.drawImage(Flag(), 65, 30, SkSamplingOptions(), &multiply);
        c.drawRect({0, 70, 100, 75}, multiply);
    }},
    {"ErasingAndReplacing", 0, [](SkCanvas& c) {
        c.drawCircle(50, 50, 50, Fill(BLUE));
        c.clear(SK_ColorTRANSPARENT);
        c.drawRect({0, 40, 100, 60}, Fill(GREEN, SkBlendMode::kSrc));
        c.saveLayer(nullptr, nullptr);
        c.drawRect({10, 10, 90, 90}, Fill(RED));
        c.drawCircle(70, 50, 15, Fill(HALF_BLUE, SkBlendMode::kSrc));
        c.save();
        c.clipRect({0, 0, 100, 70});
        c.drawCircle(30, 55, 25, Fill(RED, SkBlendMode::kClear));
        c.restore();
        c.drawCircle(30, 45, 8, Fill(BLUE));
    }},
    {"ManyErasingsBecomeOneImage", 1, [](SkCanvas& c) {
        c.drawPaint(Fill(RED));
        for (int i = 0; i < 49; ++i) {
            c.drawCircle(14 + i % 7 * 12, 14 + i / 7 * 12, 4, Fill(RED, SkBlendMode::kClear));
        }
        c.drawCircle(50, 50, 20, Fill(HALF_BLUE));
    }},
    {"LayerAsMask", 1, [](SkCanvas& c) {
        c.drawRect({0, 40, 100, 60}, Fill(GREEN));
        c.saveLayer(nullptr, nullptr);
        c.drawPaint(Fill(RED));
        const SkPaint mask = Fill(SK_ColorBLACK, SkBlendMode::kDstIn);
        c.saveLayer(SkRect{0, 0, 70, 100}, &mask);
        c.drawCircle(40, 50, 25, Fill(BLUE));
    }},
    {"Gradients", 0, [](SkCanvas& c) {
        constexpr SkPoint ENDS[] = {{10, 0}, {80, 20}};
        constexpr float STOPS[] = {0.1, 0.3, 1};
        c.drawRect({0, 0, 100, 20},
            Fill(SkGradientShader::MakeLinear(ENDS, COLORS, STOPS, 3, SkTileMode::kClamp), 0.7));
        c.translate(0, 22);
        c.scale(1, 0.5);
        c.drawRect({0, 0, 100, 70}, Fill(Radial(SkTileMode::kMirror)));
        c.translate(0, 75);
        c.drawRect({0, 0, 100, 70}, Fill(Radial(SkTileMode::kRepeat)));
    }},
    {"OtherShaders", 3, [](SkCanvas& c) {
        c.drawCircle(25, 25, 22, Fill(SkGradientShader::MakeSweep(25, 25, COLORS, nullptr, 3)));
        c.drawOval({50, 3, 98, 45}, Fill(
            Radial(SkTileMode::kClamp)->makeWithLocalMatrix(SkMatrix::Translate(35, -20)), 0.5));
        c.drawOval({3, 52, 97, 97}, Fill(
            Flag()->makeShader(SkTileMode::kRepeat, SkTileMode::kMirror, SkSamplingOptions())));
    }},
    {"Images", 4, [](SkCanvas& c) {
        c.drawRect({0, 15, 100, 60}, Fill(0xFFFFE080));
        c.drawImage(Flag(), 3, 3);
        const SkPaint faint = Fill(HALF_BLUE);
        c.drawImageRect(Flag(), {10.5, 5, 30, 15}, {50, 4, 97, 44}, SkSamplingOptions(), &faint,
                        SkCanvas::kStrict_SrcRectConstraint);
        const SkMatrix moved = SkMatrix::Translate(3, 35);
        c.drawCircle(23, 45, 9, Fill(Flag()->makeShader(SkSamplingOptions(), moved)));
        SkPaint swapped;
        swapped.setColorFilter(SwapRedAndBlue());
        c.translate(45, 55);
        c.rotate(20);
        c.drawImage(Flag(), 0, 0, SkSamplingOptions(SkFilterMode::kLinear), &swapped);
    }},
    {"ColorFilters", 2, [](SkCanvas& c) {
        SkPaint paint = Fill(RED);
        paint.setColorFilter(SwapRedAndBlue());
        c.drawCircle(80, 20, 15, paint);
        c.saveLayer(SkRect{0, 70, 100, 100}, &paint);
        c.drawCircle(50, 80, 18, Fill(RED));
        c.restore();
        paint.setShader(Radial(SkTileMode::kClamp));
        c.drawCircle(35, 35, 28, paint);
    }},
    {"Blur", 1, [](SkCanvas& c) {
        SkPaint paint = Fill(RED);
        paint.setMaskFilter(SkMaskFilter::MakeBlur(kNormal_SkBlurStyle, 4));
        c.clipRect({0, 0, 100, 40});
        c.drawCircle(30, 30, 16, paint);
    }},
    {"Vertices", 1, [](SkCanvas& c) {
        constexpr SkPoint CORNERS[] = {{5, 5}, {95, 10}, {40, 50}};
        c.drawVertices(
            SkVertices::MakeCopy(SkVertices::kTriangles_VertexMode, 3, CORNERS, nullptr, COLORS),
            SkBlendMode::kModulate, Fill(SK_ColorWHITE));
    }},
    {"Perspective", 1, [](SkCanvas& c) {
        c.concat(SkMatrix::MakeAll(1, 0, 0, 0, 1, 0, 0.006, 0, 1));
        c.clipRect({0, 0, 120, 75}, /*doAntiAlias=*/true);
        c.drawRect({10, 10, 140, 90}, Fill(RED));
    }},
};
// clang-format on

class PdfPage : public testing::TestWithParam<Case> {};

TEST_P(PdfPage, LooksLikeSceneAndHasExpectedImages) {
    const PdfFile pdf(GetParam().scene);
    ExpectLooksLike(pdf, GetParam().scene);
    EXPECT_EQ(pdf.GetImages().size(), GetParam().images);
}

INSTANTIATE_TEST_SUITE_P(, PdfPage, testing::ValuesIn(CASES), testing::PrintToStringParamName());

TEST(PdfGenerator, EveryBlendModeLooksLikeSkia) {
    constexpr int MODES = static_cast<int>(SkBlendMode::kLastMode) + 1;
    const Scene scene = [](SkCanvas& canvas) {
        for (int mode = 0; mode < MODES; ++mode) {
            const SkAutoCanvasRestore restore(&canvas, /*doSave=*/true);
            canvas.translate(mode % 6 * 40, mode / 6 * 40);
            canvas.drawRect({2, 2, 26, 26}, Fill(0xE0D06030));
            canvas.drawCircle(24, 24, 13, Fill(0xC04070B0, SkBlendMode(mode)));
        }
    };
    PdfFile pdf(scene, {240, 200});
    pdf.renderer = "pdftocairo";  // pdftoppm draws hue and saturation wrong
    ExpectLooksLike(pdf, scene);
    // PDF lacks the ten modes from kDstOver to kModulate, and also kClear and kSrc. But these two
    // need no image: one leaves a hole, and the other fills it with the circle.
    EXPECT_EQ(pdf.GetImages().size(), 10u);
}

TEST(PdfGenerator, ImageIsEmbeddedOnceWithAllPixels) {
    const sk_sp<SkImage> flag = Flag();
    PdfGenerator generator;
    for (int page = 0; page < 2; ++page) {
        generator.BeginDrawing(SIZE, SIZE, {0, 0, SIZE, SIZE})
            ->GetSkiaCanvas()
            ->drawImageRect(flag, {0, 0, 4, 2}, SkSamplingOptions());
        generator.EndDrawing();
    }
    const auto images = PdfFile(generator).GetImages();
    ASSERT_EQ(images.size(), 2u);
    // The image has its full size although it is drawn small, and both pages use the same object.
    EXPECT_THAT(images[0], testing::ElementsAre(40, 20, images[1][2]));
}

TEST(PdfGenerator, ContentIsMovedAndClippedToItsRectangle) {
    // The rectangle of the content, and its part on the page.
    const std::pair<SkIRect, SkRect> cases[] = {
        {{20, 30, 70, 90}, {20, 30, 70, 90}},
        {{-20, 30, INT32_MAX, 60}, {0, 30, 100, 60}},
    };
    for (const auto& [content, shown] : cases) {
        PdfGenerator generator;
        const auto holder = generator.BeginDrawing(SIZE, SIZE, content);
        SkCanvas& canvas = *holder->GetSkiaCanvas();
        canvas.drawColor(GREEN);
        canvas.setMatrix(SkMatrix::Scale(2, 2));
        // The clip leaves the lower right quarter of this square, which is scaled to 10 x 10.
        canvas.drawRect({-5, -5, 5, 5}, Fill(RED));
        generator.EndDrawing();
        ExpectLooksLike(PdfFile(generator), [area = shown](SkCanvas& expected) {
            expected.drawRect(area, Fill(GREEN));
            expected.drawRect(SkRect::MakeXYWH(area.x(), area.y(), 10, 10), Fill(RED));
        });
    }
}

TEST(PdfGenerator, GradientWithTooManyRepetitionsBecomesImage) {
    const PdfFile pdf([](SkCanvas& canvas) {
        canvas.scale(1e-3f, 1e-3f);
        canvas.drawPaint(Fill(Radial(SkTileMode::kRepeat)));
    });
    EXPECT_EQ(pdf.GetImages().size(), 1u);
}

TEST(PdfGenerator, ImageOnHugePageHasLimitedSize) {
    const PdfFile pdf(
        [](SkCanvas& canvas) {
            canvas.drawPaint(Fill(SkGradientShader::MakeSweep(0, 0, COLORS, nullptr, 3)));
        },
        {INT32_MAX, 1000});
    const auto images = pdf.GetImages();
    ASSERT_EQ(images.size(), 1u);
    EXPECT_LE(images[0][0], 20000);  // drawing.cpp limits a bitmap to about 16000 pixels a side
}

// Text. ------------------------------------------------------------------------------------------

constexpr SkISize LINE = {260, 80};

/// Makes the leak check ignore what is allocated while this object exists. Cairo 1.16 leaks some
/// hundred bytes for each CJK or variable font that it embeds.
#ifdef __SANITIZE_ADDRESS__
using CairoLeaks = __lsan::ScopedDisabler;
#else
struct CairoLeaks {};
#endif

QORPaint TextPaint() {
    QORPaint paint;
    paint.SetTextSize(40);
    paint.SetSubpixel(true);
    paint.SetColor(BLUE);
    return paint;
}

Scene TextScene(const std::u16string& text, const QORPaint& paint = TextPaint()) {
    return [=](SkCanvas& canvas) {
        CanvasHolder(&canvas).DrawText(paint, text, 10, 55, /*decoration=*/nullptr);
    };
}

void SetBrush(QORPaint& paint, const SkPaint& brush) {
    static_cast<Brush&>(paint) = Brush(brush);
}

TEST(PdfText, CanBeExtractedInEachScript) {
    [[maybe_unused]] const CairoLeaks leaks;
    // These texts have letters that a font does not map to a glyph one by one: ligatures,
    // ideographs that share a glyph with a radical, and joined or reordered letters.
    const std::pair<std::u16string, std::string> cases[] = {
        {u"office fly\n", "office fly"},
        {u"Ёж αβγ", "Ёж αβγ"},
        {u"日一人 한글", "日一人 한글"},
        {u"हिन्दी", "हिन्दी"},
        {u"مرحبا", "مرحبا"},
        {u"שלום", "שלום"},
    };
    for (const auto& [text, expected] : cases) {
        SCOPED_TRACE(expected);
        const PdfFile pdf(TextScene(text), LINE);
        ExpectLooksLike(pdf, TextScene(text), OVERSAMPLING);
        EXPECT_EQ(pdf.GetText(), expected);
        EXPECT_THAT(pdf.GetImages(), testing::IsEmpty());
        EXPECT_THAT(pdf.Run("pdffonts"), testing::Not(HasSubstr("Type 3")));
    }
}

TEST(PdfText, StyledTextIsExtractedOnce) {
    struct Look {
        const char* name;
        size_t images;
        std::function<void(QORPaint&)> apply;
    };
    const Look looks[] = {
        {"bold", 0, [](QORPaint& p) { p.SetFakeBold(true); }},
        {"italic", 0, [](QORPaint& p) { p.SetSkewX(-0.3), p.SetScaleX(0.8); }},
        {"stroked", 0, [](QORPaint& p) { SetBrush(p, Pen(1.5, {}, SkPaint::kRound_Join)); }},
        {"gradient", 0, [](QORPaint& p) { SetBrush(p, Fill(Radial(SkTileMode::kMirror))); }},
        {"shadow", 1,
         [](QORPaint& p) { p.SetBlurDrawLooper({.dx = 6, .dy = 12, .radius = 4, .color = RED}); }},
        {"mixed", 1, [](QORPaint& p) { p.SetBlendMode(SkBlendMode::kXor); }},
    };
    for (const Look& look : looks) {
        SCOPED_TRACE(look.name);
        QORPaint paint = TextPaint();
        look.apply(paint);
        const Scene scene = TextScene(u"Hot tea", paint);
        const PdfFile pdf(scene, LINE);
        ExpectLooksLike(pdf, scene, OVERSAMPLING);
        EXPECT_EQ(pdf.GetText(), "Hot tea");
        EXPECT_EQ(pdf.GetImages().size(), look.images);
    }
}

TEST(PdfText, EmojiKeepColorsAndCharacters) {
    const Scene scene = TextScene(u"a🍎b");
    const PdfFile pdf(scene, LINE);
    ExpectLooksLike(pdf, scene, OVERSAMPLING);
    EXPECT_EQ(pdf.GetText(), "a🍎b");
    EXPECT_EQ(pdf.GetImages().size(), 1u);
}

TEST(PdfText, TextOnPathCanBeExtracted) {
    const Scene scene = [](SkCanvas& canvas) {
        QORPathSkia path;
        path.GetSkiaPathRef().moveTo(10, 70).quadTo(100, 20, 250, 70);
        CanvasHolder(&canvas).DrawTextOnPath(TextPaint(), u"Bowж", &path, /*hOffset=*/0,
                                             /*vOffset=*/0);
    };
    const PdfFile pdf(scene, LINE);
    ExpectLooksLike(pdf, scene, OVERSAMPLING);
    std::string text = pdf.GetText();
    std::erase(text, ' ');
    EXPECT_EQ(text, "Bowж");
    EXPECT_THAT(pdf.GetImages(), testing::IsEmpty());
}

TEST(PdfText, VariableFontKeepsAxes) {
    [[maybe_unused]] const CairoLeaks leaks;
    const std::unique_ptr<Font> box(FontManager::CreateFontFromFamilies(
        {Testing::MakeBoxFamily()}, /*weight=*/400, /*italic=*/0));
    const std::unique_ptr<Font> wide(
        FontManager::CreateFontWithVariations(box.get(), "'wght' 900"));
    const Scene scene = [&](SkCanvas& canvas) {
        QORPaint paint = TextPaint();
        for (const Font* font : {box.get(), wide.get()}) {
            paint.SetFont(font);
            TextScene(u"A", paint)(canvas);
            canvas.translate(100, 0);
        }
    };
    const PdfFile pdf(scene, LINE);
    ExpectLooksLike(pdf, scene, OVERSAMPLING);
    EXPECT_EQ(pdf.Render().getColor(138, 45), BLUE);  // only the wide letter reaches this point
}

TEST(PdfText, TextUnderPixelsIsExtractedUnlessErased) {
    const Scene scene = [](SkCanvas& canvas) {
        // This text is erased, so it must not be in the document.
        TextScene(u"secret")(canvas);
        canvas.clear(SK_ColorTRANSPARENT);
        // This text is only painted over.
        canvas.saveLayerAlpha(nullptr, 200);
        TextScene(u"Hot tea")(canvas);
        canvas.restore();
        canvas.drawRect({0, 0, 200, 80}, Fill(RED, SkBlendMode::kSrcATop));
    };
    const PdfFile pdf(scene, LINE);
    ExpectLooksLike(pdf, scene, OVERSAMPLING);
    EXPECT_EQ(pdf.GetText(), "Hot tea");
}

TEST(PdfText, ExtremeSizesDoNotEndDocument) {
    const PdfFile pdf(
        [](SkCanvas& canvas) {
            // If FreeType refused such a size, cairo would write nothing more.
            for (float scale : {1e-5f, 1e4f}) {
                const SkAutoCanvasRestore restore(&canvas, /*doSave=*/true);
                canvas.scale(scale, scale);
                canvas.translate(-20, -45);
                TextScene(u"H")(canvas);
            }
            TextScene(u"after")(canvas);
        },
        LINE);
    EXPECT_EQ(pdf.GetText(), "after");
}

}  // namespace
}  // namespace KIVO::QOR
