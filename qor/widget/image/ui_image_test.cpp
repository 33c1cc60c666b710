#include "qor/widget/image/ui_image.h"

#include <sstream>

#include "platform/image/test_pictures.h"
#include "qor/widget/image/ui_image_button.h"
#include "testing/decode_queue.h"
#include "testing/element_fixture.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

using Scale = ScaleModeCalculater;

/// Makes ToPixelMap public.
struct Pictures : ElementFixture {
    using ElementFixture::ToPixelMap;
};

/// An image of 100 x 60 pixels at the top left of the window.
class ImageWidget : public InputFixture {
protected:
    ~ImageWidget() override { cache_.Clear(); }

    /// Returns a picture of 40 x 40 pixels: red and green at the top, blue and cyan at the bottom.
    static SkBitmap Picture() { return Media::Quarters(40, SK_ColorCYAN); }

    ShapeElement& MakeShape(int width, int height) {
        ShapeElement& shape = Make<ShapeElement>();
        shape.SetColor(Colors::RgbColor::FromArgbInt(SK_ColorMAGENTA));
        shape.SetShapeSize(width, height);
        return shape;
    }

    std::pair<int, int> Measure(uint32_t widthSpec, uint32_t heightSpec) {
        image_.Measure(widthSpec, heightSpec);
        return {image_.GetMeasuredWidth(), image_.GetMeasuredHeight()};
    }

    ImageCache& cache_ = *ImageCache::GetInstance();
    PlatformBitmap bitmap_{Pictures::ToPixelMap(Picture()).Get()};
    // A UIImageButton behaves like any other image.
    UIImage& image_ = Add<UIImageButton>(root_, {0, 0, 100, 60});
};

TEST_F(ImageWidget, ScaleModeAndDirectionPlaceBitmapInsidePadding) {
    // The padding leaves 90 x 60 pixels for the picture of 40 x 40, from x = 10 on.
    const struct {
        int mode;
        int direction;
        RectT<int> picture;
    } CASES[] = {
        {Scale::NONE, LAYOUT_DIRECTION_LTR, {35, 10, 40, 40}},
        {Scale::FIT_CENTER, LAYOUT_DIRECTION_LTR, {25, 0, 60, 60}},
        {Scale::FIT_START, LAYOUT_DIRECTION_LTR, {10, 0, 60, 60}},
        {Scale::FIT_START, LAYOUT_DIRECTION_RTL, {40, 0, 60, 60}},
        {Scale::FIT_END, LAYOUT_DIRECTION_RTL, {10, 0, 60, 60}},
        {Scale::FULL, LAYOUT_DIRECTION_LTR, {10, 0, 90, 60}},
    };
    image_.SetImage(&bitmap_);
    image_.SetPadding(10, 0, 0, 0);
    for (const auto& [mode, direction, picture] : CASES) {
        SCOPED_TRACE(testing::Message() << mode << ", " << direction);
        image_.SetScaleMode(mode);
        root_.SetLayoutDirection(direction);
        Draw();
        EXPECT_EQ(received.At(picture.x - 1, picture.y), SK_ColorWHITE);
        EXPECT_EQ(received.At(picture.x, picture.y), SK_ColorRED);
        EXPECT_EQ(received.At(picture.Right() - 1, picture.Bottom() - 1), SK_ColorCYAN);
        EXPECT_EQ(received.At(picture.Right(), picture.Bottom() - 1), SK_ColorWHITE);
    }
}

TEST_F(ImageWidget, CornerRadiusRoundsBitmapWhereClipAlignmentPlacesIt) {
    image_.SetImage(&bitmap_);
    image_.SetClipAlignment(ImageGravity::RIGHT | ImageGravity::TOP);
    image_.SetCornerRadius(15);
    image_.SetCornerRadius(-1);  // does nothing
    Draw();
    EXPECT_EQ(image_.GetCornerRadius(), 15);
    EXPECT_EQ(received.At(70, 10), SK_ColorRED);
    EXPECT_EQ(received.At(61, 1), SK_ColorWHITE);  // the bitmap begins at 60, 0
}

