// Image layers and the ImageCache, in a black window of 100 x 100 pixels.
#include "qor/layer/ui_image_layer.h"

#include <cstdlib>
#include <sstream>
#include <utility>
#include <vector>

#include "base/call_if_set.h"
#include "gtest/gtest.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/decode_queue.h"
#include "testing/element_fixture.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using Task = RenderTaskImageLayer;

/// Plays the component that adds a resource to the cache.
struct ImageComponent : ImageCache::Image {
    void SetDisposableCallbackForLayout(std::function<void()> callback) override {
        afterLayout = std::move(callback);
    }
    ImageCache::PlacementRules GetPlacementRules() const override {
        return {size, ScaleModeCalculater::FULL};
    }
    void Layout(int width, int height) {
        size = {width, height};
        CallIfSet(std::exchange(afterLayout, nullptr));
    }

    std::function<void()> afterLayout;
    SizeT<int> size;
};

class ImageTest : public ElementFixture {
protected:
    ImageTest() {
        AddOnTop(image_);
        image_.SetScaleMode(ScaleModeCalculater::FULL);
    }
    ~ImageTest() override {
        image_.SetImage(nullptr);
        RunUntilIdle();
        cache_.SetCapacity(0);
        cache_.Clear();
    }

    /// Returns an encoded picture with red and green quarters above, blue and `lowerRight` below.
    static std::stringstream Encoded(int size, SkColor lowerRight = WHITE) {
        return std::stringstream(Media::EncodePng(Media::Quarters(size, lowerRight)));
    }

    void SetStream(const std::stringstream& stream) { image_.SetStream(&stream); }

    ImageCache::CacheHandle AddToCache(int resId, ImageComponent& component,
                                       const std::stringstream& stream) {
        return {cache_.AddImageCache(resId, &stream, &component), resId};
    }

    void RunUntilIdle() {
        Testing::FinishDecoding();
        RunTasks();
    }

    /// Draws a frame, which starts the missing decodes, and takes their results.
    void Decode() {
        Draw();
        RunUntilIdle();
    }

    /// Returns a picture of blocks in many colours. A blurred picture differs clearly from it.
    static SkBitmap Blocks(int width, int height) {
        SkBitmap bitmap;
        bitmap.allocPixels(SkImageInfo::MakeN32Premul(width, height));
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                const int block = x / 24 * 7 + y / 24 * 11 + 1;
                *bitmap.getAddr32(x, y) =
                    SkColorSetRGB(block * 37 % 256, block * 59 % 256, block * 83 % 256);
            }
        }
        return bitmap;
    }

    /// Draws until nothing is left to decode. Returns the pixels of the window.
    std::vector<SkColor> Pixels() {
        for (int i = 0; i < 3; ++i) {
            Decode();
        }
        Draw();
        std::vector<SkColor> pixels;
        for (int i = 0; i < SIZE * SIZE; ++i) {
            pixels.push_back(received.At(i % SIZE, i / SIZE));
        }
        return pixels;
    }

    /// Returns the mean difference of a colour channel in `area`, from 0 to 255. Outside, both must
    /// be black.
    static double MeanDifference(const std::vector<SkColor>& a, const std::vector<SkColor>& b,
                                 const RectT<int>& area = WHOLE) {
        double sum = 0;
        for (size_t i = 0; i < a.size(); ++i) {
            for (const int shift : {0, 8, 16}) {
                sum += std::abs(static_cast<int>(a[i] >> shift & 0xFF) -
                                static_cast<int>(b[i] >> shift & 0xFF));
            }
        }
        return sum / (3.0 * area.width * area.height);
    }

    ImageCache& cache_ = *ImageCache::GetInstance();
    UIImageLayer image_;
    ImageComponent component_;
};

// Bitmaps. ----------------------------------------------------------------------------------------

TEST_F(ImageTest, ScaleModeAndGravityMoveAVisiblePicture) {
    PlatformBitmap bitmap(Quarters(40).Get());
    image_.SetImage(&bitmap);
    EXPECT_TRUE(DrawsPixels({{0, 0, RED}, {99, 0, GREEN}, {0, 99, BLUE}}));
    // In its own size, the picture reaches from 30 to 70 on both axes.
    image_.SetScaleMode(ScaleModeCalculater::NONE);
    EXPECT_TRUE(DrawsPixels({{29, 30, BLACK}, {30, 30, RED}}));
    image_.SetClipGravity(ImageGravity::RIGHT | ImageGravity::TOP);
    EXPECT_TRUE(DrawsPixels({{60, 0, RED}, {99, 39, WHITE}, {30, 30, BLACK}}));
    // The gravity now applies only vertically. Horizontally, the picture is in the centre.
    image_.SetClipDirection(Task::VERTICAL_GRAVITY);
    EXPECT_TRUE(DrawsPixels({{30, 0, RED}, {99, 39, BLACK}}));
}

