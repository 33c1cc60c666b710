#include "qor/element/element_renderer.h"

#include <chrono>
#include <sstream>

#include "gtest/gtest.h"
#include "qor/element/crop_element.h"
#include "qor/element/flex_element.h"
#include "qor/element/focus_element.h"
#include "qor/element/frame_animation_element.h"
#include "qor/element/inlaid_element.h"
#include "qor/element/layer_element.h"
#include "qor/element/shadow_element.h"
#include "qor/element/state_element.h"
#include "qor/element/vector_element.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/decode_queue.h"
#include "testing/element_fixture.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

// Tile modes: values of SkTileMode.
constexpr int REPEAT = 1;
constexpr int MIRROR = 2;

class RendererTest : public ElementFixture {
protected:
    RendererTest() {
        picture_.SetFilterBitmap(false);  // so that the colours do not mix when it is stretched
    }

    /// Draws a frame. Returns the smallest rectangle that contains all pixels that are not black.
    RectT<int> Covered() {
        Draw();
        RectT<int> all;
        for (int y = 0; y < SIZE; ++y) {
            for (int x = 0; x < SIZE; ++x) {
                if (received.At(x, y) != BLACK) {
                    const RectT<int> pixel(x, y, 1, 1);
                    all = all.IsEmpty() ? pixel : all.JoinRect(pixel);
                }
            }
        }
        return all;
    }

    static RectT<int> Mirrored(const RectT<int>& rect) {
        return {SIZE - rect.Right(), rect.y, rect.width, rect.height};
    }

    /// Has a colour in each quarter: red and green at the top, blue and white at the bottom.
    PixelMapElement picture_{Quarters(20).Get()};
    std::unique_ptr<ShapeElement> red_ = Solid(RED);
    std::unique_ptr<ShapeElement> blue_ = Solid(BLUE);
};

// Pixel maps. -------------------------------------------------------------------------------------

TEST_F(RendererTest, PixelMapFollowsItsAlignment) {
    // Where a picture of 20 x 20 pixels is drawn in a layer of 100 x 100 from left to right, and
    // whether the opposite direction mirrors that.
    const struct {
        uint64_t gravity;
        RectT<int> place;
        bool followsDirection = false;
    } cases[] = {
        {0, {40, 40, 20, 20}},
        {GRAVITY_CENTER, {40, 40, 20, 20}},
        {GRAVITY_FILL, WHOLE},
        {GRAVITY_LEFT | GRAVITY_TOP, {0, 0, 20, 20}},
        {GRAVITY_RIGHT | GRAVITY_VERTICAL_FILL, {80, 0, 20, 100}},
        {GRAVITY_HORIZONTAL_FILL | GRAVITY_BOTTOM, {0, 80, 100, 20}},
        {GRAVITY_HORIZONTAL_CLIP | GRAVITY_VERTICAL_CLIP, {40, 40, 20, 20}},
        {GRAVITY_START | GRAVITY_BOTTOM, {0, 80, 20, 20}, true},
        {GRAVITY_END, {80, 40, 20, 20}, true},
        {GRAVITY_START | GRAVITY_END, {0, 40, 100, 20}},
    };
    for (const auto& [gravity, place, followsDirection] : cases) {
        picture_.SetAlignment(gravity);
        Show(picture_, LTR);
        EXPECT_EQ(Covered(), place) << std::hex << gravity;
        Show(picture_, RTL);
        EXPECT_EQ(Covered(), followsDirection ? Mirrored(place) : place) << std::hex << gravity;
    }
}

TEST_F(RendererTest, ClipGravityShrinksLargePicture) {
    // Each quarter of the picture has 150 pixels. The layer shows 100, unless the picture shrinks.
    PixelMapElement large(Quarters(300).Get());
    large.SetAlignment(GRAVITY_LEFT | GRAVITY_TOP);
    Show(large);
    EXPECT_TRUE(DrawsPixels({{90, 90, RED}}));
    large.SetAlignment(GRAVITY_LEFT | GRAVITY_TOP | GRAVITY_HORIZONTAL_CLIP);
    EXPECT_TRUE(DrawsPixels({{10, 90, RED}, {90, 90, GREEN}}));
    large.SetAlignment(GRAVITY_LEFT | GRAVITY_TOP | GRAVITY_VERTICAL_CLIP);
    EXPECT_TRUE(DrawsPixels({{90, 90, BLUE}}));
}

