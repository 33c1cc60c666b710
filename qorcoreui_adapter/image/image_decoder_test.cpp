#include "qorcoreui_adapter/image/image_decoder.h"

#include "gmock/gmock.h"
#include "platform/image/test_pictures.h"

namespace KIVO::QOR {

namespace {

/// The modes of ScaleModeCalculater, which belongs to a library above this one. With NONE and
/// CENTER_CROP, the clip type is used.
enum ScaleMode {
    NONE = -1,
    FIT_CENTER = 0,
    FULL = 3,
    CENTER = 4,
    CENTER_INSIDE = 5,
    CENTER_CROP = 6,
};
enum ClipType { HORIZONTAL = 1, VERTICAL = 2, BOTH = 3 };

constexpr int LEFT_TOP = ImageGravity::LEFT | ImageGravity::TOP;
constexpr int RIGHT = ImageGravity::RIGHT;
constexpr int BOTTOM = ImageGravity::BOTTOM;
constexpr int RIGHT_BOTTOM = RIGHT | BOTTOM;
constexpr int MIDDLE = ImageGravity::CENTER;  // CENTER alone is a scale mode here
constexpr int MIDDLE_RIGHT = MIDDLE | RIGHT;

SkBitmap Decode(ImageDecoder& decoder, DecodeInfo info, SizeT<int> target) {
    info.sourceSize = decoder.GetSize();
    info.targetSize = target;
    decoder.Decode(info);
    SkBitmap bitmap;
    if (decoder.GetImage() != nullptr) {
        decoder.GetImage()->asLegacyBitmap(&bitmap);
    }
    return bitmap;
}

std::unique_ptr<ImageDecoder> DecoderFor(const std::string& encoded) {
    std::unique_ptr<ImageDecoder> decoder = ImageDecoder::Create();
    decoder->SetBuffer(encoded.data(), encoded.size());
    return decoder;
}

}  // namespace

TEST(ImagePlacement, ChoosesTheVisiblePartAndItsSize) {
    struct Case {
        int scaleMode;
        int gravity;
        int clipType;
        SizeT<int> target;
        RectT<int> clip;
        SizeT<int> out;
    };
    const SizeT<int> source{400, 200};
    const Case cases[] = {
        // The whole picture, shrunk evenly but never enlarged.
        {FIT_CENTER, LEFT_TOP, BOTH, {100, 100}, {0, 0, 400, 200}, {100, 50}},
        {FIT_CENTER, LEFT_TOP, BOTH, {300, 50}, {0, 0, 400, 200}, {100, 50}},
        {FIT_CENTER, LEFT_TOP, BOTH, {900, 900}, {0, 0, 400, 200}, {400, 200}},
        {CENTER_INSIDE, LEFT_TOP, BOTH, {100, 100}, {0, 0, 400, 200}, {100, 50}},
        // The whole picture, width and height shrunk separately.
        {FULL, LEFT_TOP, BOTH, {100, 300}, {0, 0, 400, 200}, {100, 200}},
        // The middle of the picture.
        {CENTER, LEFT_TOP, BOTH, {100, 100}, {150, 50, 100, 100}, {100, 100}},
        {CENTER, LEFT_TOP, BOTH, {900, 100}, {0, 50, 400, 100}, {400, 100}},
        // Only the width is cropped. Gravity has to be RIGHT or MIDDLE alone: if combined, the left
        // side is kept.
        {NONE, RIGHT, HORIZONTAL, {100, 300}, {300, 0, 100, 200}, {100, 200}},
        {NONE, MIDDLE, HORIZONTAL, {100, 50}, {150, 0, 100, 200}, {100, 200}},
        {NONE, MIDDLE_RIGHT, HORIZONTAL, {100, 50}, {0, 0, 100, 200}, {100, 200}},
        // Only the height is cropped.
        {NONE, BOTTOM, VERTICAL, {100, 50}, {0, 150, 400, 50}, {400, 50}},
        {NONE, MIDDLE, VERTICAL, {100, 50}, {0, 75, 400, 50}, {400, 50}},
        {NONE, LEFT_TOP, VERTICAL, {100, 50}, {0, 0, 400, 50}, {400, 50}},
        // Width and height are cropped. MIDDLE counts for both, whatever it is combined with.
        {NONE, LEFT_TOP, BOTH, {100, 50}, {0, 0, 100, 50}, {100, 50}},
        {NONE, RIGHT_BOTTOM, BOTH, {100, 50}, {300, 150, 100, 50}, {100, 50}},
        {NONE, MIDDLE_RIGHT, BOTH, {100, 50}, {150, 75, 100, 50}, {100, 50}},
        {CENTER_CROP, RIGHT_BOTTOM, BOTH, {900, 50}, {0, 150, 400, 50}, {400, 50}},
    };
    for (const Case& test : cases) {
        const DecodeInfo info{test.scaleMode, test.gravity, test.clipType, source, test.target};
        RectT<int> clip;
        SizeT<int> out;
        CalcOutImageOpt(info, clip, out);
        EXPECT_TRUE(clip == test.clip && out == test.out)
            << "case " << &test - cases << " gives clip " << clip.x << " " << clip.y << " "
            << clip.width << " " << clip.height << ", out " << out.width << " " << out.height;
    }
}

TEST(ImageDecoder, DecodesToTheExactSize) {
    const std::string pictures[] = {Media::EncodePng(Media::Quarters(64)),
                                    Media::EncodeJpeg(Media::Quarters(64))};
    for (const std::string& encoded : pictures) {
        for (const int side : {64, 32, 30, 7}) {
            // The picture is a square, which fits into the width `side`.
            const SkBitmap bitmap = Decode(*DecoderFor(encoded), DecodeInfo(), {side, 100});
            ASSERT_EQ(bitmap.dimensions(), SkISize::Make(side, side));
            // The quarters are red, green, blue and white. JPEG changes the colours a little.
            EXPECT_LT(SkColorGetG(bitmap.getColor(1, 1)), 8u);
            EXPECT_GT(SkColorGetR(bitmap.getColor(1, 1)), 247u);
            EXPECT_GT(SkColorGetG(bitmap.getColor(side - 2, 1)), 247u);
            EXPECT_GT(SkColorGetB(bitmap.getColor(1, side - 2)), 247u);
        }
    }
}

TEST(ImageDecoder, ThinLinesRemainInSmallPicture) {
    SkBitmap lines;
    lines.allocPixels(SkImageInfo::MakeN32(160, 160, kOpaque_SkAlphaType));
    lines.eraseColor(SK_ColorWHITE);
    for (int y = 0; y < 160; y += 8) {  // one black row in eight
        lines.erase(SK_ColorBLACK, SkIRect::MakeXYWH(0, y, 160, 1));
    }
    const SkBitmap small = Decode(*DecoderFor(Media::EncodePng(lines)), DecodeInfo(), {20, 20});
    for (int y = 0; y < 20; ++y) {  // each row is the average of eight
        EXPECT_NEAR(SkColorGetR(small.getColor(5, y)), 255 * 7 / 8, 2) << y;
    }
}

TEST(ImageDecoder, CroppedPictureIsNotShrunk) {
    const std::unique_ptr<ImageDecoder> decoder = DecoderFor(Media::EncodePng(Media::Quarters(64)));
    DecodeInfo info;
    info.scaleMode = NONE;
    info.gravity = RIGHT_BOTTOM;  // the white quarter
    SkBitmap bitmap = Decode(*decoder, info, {32, 32});
    ASSERT_EQ(bitmap.dimensions(), SkISize::Make(32, 32));
    EXPECT_EQ(bitmap.getColor(0, 0), SK_ColorWHITE);

    info.scaleMode = CENTER;  // where the quarters meet
    bitmap = Decode(*decoder, info, {4, 4});
    ASSERT_EQ(bitmap.dimensions(), SkISize::Make(4, 4));
    EXPECT_EQ(bitmap.getColor(1, 1), SK_ColorRED);
    EXPECT_EQ(bitmap.getColor(2, 1), SK_ColorGREEN);
    EXPECT_EQ(bitmap.getColor(1, 2), SK_ColorBLUE);
    EXPECT_EQ(bitmap.getColor(2, 2), SK_ColorWHITE);
}

TEST(ImageDecoder, ThinStripKeepsOnePixel) {
    SkBitmap strip;
    strip.allocPixels(SkImageInfo::MakeN32(400, 1, kOpaque_SkAlphaType));
    strip.eraseColor(SK_ColorRED);
    const SkBitmap bitmap = Decode(*DecoderFor(Media::EncodePng(strip)), DecodeInfo(), {100, 100});
    EXPECT_EQ(bitmap.dimensions(), SkISize::Make(100, 1));
}

TEST(ImageDecoder, DecodeWithoutPictureLogsError) {
    const std::unique_ptr<ImageDecoder> decoder = ImageDecoder::Create();
    EXPECT_EQ(decoder->GetSize(), SizeT<int>());
    testing::internal::CaptureStdout();
    decoder->Decode(DecodeInfo());
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("Decode codec is invalid"));
}

TEST(ImageDecoder, EmptyBufferDropsImageButKeepsPicture) {
    const std::unique_ptr<ImageDecoder> decoder = DecoderFor(Media::EncodePng(Media::Quarters(16)));
    EXPECT_FALSE(Decode(*decoder, DecodeInfo(), {16, 16}).empty());
    decoder->SetBuffer(nullptr, 0);
    EXPECT_EQ(decoder->GetImage(), nullptr);
    EXPECT_FALSE(Decode(*decoder, DecodeInfo(), {16, 16}).empty());
}

TEST(ImageDecoder, BrokenPictureOrEmptyTargetGivesNoImage) {
    const std::string png = Media::EncodePng(Media::Quarters(64));
    EXPECT_TRUE(Decode(*DecoderFor(png.substr(0, png.size() / 2)), DecodeInfo(), {9, 9}).empty());
    EXPECT_TRUE(Decode(*DecoderFor(png), DecodeInfo(), {0, 9}).empty());
    EXPECT_TRUE(Decode(*DecoderFor(png), DecodeInfo(), {9, -9}).empty());
}

}  // namespace KIVO::QOR