TEST_F(ImageTest, CornerRadiiRoundAVisiblePicture) {
    PlatformBitmap bitmap(Quarters(40).Get());
    image_.SetImage(&bitmap);
    image_.SetScaleMode(ScaleModeCalculater::NONE);
    Draw();
    constexpr float RADII[] = {0, 0, 15, 15, 0, 0, 0, 0};  // only the upper right corner
    // Both calls are ignored: there have to be 8 radii, and none may be negative.
    image_.SetCornerRadii(RADII, 4);
    image_.SetCornerRadius(-1);
    EXPECT_FALSE(IsFrameRequested());

    image_.SetCornerRadii(RADII, 8);
    // The picture reaches from 30 to 70 on both axes.
    EXPECT_TRUE(DrawsPixels({{30, 30, RED}, {68, 31, BLACK}, {69, 69, WHITE}}));
}

TEST_F(ImageTest, NullImageRemovesThePicture) {
    PlatformBitmap bitmap(Quarters(40).Get());
    image_.SetImage(&bitmap);
    EXPECT_TRUE(DrawsPixels({{30, 0, RED}}));
    EXPECT_TRUE(CaptureLog([&] { image_.SetImage(nullptr); }).ends_with("Clear Image Layer\n"));
    EXPECT_TRUE(DrawsPixels({{30, 0, BLACK}}));
}

TEST_F(ImageTest, CornersOfTheVisiblePartAreRounded) {
    PlatformBitmap bitmap(Quarters(300).Get());
    const ImageCache::CacheHandle resource = AddToCache(1, component_, Encoded(300));
    image_.SetScaleMode(ScaleModeCalculater::NONE);
    image_.SetCornerRadius(30);
    // The picture of 300 x 300 is larger than the window. The corners of the part in view count.
    for (const bool isResource : {false, true}) {
        SCOPED_TRACE(isResource);
        image_.SetImage(&bitmap);
        if (isResource) {
            image_.SetResourceCache(&resource);
            Decode();
        }
        EXPECT_TRUE(DrawsPixels({{1, 1, BLACK}, {98, 98, BLACK}, {1, 40, RED}, {98, 60, WHITE}}));
        // Without the clip, the corners of the whole picture are rounded, outside the window.
        image_.SetClipEnable(false);
        EXPECT_TRUE(DrawsPixels({{1, 1, RED}, {98, 98, WHITE}}));
        image_.SetClipEnable(true);
    }
}

TEST_F(ImageTest, LayerShowsNewPixelsOfItsBitmap) {
    PlatformBitmap bitmap(Quarters(40).Get());
    image_.SetImage(&bitmap);
    Draw();
    bitmap.SetPixelMap(ToPixelMap(Media::Quarters(40, SK_ColorCYAN)).Get());
    EXPECT_TRUE(DrawsPixels({{90, 90, SK_ColorCYAN}}));
}

TEST_F(ImageTest, AllLayersShowNewPixelsOfTheirBitmap) {
    PlatformBitmap bitmap(Quarters(40).Get());
    image_.SetRect({0, 0, 50, SIZE});
    UIImageLayer rightHalf;
    AddOnTop(rightHalf, {50, 0, 50, SIZE});
    for (UIImageLayer* layer : {&image_, &rightHalf}) {
        layer->SetScaleMode(ScaleModeCalculater::FULL);
        layer->SetImage(&bitmap);
    }
    Draw();
    bitmap.SetPixelMap(ToPixelMap(Media::Quarters(40, RED)).Get());
    EXPECT_TRUE(DrawsPixels({{40, 90, RED}, {90, 90, RED}}));
}

