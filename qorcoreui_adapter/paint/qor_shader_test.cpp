#include "qorcoreui_adapter/paint/qor_shader.h"

#include "gtest/gtest.h"
#include "qorcoreui_adapter/paint/qor_paint.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

constexpr uint32_t RED = 0xFFFF0000;
constexpr uint32_t GREEN = 0xFF00FF00;
constexpr uint32_t BLUE = 0xFF0000FF;

Testing::Raster Drawn(const QORPaint& paint) {
    Testing::Raster raster(100, 100);
    raster->drawPaint(paint.GetSkPaint());
    return raster;
}

Testing::Raster Drawn(const QORShader& shader) {
    QORPaint paint;
    paint.SetShader(&shader);
    return Drawn(paint);
}

// Returns a bitmap with a red pixel on the left and a blue one on the right. Only this bitmap owns
// the pixel map.
PlatformBitmap RedAndBlue() {
    std::unique_ptr<Media::PixelMap> pixelMap = Media::PixelMap::Create(
        {2, 1, Media::PixelFormat::BGRA_8888, Media::AlphaType::PREMULTIPLIED});
    const uint32_t pixels[] = {RED, BLUE};
    pixelMap->WritePixels(reinterpret_cast<const uint8_t*>(pixels), sizeof(pixels));
    return PlatformBitmap(pixelMap.release());
}

void ExpectNear(uint32_t color, uint32_t expected) {
    for (int shift = 0; shift < 32; shift += 8) {
        EXPECT_NEAR(color >> shift & 0xFF, expected >> shift & 0xFF, 12)
            << std::hex << color << " instead of " << expected;
    }
}

const std::vector<QORPoint> LEFT_TO_RIGHT = {{0, 0}, {100, 0}};

TEST(QORShader, ColorsWithoutMatchingPositionsAreSpreadEvenly) {
    const QORLinearGradientShader even(nullptr, LEFT_TO_RIGHT, {0, 0.1f}, {RED, GREEN, BLUE}, 0);
    ExpectNear(Drawn(even).At(50, 50), GREEN);
    const QORLinearGradientShader placed(nullptr, LEFT_TO_RIGHT, {0, 0.1f, 0.2f},
                                         {RED, GREEN, BLUE}, 0);
    ExpectNear(Drawn(placed).At(50, 50), BLUE);
    const QORRadialGradientShader radial(nullptr, {50, 50}, 50, {0, 0.1f}, {RED, GREEN, BLUE}, 0);
    ExpectNear(Drawn(radial).At(75, 50), GREEN);
    const QORSweepGradientShader sweep(nullptr, 50, 50, {RED, GREEN, BLUE}, {0, 0.1f}, 0);
    ExpectNear(Drawn(sweep).At(10, 50), GREEN);
}

TEST(QORShader, LinearGradientNeedsExactlyTwoPoints) {
    QORLinearGradientShader shader(nullptr, {{0, 0}, {50, 0}, {100, 0}}, {}, {RED, BLUE}, 0);
    EXPECT_EQ(shader.GetSkShader(), nullptr);
    shader.SetColors({RED, GREEN});
    EXPECT_EQ(shader.GetSkShader(), nullptr);
}

TEST(QORShader, TileModeFillsRestOfDrawing) {
    const std::vector<QORPoint> half = {{0, 0}, {50, 0}};
    const PlatformBitmap bitmap = RedAndBlue();
    const SkMatrix toHalf = SkMatrix::Scale(25, 1);
    struct Case {
        int mode;
        uint32_t justBeyond, farBeyond;  // the colours at 51 and 99; the pattern ends at 50
    };
    // 4 and -1 are unknown modes, which count as 0.
    const Case cases[] = {{0, BLUE, BLUE}, {1, RED, BLUE},  {2, BLUE, RED},
                          {3, 0, 0},       {4, BLUE, BLUE}, {-1, BLUE, BLUE}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.mode);
        for (const Testing::Raster& raster :
             {Drawn(QORLinearGradientShader(nullptr, half, {}, {RED, BLUE}, c.mode)),
              Drawn(QORBitmapGradientShader(&toHalf, &bitmap, c.mode, 0))}) {
            ExpectNear(raster.At(51, 9), c.justBeyond);
            ExpectNear(raster.At(99, 9), c.farBeyond);
        }
    }
}

