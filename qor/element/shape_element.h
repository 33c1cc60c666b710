#pragma once

#include <array>
#include <memory>
#include <vector>

#include "include/core/SkPaint.h"
#include "qor/element/element.h"
#include "qor/element/shared_props_slot.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"
#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/geometry/qor_point.h"
#include "qorcoreui_adapter/paint/qor_path.h"

namespace KIVO::QOR {

/// A dash pattern: lengths of lines and gaps in turn. Only an even number of them, up to 20,
/// dashes.
struct QORDashPath {
    float phase = 0;
    std::vector<float> intervals;
};

/// A geometric shape, filled and stroked with colours or gradients. At first it is a transparent
/// rectangle without a stroke. Setters invalidate the element unless they say otherwise; other
/// elements that share its properties show the change when they are next drawn.
class ShapeElement : public ElementWithPlugin {
    QOR_TYPE(ShapeElement, ElementWithPlugin)

public:
    enum Shape : int { RECTANGLE = 0, OVAL = 1, LINE = 2, ARC = 3, PATH = 4, RING = 5 };
    /// Any other value counts as linear.
    enum Shader : int { LINEAR_GRADIENT = 0, RADIAL_GRADIENT = 1, SWEEP_GRADIENT = 2 };
    /// Any other value counts as pixels. The fraction is one of the shape's shorter side.
    enum RadiusType : int { RADIUS_PIXELS = 0, RADIUS_FRACTION = 1 };
    /// From where to where a linear gradient runs. Any other value counts as the first.
    enum Orientation : int {
        TOP_TO_BOTTOM = 0,
        TOP_RIGHT_TO_BOTTOM_LEFT = 1,
        RIGHT_TO_LEFT = 2,
        BOTTOM_RIGHT_TO_TOP_LEFT = 3,
        BOTTOM_TO_TOP = 4,
        BOTTOM_LEFT_TO_TOP_RIGHT = 5,
        LEFT_TO_RIGHT = 6,
        TOP_LEFT_TO_BOTTOM_RIGHT = 7,
        TOP_START_TO_BOTTOM_END = 8,
        START_TO_END = 9,
        BOTTOM_START_TO_TOP_END = 10,
        BOTTOM_END_TO_TOP_START = 11,
        END_TO_START = 12,
        TOP_END_TO_BOTTOM_START = 13,
    };

    static constexpr int CORNER_RADII_COUNT = 8;
    /// x and y of each corner, clockwise from the upper left.
    using CornerRadii = std::array<float, CORNER_RADII_COUNT>;
    using ColorList = std::vector<Colors::RgbColor>;

    /// What the inside, or the stroke, is coloured with: one colour, or a gradient of several.
    struct Coloring {
        ColorList colors{Colors::RgbColor(0)};  // never empty
        Shader shader = LINEAR_GRADIENT;
        Orientation orientation = TOP_TO_BOTTOM;
        std::vector<float> stops{0, 1};  // count only when there is one for each colour
        QORPoint center{0.5f, 0.5f};     // fractions of the width and the height
        float radius = 0.5f;
        RadiusType radiusType = RADIUS_FRACTION;
    };

    class ShapeElementSharedProps : public SharedProps {
    public:
        /// All but the auto-mirror flag.
        void CopyFrom(const ShapeElementSharedProps& other) { values_ = other.values_; }

    private:
        friend class ShapeElement;

        struct Values {
            int shape = RECTANGLE;
            SizeT<int> size{-1, -1};
            RectT<int> padding;
            bool paddingRelative = false;
            float cornerRadius = 0;
            CornerRadii cornerRadii{};
            bool cornerRadiiRelative = false;
            QORArc arc;
            bool sectorEnabled = false;
            float ringRadiusProportion = 3;
            int ringRadius = 0;
            float ringThicknessProportion = 9;
            int ringThickness = 0;
            Coloring fill;
            Coloring stroke;
            int strokeWidth = 0;
            QORDashPath dashPath;
            SkPaint::Cap strokeCap = SkPaint::kButt_Cap;
            bool strokeCapEnabled = false;
        } values_;
    };