TEST_F(ImageTest, BitmapAndLayerMayBeDestroyedInEitherOrder) {
    auto bitmap = std::make_unique<PlatformBitmap>(Quarters(40).Get());
    std::make_unique<UIImageLayer>()->SetImage(bitmap.get());  // destroys the layer at once
    bitmap->SetPixelMap(Quarters(20).Get());

    image_.SetImage(bitmap.get());
    Draw();
    bitmap.reset();
    EXPECT_EQ(image_.GetImage(), nullptr);
    image_.Invalidate();
    EXPECT_TRUE(DrawsPixels({{90, 90, BLACK}}));
}

// Encoded bytes. ----------------------------------------------------------------------------------

TEST_F(ImageTest, EncodedPictureIsDecodedForTheSizeOfTheLayer) {
    {
        const Testing::DecodeGate gate;  // nothing is decoded while it exists
        SetStream(Encoded(40, SK_ColorCYAN));
        SetStream(Encoded(400));  // replaces the first picture before that is decoded
        EXPECT_EQ(image_.GetImage()->GetSize(), (SizeT<int>{400, 400}));
        EXPECT_TRUE(DrawsPixels({{90, 90, BLACK}}));
    }
    RunUntilIdle();
    EXPECT_TRUE(IsFrameRequested());
    EXPECT_TRUE(DrawsPixels({{10, 10, RED}, {90, 90, WHITE}}));
    EXPECT_EQ(image_.GetImage()->GetSize(), (SizeT<int>{SIZE, SIZE}));
}

TEST_F(ImageTest, DecodingWaitsUntilTheLayerHasASize) {
    image_.SetWidth(0);
    SetStream(Encoded(40));
    Decode();  // starts no decode

    image_.SetWidth(SIZE);
    Decode();
    EXPECT_TRUE(DrawsPixels({{10, 10, RED}}));
}

TEST_F(ImageTest, LateDecodeResultIsIgnored) {
    auto destroyedLayer = std::make_unique<UIImageLayer>();
    AddOnTop(*destroyedLayer);
    const std::stringstream stream = Encoded(40, SK_ColorCYAN);
    destroyedLayer->SetStream(&stream);
    SetStream(stream);
    root_.Update();  // starts both decodes
    Testing::FinishDecoding();

    // The results wait for the UI thread. Now nobody needs them any more.
    PlatformBitmap bitmap(Quarters(40).Get());
    image_.SetImage(&bitmap);
    destroyedLayer.reset();
    RunTasks();  // brings the results
    EXPECT_TRUE(DrawsPixels({{90, 90, WHITE}}));
}

TEST_F(ImageTest, InvalidPictureIsNeitherShownNorCached) {
    const std::stringstream garbage("no picture");
    UIImageLayer cached;
    AddOnTop(cached);
    const ImageCache::CacheHandle handle = AddToCache(1, component_, garbage);
    cached.SetResourceCache(&handle);
    SetStream(garbage);
    Decode();
    EXPECT_TRUE(DrawsPixels({{50, 50, BLACK}}));

    component_.Layout(10, 10);  // would decode a cached resource
    Decode();
    EXPECT_FALSE(IsFrameRequested());
    EXPECT_EQ(cache_.Clear(), 0u);
}

// The cache. --------------------------------------------------------------------------------------

TEST_F(ImageTest, LayersShareTheDecodedPictureOfAResource) {
    constexpr int RES_ID = 7;
    const ImageCache::CacheHandle handle = AddToCache(RES_ID, component_, Encoded(200));
    // Another component adds the same resource, and gets what the first one has added.
    ImageComponent laterComponent;
    EXPECT_EQ(AddToCache(RES_ID, laterComponent, Encoded(10)).data, handle.data);
    UIImageLayer second;
    AddOnTop(second, {0, 0, 40, 40});  // over the upper left part of `image_`
    second.SetScaleMode(ScaleModeCalculater::FULL);
    {
        const Testing::DecodeGate gate;
        image_.SetResourceCache(&handle);
        second.SetResourceCache(&handle);
        EXPECT_EQ(second.GetImage()->GetSize(), (SizeT<int>{200, 200}));
        component_.Layout(SIZE, SIZE);
        laterComponent.Layout(8, 8);  // no second decode
        EXPECT_TRUE(DrawsPixels({{30, 30, BLACK}, {90, 10, BLACK}}));
    }
    RunUntilIdle();
    EXPECT_TRUE(DrawsPixels({{30, 30, WHITE}, {90, 10, GREEN}}));
    EXPECT_EQ(image_.GetImage()->GetSize(), (SizeT<int>{SIZE, SIZE}));
    EXPECT_EQ(image_.GetImage()->GetSkImage(), second.GetImage()->GetSkImage());
}

