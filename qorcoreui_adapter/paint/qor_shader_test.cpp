#include "qorcoreui_adapter/paint/qor_shader.h"

#include "gtest/gtest.h"
#include "qorcoreui_adapter/paint/qor_paint.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

constexpr uint32_t RED = 0xFFFF0000;
constexpr uint32_t GREEN = 0xFF00FF00;
constexpr uint32_t BLUE = 0xFF0000FF;

constexpr const SkMatrix* NO_MATRIX = nullptr;

// The tile modes.
constexpr int CLAMP = 0;
constexpr int REPEAT = 1;
constexpr int MIRROR = 2;
constexpr int DECAL = 3;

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
    const std::vector<uint32_t> colors = {RED, GREEN, BLUE};
    const std::vector<float> tooFew = {0, 0.1f};
    const QORLinearGradientShader even(NO_MATRIX, LEFT_TO_RIGHT, tooFew, colors, CLAMP);
    ExpectNear(Drawn(even).At(50, 50), GREEN);  // halfway from left to right
    const QORRadialGradientShader radial(NO_MATRIX, {50, 50}, /*radius=*/50, tooFew, colors, CLAMP);
    ExpectNear(Drawn(radial).At(75, 50), GREEN);  // halfway from the centre to the edge
    const QORSweepGradientShader sweep(NO_MATRIX, 50, 50, colors, tooFew, CLAMP);
    ExpectNear(Drawn(sweep).At(10, 50), GREEN);  // after half a turn

    // With a position for each colour, blue begins at 20.
    const QORLinearGradientShader placed(NO_MATRIX, LEFT_TO_RIGHT, {0, 0.1f, 0.2f}, colors, CLAMP);
    ExpectNear(Drawn(placed).At(50, 50), BLUE);
}

TEST(QORShader, LinearGradientNeedsExactlyTwoPoints) {
    const std::vector<QORPoint> threePoints = {{0, 0}, {50, 0}, {100, 0}};
    QORLinearGradientShader shader(NO_MATRIX, threePoints, /*positions=*/{}, {RED, BLUE}, CLAMP);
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
    const Case cases[] = {
        {CLAMP, BLUE, BLUE},
        {REPEAT, RED, BLUE},
        {MIRROR, BLUE, RED},
        {DECAL, 0, 0},
        // Unknown modes count as CLAMP.
        {4, BLUE, BLUE},
        {-1, BLUE, BLUE},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.mode);
        const QORLinearGradientShader gradient(NO_MATRIX, half, /*positions=*/{}, {RED, BLUE},
                                               c.mode);
        const QORBitmapGradientShader image(&toHalf, &bitmap, c.mode, CLAMP);
        for (const Testing::Raster& raster : {Drawn(gradient), Drawn(image)}) {
            ExpectNear(raster.At(51, 9), c.justBeyond);
            ExpectNear(raster.At(99, 9), c.farBeyond);
        }
    }
}

TEST(QORShader, SetColorsCreatesNewSkiaShader) {
    QORSweepGradientShader shader(NO_MATRIX, 50, 50, {RED, RED}, /*positions=*/{}, REPEAT);
    const sk_sp<SkShader> taken = shader.GetSkShader();
    shader.SetColors({GREEN, BLUE});
    EXPECT_NE(shader.GetSkShader(), taken);

    // The turn begins at the right, and leads down first.
    const Testing::Raster raster = Drawn(shader);
    ExpectNear(raster.At(99, 51), GREEN);
    ExpectNear(raster.At(99, 48), BLUE);
}

TEST(QORShader, MatricesAddUpAndSurviveNewColors) {
    SkMatrix moved = SkMatrix::Translate(10, 0);
    QORLinearGradientShader shader(&moved, {{5, 0}, {6, 0}}, /*positions=*/{}, {RED, BLUE}, CLAMP);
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
    shader.ResetMatrix();   // despite its name, changes nothing
    EXPECT_EQ(edge(), 30);
    shader.SetColors({RED, GREEN});
    EXPECT_EQ(edge(), 30);
}

TEST(QORShader, BitmapWithoutImageHasNoSkiaShader) {
    QORBitmapGradientShader shader(NO_MATRIX, /*bitmap=*/nullptr, REPEAT, REPEAT);
    EXPECT_EQ(shader.GetSkShader(), nullptr);

    testing::internal::CaptureStdout();
    shader.SetMatrix(SkMatrix::I());
    shader.ResetMatrix();
    // The fields (Output)(60) are in every line of the log.
    const std::string line = "[ERROR][QOR](Output)(60)Shader is not initialized correctly.\n";
    EXPECT_EQ(testing::internal::GetCapturedStdout(), line + line);
}

TEST(QORShader, BitmapShaderOutlivesBitmap) {
    auto bitmap = std::make_unique<PlatformBitmap>(RedAndBlue());
    const QORBitmapGradientShader shader(NO_MATRIX, bitmap.get(), REPEAT, MIRROR);
    bitmap.reset();

    // The image is 2 pixels wide, so red and blue columns alternate.
    const Testing::Raster raster = Drawn(shader);
    EXPECT_EQ(raster.At(4, 7), RED);
    EXPECT_EQ(raster.At(5, 7), BLUE);
}

TEST(QORShader, FilterQualityOfPaintAppliesToBitmap) {
    const PlatformBitmap bitmap = RedAndBlue();
    // Each of the two pixels is enlarged to 20 x 20. So red meets blue at 20, and then every 40.
    const SkMatrix enlarged = SkMatrix::Scale(20, 20);
    QORBitmapGradientShader shader(&enlarged, &bitmap, REPEAT, CLAMP);
    // Moves the image by half of such a pixel, so that red meets blue at 30 and 70. With a second
    // matrix, the paint still has to find the image in the shader.
    shader.SetMatrix(SkMatrix::Translate(0.5f, 0));
    constexpr uint32_t MIX = 0xFF800080;  // of red and blue
    QORPaint paint;
    paint.SetShader(&shader);
    EXPECT_EQ(Drawn(paint).At(69, 0), RED);

    // The order of the two calls does not matter.
    paint.SetFilterQuality(Brush::LINEAR);
    ExpectNear(Drawn(paint).At(69, 0), MIX);
    QORPaint qualityFirst;
    qualityFirst.SetFilterQuality(Brush::LINEAR);
    qualityFirst.SetShader(&shader);
    ExpectNear(Drawn(qualityFirst).At(69, 0), MIX);

    paint.SetFilterQuality(Brush::NEAREST);
    EXPECT_EQ(Drawn(paint).At(69, 0), RED);
    EXPECT_EQ(Drawn(paint).At(70, 0), BLUE);
}

TEST(QORShader, GroupBlendsSecondShaderOverFirst) {
    QORLinearGradientShader first(NO_MATRIX, LEFT_TO_RIGHT, /*positions=*/{}, {RED, RED}, CLAMP);
    QORLinearGradientShader second(NO_MATRIX, LEFT_TO_RIGHT, /*positions=*/{},
                                   {SK_ColorTRANSPARENT, BLUE}, CLAMP);
    const QORGroupGradientShader group(NO_MATRIX, &first, &second, SkBlendMode::kSrcOver);
    const Testing::Raster raster = Drawn(group);
    ExpectNear(raster.At(0, 0), RED);
    ExpectNear(raster.At(99, 0), BLUE);
}

}  // namespace
}  // namespace KIVO::QOR