    int GetType() const override { return TYPE_SHAPE; }
    SharedProps* GetElementProps() const override { return props_.Get(); }
    /// Uses `props`, a copy of them, or for null fresh ones, and returns those now in use. What is
    /// made here belongs to the caller.
    ShapeElementSharedProps* SetSharedProps(ShapeElementSharedProps* props, bool copy);

    // Geometry. -----------------------------------------------------------------------------------

    /// An unknown shape is logged and refused.
    void SetShape(int shape);
    int GetShape() const { return Values().shape; }
    /// The optimal size; -1 for none.
    void SetShapeSize(int width, int height);
    int GetOptimalWidth() const override { return Values().size.width; }
    int GetOptimalHeight() const override { return Values().size.height; }
    // The paddings do not invalidate.
    void SetPadding(int left, int top, int right, int bottom);
    void SetPaddingRtl(int start, int top, int end, int bottom);
    bool GetPadding(RectT<int>& padding) const override;
    bool IsPaddingRelative() const { return Values().paddingRelative; }
    /// Lines, arcs and rings leave the outline's shape as it is.
    void GetOutLine(UIOutLine& outline) const override;

    // Rectangles. ---------------------------------------------------------------------------------

    /// Counts while all eight radii are 0. A negative one is logged and refused.
    void SetCornerRadius(float radius);
    float GetCornerRadius() const { return Values().cornerRadius; }
    /// Anything but 8 values is logged and refused. Relative radii begin at the upper start.
    void SetCornerRadii(const float* radii, int count, bool relative);
    const CornerRadii& GetCornerRadii() const { return Values().cornerRadii; }
    bool IsCornerRadiiRelative() const { return Values().cornerRadiiRelative; }
    /// From the upper left, in the element's layout direction.
    CornerRadii GetCornerRadiiResolved() const;
    /// Whether one of the eight is not 0.
    bool HasCornerRadii() const;

    // Arcs and rings. -----------------------------------------------------------------------------

    /// Invalidates only an arc.
    void SetArcData(const QORArc& arc);
    const QORArc& GetArcData() const { return Values().arc; }
    /// Whether an arc is filled too.
    void SetSectorEnabled(bool enabled);
    bool IsSectorEnabled() const { return Values().sectorEnabled; }
    /// The radius of the hole, in pixels. Below 1 it is the element's shorter side divided by the
    /// proportion.
    void SetRingRadius(int radius);
    int GetRingRadius() const { return Values().ringRadius; }
    void SetRingRadiusProportion(float proportion);
    float GetRingRadiusProportion() const { return Values().ringRadiusProportion; }
    /// In pixels. At 0 it is the shape's width divided by the proportion.
    void SetRingThickness(int thickness);
    int GetRingThickness() const { return Values().ringThickness; }
    void SetRingThicknessProportion(float proportion);
    float GetRingThicknessProportion() const { return Values().ringThicknessProportion; }

    // Paths. They belong to the element, and are not shared. --------------------------------------

    /// Keeps a copy; null removes the path.
    void SetPath(const std::unique_ptr<QORPath>& path);
    /// A copy. Null, with a log line, when there is none.
    std::unique_ptr<QORPath> GetPath() const;
    /// The path is drawn in this style with the fill's colours and then with the stroke's. Does not
    /// invalidate.
    void SetPathPaintStyle(SkPaint::Style style) { pathPaintStyle_ = style; }
    SkPaint::Style GetPathPaintStyle() const { return pathPaintStyle_; }
    /// A rectangle with a side of 0 clips nothing. Does not invalidate.
    void SetPathClip(const RectT<int>& rect, PlatformCanvas::ClipOp op);
    const RectT<int>& GetPathClipRect() const { return pathClipRect_; }
    PlatformCanvas::ClipOp GetPathClipOp() const { return pathClipOp_; }

