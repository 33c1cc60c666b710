#pragma once

#include <memory>

#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class QORPath;

/// The outer contour of a component, which it is clipped to and casts its shadow from.
class UIOutLine {
public:
    using HandleType = UIOutLine;

    enum Kind : int { EMPTY = 0, ROUND_RECT = 1, PATH = 2 };

    UIOutLine();
    virtual ~UIOutLine();
    UIOutLine(const UIOutLine&) = delete;
    UIOutLine& operator=(const UIOutLine&) = delete;

    // The shape. One without an area makes the outline empty. -------------------------------------

    void SetRect(int left, int top, int right, int bottom);
    void SetRoundRect(int left, int top, int right, int bottom, float radius);
    /// A circle becomes a rounded rectangle, any other oval a path.
    void SetOval(int left, int top, int right, int bottom);
    /// Keeps a copy. Whether the path is convex is not checked.
    void SetConvexPath(const std::unique_ptr<QORPath>& path);
    void SetEmpty();
    /// Takes the other's shape, alpha and colour.
    void Set(const UIOutLine& other);
    Kind Offset(int dx, int dy);

    Kind GetKind() const { return kind_; }
    bool IsEmpty() const { return kind_ == EMPTY; }
    /// 0 for all but a rounded rectangle.
    float GetRadius() const { return radius_; }
    /// Whatever alpha and colour are.
    bool HasShapeOf(const UIOutLine& other) const;
    /// False, with `rect` as it was, for all but a rounded rectangle.
    bool GetRect(RectT<int>& rect) const;
    /// The shape as a new path. Null, with a log line, for an empty outline that never had a path.
    std::unique_ptr<QORPath> GetPath() const;

    // What goes with the shape. -------------------------------------------------------------------

    /// How opaque that is which the contour encloses, from 0 to 255; 0 where it is not known.
    void SetAlpha(int alpha) { alpha_ = alpha; }
    int GetAlpha() const { return alpha_; }
    void SetColor(const Colors::RgbColor& color) { color_ = color; }
    const Colors::RgbColor& GetColor() const { return color_; }

private:
    /// The outline's own path, emptied; made when there is none.
    QORPath& StartPath() const;

    Kind kind_ = EMPTY;
    int alpha_ = 0;
    Colors::RgbColor color_;
    float radius_ = 0;
    RectT<int> rect_;
    mutable std::unique_ptr<QORPath> path_;  // that of a rounded rectangle is built when asked for
};

}  // namespace KIVO::QOR
