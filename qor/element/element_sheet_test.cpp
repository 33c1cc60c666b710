/*
 * Draws samples of many element kinds in both layout directions and compares the pixels. The Add
 * functions build configured elements and list each sample with how its right-to-left picture
 * should relate to the left-to-right one. The test then takes a snapshot per direction, checks
 * that the first one differs enough from an empty frame and that the second one is the same
 * picture or its mirror image, and copies both into one sheet. The fixture owns the elements and
 * their parts, so the plain pointers between them stay valid until the test ends.
 */
#include <algorithm>
#include <cstdio>
#include <fstream>

#include "gtest/gtest.h"
#include "qor/element/animated_state_element.h"
#include "qor/element/crop_element.h"
#include "qor/element/flex_element.h"
#include "qor/element/focus_element.h"
#include "qor/element/image_animation_element.h"
#include "qor/element/inlaid_element.h"
#include "qor/element/layer_element.h"
#include "qor/element/vector_element_utils.h"
#include "testing/element_fixture.h"

namespace KIVO::QOR {
namespace {

using S = ShapeElement;

constexpr SkColor ORANGE = 0xFFF08A24;
constexpr SkColor TEAL = 0xFF1FA8A0;

/// Draws a sample of every kind of element.
class ElementSheet : public ElementFixture {
protected:
    /// What a sample looks like in a right-to-left layout: the same, or its mirror image.
    enum Rtl { SAME, MIRRORED };
    // Refers to an element in elements_ and to a string literal; it owns neither.
    struct Sample {
        const char* name;
        Element* element;
        Rtl rtl;
    };

    // Creates an element that the fixture owns but does not list as a sample, which suits parts of
    // other elements. The reference stays valid when elements_ grows, because the vector moves
    // only the owning pointers.
    template <typename Kind, typename... Arguments>
    Kind& New(Arguments... arguments) {
        return static_cast<Kind&>(*elements_.emplace_back(std::make_unique<Kind>(arguments...)));
    }

    // Returns the concrete type, so that callers can go on with setters that Element lacks. A
    // sample may be listed before it is configured, since nothing is drawn until all of them have
    // been added.
    template <typename Kind>
    Kind& Add(const char* name, Rtl rtl, Kind& element) {
        samples_.push_back({name, &element, rtl});
        return element;
    }

    S& Shape(int shape, const S::ColorList& colors = {Rgb(TEAL)}) {
        S& element = New<S>();
        element.SetShape(shape);
        element.SetColors(colors);
        return element;
    }

    /// Returns a picture whose quarters have four different colours.
    PixelMapElement& Picture() { return New<PixelMapElement>(Quarters(24).Get()); }

    void AddShapes() {
        const S::ColorList gradient{Rgb(ORANGE), Rgb(WHITE), Rgb(TEAL)};
        S& rounded = Add("rectangle", SAME, Shape(S::RECTANGLE));
        rounded.SetCornerRadius(16);
        rounded.SetStroke(6, Rgb(ORANGE));
        // No two of the four pairs are alike, so corners that fail to swap sides show up in the
        // comparison.
        constexpr float RADII[] = {50, 50, 8, 8, 0, 0, 20, 40};
        Add("relative corners", MIRRORED, Shape(S::RECTANGLE))
            .SetCornerRadii(RADII, std::size(RADII), /*relative=*/true);
        Add("linear", MIRRORED, Shape(S::RECTANGLE, gradient))
            .SetGradientOrientation(S::TOP_START_TO_BOTTOM_END);
        Add("radial oval", SAME, Shape(S::OVAL, gradient)).SetShaderType(S::RADIAL_GRADIENT);
        Add("sweep ring", SAME, Shape(S::RING, gradient)).SetShaderType(S::SWEEP_GRADIENT);

        S& line = Add("dashed line", SAME, Shape(S::LINE));
        line.SetStroke(8, Rgb(ORANGE));
        line.SetDashPath({0, {14, 6}});
        // The empty colour list replaces the default teal, so only the stroke is visible. The arc
        // runs from 135 to 135 + 270 = 405 degrees, which is 45, and leaves a gap of 90 degrees
        // centred at the bottom.
        S& arc = Add("arc", SAME, Shape(S::ARC, {}));
        arc.SetArcData({.startAngle = 135, .sweepAngle = 270, .useCenter = false});
        arc.SetStroke(14, gradient);
        arc.SetStrokeCap(SkPaint::kRound_Cap);
        arc.SetStrokeCapEnabled(true);
        S& sector = Add("sector", SAME, Shape(S::ARC));
        // The gap from 330 to 30 degrees lies on one side only. A sector that was wrongly mirrored
        // would therefore fail the comparison for SAME.
        sector.SetArcData({.startAngle = 30, .sweepAngle = 300, .useCenter = true});
        sector.SetSectorEnabled(true);
        // This path is destroyed when the function returns, before anything is drawn, so the
        // element must not depend on it later.
        const std::unique_ptr<QORPath> triangle(QORPath::CreateQORPath());
        triangle->AddPoly({{10, 90}, {40, 10}, {90, 70}}, /*close=*/true);
        Add("path", SAME, Shape(S::PATH)).SetPath(triangle);

        FocusElement& focus = Add("focus", SAME, New<FocusElement>());
        focus.SetCornerRadii(std::vector<float>(8, 20));
        focus.SetBoundaryAlpha(60);
        focus.SetFadeInAlpha(255);
        focus.SetRotation(30);
    }