    // The fill. -----------------------------------------------------------------------------------

    const Coloring& GetFill() const { return Values().fill; }
    void SetColor(const Colors::RgbColor& color) { SetColors({color}); }
    /// No colours stand for a transparent one.
    void SetColors(const ColorList& colors);
    const ColorList& GetColors() const { return GetFill().colors; }
    void SetShaderType(Shader shader);
    Shader GetShaderType() const { return GetFill().shader; }
    void SetGradientOrientation(Orientation orientation);
    Orientation GetGradientOrientation() const { return GetFill().orientation; }
    Orientation GetOrientationResolved() const { return Resolve(GetFill().orientation); }
    bool IsOrientationRelative() const { return IsRelative(GetFill().orientation); }
    void SetShaderStops(const std::vector<float>& stops);
    const std::vector<float>& GetShaderStops() const { return GetFill().stops; }
    void SetShaderCenter(const QORPoint& center);
    const QORPoint& GetShaderCenter() const { return GetFill().center; }
    void SetShaderRadius(float radius, RadiusType type);
    float GetShaderRadius() const { return GetFill().radius; }
    RadiusType GetShaderRadiusType() const { return GetFill().radiusType; }

    // The stroke. It lies inside the element's rectangle. -----------------------------------------

    const Coloring& GetStroke() const { return Values().stroke; }
    /// A negative width keeps the present one; 0 draws no stroke.
    void SetStroke(int width, const Colors::RgbColor& color) { SetStroke(width, ColorList{color}); }
    void SetStroke(int width, const ColorList& colors);
    int GetStrokeWidth() const { return Values().strokeWidth; }
    const ColorList& GetStrokeColors() const { return GetStroke().colors; }
    const Colors::RgbColor& GetStrokeColor() const { return GetStrokeColors().front(); }
    void SetStrokeShaderType(Shader shader);
    Shader GetStrokeShaderType() const { return GetStroke().shader; }
    void SetStrokeOrientation(Orientation orientation);
    Orientation GetStrokeOrientation() const { return GetStroke().orientation; }
    Orientation GetStrokeOrientationResolved() const { return Resolve(GetStroke().orientation); }
    void SetStrokeStops(const std::vector<float>& stops);
    const std::vector<float>& GetStrokeStops() const { return GetStroke().stops; }
    void SetStrokeShaderCenter(const QORPoint& center);
    const QORPoint& GetStrokeShaderCenter() const { return GetStroke().center; }
    void SetStrokeShaderRadius(float radius, RadiusType type);
    float GetStrokeShaderRadius() const { return GetStroke().radius; }
    RadiusType GetStrokeShaderRadiusType() const { return GetStroke().radiusType; }
    void SetDashPath(const QORDashPath& dashPath);
    const QORDashPath& GetDashPath() const { return Values().dashPath; }
    /// Counts, and invalidates, only while it is enabled.
    void SetStrokeCap(SkPaint::Cap cap);
    SkPaint::Cap GetStrokeCap() const { return Values().strokeCap; }
    void SetStrokeCapEnabled(bool enabled);
    bool IsStrokeCapEnabled() const { return Values().strokeCapEnabled; }

protected:
    bool OnLayoutDirectionChanged(int direction) override;

private:
    static bool IsRelative(Orientation orientation) {
        return orientation >= TOP_START_TO_BOTTOM_END;
    }
    /// Left and right in place of start and end.
    Orientation Resolve(Orientation orientation) const;

    ShapeElementSharedProps::Values& Values() const { return props_->values_; }

    SharedPropsSlot<ShapeElementSharedProps> props_;
    std::unique_ptr<QORPath> path_;
    SkPaint::Style pathPaintStyle_ = SkPaint::kStrokeAndFill_Style;
    RectT<int> pathClipRect_;
    PlatformCanvas::ClipOp pathClipOp_ = PlatformCanvas::DIFFERENCE;
};

}  // namespace KIVO::QOR