TEST_F(RendererTest, FitCenterKeepsAspectRatioAndIgnoresTiling) {
    StateElement state;  // the outer element fills the area; the picture in it has to be fitted
    state.AddState({}, &picture_);
    picture_.SetTileMode(REPEAT, REPEAT);
    const auto renderer = state.CreateElementRenderPlugin();
    renderer->scaleMode = ScaleModeCalculater::FIT_CENTER;
    state.UpdateState(0);
    for (const auto& [size, place] : {std::pair(SizeT<int>{100, 50}, RectT<int>(25, 0, 50, 50)),
                                      std::pair(SizeT<int>{40, 100}, RectT<int>(0, 30, 40, 40))}) {
        Testing::Raster raster(SIZE, SIZE);
        CanvasHolder canvas(&raster.GetCanvas());
        renderer->DrawElement(canvas, &state, size.width, size.height);

        // The whole picture lies in `place`, from its red corner to the white one.
        EXPECT_EQ(raster.At(place.x, place.y), RED);
        EXPECT_EQ(raster.At(place.Right() - 1, place.Bottom() - 1), WHITE);
        EXPECT_EQ(raster.At(place.Right(), place.y), SK_ColorTRANSPARENT);
        EXPECT_EQ(raster.At(place.x, place.Bottom()), SK_ColorTRANSPARENT);
    }
}

TEST_F(RendererTest, OnlyAutoMirroredPixelMapIsMirrored) {
    Show(picture_, RTL);
    EXPECT_TRUE(DrawsPixels({{10, 10, RED}, {90, 10, GREEN}}));

    picture_.SetAutoMirror(true);
    EXPECT_TRUE(DrawsPixels({{10, 10, GREEN}, {90, 10, RED}}));

    Show(picture_, LTR);
    EXPECT_TRUE(DrawsPixels({{10, 10, RED}, {90, 10, GREEN}}));
}

TEST_F(RendererTest, MirroredPictureStaysInItsBounds) {
    const int32_t lattice[8] = {};  // a header without divisions
    FlexElement flex(Quarters(20).Get(), reinterpret_cast<const int8_t*>(lattice), sizeof(lattice));
    PixelMapElement tiles(Quarters(20).Get());
    tiles.SetTileMode(REPEAT, REPEAT);
    picture_.SetAlignment(GRAVITY_START | GRAVITY_TOP);
    layer_.SetScaleMode(ScaleModeCalculater::FIT_START);  // draws elements in their own bounds
    for (PixelMapElement* element : {&picture_, &tiles, static_cast<PixelMapElement*>(&flex)}) {
        SCOPED_TRACE(element->GetType());
        element->SetFilterBitmap(false);
        element->SetAutoMirror(true);
        element->SetBounds({80, 0, 20, 20});
        Show(*element, RTL);
        EXPECT_EQ(Covered(), RectT<int>(80, 0, 20, 20));
        EXPECT_EQ(received.At(82, 2), GREEN);
        EXPECT_EQ(received.At(97, 2), RED);
    }
}

TEST_F(RendererTest, ScaledWidthHasNoEffectWithoutScaledHeight) {
    picture_.SetScaledWidth(50);
    picture_.SetAlignment(GRAVITY_CENTER);
    Show(picture_);
    EXPECT_EQ(Covered(), RectT<int>(40, 40, 20, 20));
}

TEST_F(RendererTest, AlignmentUsesScaledSize) {
    // Where the picture is drawn with a scaled size of 50 x 30.
    const struct {
        uint64_t gravity;
        RectT<int> place;
    } cases[] = {
        {GRAVITY_CENTER, {25, 35, 50, 30}},
        {GRAVITY_RIGHT | GRAVITY_BOTTOM, {50, 70, 50, 30}},
        {GRAVITY_FILL, {0, 0, 50, 30}},
    };
    picture_.SetScaledWidth(50);
    picture_.SetScaledHeight(30);
    Show(picture_);
    for (const auto& [gravity, place] : cases) {
        picture_.SetAlignment(gravity);
        picture_.Invalidate();
        EXPECT_EQ(Covered(), place) << gravity;
    }

    layer_.SetScaleMode(ScaleModeCalculater::FIT_CENTER);
    EXPECT_EQ(Covered(), RectT<int>(25, 35, 50, 30));
}