    void AddPictures() {
        Add("stretched", MIRRORED, Picture()).SetAutoMirror(true);
        // RIGHT is a fixed side, unlike START and END, so the picture stays in place when the
        // direction changes.
        Add("placed", SAME, Picture()).SetAlignment(GRAVITY_RIGHT | GRAVITY_BOTTOM);
        PixelMapElement& tiled = Add("tiled", MIRRORED, Picture());
        constexpr int REPEAT = 1;  // SkTileMode::kRepeat
        tiled.SetTileMode(REPEAT, REPEAT);
        tiled.SetAutoMirror(true);
        // The first 8 numbers are a LatticeHeader for two x and two y values. These values follow:
        // the columns from 14 to 20 and the rows from 4 to 8 stretch.
        const int32_t lattice[] = {0x00020200, 0, 0, 0, 0, 0, 0, 0, 14, 20, 4, 8};
        // The element takes the lattice as bytes: 12 numbers of 4 bytes give a size of 48.
        Add("lattice", MIRRORED,
            New<FlexElement>(Quarters(24).Get(), reinterpret_cast<const int8_t*>(lattice),
                             sizeof(lattice)))
            .SetAutoMirror(true);

        VectorElement& vector = Add("vector", MIRRORED, New<VectorElement>());
        vector.SetElementSize(24, 24, 24, 24);
        vector.SetAutoMirror(true);
        // The tip is at x = 22 in a space 24 wide, so the arrow clearly differs from its mirror
        // image.
        const std::string arrow =
            "M22 10l-8-7v4C6 7 2 12 2 21c3-6 6-8 12-8v4z M4 5a2 2 0 1 1 0 .1z";
        VectorElement::Path::Data data;
        VectorElementUtils::GetPathDataFromString(data, arrow, arrow.size());
        VectorElement::FullPath* path = vector.GetFullPath(nullptr);
        path->SetData(data);
        path->SetProperty({.strokeColor = WHITE, .fillColor = ORANGE, .strokeWidth = 1});
        path->UpdatePath();
    }

    // The parts come from Shape, Picture or New without Add. They are drawn only through their
    // holder, while elements_ keeps them alive.
    void AddHolders() {
        Add("wrapper", SAME, New<ElementWrapper>()).SetElement(&Picture());
        CropElement& crop = Add("crop", MIRRORED, New<CropElement>());
        crop.SetElement(&Shape(S::OVAL));
        // The start side changes with the direction, so the oval is cut on the opposite side. The
        // rank below shows 7000 / 10000 = 70% of it.
        crop.SetAlignment(GRAVITY_START);
        crop.SetRank(7000);  // of 10000
        InlaidElement& inlaid = Add("inlay", MIRRORED, New<InlaidElement>());
        inlaid.SetElement(&Picture());
        // The four values all differ, so sides that are swapped wrongly, or not at all, become
        // visible.
        inlaid.SetInlay(40, 10, 5, 30);
        inlaid.SetAutoMirror(true);

        LayerElement& stack = Add("stack", MIRRORED, New<LayerElement>());
        // The calls below address these parts by their position here: 1 is the white oval and 2
        // the orange rectangle.
        stack.AddElements({&Shape(S::RECTANGLE), &Shape(S::OVAL, {Rgb(WHITE)}),
                           &Shape(S::RECTANGLE, {Rgb(ORANGE)})});
        stack.SetElementInlayRtl(1, 8, 8, 32, 32);
        stack.SetElementSize(2, 40, 20);
        stack.SetElementAlignment(2, GRAVITY_END | GRAVITY_BOTTOM);

        S& tinted = Shape(S::RING);
        UIStateColor tint;
        tint.AddState({}, static_cast<int>(ORANGE));
        tinted.SetStateColor(tint);
        // Setting the colours does not tint the ring yet; the tint is chosen when the state is
        // updated.
        tinted.UpdateState(0);
        StateElement& state = Add("state", SAME, New<StateElement>());
        state.AddState({STATE_PRESSED, 0}, &Picture());
        state.AddState({}, &tinted);

        ElementContainer& container = Add("container", SAME, New<ElementContainer>());
        container.GetSharedProps()->AddChild(&Shape(S::OVAL, {Rgb(ORANGE)}));
        container.SelectElement(0);
        Add("frames", SAME, New<FrameAnimationElement>()).AddFrame(&Shape(S::RING), 100);
        Add("images", SAME, New<ImageAnimationElement>()).AddFrame(&Picture(), 100);
        FrameAnimationElement& transition = New<FrameAnimationElement>();
        transition.AddFrame(&Shape(S::OVAL, {Rgb(WHITE)}), 100);
        Add("transition", SAME, New<AnimatedStateElement>())
            .AddStateTransition({}, {}, &transition);
    }

