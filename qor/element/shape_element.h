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

/// A dash pattern. The intervals are the lengths of dashes and gaps in turn. If their number is odd
/// or above 20, the line is not dashed.
struct QORDashPath {
    float phase = 0;  // the length of the pattern that is left out at the start
    std::vector<float> intervals;
};

/// Draws a geometric shape that is filled and stroked with colours or gradients. At first it is a
/// transparent rectangle without a stroke.
///
/// Setters invalidate the element, unless their comment says otherwise. Other elements that share
/// its properties show the change when they are next drawn.
class ShapeElement : public ElementWithPlugin {
    QOR_TYPE(ShapeElement, ElementWithPlugin)

public:
    enum Shape : int { RECTANGLE = 0, OVAL = 1, LINE = 2, ARC = 3, PATH = 4, RING = 5 };
    /// Any other value counts as LINEAR_GRADIENT.
    enum Shader : int { LINEAR_GRADIENT = 0, RADIAL_GRADIENT = 1, SWEEP_GRADIENT = 2 };
    /// The unit of the radius of a radial gradient: pixels, or the shorter side of the shape. Any
    /// other value counts as RADIUS_PIXELS.
    enum RadiusType : int { RADIUS_PIXELS = 0, RADIUS_FRACTION = 1 };
    /// The direction of a linear gradient. Any other value counts as TOP_TO_BOTTOM.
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
    /// The x and the y radius of each corner, clockwise from the upper left.
    using CornerRadii = std::array<float, CORNER_RADII_COUNT>;
    using ColorList = std::vector<Colors::RgbColor>;

    /// The colouring of the fill or of the stroke: a single colour, or a gradient of several.
    struct Coloring {
        ColorList colors{Colors::RgbColor(0)};  // never empty
        Shader shader = LINEAR_GRADIENT;
        Orientation orientation = TOP_TO_BOTTOM;
        std::vector<float> stops{0, 1};  // ignored unless there is one for each colour
        QORPoint center{0.5f, 0.5f};     // fractions of the width and the height
        float radius = 0.5f;
        RadiusType radiusType = RADIUS_FRACTION;
    };

    class ShapeElementSharedProps : public SharedProps {
    public:
        /// Copies everything except the auto-mirror flag.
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
    /// Uses `props` from now on, or a copy of them if `copy` is set. Null stands for new defaults.
    /// Returns the properties in use. The caller has to delete what this call creates.
    ShapeElementSharedProps* SetSharedProps(ShapeElementSharedProps* props, bool copy);

    // Geometry. -----------------------------------------------------------------------------------

    /// Logs an error, and keeps the present shape, if `shape` is unknown.
    void SetShape(int shape);
    int GetShape() const { return Values().shape; }
    /// Sets the optimal size; -1 for none.
    void SetShapeSize(int width, int height);
    int GetOptimalWidth() const override { return Values().size.width; }
    int GetOptimalHeight() const override { return Values().size.height; }
    /// Does not invalidate the element.
    void SetPadding(int left, int top, int right, int bottom);
    /// Does not invalidate the element. GetPadding returns `start` as left and `end` as right.
    void SetPaddingRtl(int start, int top, int end, int bottom);
    bool GetPadding(RectT<int>& padding) const override;
    bool IsPaddingRelative() const { return Values().paddingRelative; }
    /// Writes the shape and the alpha of the element to `outline`. For a line, an arc or a ring,
    /// sets only the alpha, to 0: the outline keeps its shape, on which callers may rely.
    void GetOutLine(UIOutLine& outline) const override;

    // Rectangles. ---------------------------------------------------------------------------------