TEST_F(RendererTest, TilesRepeatMirrorOrClampOnEachAxis) {
    // The second tile of a row begins at x = 20.
    Show(picture_);
    picture_.SetHorizontalTileMode(REPEAT);
    // Below its first row of tiles, the picture only stretches its last line.
    EXPECT_TRUE(DrawsPixels({{20, 0, RED}, {39, 0, GREEN}, {25, 25, BLUE}, {95, 99, WHITE}}));

    picture_.SetTileMode(MIRROR, REPEAT);
    EXPECT_TRUE(DrawsPixels({{20, 0, GREEN}, {39, 0, RED}, {5, 25, RED}}));

    // In a right-to-left layout, the first tile is on the right.
    picture_.SetAutoMirror(true);
    Show(picture_, RTL);
    EXPECT_TRUE(DrawsPixels({{99, 0, RED}, {79, 0, GREEN}, {60, 0, RED}}));
}

TEST_F(RendererTest, ScaledTilesUseFilterOfPicture) {
    picture_.SetTileMode(REPEAT, REPEAT);
    picture_.SetScaledWidth(80);
    picture_.SetScaledHeight(40);
    Show(picture_);
    // Each quarter of a tile is 40 x 20 pixels now.
    EXPECT_TRUE(DrawsPixels({{39, 10, RED}, {40, 10, GREEN}, {90, 30, BLUE}, {90, 50, RED}}));

    picture_.SetFilterBitmap(true);
    EXPECT_TRUE(DrawsPixels({{39, 10, 0xFF9F6000}}, /*tolerance=*/8));  // a mix of red and green
}

TEST_F(RendererTest, EncodedPictureIsDecodedWhenFirstDrawn) {
    auto stream = std::make_unique<std::stringstream>(Media::EncodePng(Media::Quarters(20)));
    PixelMapElement lazy(std::move(stream), /*decodeNow=*/false);
    Show(lazy);
    EXPECT_TRUE(DrawsPixels({{10, 10, BLACK}}));  // drawing it only requests the decoding

    RunTasks();  // queues the picture for the decoding thread
    Testing::FinishDecoding();
    RunTasks();  // gives the pixels to the element
    EXPECT_TRUE(IsFrameRequested());
    EXPECT_TRUE(DrawsPixels({{10, 10, RED}, {90, 90, WHITE}}));
}

TEST_F(RendererTest, LatticeStretchesOnlyItsDivisions) {
    // The first 8 numbers are a LatticeHeader for two x and two y values, which follow: the columns
    // and rows from 12 to 18 stretch. They lie outside the red quarter, which keeps its size.
    const int32_t lattice[] = {0x00020200, 0, 0, 0, 0, 0, 0, 0, 12, 18, 12, 18};
    FlexElement flex(Quarters(20).Get(), reinterpret_cast<const int8_t*>(lattice), sizeof(lattice));
    Show(flex, RTL);
    EXPECT_TRUE(
        DrawsPixels({{9, 9, RED}, {10, 9, GREEN}, {99, 9, GREEN}, {9, 99, BLUE}, {50, 50, WHITE}}));

    flex.SetAutoMirror(true);
    flex.SetAlpha(128);
    EXPECT_TRUE(DrawsPixels({{90, 9, 0xFF800000}, {89, 9, 0xFF008000}}, /*tolerance=*/1));
}

// Tints and states. -------------------------------------------------------------------------------