TEST_F(ImageWidget, VerticalClipDirectionIgnoresHorizontalAlignment) {
    constexpr float RADII[] = {0, 0, 15, 15, 0, 0, 0, 0};  // rounds the upper right corner
    image_.SetImage(&bitmap_);
    image_.SetClipAlignment(ImageGravity::RIGHT | ImageGravity::TOP);
    Draw();
    image_.SetCornerRadii(RADII, UIImage::CORNER_RADII_COUNT);
    image_.SetClipDirection(RenderTaskImageLayer::VERTICAL_GRAVITY);
    Draw();
    // The bitmap stays in the middle, between 30 and 70. Its upper right corner is cut off.
    EXPECT_EQ(received.At(31, 1), SK_ColorRED);
    EXPECT_EQ(received.At(68, 1), SK_ColorWHITE);
}

TEST_F(ImageWidget, ElementGivesSizeOnlyWithoutBitmap) {
    image_.SetElement(&MakeShape(10, 30));
    EXPECT_EQ(Measure(Unspecified(), Unspecified()), std::pair(10, 30));

    image_.SetImage(&bitmap_);
    EXPECT_EQ(Measure(Unspecified(), Unspecified()), std::pair(40, 40));
}

TEST_F(ImageWidget, ElementIsScaledAndDrawnInFrontOfBitmap) {
    image_.SetScaleMode(Scale::FIT_START);
    image_.SetElement(&MakeShape(10, 30));
    image_.SetImage(&bitmap_);
    Draw();
    // The element is scaled to 20 x 60, and the bitmap behind it to 60 x 60.
    EXPECT_EQ(received.At(18, 5), SK_ColorMAGENTA);
    EXPECT_EQ(received.At(22, 5), SK_ColorRED);

    // Now both fill the image.
    image_.SetScaleMode(Scale::FULL);
    Draw();
    EXPECT_EQ(received.At(95, 5), SK_ColorMAGENTA);
}

TEST_F(ImageWidget, BitmapShowsWhileElementIsRemoved) {
    image_.SetScaleMode(Scale::FULL);
    image_.SetElement(&MakeShape(10, 30));
    image_.SetImage(&bitmap_);
    Draw();

    image_.SetElement(nullptr);
    Draw();
    EXPECT_EQ(image_.GetElement(), nullptr);
    EXPECT_EQ(received.At(95, 5), SK_ColorGREEN);

    image_.SetElement(&MakeShape(10, 30));
    Draw();
    EXPECT_EQ(received.At(95, 5), SK_ColorMAGENTA);
}

TEST_F(ImageWidget, MaximumWidthLimitsOnlyWidthAndNeverEnlarges) {
    // The bitmap is 40 wide. `tooSmall` is set if the parent limits the width, not if the maximum
    // does.
    const struct {
        unsigned maximum;
        uint32_t spec;
        int width;
        bool tooSmall;
    } CASES[] = {
        {UINT_MAX, Unspecified(), 40, false}, {25, Unspecified(), 25, false},
        {25, Exactly(70), 25, false},         {35, AtMost(30), 30, true},
        {30, AtMost(30), 30, true},           {25, AtMost(30), 25, false},
    };
    image_.SetImage(&bitmap_);
    for (const auto& [maximum, spec, width, tooSmall] : CASES) {
        SCOPED_TRACE(maximum);
        image_.SetMaxImageWidth(maximum);
        EXPECT_EQ(Measure(spec, Unspecified()), std::pair(width, 40));
        EXPECT_EQ(image_.GetMeasuredState() == MEASURED_STATE_TOO_SMALL, tooSmall);
    }
}

TEST_F(ImageWidget, MaximumLimitsBothAxesEvenOfHugeElement) {
    image_.SetMaxImageWidth(25);
    image_.SetImage(&bitmap_);
    EXPECT_EQ(Measure(Unspecified(), Unspecified()), std::pair(25, 40));
    image_.SetMaxImageHeight(7);
    EXPECT_EQ(Measure(Unspecified(), Unspecified()), std::pair(25, 7));

    // A measured size has 24 bits. These sizes need more.
    image_.SetImage(nullptr);
    image_.SetElement(&MakeShape(1 << 24, 1 << 25));
    EXPECT_EQ(Measure(Unspecified(), Unspecified()), std::pair(25, 7));
}