TEST_F(ImageTest, CacheRefusesNullStream) {
    EXPECT_EQ(cache_.AddImageCache(/*resId=*/1, /*stream=*/nullptr, &component_), nullptr);
    EXPECT_FALSE(cache_.IsExisted(1));
}

TEST_F(ImageTest, DumpCountsResourcesWithAndWithoutPicture) {
    AddToCache(1, component_, Encoded(40));
    component_.Layout(40, 40);
    RunUntilIdle();
    EXPECT_TRUE(CaptureLog([&] {
                    cache_.Dump("x");
                }).ends_with("ImageCache[x] cache(1), observer(0), decodedResId(1)\n"));

    AddToCache(2, component_, Encoded(40));  // is not decoded
    EXPECT_TRUE(CaptureLog([&] {
                    cache_.Dump("x");
                }).ends_with("ImageCache[x] cache(2), observer(1), decodedResId(1)\n"));
}

TEST_F(ImageTest, ResourceLooksLikeItsPixelMapInEachPlace) {
    using Scale = ScaleModeCalculater;
    struct Place {
        int scaleMode;
        int gravity = ImageGravity::CENTER;
        int directions = Task::HORIZONTAL_GRAVITY | Task::VERTICAL_GRAVITY;
    };
    constexpr int RIGHT_TOP = ImageGravity::RIGHT | ImageGravity::TOP;
    const Place places[] = {{Scale::NONE},
                            {Scale::NONE, ImageGravity::LEFT},
                            {Scale::NONE, RIGHT_TOP},
                            {Scale::NONE, RIGHT_TOP, Task::HORIZONTAL_GRAVITY},
                            {Scale::NONE, ImageGravity::BOTTOM, Task::VERTICAL_GRAVITY},
                            {Scale::NONE, RIGHT_TOP, 0},
                            {Scale::FIT_CENTER},
                            {Scale::FIT_START},
                            {Scale::FIT_END},
                            {Scale::FULL},
                            {Scale::CENTER},
                            {Scale::CENTER_INSIDE},
                            {Scale::CENTER_CROP}};
    const RectT<int> SMALL{0, 0, 25, 20};
    const RectT<int> LARGE{0, 0, 100, 70};
    int resId = 0;
    for (const SkBitmap& picture : {Blocks(240, 180), Blocks(60, 42)}) {
        PlatformBitmap pixelMap(ToPixelMap(picture).Get());
        const std::stringstream encoded(Media::EncodePng(picture));
        for (const auto& [scaleMode, gravity, directions] : places) {
            for (const auto& [firstSize, secondSize] : {std::pair(SMALL, LARGE), {LARGE, SMALL}}) {
                // First the resource is decoded for the place of a hidden layer. `image_` may need
                // more of it.
                UIImageLayer hidden;
                AddOnTop(hidden, firstSize);
                hidden.SetDrawEnable(false);
                hidden.SetClipGravity(ImageGravity::LEFT | ImageGravity::BOTTOM);
                const ImageCache::CacheHandle handle = AddToCache(++resId, component_, encoded);
                hidden.SetResourceCache(&handle);
                Decode();

                image_.SetScaleMode(scaleMode);
                image_.SetClipGravity(gravity);
                image_.SetClipDirection(directions);
                for (const RectT<int>& size : {secondSize, firstSize}) {
                    image_.SetRect(size);
                    image_.SetImage(&pixelMap);
                    const std::vector<SkColor> expected = Pixels();
                    image_.SetResourceCache(&handle);
                    // The pictures may differ slightly, since the resource is scaled when it is
                    // decoded.
                    EXPECT_LT(MeanDifference(Pixels(), expected, size), 12)
                        << picture.width() << " in " << size.width << ", mode " << scaleMode
                        << ", gravity " << gravity << " in " << directions;
                }
            }
        }
    }
}