TEST_F(RendererTest, StateTintReplacesColorMatrix) {
    constexpr float RED_TO_GREEN[] = {0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0};
    FlexElement flex(Quarters(20).Get());
    VectorElement vector;
    vector.SetElementSize(1, 1, 1, 1);
    VectorElement::FullPath* path = vector.GetFullPath(nullptr);
    path->SetData({{'M'}, {0, 0, 1, 0, 0, 1}, {6}});  // the upper left half
    path->SetProperty({.fillColor = RED});
    path->UpdatePath();
    FocusElement focus;
    focus.SetBoundaryAlpha(255);
    UIStateColor tint;
    tint.AddState({STATE_PRESSED, 0}, static_cast<int>(BLUE));

    for (Element* element :
         std::initializer_list<Element*>{red_.get(), &picture_, &flex, &vector, &focus}) {
        SCOPED_TRACE(element->GetType());
        element->SetColorFilter(RED_TO_GREEN);
        element->SetStateColor(tint);
        Show(*element);
        EXPECT_TRUE(DrawsPixels({{2, 2, GREEN}}));
        root_.UpdateElementState(STATE_PRESSED);
        EXPECT_TRUE(DrawsPixels({{2, 2, BLUE}}));
        root_.UpdateElementState(0);
        EXPECT_TRUE(DrawsPixels({{2, 2, GREEN}}));
    }
}

TEST_F(RendererTest, StateElementDrawsChildOfCurrentState) {
    ElementContainer container;
    container.GetSharedProps()->AddChild(blue_.get());
    container.SelectElement(0);
    StateElement state;
    state.AddState({STATE_PRESSED, 0}, red_.get());
    state.AddState({STATE_FOCUSED, 0}, &container);
    layer_.SetElement(&state, STATE_PRESSED, LTR);
    EXPECT_TRUE(DrawsPixels({{50, 50, RED}}));
    root_.UpdateElementState(STATE_FOCUSED);
    EXPECT_TRUE(DrawsPixels({{50, 50, BLUE}}));

    layer_.SetElement(nullptr, /*state=*/0, LTR);
    layer_.SetElement(&state, ~0u, LTR);  // negative as an int, so it counts as state 0
    EXPECT_TRUE(DrawsPixels({{50, 50, BLACK}}));
}

// Containers. -------------------------------------------------------------------------------------

TEST_F(RendererTest, CrossFadeMirrorsEachPictureOnce) {
    PixelMapElement exiting(Quarters(20).Get());
    ElementContainer container;
    container.SetAutoMirror(true);
    container.GetSharedProps()->AddChild(&exiting);
    container.GetSharedProps()->AddChild(&picture_);
    Show(container, RTL);
    container.SelectElement(0);
    container.GetSharedProps()->exitFadeDuration = 32;  // two frames
    container.SelectElement(1);
    // Both pictures look alike, so the one that fades out does not change any pixel.
    EXPECT_TRUE(DrawsPixels({{10, 10, GREEN}, {90, 10, RED}}, /*tolerance=*/1));
    EXPECT_EQ(container.GetExitingElement(), &exiting);
}

TEST_F(RendererTest, ExitingChildFadesOutsideClipOfCurrentChild) {
    const std::unique_ptr<QORPath> all(QORPath::CreateQORPath());
    all->AddRect(WHOLE.ToRect(), QORPath::Direction::CLOCKWISE);
    blue_->SetShape(ShapeElement::PATH);
    blue_->SetPath(all);
    blue_->SetPathClip({0, 0, 50, SIZE}, PlatformCanvas::INTERSECT);
    ElementContainer container;
    container.GetSharedProps()->AddChild(red_.get());
    container.GetSharedProps()->AddChild(blue_.get());
    Show(container);
    container.SelectElement(0);
    container.GetSharedProps()->exitFadeDuration = 32;  // two frames
    container.SelectElement(1);
    // Red is half faded: over blue on the left, and over black where blue is clipped.
    EXPECT_TRUE(DrawsPixels({{20, 50, 0xFF7F0080}, {70, 50, 0xFF7F0000}}, /*tolerance=*/1));
    // The next frame, which DrawsPixels draws, ends the fade.
    EXPECT_TRUE(DrawsPixels({{20, 50, BLUE}, {70, 50, BLACK}}));
}

TEST_F(RendererTest, FrameAnimationShowsFrameOfEachTick) {
    FrameAnimationElement animation;
    animation.AddFrame(red_.get(), 32);
    animation.AddFrame(blue_.get(), 16);
    Show(animation);
    animation.Start();
    Tick(0ms);
    // Red lasts for two frames, and blue for one. Tick has drawn the first red frame, and each
    // DrawsPixels draws the next frame.
    for (const SkColor color : {RED, BLUE, RED, RED, BLUE}) {
        EXPECT_TRUE(DrawsPixels({{50, 50, color}}));
    }
}

