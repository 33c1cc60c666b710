/*
 * Holds one shape at a time: a rounded rectangle as `rect_` and `radius_`, any other as `path_`. A
 * new shape first empties the outline, and `kind_` changes only once the shape proves not to be
 * empty, so a rejected shape also clears the old one. `path_` is rewound and used again, and
 * GetPath builds rounded rectangles in it too. For that kind, its content may therefore be out of
 * date until the next GetPath.
 */
#include "qor/element/ui_outline.h"

#include <array>

#include "base/logger.h"
#include "base/numbers.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

namespace KIVO::QOR {

namespace {

// Saturates so that edges very far apart give the largest int as a size, and not an overflow.
// Reversed edges give a negative size: 20 to 10 gives -10.
RectT<int> RectFromEdges(int left, int top, int right, int bottom) {
    return {left, top, SaturatingSubtract(right, left), SaturatingSubtract(bottom, top)};
}

}  // namespace

UIOutLine::UIOutLine() = default;

UIOutLine::~UIOutLine() = default;

void UIOutLine::SetRect(int left, int top, int right, int bottom) {
    SetRoundRect(left, top, right, bottom, 0);
}

void UIOutLine::SetRoundRect(int left, int top, int right, int bottom, float radius) {
    SetEmpty();
    const RectT<int> rect = RectFromEdges(left, top, right, bottom);
    if (rect.IsEmpty()) {
        return;
    }
    kind_ = ROUND_RECT;
    rect_ = rect;
    radius_ = radius;
}

void UIOutLine::SetOval(int left, int top, int right, int bottom) {
    const RectT<int> rect = RectFromEdges(left, top, right, bottom);
    // Equal sides need not be positive: 9 to 0 on both axes gives -9 by -9, which SetRoundRect
    // then rejects.
    if (rect.width == rect.height) {
        SetRoundRect(left, top, right, bottom, static_cast<float>(rect.height) / 2);
        return;
    }
    SetEmpty();
    if (!rect.IsEmpty()) {
        kind_ = PATH;
        StartPath().AddOval(rect.ToRect(), QORPath::Direction::CLOCKWISE);
    }
}

void UIOutLine::SetConvexPath(const std::unique_ptr<QORPath>& path) {
    SetEmpty();
    if (path != nullptr && !path->IsEmpty()) {
        kind_ = PATH;
        path_.reset(QORPath::CloneQORPath(*path));
    }
}

void UIOutLine::SetEmpty() {
    if (path_ != nullptr) {
        path_->Rewind();
    }
    kind_ = EMPTY;
    radius_ = 0;
    rect_ = {};
}

void UIOutLine::Set(const UIOutLine& other) {
    if (&other == this) {
        return;
    }
    SetEmpty();
    if (other.kind_ == PATH) {
        // `path_` is not null for this kind. A rounded rectangle needs no copy of it, as GetPath
        // builds it anew.
        path_.reset(QORPath::CloneQORPath(*other.path_));
    }
    kind_ = other.kind_;
    rect_ = other.rect_;
    radius_ = other.radius_;
    alpha_ = other.alpha_;
    color_ = other.color_;
}

UIOutLine::Kind UIOutLine::Offset(int dx, int dy) {
    if (kind_ == PATH) {
        path_->Offset(static_cast<float>(dx), static_cast<float>(dy));
    } else if (kind_ == ROUND_RECT) {
        rect_.x = SaturatingAdd(rect_.x, dx);
        rect_.y = SaturatingAdd(rect_.y, dy);
    }
    return kind_;
}

bool UIOutLine::HasShapeOf(const UIOutLine& other) const {
    // `path_` is compared last and only for PATH, as it may be null or out of date otherwise.
    return kind_ == other.kind_ && rect_ == other.rect_ && radius_ == other.radius_ &&
           (kind_ != PATH || QORPathSkia::Of(*path_) == QORPathSkia::Of(*other.path_));
}

bool UIOutLine::GetRect(RectT<int>& rect) const {
    if (kind_ != ROUND_RECT) {
        return false;
    }
    rect = rect_;
    return true;
}

std::unique_ptr<QORPath> UIOutLine::GetPath() const {
    if (kind_ == ROUND_RECT) {
        // Build the path in `path_`, not in a local variable. SetEmpty keeps `path_`, so once this
        // was called, GetPath returns an empty path for an empty outline, and not null.
        std::array<float, 8> radii;
        radii.fill(radius_);
        StartPath().AddRoundRect(rect_.ToRect(), radii.data(), radii.size(),
                                 QORPath::Direction::CLOCKWISE);
    }
    if (path_ == nullptr) {
        LogError("UIOutLine::GetPath null");
        return nullptr;
    }
    // A copy, because a later StartPath or Offset changes `path_` in place.
    return std::unique_ptr<QORPath>(QORPath::CloneQORPath(*path_));
}

QORPath& UIOutLine::StartPath() const {
    if (path_ == nullptr) {
        path_.reset(QORPath::CreateQORPath());
    }
    path_->Rewind();
    return *path_;
}

}  // namespace KIVO::QOR