TEST_F(ImageTest, GrowingPictureStaysVisibleWithFewDecodes) {
    const std::stringstream encoded(Media::EncodePng(Blocks(1600, 1600)));
    const ImageCache::CacheHandle handle = AddToCache(1, component_, encoded);
    image_.SetRect({0, 0, 10, 10});
    image_.SetResourceCache(&handle);
    Decode();
    const std::string log = CaptureLog([&] {
        for (int size = 10; size <= 1000; size += 10) {
            image_.SetRect({0, 0, size, size});
            Tick();
            Decode();
            EXPECT_NE(received.At(5, 5), BLACK) << size;
        }
    });
    int decodes = 0;  // the cache logs each of them
    for (size_t at = 0; (at = log.find("[UpdateCache]", at)) != std::string::npos; ++at) {
        ++decodes;
    }
    EXPECT_GE(decodes, 1);
    EXPECT_LE(decodes, 8);  // about one for each doubling of the size
    EXPECT_GE(image_.GetImage()->GetWidth(), 1000);
}

TEST_F(ImageTest, ThumbnailUsesASmallPictureBesideALargeLayer) {
    const std::stringstream encoded(Media::EncodePng(Blocks(1600, 1200)));
    const ImageCache::CacheHandle handle = AddToCache(1, component_, encoded);
    // Returns the size of the decoded picture.
    const auto show = [&](UIImageLayer& layer, int width) {
        AddOnTop(layer, {0, 0, width, width * 3 / 4});
        layer.SetScaleMode(ScaleModeCalculater::FIT_CENTER);
        layer.SetResourceCache(&handle);
        Pixels();
        return layer.GetImage()->GetSize();
    };
    UIImageLayer thumbnail;
    UIImageLayer another;
    UIImageLayer late;
    EXPECT_EQ(show(thumbnail, 80), (SizeT<int>{80, 60}));
    {
        UIImageLayer large;
        EXPECT_EQ(show(large, 1200), (SizeT<int>{1200, 900}));
        EXPECT_EQ(thumbnail.GetImage()->GetSize(), (SizeT<int>{80, 60}));
        EXPECT_EQ(show(another, 80), (SizeT<int>{80, 60}));
        EXPECT_EQ(another.GetImage()->GetSkImage(), thumbnail.GetImage()->GetSkImage());
        thumbnail.SetImage(nullptr);
        another.SetImage(nullptr);
    }
    // Only the large picture still exists, in the cache. It would waste memory in a thumbnail.
    EXPECT_EQ(show(late, 80), (SizeT<int>{80, 60}));
}

TEST_F(ImageTest, EnlargedPictureIsSharpEvenAfterEviction) {
    const SkBitmap picture = Blocks(100, 100);
    PlatformBitmap pixelMap(ToPixelMap(picture).Get());
    image_.SetImage(&pixelMap);
    const std::vector<SkColor> expected = Pixels();

    const std::stringstream encoded(Media::EncodePng(picture));
    const auto enlargeByAncestor = [&](float scale) {
        root_.SetScaleX(scale);
        root_.SetScaleY(scale);
    };
    const auto enlargeByOutput = [&](float scale) {
        ScaleRenderBuffer::GetInstance().scaleX = scale;
        ScaleRenderBuffer::GetInstance().scaleY = scale;
        image_.Invalidate();
    };
    // Each way enlarges a layer of 10 x 10 to the size of the window.
    for (const std::function<void(float)>& enlarge :
         std::initializer_list<std::function<void(float)>>{enlargeByAncestor, enlargeByOutput}) {
        const ImageCache::CacheHandle handle = AddToCache(1, component_, encoded);
        image_.SetRect({0, 0, 10, 10});
        image_.SetResourceCache(&handle);
        Pixels();
        EXPECT_EQ(cache_.Clear(), 1u);  // the resource has to be decoded again
        enlarge(10);
        EXPECT_LT(MeanDifference(Pixels(), expected), 1);
        enlarge(1);
        image_.SetRect(WHOLE);
        EXPECT_LT(MeanDifference(Pixels(), expected), 1);
    }
}

TEST_F(ImageTest, ResourceIsDrawnWithoutAWindow) {
    UILayerGroup tree;
    UIImageLayer layer;
    tree.AddChild(layer);
    tree.SetRect({0, 0, 40, 40});
    layer.SetRect({0, 0, 40, 40});
    layer.SetScaleMode(ScaleModeCalculater::FULL);
    const auto draw = [&] {
        Testing::Raster raster(40, 40);
        CanvasHolder holder(&raster.GetCanvas());
        tree.RenderToCanvas(&holder);
        return raster.At(5, 5);
    };
    ImageCache::CacheHandle handle = AddToCache(1, component_, Encoded(40));
    layer.SetResourceCache(&handle);
    EXPECT_EQ(draw(), 0u);  // not decoded yet
    component_.Layout(40, 40);
    RunUntilIdle();
    EXPECT_EQ(draw(), RED);

    // A layer that gets the decoded resource shows it at once.
    layer.SetImage(nullptr);
    layer.SetResourceCache(&handle);
    EXPECT_EQ(draw(), RED);
}