    /// Draws a frame with the element, and returns its pixels.
    SkBitmap Snapshot(Element& element, int direction) {
        Show(element, direction);
        Draw();
        SkBitmap bitmap;
        bitmap.allocN32Pixels(SIZE, SIZE);
        // The bitmap has no padding between its rows, so a single run of pixels fills it.
        std::ranges::copy(received.last.pixels, bitmap.getAddr32(0, 0));
        return bitmap;
    }

    /// Returns how many pixels of two pictures clearly differ. Small differences, as at smooth
    /// edges, do not count. With `mirrored`, compares `a` with the mirror image of `b`.
    static int CountDifferences(const SkBitmap& a, const SkBitmap& b, bool mirrored) {
        int count = 0;
        for (int y = 0; y < SIZE; ++y) {
            for (int x = 0; x < SIZE; ++x) {
                const SkColor4f p = SkColor4f::FromColor(a.getColor(x, y));
                // Pairs column 0 with column SIZE - 1 and so on, which reverses each row.
                const SkColor4f q =
                    SkColor4f::FromColor(b.getColor(mirrored ? SIZE - 1 - x : x, y));
                // Adds the differences of the three colour channels, each from 0 to 1. A
                // difference of 0.1 in each gives 0.3 and does not count; ORANGE against TEAL
                // gives about 1.4 and does. The comparison is evaluated before the addition to the
                // count, so a pixel adds 1 or 0.
                count +=
                    std::abs(p.fR - q.fR) + std::abs(p.fG - q.fG) + std::abs(p.fB - q.fB) > 0.5f;
            }
        }
        return count;
    }

    // Owns the samples as well as parts that are not samples themselves.
    std::vector<std::unique_ptr<Element>> elements_;
    std::vector<Sample> samples_;
};

/// Also writes element_sheet.png, for a person to look at: each sample left to right, and below it
/// right to left.
TEST_F(ElementSheet, EveryKindDrawsInBothDirections) {
    AddShapes();
    AddPictures();
    AddHolders();

    constexpr int COLUMNS = 8;
    constexpr int CELL = SIZE + 10;
    constexpr int ROW = 2 * CELL + 20;
    const int count = static_cast<int>(samples_.size());
    SkBitmap sheet;
    // Rounds the number of rows up: 24 samples in 8 columns need (24 + 7) / 8 = 3, and a 25th
    // would start a fourth row. The division has to come before the multiplication by ROW.
    sheet.allocN32Pixels(COLUMNS * CELL + 10, (count + COLUMNS - 1) / COLUMNS * ROW);
    sheet.eraseColor(SK_ColorDKGRAY);
    // A plain element draws nothing of its own, so its snapshot serves as the background to
    // compare with.
    Element nothing;
    const SkBitmap empty = Snapshot(nothing, LTR);

    for (int i = 0; i < count; ++i) {
        const auto& [name, element, rtl] = samples_[i];
        const SkBitmap leftToRight = Snapshot(*element, LTR);
        const SkBitmap rightToLeft = Snapshot(*element, RTL);
        // Without this check, a sample that draws nothing would pass the next one, as two empty
        // pictures are equal in either direction.
        EXPECT_GT(CountDifferences(leftToRight, empty, /*mirrored=*/false), 400)
            << name << " draws too little";
        EXPECT_EQ(CountDifferences(leftToRight, rightToLeft, rtl == MIRRORED), 0) << name;

        // Sample 9, for example, goes to column 9 % 8 = 1 and row 9 / 8 = 1.
        const int x = 10 + i % COLUMNS * CELL;
        const int y = 10 + i / COLUMNS * ROW;
        sheet.writePixels(leftToRight.pixmap(), x, y);
        sheet.writePixels(rightToLeft.pixmap(), x, y + CELL);
    }

    const std::string path = testing::TempDir() + "element_sheet.png";
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // its path is printed.
    std::ofstream(path, std::ios::binary) << Media::EncodePng(sheet);
    std::printf("The sheet of all elements: %s\n", path.c_str());
}

}  // namespace
}  // namespace KIVO::QOR
