#include "qorcoreui_adapter/image/image_decoder.h"

#include "platform/image/test_pictures.h"

namespace KIVO::QOR {

namespace {

enum ScaleMode { FIT = 0, FULL = 3, CENTER = 4, BY_CLIP_TYPE = -1 };
enum ClipType { HORIZONTAL = 1, VERTICAL = 2, GRAVITY = 3 };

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
    const Case cases[] = {
        {FIT, 0x500, GRAVITY, {100, 100}, {0, 0, 400, 200}, {100, 50}},
        {FIT, 0x500, GRAVITY, {300, 50}, {0, 0, 400, 200}, {100, 50}},
        {FIT, 0x500, GRAVITY, {900, 900}, {0, 0, 400, 200}, {400, 200}},
        {5, 0x500, GRAVITY, {100, 100}, {0, 0, 400, 200}, {100, 50}},
        {FULL, 0x500, GRAVITY, {100, 300}, {0, 0, 400, 200}, {100, 200}},
        {CENTER, 0x500, GRAVITY, {100, 100}, {150, 50, 100, 100}, {100, 100}},
        {CENTER, 0x500, GRAVITY, {900, 100}, {0, 50, 400, 100}, {400, 100}},
        {BY_CLIP_TYPE, 0x200, HORIZONTAL, {100, 300}, {300, 0, 100, 200}, {100, 200}},
        {BY_CLIP_TYPE, 0x1000, HORIZONTAL, {100, 50}, {150, 0, 100, 200}, {100, 200}},
        {BY_CLIP_TYPE, 0x1200, HORIZONTAL, {100, 50}, {0, 0, 100, 200}, {100, 200}},
        {BY_CLIP_TYPE, 0x800, VERTICAL, {100, 50}, {0, 150, 400, 50}, {400, 50}},
        {BY_CLIP_TYPE, 0x1000, VERTICAL, {100, 50}, {0, 75, 400, 50}, {400, 50}},
        {BY_CLIP_TYPE, 0x500, VERTICAL, {100, 50}, {0, 0, 400, 50}, {400, 50}},
        {BY_CLIP_TYPE, 0x500, GRAVITY, {100, 50}, {0, 0, 100, 50}, {100, 50}},
        {BY_CLIP_TYPE, 0xA00, GRAVITY, {100, 50}, {300, 150, 100, 50}, {100, 50}},
        {BY_CLIP_TYPE, 0x1200, GRAVITY, {100, 50}, {150, 75, 100, 50}, {100, 50}},
        {6, 0xA00, GRAVITY, {900, 50}, {0, 150, 400, 50}, {400, 50}},
    };
    for (const Case& test : cases) {
        const DecodeInfo info{test.scaleMode, test.gravity, test.clipType, {400, 200}, test.target};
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
            const SkBitmap bitmap = Decode(*DecoderFor(encoded), DecodeInfo(), {side, 100});
            ASSERT_EQ(bitmap.dimensions(), SkISize::Make(side, side));
            EXPECT_LT(SkColorGetG(bitmap.getColor(1, 1)), 8u);
            EXPECT_GT(SkColorGetR(bitmap.getColor(1, 1)), 247u);
            EXPECT_GT(SkColorGetG(bitmap.getColor(side - 2, 1)), 247u);
            EXPECT_GT(SkColorGetB(bitmap.getColor(1, side - 2)), 247u);
        }
    }
}

TEST(ImageDecoder, NoThinLineIsLostInASmallPicture) {
    SkBitmap lines;
    lines.allocPixels(SkImageInfo::MakeN32(160, 160, kOpaque_SkAlphaType));
    lines.eraseColor(SK_ColorWHITE);
    for (int y = 0; y < 160; y += 8) {
        lines.erase(SK_ColorBLACK, SkIRect::MakeXYWH(0, y, 160, 1));
    }
    const SkBitmap small = Decode(*DecoderFor(Media::EncodePng(lines)), DecodeInfo(), {20, 20});
    for (int y = 0; y < 20; ++y) {
        EXPECT_NEAR(SkColorGetR(small.getColor(5, y)), 255 * 7 / 8, 2) << y;
    }
}

TEST(ImageDecoder, ACutOutShowsThePicturesOwnPixels) {
    const std::unique_ptr<ImageDecoder> decoder = DecoderFor(Media::EncodePng(Media::Quarters(64)));
    DecodeInfo info;
    info.scaleMode = BY_CLIP_TYPE;
    info.gravity = 0xA00;  // the quarter at the bottom right
    SkBitmap bitmap = Decode(*decoder, info, {32, 32});
    ASSERT_EQ(bitmap.dimensions(), SkISize::Make(32, 32));
    EXPECT_EQ(bitmap.getColor(0, 0), SK_ColorWHITE);

    info.scaleMode = CENTER;
    bitmap = Decode(*decoder, info, {4, 4});
    ASSERT_EQ(bitmap.dimensions(), SkISize::Make(4, 4));
    EXPECT_EQ(bitmap.getColor(1, 1), SK_ColorRED);
    EXPECT_EQ(bitmap.getColor(2, 1), SK_ColorGREEN);
    EXPECT_EQ(bitmap.getColor(1, 2), SK_ColorBLUE);
    EXPECT_EQ(bitmap.getColor(2, 2), SK_ColorWHITE);
}

TEST(ImageDecoder, AThinStripKeepsOnePixel) {
    SkBitmap strip;
    strip.allocPixels(SkImageInfo::MakeN32(400, 1, kOpaque_SkAlphaType));
    strip.eraseColor(SK_ColorRED);
    const SkBitmap bitmap = Decode(*DecoderFor(Media::EncodePng(strip)), DecodeInfo(), {100, 100});
    EXPECT_EQ(bitmap.dimensions(), SkISize::Make(100, 1));
}

TEST(ImageDecoder, WithoutAPictureItSaysSo) {
    const std::unique_ptr<ImageDecoder> decoder = ImageDecoder::Create();
    EXPECT_EQ(decoder->GetSize(), SizeT<int>());
    testing::internal::CaptureStdout();
    decoder->Decode(DecodeInfo());
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("Decode codec is invalid"));
}

TEST(ImageDecoder, AnEmptyBufferDropsTheImageAndKeepsThePicture) {
    const std::unique_ptr<ImageDecoder> decoder = DecoderFor(Media::EncodePng(Media::Quarters(16)));
    EXPECT_FALSE(Decode(*decoder, DecodeInfo(), {16, 16}).empty());
    decoder->SetBuffer(nullptr, 0);
    EXPECT_EQ(decoder->GetImage(), nullptr);
    EXPECT_FALSE(Decode(*decoder, DecodeInfo(), {16, 16}).empty());
}

TEST(ImageDecoder, WhatCannotBeShownGivesNoImage) {
    const std::string png = Media::EncodePng(Media::Quarters(64));
    EXPECT_TRUE(Decode(*DecoderFor(png.substr(0, png.size() / 2)), DecodeInfo(), {9, 9}).empty());
    EXPECT_TRUE(Decode(*DecoderFor(png), DecodeInfo(), {0, 9}).empty());
    EXPECT_TRUE(Decode(*DecoderFor(png), DecodeInfo(), {9, -9}).empty());
}

}  // namespace KIVO::QOR