TEST_F(ImageTest, LayersMayBeDestroyedWhenTheirPictureIsDecoded) {
    struct LayerDestroyer : VsyncCallback {
        void OnVsync(long long) override { layers.clear(); }
        std::vector<std::unique_ptr<UIImageLayer>> layers;
    };
    const auto destroyer = std::make_shared<LayerDestroyer>();
    const ImageCache::CacheHandle handle = AddToCache(1, component_, Encoded(40));
    image_.SetResourceCache(&handle);
    for (int i = 0; i < 3; ++i) {
        UIImageLayer& layer = *destroyer->layers.emplace_back(std::make_unique<UIImageLayer>());
        AddOnTop(layer);
        layer.SetResourceCache(&handle);
    }
    Draw();
    Testing::FinishDecoding();
    Director().RegisterVsyncCallback(VsyncCallback::CallbackType::ONE_SHOT, destroyer);
    // The frame that `image_` requests comes at once. In that frame, `destroyer` destroys the other
    // layers, before they get the picture.
    SetDisplay(Display::ANSWERS_AT_ONCE);
    RunTasks();  // `image_` is the first to get the picture
    SetDisplay(Display::WAITS_FOR_TICK);
    EXPECT_TRUE(destroyer->layers.empty());
    EXPECT_TRUE(DrawsPixels({{10, 10, RED}}));
}

TEST_F(ImageTest, CompleteBytesReplaceThoseThatCouldNotBeDecoded) {
    const std::string whole = Media::EncodePng(Blocks(100, 100));
    for (const size_t length : {size_t{10}, whole.size() / 2}) {
        const std::stringstream cut(whole.substr(0, length));
        ImageCache::CacheHandle handle = AddToCache(1, component_, cut);
        image_.SetResourceCache(&handle);
        Decode();
        EXPECT_TRUE(DrawsPixels({{50, 50, BLACK}}));
        EXPECT_EQ(cache_.FindImage(1), nullptr) << length;

        handle = AddToCache(1, component_, std::stringstream(whole));
        image_.SetResourceCache(&handle);
        Decode();
        EXPECT_FALSE(DrawsPixels({{50, 50, BLACK}}));
        EXPECT_EQ(cache_.Clear(), 1u);
    }
}

TEST_F(ImageTest, LongerBytesReplaceShorterOnesBeforeTheDecode) {
    const std::string whole = Media::EncodePng(Blocks(100, 100));
    for (const size_t length : {size_t{10}, whole.size() / 2}) {
        const std::stringstream cut(whole.substr(0, length));
        const ImageCache::CacheHandle incomplete = AddToCache(1, component_, cut);
        const ImageCache::CacheHandle handle = AddToCache(1, component_, std::stringstream(whole));
        EXPECT_EQ(AddToCache(1, component_, cut).data, handle.data);
        image_.SetResourceCache(&handle);
        Decode();
        EXPECT_FALSE(DrawsPixels({{50, 50, BLACK}})) << length;
        EXPECT_EQ(cache_.Clear(), 1u);
    }
}

TEST_F(ImageTest, LayerStartsADecodeThatNoLayoutStarted) {
    // A layout without height starts no decode either.
    for (const bool laidOutFlat : {false, true}) {
        const ImageCache::CacheHandle handle =
            AddToCache(/*resId=*/laidOutFlat ? 2 : 1, component_, Encoded(40));
        image_.SetHeight(0);
        image_.SetResourceCache(&handle);
        if (laidOutFlat) {
            component_.Layout(40, 0);
        }
        Decode();
        EXPECT_FALSE(handle.data->IsReady());
        image_.SetHeight(SIZE);
        Decode();
        EXPECT_TRUE(DrawsPixels({{10, 10, RED}}));
    }
}