// Wrappers. ---------------------------------------------------------------------------------------

TEST_F(RendererTest, NestedWrappersDrawInnermostElement) {
    ElementWrapper inner(&picture_);
    ElementWrapper outer(&inner);
    Show(outer);
    EXPECT_TRUE(DrawsPixels({{10, 10, RED}, {90, 90, WHITE}}));
}

TEST_F(RendererTest, ElementsWithoutContentDrawNothing) {
    Element plain;
    ElementWrapper wrapper;
    CropElement crop;
    crop.SetRank(Element::MAX_RANK);
    InlaidElement inlaid;
    ShadowElement shadow(nullptr);
    PixelMapElement noPicture(nullptr);
    FlexElement noFlex(nullptr);
    LayerElement stack;
    ElementContainer container;
    for (Element* element : std::initializer_list<Element*>{
             &plain, &wrapper, &crop, &inlaid, &shadow, &noPicture, &noFlex, &stack, &container}) {
        Show(*element);
        EXPECT_EQ(Covered(), RectT<int>()) << element->GetType();
    }
}

TEST_F(RendererTest, CropElementShowsPartGivenByRank) {
    // The rank is the part that is shown, in 10000ths. A part of a pixel counts as a whole one.
    const struct {
        int rank;
        CropElement::Orientation orientation;
        uint64_t gravity;
        int direction;
        RectT<int> shown;
    } cases[] = {
        {0, CropElement::HORIZONTAL, GRAVITY_LEFT, LTR, {}},
        {10000, CropElement::BOTH, GRAVITY_LEFT, LTR, WHOLE},
        {2501, CropElement::HORIZONTAL, GRAVITY_LEFT, RTL, {0, 0, 26, 100}},
        {2500, CropElement::HORIZONTAL, GRAVITY_START, RTL, {75, 0, 25, 100}},
        {3000, CropElement::VERTICAL, GRAVITY_BOTTOM, LTR, {0, 70, 100, 30}},
        {4000, CropElement::BOTH, GRAVITY_CENTER, LTR, {30, 30, 40, 40}},
    };
    CropElement crop;
    crop.SetElement(&picture_);
    for (const auto& [rank, orientation, gravity, direction, shown] : cases) {
        crop.SetRank(rank);
        crop.SetCropOrientation(orientation);
        crop.SetAlignment(gravity);
        Show(crop, direction);
        EXPECT_EQ(Covered(), shown) << rank;
    }
    EXPECT_TRUE(DrawsPixels({{49, 49, RED}, {50, 50, WHITE}}));
}

TEST_F(RendererTest, InlayIsMirroredAndMayHideElement) {
    InlaidElement inlaid;
    inlaid.SetElement(red_.get());
    // The pixels and the shares of a side add up.
    inlaid.SetInlay(10, 5, 20, 0);
    inlaid.SetInlay(0.0f, 0.0f, 0.1f, 0.25f);
    const RectT<int> place(10, 5, 60, 70);
    Show(inlaid, RTL);
    EXPECT_EQ(Covered(), place);

    inlaid.SetAutoMirror(true);
    Show(inlaid, RTL);
    EXPECT_EQ(Covered(), Mirrored(place));

    inlaid.SetInlay(60, 0, 60, 0);  // leaves nothing of 100 pixels
    EXPECT_EQ(Covered(), RectT<int>());
}

// Stacks. -----------------------------------------------------------------------------------------

