#include "qor/element/pixel_map_element.h"

#include <memory>

#include "gtest/gtest.h"
#include "qor/element/test_elements.h"
#include "qor/element/ui_outline.h"
#include "testing/decode_queue.h"
#include "testing/element_fixture.h"

namespace KIVO::QOR {
namespace {

using Props = PixelMapElement::PixelMapElementSharedProps;

class PixelMapElementTest : public ElementFixture {
protected:
    static std::unique_ptr<PixelMapElement> Encoded(const std::string& bytes,
                                                    bool decodeNow = false) {
        return std::make_unique<PixelMapElement>(std::make_unique<std::stringstream>(bytes),
                                                 decodeNow);
    }

    /// Waits until all queued pictures are decoded, and passes the results to their elements.
    void TakeDecoded() {
        RunTasks();  // queues the pictures that the render thread has asked for
        Testing::FinishDecoding();
        RunTasks();
    }

    /// A picture of 8 x 8 pixels, whose top left quarter is red.
    const std::string png_ = Media::EncodePng(Media::Quarters(8));
};

TEST_F(PixelMapElementTest, EncodedPictureIsDecodedWhenFirstDrawn) {
    const auto picture = Encoded(png_);
    Show(*picture);
    {
        const Testing::DecodeGate gate;  // holds up the decoding thread
        EXPECT_TRUE(DrawsPixels({{2, 2, BLACK}}));
    }
    TakeDecoded();
    EXPECT_TRUE(DrawsPixels({{2, 2, RED}}));
}

TEST_F(PixelMapElementTest, OptimalSizeIsKnownAtOnceAndStartsDecoding) {
    const auto picture = Encoded(png_);
    ChangeCounter counter(*picture);
    EXPECT_EQ(picture->GetOptimalWidth(), 8);
    Testing::FinishDecoding();
    picture->DecodeIfNeeded();  // has no effect, as the result is still on its way
    TakeDecoded();
    EXPECT_EQ(counter.changes, 1);  // the picture was decoded once
}

TEST_F(PixelMapElementTest, DisposedPictureKeepsItsSize) {
    const auto picture = Encoded(png_);
    picture->DecodeIfNeeded();
    TakeDecoded();

    picture->DisposeBitmap();
    EXPECT_EQ(picture->GetBitmap().GetSkImage(), nullptr);
    picture->SetScaledWidth(3);  // replaces the width of the picture, but not its height
    EXPECT_EQ(picture->GetOptimalWidth(), 3);
    EXPECT_EQ(picture->GetOptimalHeight(), 8);
}

TEST_F(PixelMapElementTest, InvalidBytesAreDecodedOnlyOnce) {
    const std::string truncated = png_.substr(0, 60);  // has the size, but not all pixels
    for (const std::string& bytes : {std::string("no picture"), truncated}) {
        const auto picture = Encoded(bytes);
        ChangeCounter counter(*picture);
        for (int attempt = 0; attempt < 3; attempt++) {
            picture->DecodeIfNeeded();
            TakeDecoded();
        }
        EXPECT_EQ(counter.changes, 1);
    }
}

TEST_F(PixelMapElementTest, FailureOfDecodeNowIsLogged) {
    EXPECT_NE(CaptureLog([] {
                  EXPECT_EQ(Encoded("no picture", /*decodeNow=*/true)->GetPixelMap(), nullptr);
              }).find("CreateImageSource error 2"),
              std::string::npos);
}

TEST_F(PixelMapElementTest, MayBeDestroyedBeforeItIsDecoded) {
    auto picture = Encoded(png_);
    {
        const Testing::DecodeGate gate;  // holds up the decoding thread
        picture->DecodeIfNeeded();
        picture.reset();
    }
    TakeDecoded();
}

TEST_F(PixelMapElementTest, MayBeDestroyedBeforeItGetsItsResult) {
    auto picture = Encoded(png_);
    ChangeCounter counter(*picture);
    picture->DecodeIfNeeded();
    Testing::FinishDecoding();
    picture.reset();
    counter.Take();  // the destruction of the element also counts

    TakeDecoded();
    EXPECT_EQ(counter.Take(), 0);
}

TEST_F(PixelMapElementTest, PixelMapSetDuringDecodingStays) {
    const auto picture = Encoded(png_);
    const auto pixelMap = Quarters(2);
    picture->DecodeIfNeeded();
    picture->GetBitmap().SetPixelMap(pixelMap.Get());
    TakeDecoded();
    picture->DisposeBitmap();  // only frees decoded pixels
    EXPECT_EQ(picture->GetPixelMap(), pixelMap.Get());
}

TEST_F(PixelMapElementTest, OutlineTakesAlphaOnlyFromOpaquePicture) {
    // A JPEG is always opaque. A PNG with a transparent quarter is not.
    const std::string jpeg = Media::EncodeJpeg(Media::Quarters(8));
    const std::string png = Media::EncodePng(Media::Quarters(8, SK_ColorTRANSPARENT));
    for (const auto& [bytes, alpha] : {std::pair{jpeg, 99}, {png, 0}}) {
        const auto picture = Encoded(bytes, /*decodeNow=*/true);
        picture->SetAlpha(99);
        UIOutLine outline;
        picture->GetOutLine(outline);
        RectT<int> rect;
        outline.GetRect(rect);
        EXPECT_EQ(rect, RectT<int>(0, 0, 8, 8));
        EXPECT_EQ(outline.GetAlpha(), alpha);
    }
}

TEST_F(PixelMapElementTest, NewDefaultPropsKeepOnlyThePicture) {
    const auto picture = Encoded(png_, /*decodeNow=*/true);
    picture->SetTileMode(/*horizontal=*/1, /*vertical=*/2);

    std::unique_ptr<Props> defaults(picture->SetSharedProps(/*props=*/nullptr, /*copy=*/false));
    EXPECT_EQ(picture->GetOptimalWidth(), 8);
    EXPECT_NE(picture->GetPixelMap(), nullptr);
    EXPECT_EQ(picture->GetVerticalTileMode(), PixelMapElement::NO_TILING);

    defaults.reset();  // the element falls back to properties without a picture
    EXPECT_EQ(picture->GetPixelMap(), nullptr);
}

TEST_F(PixelMapElementTest, CopyOfOwnPropsKeepsPictureAndTileMode) {
    const auto picture = Encoded(png_, /*decodeNow=*/true);
    picture->SetTileMode(/*horizontal=*/1, /*vertical=*/2);

    auto* own = static_cast<Props*>(picture->GetElementProps());
    std::unique_ptr<Props> copy(picture->SetSharedProps(own, /*copy=*/true));
    EXPECT_EQ(picture->GetOptimalWidth(), 8);
    EXPECT_NE(picture->GetPixelMap(), nullptr);
    EXPECT_EQ(picture->GetVerticalTileMode(), 2);

    copy.reset();  // the element falls back to properties without a picture
    EXPECT_EQ(picture->GetPixelMap(), nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