TEST_F(ImageTest, OldestResourcesAreEvictedUnlessVisible) {
    cache_.SetCapacity(1);  // less than the minimum, which is 3
    for (const int resId : {5, 4, 3, 2, 1}) {
        const ImageCache::CacheHandle handle = AddToCache(resId, component_, Encoded(40));
        if (resId == 5) {
            image_.SetResourceCache(&handle);
        }
        component_.Layout(40, 40);
        RunUntilIdle();
        cache_.FindImage(5);  // a look-up does not delay the eviction
    }
    // The last 3 are left, and the first, which is visible.
    for (const int resId : {1, 2, 3, 4, 5}) {
        EXPECT_EQ(cache_.IsExisted(resId), resId != 4) << resId;
    }
    EXPECT_TRUE(DrawsPixels({{10, 10, RED}}));

    image_.SetImage(nullptr);
    EXPECT_FALSE(cache_.IsExisted(5));
}

TEST_F(ImageTest, VisibleResourcesBeyondTheCapacityAreNeverBlank) {
    constexpr int COUNT = ImageCache::MIN_CAPACITY + 2;
    cache_.SetCapacity(ImageCache::MIN_CAPACITY);
    UIImageLayer layers[COUNT];
    const auto showAll = [&] {
        for (int i = 0; i < COUNT; ++i) {
            ImageCache::CacheHandle handle{cache_.FindImage(i), i};
            if (handle.data == nullptr) {
                handle = AddToCache(i, component_, Encoded(40));
                component_.Layout(20, 20);
            }
            layers[i].SetResourceCache(&handle);
        }
    };
    for (int i = 0; i < COUNT; ++i) {
        AddOnTop(layers[i], {20 * i, 0, 20, 20});
    }
    showAll();
    Decode();

    // Set the same resources again, while nothing can be decoded.
    const Testing::DecodeGate gate;
    showAll();
    EXPECT_TRUE(DrawsPixels({{5, 5, RED}, {25, 5, RED}, {45, 5, RED}, {65, 5, RED}, {85, 5, RED}}));
}

TEST_F(ImageTest, ClearAlsoForgetsVisibleResources) {
    const ImageCache::CacheHandle handle = AddToCache(1, component_, Encoded(40));
    image_.SetResourceCache(&handle);
    Decode();
    cache_.Clear();
    EXPECT_EQ(cache_.FindImage(1), nullptr);  // so a new picture can use the id
    EXPECT_TRUE(DrawsPixels({{10, 10, RED}}));
}

TEST_F(ImageTest, LastLayerToLeaveCancelsTheDecode) {
    const ImageCache::CacheHandle handle = AddToCache(1, component_, Encoded(40));
    {
        const Testing::DecodeGate gate;
        auto layer = std::make_unique<UIImageLayer>();
        layer->SetResourceCache(&handle);
        layer->SetResourceCache(&handle);  // changes nothing
        image_.SetResourceCache(&handle);
        component_.Layout(40, 40);
        layer.reset();
        EXPECT_TRUE(cache_.IsExisted(1));
        image_.SetImage(nullptr);
        EXPECT_FALSE(cache_.IsExisted(1));
    }
    RunUntilIdle();
    EXPECT_FALSE(handle.data->IsReady());
}

TEST_F(ImageTest, CancelledDecodeDoesNotFillTheNextResource) {
    ImageCache::CacheHandle handle = AddToCache(1, component_, Encoded(40, SK_ColorCYAN));
    image_.SetResourceCache(&handle);
    component_.Layout(40, 40);
    Testing::FinishDecoding();  // the result waits for the UI thread
    image_.SetImage(nullptr);

    handle = AddToCache(1, component_, Encoded(40));
    image_.SetResourceCache(&handle);
    Decode();
    EXPECT_TRUE(DrawsPixels({{90, 90, WHITE}}));
    EXPECT_EQ(cache_.Clear(), 1u);
}

TEST_F(ImageTest, ResourceAndLayerWithEqualIdsAreBothDecoded) {
    ImageCache::CacheHandle handle;
    {
        const Testing::DecodeGate gate;
        SetStream(Encoded(40));
        Draw();
        // A decode is known by the id of its ImageResource, and not by either of these ids.
        handle = AddToCache(static_cast<int>(image_.GetId()), component_, Encoded(40));
        component_.Layout(40, 40);
    }
    RunUntilIdle();
    EXPECT_TRUE(DrawsPixels({{10, 10, RED}}));
    EXPECT_TRUE(handle.data->IsReady());
}

}  // namespace
}  // namespace KIVO::QOR
