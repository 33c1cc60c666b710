#pragma once

#include <memory>

#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class QORPath;

/// The outline of a component: the shape to which it is clipped and that casts its shadow.
class UIOutLine {
public:
    enum Kind : int { EMPTY = 0, ROUND_RECT = 1, PATH = 2 };

    UIOutLine();
    virtual ~UIOutLine();
    UIOutLine(const UIOutLine&) = delete;
    UIOutLine& operator=(const UIOutLine&) = delete;

    // The shape. ----------------------------------------------------------------------------------

    // A shape without an area makes the outline empty.

    void SetRect(int left, int top, int right, int bottom);
    void SetRoundRect(int left, int top, int right, int bottom, float radius);
    /// Stores a circle as a rounded rectangle, and any other oval as a path.
    void SetOval(int left, int top, int right, int bottom);
    /// Copies the path. Does not check whether it is convex.
    void SetConvexPath(const std::unique_ptr<QORPath>& path);
    void SetEmpty();
    /// Copies the shape, the alpha and the colour.
    void Set(const UIOutLine& other);
    /// Moves the shape, and returns its kind.
    Kind Offset(int dx, int dy);

    Kind GetKind() const { return kind_; }
    bool IsEmpty() const { return kind_ == EMPTY; }
    /// Returns 0 unless the shape is a rounded rectangle.
    float GetRadius() const { return radius_; }
    /// Returns whether the shapes are equal. Alpha and colour do not count.
    bool HasShapeOf(const UIOutLine& other) const;
    /// Returns false, and does not change `rect`, unless the shape is a rounded rectangle.
    bool GetRect(RectT<int>& rect) const;
    /// Returns the shape as a new path. For an empty outline, returns an empty path if `path_` was
    /// needed before; otherwise logs an error and returns null. Callers may rely on both.
    std::unique_ptr<QORPath> GetPath() const;

    // Alpha and colour. ---------------------------------------------------------------------------

    /// Sets how opaque the content inside the outline is, from 0 to 255. 0 also stands for unknown.
    void SetAlpha(int alpha) { alpha_ = alpha; }
    int GetAlpha() const { return alpha_; }
    void SetColor(const Colors::RgbColor& color) { color_ = color; }
    const Colors::RgbColor& GetColor() const { return color_; }

private:
    /// Empties `path_`, or creates it, and returns it.
    QORPath& StartPath() const;

    Kind kind_ = EMPTY;
    int alpha_ = 0;
    Colors::RgbColor color_;
    float radius_ = 0;
    RectT<int> rect_;
    /// The shape if it is a path. For a rounded rectangle, GetPath builds the path here. Null until
    /// one of them needs it.
    mutable std::unique_ptr<QORPath> path_;
};

}  // namespace KIVO::QOR