    /// Sets the radius of all corners. It is used only if HasCornerRadii is false. Logs an error,
    /// and keeps the present radius, if the new one is negative.
    void SetCornerRadius(float radius);
    float GetCornerRadius() const { return Values().cornerRadius; }
    /// Sets the radii of each corner, in the order of CornerRadii. With `relative`, they begin at
    /// the upper start corner, which is the right one in a right-to-left layout. Logs an error, and
    /// changes nothing, unless there are 8 values.
    void SetCornerRadii(const float* radii, int count, bool relative);
    const CornerRadii& GetCornerRadii() const { return Values().cornerRadii; }
    bool IsCornerRadiiRelative() const { return Values().cornerRadiiRelative; }
    /// Returns the radii from the upper left corner on, also if relative ones are set.
    CornerRadii GetCornerRadiiResolved() const;
    /// Returns whether one of the eight radii is not 0.
    bool HasCornerRadii() const;

    // Arcs and rings. -----------------------------------------------------------------------------

    /// Invalidates the element only if it shows an arc.
    void SetArcData(const QORArc& arc);
    const QORArc& GetArcData() const { return Values().arc; }
    /// Sets whether an arc is also filled.
    void SetSectorEnabled(bool enabled);
    bool IsSectorEnabled() const { return Values().sectorEnabled; }
    /// Sets the radius of the hole in pixels. If that is below 1, the radius is the shorter side of
    /// the element divided by the proportion.
    void SetRingRadius(int radius);
    int GetRingRadius() const { return Values().ringRadius; }
    void SetRingRadiusProportion(float proportion);
    float GetRingRadiusProportion() const { return Values().ringRadiusProportion; }
    /// Sets the thickness of the ring in pixels. If that is 0, the thickness is the width of the
    /// shape divided by the proportion.
    void SetRingThickness(int thickness);
    int GetRingThickness() const { return Values().ringThickness; }
    void SetRingThicknessProportion(float proportion);
    float GetRingThicknessProportion() const { return Values().ringThicknessProportion; }

    // Paths. --------------------------------------------------------------------------------------

    // The path, its style and its clip belong to the element, not to the shared properties.

    /// Copies the path; null removes it.
    void SetPath(const std::unique_ptr<QORPath>& path);
    /// Returns a copy. Returns null, and logs an error, if there is no path.
    std::unique_ptr<QORPath> GetPath() const;
    /// Sets the style in which the path is drawn: first with the colours of the fill and then, if
    /// the stroke has a width, with those of the stroke. Does not invalidate the element.
    void SetPathPaintStyle(SkPaint::Style style) { pathPaintStyle_ = style; }
    SkPaint::Style GetPathPaintStyle() const { return pathPaintStyle_; }
    /// Clips the path, unless a side of `rect` is 0. Does not invalidate the element.
    void SetPathClip(const RectT<int>& rect, PlatformCanvas::ClipOp op);
    const RectT<int>& GetPathClipRect() const { return pathClipRect_; }
    PlatformCanvas::ClipOp GetPathClipOp() const { return pathClipOp_; }

    // The fill. -----------------------------------------------------------------------------------

    const Coloring& GetFill() const { return Values().fill; }
    void SetColor(const Colors::RgbColor& color) { SetColors({color}); }
    /// Sets a single colour, or several for a gradient. An empty list stands for transparent.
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

    // The stroke. ---------------------------------------------------------------------------------

    // The stroke lies inside the element's rectangle.

    const Coloring& GetStroke() const { return Values().stroke; }
    /// Sets width and colour. A negative width keeps the present one. With 0 there is no stroke.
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
    /// Stores the cap. It is used, and invalidates the element, only if IsStrokeCapEnabled.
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
    /// Returns the orientation with left and right in place of start and end.
    Orientation Resolve(Orientation orientation) const;

    ShapeElementSharedProps::Values& Values() const { return props_->values_; }

    SharedPropsSlot<ShapeElementSharedProps> props_;
    std::unique_ptr<QORPath> path_;
    SkPaint::Style pathPaintStyle_ = SkPaint::kStrokeAndFill_Style;
    RectT<int> pathClipRect_;
    PlatformCanvas::ClipOp pathClipOp_ = PlatformCanvas::DIFFERENCE;
};

}  // namespace KIVO::QOR