TEST(QORShader, SetColorsCreatesNewSkiaShader) {
    QORSweepGradientShader shader(nullptr, 50, 50, {RED, RED}, {}, 1);
    const sk_sp<SkShader> taken = shader.GetSkShader();
    shader.SetColors({GREEN, BLUE});
    EXPECT_NE(shader.GetSkShader(), taken);
    const Testing::Raster raster = Drawn(shader);
    ExpectNear(raster.At(99, 51), GREEN);
    ExpectNear(raster.At(99, 48), BLUE);
}

TEST(QORShader, MatricesAddUpAndSurviveNewColors) {
    SkMatrix moved = SkMatrix::Translate(10, 0);
    QORLinearGradientShader shader(&moved, {{5, 0}, {6, 0}}, {}, {RED, BLUE}, 0);
    moved = SkMatrix::Scale(0, 0);  // the shader has its own copy
    // Returns where red ends. Without a matrix, that is at 5.
    const auto edge = [&shader] {
        const Testing::Raster raster = Drawn(shader);
        int x = 0;
        while (x < 99 && raster.At(x, 0) == RED) {
            ++x;
        }
        return x;
    };
    EXPECT_EQ(edge(), 15);
    shader.SetMatrix(SkMatrix::Translate(10, 0));
    EXPECT_EQ(edge(), 25);
    shader.SetMatrix(SkMatrix::Scale(2, 1));
    EXPECT_EQ(edge(), 30);  // scaled first and then moved: 2 * 5 + 10 + 10
    shader.ResetMatrix();
    EXPECT_EQ(edge(), 30);
    shader.SetColors({RED, GREEN});
    EXPECT_EQ(edge(), 30);
}

TEST(QORShader, BitmapWithoutImageHasNoSkiaShader) {
    QORBitmapGradientShader shader(nullptr, nullptr, 1, 1);
    EXPECT_EQ(shader.GetSkShader(), nullptr);
    testing::internal::CaptureStdout();
    shader.SetMatrix(SkMatrix::I());
    shader.ResetMatrix();
    const std::string line = "[ERROR][QOR](Output)(60)Shader is not initialized correctly.\n";
    EXPECT_EQ(testing::internal::GetCapturedStdout(), line + line);
}

TEST(QORShader, BitmapShaderOutlivesBitmap) {
    auto bitmap = std::make_unique<PlatformBitmap>(RedAndBlue());
    const QORBitmapGradientShader shader(nullptr, bitmap.get(), 1, 2);
    bitmap.reset();
    const Testing::Raster raster = Drawn(shader);
    EXPECT_EQ(raster.At(4, 7), RED);
    EXPECT_EQ(raster.At(5, 7), BLUE);
}

TEST(QORShader, FilterQualityOfPaintAppliesToBitmap) {
    const PlatformBitmap bitmap = RedAndBlue();
    const SkMatrix enlarged = SkMatrix::Scale(20, 20);
    QORBitmapGradientShader shader(&enlarged, &bitmap, 1, 0);
    shader.SetMatrix(SkMatrix::Translate(0.5f, 0));  // red meets blue at 30, and again at 70
    QORPaint qualityFirst;
    qualityFirst.SetFilterQuality(1);
    qualityFirst.SetShader(&shader);
    QORPaint paint;
    paint.SetShader(&shader);
    EXPECT_EQ(Drawn(paint).At(69, 0), RED);

    paint.SetFilterQuality(1);
    ExpectNear(Drawn(paint).At(69, 0), 0xFF800080);
    ExpectNear(Drawn(qualityFirst).At(69, 0), 0xFF800080);
    paint.SetFilterQuality(0);
    EXPECT_EQ(Drawn(paint).At(69, 0), RED);
    EXPECT_EQ(Drawn(paint).At(70, 0), BLUE);
}

TEST(QORShader, GroupBlendsSecondShaderOverFirst) {
    QORLinearGradientShader first(nullptr, LEFT_TO_RIGHT, {}, {RED, RED}, 0);
    QORLinearGradientShader second(nullptr, LEFT_TO_RIGHT, {}, {0x00000000, BLUE}, 0);
    const QORGroupGradientShader group(nullptr, &first, &second, SkBlendMode::kSrcOver);
    const Testing::Raster raster = Drawn(group);
    ExpectNear(raster.At(0, 0), RED);
    ExpectNear(raster.At(99, 0), BLUE);
}

}  // namespace
}  // namespace KIVO::QOR