TEST_F(ImageWidget, OnlyNewBitmapIsReportedAndLaidOut) {
    image_.SetObserverManager(std::make_shared<UIComponent::ObserverManager>(EventRecorder("new")));
    image_.SetImage(&bitmap_);
    Draw();

    // These calls set what the image has already.
    image_.SetImage(&bitmap_);
    image_.SetResourceCache(nullptr);
    image_.SetMaxImageWidth(UINT_MAX);
    EXPECT_FALSE(image_.NeedLayout());
    EXPECT_EQ(TakeEvents(), "new");  // from the first SetImage

    image_.SetImage(nullptr);
    EXPECT_TRUE(image_.NeedLayout());
    EXPECT_EQ(TakeEvents(), "new");
}

TEST_F(ImageWidget, LayoutCallbackRunsOnceAndMaySetAnother) {
    // The text is long enough to lie on the heap. A sanitizer then reports a callback that is
    // destroyed while it runs.
    image_.SetDisposableCallbackForLayout([this, text = std::string(40, 'x')] {
        image_.SetDisposableCallbackForLayout(EventRecorder("second"));
        Note(text.substr(39));
    });
    for (const char* event : {"x", "second", ""}) {
        image_.RequestLayout();
        Draw();
        EXPECT_EQ(TakeEvents(), event);
    }
}

TEST_F(ImageWidget, ResourceHasSizeAtOnceAndShowsWhenDecoded) {
    const std::stringstream encoded(Media::EncodePng(Picture()));
    constexpr int ID = 7;
    const ImageCache::CacheHandle resource{cache_.AddImageCache(ID, &encoded, &image_), ID};
    UIImage& other = Add<UIImage>(root_, {0, 100, 40, 40});
    image_.SetResourceCache(&resource);
    other.SetResourceCache(&resource);
    EXPECT_EQ(Measure(Unspecified(), Unspecified()), std::pair(40, 40));

    Draw();
    Testing::FinishDecoding();
    RunTasks();
    Draw();

    // The first image shows the picture in its middle, and the second one is as large as the
    // picture.
    EXPECT_EQ(received.At(35, 15), SK_ColorRED);
    EXPECT_EQ(received.At(35, 135), SK_ColorCYAN);
}

TEST_F(ImageWidget, NewElementMayRemoveItselfOrReleaseImage) {
    HostOwned<UIImage>& image = AddHostOwned<UIImage>({0, 100, 40, 40});
    root_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    // Shows an element that calls this function when it gets the direction of the image.
    const auto showElement = [&](std::function<void()> onDirectionChange) {
        ShapeElement& shape = MakeShape(10, 10);
        shape.SetLayoutDirectionCallback([onDirectionChange](auto...) {
            onDirectionChange();
            return false;
        });
        image->SetElement(&shape);
    };

    showElement([&] { image->SetElement(nullptr); });
    EXPECT_EQ(image->GetElement(), nullptr);

    showElement([&] { image.reset(); });
    EXPECT_EQ(image, nullptr);
}

TEST_F(ImageWidget, ImageMayBeReleasedWhileItResolvesDirection) {
    auto image = MakeHostOwned<UIImage>();
    image->SetIsLayoutRtlFromContextCallback([&] {
        image.reset();
        return true;
    });
    image->RequestLayout();
    EXPECT_TRUE(image->ResolveLayoutDirection());
    EXPECT_EQ(image, nullptr);
}

TEST_F(ImageWidget, ImageButtonIsImageWithOwnType) {
    UIComponent* button = &image_;
    UIComponent* plain = &Make<UIImage>();
    EXPECT_EQ(QorDynamicCast<UIImage>(button), &image_);
    EXPECT_TRUE(IsInstanceOf<UIImageButton>(button));
    EXPECT_FALSE(IsInstanceOf<UIImageButton>(plain));
}

}  // namespace
}  // namespace KIVO::QOR
