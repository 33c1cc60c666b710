#include "qor/element/shape_element.h"

#include <algorithm>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/element/ui_outline.h"

namespace KIVO::QOR {

namespace {

/// Returns the colours or, for an empty list, the default colour of a Coloring: transparent.
ShapeElement::ColorList OrTransparent(const ShapeElement::ColorList& colors) {
    return colors.empty() ? ShapeElement::Coloring().colors : colors;
}

}  // namespace

ShapeElement::ShapeElementSharedProps* ShapeElement::SetSharedProps(ShapeElementSharedProps* props,
                                                                    bool copy) {
    return props_.ReplacePropsAndInvalidate(*this, props, copy);
}

// Geometry. ---------------------------------------------------------------------------------------

void ShapeElement::SetShape(int shape) {
    if (shape == GetShape()) {
        return;
    }
    if (shape < RECTANGLE || shape > RING) {
        LogError("ShapeElement: Unsupported shape type\n");
    } else {
        Values().shape = shape;
    }
    Invalidate();  // also after an error: hosts may rely on the redraw
}

void ShapeElement::SetShapeSize(int width, int height) {
    Change(Values().size, {width, height});
}

void ShapeElement::SetPadding(int left, int top, int right, int bottom) {
    PackSides(left, top, right, bottom, Values().padding);
    Values().paddingRelative = false;
}

void ShapeElement::SetPaddingRtl(int start, int top, int end, int bottom) {
    PackSides(start, top, end, bottom, Values().padding);
    Values().paddingRelative = true;
}

bool ShapeElement::GetPadding(RectT<int>& padding) const {
    padding = Values().padding;
    return padding != EMPTY_RECT;
}

void ShapeElement::GetOutLine(UIOutLine& outline) const {
    const RectT<int> bounds = GetBounds();
    if (GetShape() == RECTANGLE && HasCornerRadii()) {
        const std::unique_ptr<QORPath> path(QORPath::CreateQORPath());
        path->AddRoundRect(bounds.ToRect(), GetCornerRadiiResolved().data(), CORNER_RADII_COUNT,
                           QORPath::Direction::CLOCKWISE);
        outline.SetConvexPath(path);
    } else if (GetShape() == RECTANGLE) {
        outline.SetRoundRect(bounds.x, bounds.y, bounds.Right(), bounds.Bottom(),
                             GetCornerRadius());
    } else if (GetShape() == OVAL) {
        outline.SetOval(bounds.x, bounds.y, bounds.Right(), bounds.Bottom());
    } else if (GetShape() == PATH) {
        outline.SetConvexPath(path_);
    } else {  // a line, an arc or a ring
        outline.SetAlpha(0);
        return;
    }
    outline.SetAlpha(GetAlpha());
}

// The layout direction. ---------------------------------------------------------------------------

bool ShapeElement::OnLayoutDirectionChanged(int /*direction*/) {
    return IsOrientationRelative() || IsRelative(GetStrokeOrientation()) || IsCornerRadiiRelative();
}

ShapeElement::Orientation ShapeElement::Resolve(Orientation orientation) const {
    // For each relative orientation, in the order of the enum: what it means in a left-to-right and
    // in a right-to-left layout.
    static constexpr Orientation LTR_AND_RTL[][2] = {
        {TOP_LEFT_TO_BOTTOM_RIGHT, TOP_RIGHT_TO_BOTTOM_LEFT},
        {LEFT_TO_RIGHT, RIGHT_TO_LEFT},
        {BOTTOM_LEFT_TO_TOP_RIGHT, BOTTOM_RIGHT_TO_TOP_LEFT},
        {BOTTOM_RIGHT_TO_TOP_LEFT, BOTTOM_LEFT_TO_TOP_RIGHT},
        {RIGHT_TO_LEFT, LEFT_TO_RIGHT},
        {TOP_RIGHT_TO_BOTTOM_LEFT, TOP_LEFT_TO_BOTTOM_RIGHT},
    };
    const bool isKnown = orientation <= TOP_END_TO_BOTTOM_START;
    if (!IsRelative(orientation) || !isKnown) {
        return orientation;
    }
    return LTR_AND_RTL[orientation - TOP_START_TO_BOTTOM_END][IsLayoutRtl() ? 1 : 0];
}

ShapeElement::CornerRadii ShapeElement::GetCornerRadiiResolved() const {
    const CornerRadii& r = GetCornerRadii();
    if (!IsCornerRadiiRelative() || !IsLayoutRtl()) {
        return r;
    }
    // Each corner has two radii. The left corners change places with the right ones.
    return {r[2], r[3], r[0], r[1], r[6], r[7], r[4], r[5]};
}

// Rectangles. -------------------------------------------------------------------------------------

void ShapeElement::SetCornerRadius(float radius) {
    if (radius >= 0) {
        Values().cornerRadius = radius;
    } else {
        LogError("ShapeElement: corner radius have to be non-negative value\n");
    }
    Invalidate();  // also after an error: hosts may rely on the redraw
}

void ShapeElement::SetCornerRadii(const float* radii, int count, bool relative) {
    if (radii != nullptr && count == CORNER_RADII_COUNT) {
        std::copy_n(radii, count, Values().cornerRadii.begin());
        Values().cornerRadiiRelative = relative;
    } else {
        LogError("ShapeElement: unsupported corner radius array\n");
    }
    Invalidate();  // also after an error: hosts may rely on the redraw
}

bool ShapeElement::HasCornerRadii() const {
    return !std::ranges::all_of(GetCornerRadii(), [](float r) { return NearlyEqual(r, 0); });
}

// Arcs and rings. ---------------------------------------------------------------------------------

void ShapeElement::SetArcData(const QORArc& arc) {
    Values().arc = arc;
    if (GetShape() == ARC) {
        Invalidate();
    }
}

void ShapeElement::SetSectorEnabled(bool enabled) {
    Change(Values().sectorEnabled, enabled);
}

void ShapeElement::SetRingRadius(int radius) {
    Values().ringRadius = radius;
    Invalidate();
}

void ShapeElement::SetRingRadiusProportion(float proportion) {
    Values().ringRadiusProportion = proportion;
    Invalidate();
}

void ShapeElement::SetRingThickness(int thickness) {
    Values().ringThickness = thickness;
    Invalidate();
}

void ShapeElement::SetRingThicknessProportion(float proportion) {
    Values().ringThicknessProportion = proportion;
    Invalidate();
}

// Paths. ------------------------------------------------------------------------------------------

void ShapeElement::SetPath(const std::unique_ptr<QORPath>& path) {
    path_.reset(path != nullptr ? QORPath::CloneQORPath(*path) : nullptr);
    Invalidate();
}

std::unique_ptr<QORPath> ShapeElement::GetPath() const {
    if (path_ == nullptr) {
        LogError("GetPath null");
        return nullptr;
    }
    return std::unique_ptr<QORPath>(QORPath::CloneQORPath(*path_));
}

void ShapeElement::SetPathClip(const RectT<int>& rect, PlatformCanvas::ClipOp op) {
    pathClipRect_ = rect;
    pathClipOp_ = op;
}

// The fill. ---------------------------------------------------------------------------------------

void ShapeElement::SetColors(const ColorList& colors) {
    Values().fill.colors = OrTransparent(colors);
    Invalidate();
}

void ShapeElement::SetShaderType(Shader shader) {
    Change(Values().fill.shader, shader);
}

void ShapeElement::SetGradientOrientation(Orientation orientation) {
    Change(Values().fill.orientation, orientation);
}

void ShapeElement::SetShaderStops(const std::vector<float>& stops) {
    Values().fill.stops = stops;
    Invalidate();
}

void ShapeElement::SetShaderCenter(const QORPoint& center) {
    Change(Values().fill.center, center);
}

void ShapeElement::SetShaderRadius(float radius, RadiusType type) {
    if (NearlyEqual(radius, GetShaderRadius()) && type == GetShaderRadiusType()) {
        return;
    }
    Values().fill.radius = radius;
    Values().fill.radiusType = type;
    Invalidate();
}

// The stroke. -------------------------------------------------------------------------------------

void ShapeElement::SetStroke(int width, const ColorList& colors) {
    if (width >= 0) {
        Values().strokeWidth = width;
    }
    Values().stroke.colors = OrTransparent(colors);
    Invalidate();
}

void ShapeElement::SetStrokeShaderType(Shader shader) {
    Change(Values().stroke.shader, shader);
}

void ShapeElement::SetStrokeOrientation(Orientation orientation) {
    Change(Values().stroke.orientation, orientation);
}

void ShapeElement::SetStrokeStops(const std::vector<float>& stops) {
    Values().stroke.stops = stops;
    Invalidate();
}

void ShapeElement::SetStrokeShaderCenter(const QORPoint& center) {
    Values().stroke.center = center;
    Invalidate();
}

void ShapeElement::SetStrokeShaderRadius(float radius, RadiusType type) {
    Values().stroke.radius = radius;
    Values().stroke.radiusType = type;
    Invalidate();
}

void ShapeElement::SetDashPath(const QORDashPath& dashPath) {
    Values().dashPath = dashPath;
    Invalidate();
}

void ShapeElement::SetStrokeCap(SkPaint::Cap cap) {
    if (IsStrokeCapEnabled()) {
        Change(Values().strokeCap, cap);
    } else {
        Values().strokeCap = cap;
    }
}

void ShapeElement::SetStrokeCapEnabled(bool enabled) {
    Change(Values().strokeCapEnabled, enabled);
}

}  // namespace KIVO::QOR