TEST_F(RendererTest, StackedElementsFillTheirPlaces) {
    LayerElement inner;
    inner.AddElement(red_.get());
    LayerElement stack;
    stack.AddElements({&inner, &picture_, blue_.get()});
    stack.SetElementInlay(1, 20, 20, 20, 20);
    stack.SetElementSize(2, 10, 10);
    stack.SetElementAlignment(2, GRAVITY_END | GRAVITY_BOTTOM);
    // These two fill their places in the stack, whatever their own alignment and bounds are.
    picture_.SetAlignment(GRAVITY_CENTER);
    blue_->SetBounds({1, 1, 2, 2});
    // Red fills the stack, and the picture lies 20 pixels inside. A blue square of 10 x 10 pixels
    // is in the lower corner at the end.
    Show(stack);
    EXPECT_TRUE(DrawsPixels(
        {{19, 70, RED}, {20, 70, BLUE}, {79, 79, WHITE}, {89, 95, RED}, {90, 90, BLUE}}));
    Show(stack, RTL);
    EXPECT_TRUE(DrawsPixels(
        {{19, 70, RED}, {20, 70, BLUE}, {79, 79, WHITE}, {10, 95, RED}, {9, 90, BLUE}}));
}

TEST_F(RendererTest, RightToLeftStackIsMirrorImage) {
    // On a red ground of 20 x 40 lie a green square, 4 pixels from the start, and a blue bar from
    // side to side.
    const auto green = Solid(GREEN);
    LayerElement stack;
    stack.AddElements({red_.get(), green.get(), blue_.get()});
    stack.SetElementSize(0, 20, 40);
    stack.SetElementSize(1, 10, 10);
    stack.SetElementInlayRtl(1, /*start=*/4, /*top=*/2, /*end=*/0, /*bottom=*/0);
    stack.SetElementSize(2, 4, 4);
    stack.SetElementInlayRtl(2, /*start=*/6, /*top=*/30, /*end=*/0, /*bottom=*/0);
    stack.SetElementAlignment(2, GRAVITY_HORIZONTAL_FILL);
    for (const int mode : {ScaleModeCalculater::NONE, ScaleModeCalculater::FIT_CENTER}) {
        const auto renderer = stack.CreateElementRenderPlugin();
        renderer->scaleMode = mode;
        Testing::Raster rasters[] = {{SIZE, 80}, {SIZE, 80}};
        for (const int direction : {LTR, RTL}) {
            stack.SetLayoutDirection(direction);
            CanvasHolder canvas(&rasters[direction].GetCanvas());
            renderer->DrawElement(canvas, &stack, SIZE, 80);
        }
        // Scaled, the stack of 20 x 40 becomes 40 x 80 and begins at x = 30.
        const int greenLeft = mode == ScaleModeCalculater::NONE ? 4 : 30 + 2 * 4;
        EXPECT_EQ(rasters[LTR].At(greenLeft, 5), GREEN);
        EXPECT_EQ(rasters[LTR].At(greenLeft - 1, 5), RED);
        for (int i = 0; i < SIZE * 80; ++i) {
            const int x = i % SIZE;
            const int y = i / SIZE;
            ASSERT_EQ(rasters[LTR].At(x, y), rasters[RTL].At(SIZE - 1 - x, y)) << x << " " << y;
        }
    }
}

// Changes deep inside. ----------------------------------------------------------------------------

TEST_F(RendererTest, ChangedPartRepaintsOnlyLayersWithItsElement) {
    StateElement state;
    state.AddState({}, red_.get());
    InlaidElement inlaid;
    inlaid.SetElement(&state);
    LayerElement stack;
    stack.AddElement(&inlaid);
    UIElementLayer layers[3];
    AddOnTop(layers[0], {0, 0, 10, 10});
    AddOnTop(layers[1], {0, 20, 20, 20});
    AddOnTop(layers[2], {50, 50, 10, 10});
    layers[0].SetElement(&stack, /*state=*/0, LTR);
    layers[1].SetElement(&stack, /*state=*/0, LTR);
    layers[2].SetElement(blue_.get(), /*state=*/0, LTR);
    Draw();
    // The two layers give the element two sizes. That must not lead to new frames without end.
    EXPECT_EQ(Draw(), RectT<int>());

    for (const SkColor color : {GREEN, WHITE}) {
        red_->SetColor(Rgb(color));
        EXPECT_EQ(Draw(), RectT<int>(0, 0, 20, 40));
        EXPECT_TRUE(DrawsPixels({{9, 9, color}, {19, 39, color}, {55, 55, BLUE}}));
    }

    red_.reset();
    EXPECT_TRUE(DrawsPixels({{9, 9, BLACK}, {19, 39, BLACK}}));
}

}  // namespace
}  // namespace KIVO::QOR
