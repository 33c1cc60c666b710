#include "qor/element/element.h"

#include <algorithm>
#include <limits>

#include "base/fire.h"
#include "base/logger.h"
#include "qor/element/ui_outline.h"

namespace KIVO::QOR {

const RectT<int> Element::EMPTY_RECT;
const RectT<int> Element::DEFAULT_BOUNDS_RECT(0, 0, std::numeric_limits<int>::max(),
                                              std::numeric_limits<int>::max());

Element::~Element() {
    self_.Clear();
    notificator_.NotifyDestroyed();
}

void Element::Invalidate() {
    const auto callbacks = attrsChangedCallbacks_;
    for (const auto& callback : callbacks) {
        if (callback) {
            callback->OnAttributeChanged();
        }
    }
    Fire(invalidateCallback_);
}

void Element::AddAttributesChangedCallBack(AttributesChangedCallback* callback) {
    auto& callbacks = attrsChangedCallbacks_;
    std::erase(callbacks, nullptr);
    if (std::find(callbacks.begin(), callbacks.end(), callback) == callbacks.end()) {
        callbacks.emplace_back(callback);
    }
}

void Element::RemoveAttributesChangedCallBack(AttributesChangedCallback* callback) {
    std::erase(attrsChangedCallbacks_, callback);
}

bool Element::IsWithin(const Element& element) const {
    return this == &element || std::any_of(attrsChangedCallbacks_.begin(),
                                           attrsChangedCallbacks_.end(), [&](const auto& callback) {
                                               return callback && callback->LeadsTo(element);
                                           });
}

bool Element::HasFocusStateSpecified() const {
    return stateColor_.DependsOn(STATE_FOCUSED);
}

void Element::SetBlendMode(SkBlendMode mode) {
    blendMode_ = mode;
    Invalidate();
}

void Element::SetTintList(UIComponentState state) {
    const std::optional<int> color = stateColor_.GetColorOfStateIfSet(state);
    if (color) {
        tintFilter_ = SkColorFilters::Blend(static_cast<SkColor>(*color), blendMode_);
    }
    tintEnabled_ = color.has_value();
    Invalidate();
}

void Element::SetColorFilter(const float* matrix) {
    colorMatrixEnabled_ = matrix != nullptr;
    if (matrix != nullptr) {
        std::copy_n(matrix, COLOR_MATRIX_SIZE, colorMatrix_.begin());
    }
    Invalidate();
}

const float* Element::GetColorFilter() const {
    return colorMatrixEnabled_ ? colorMatrix_.data() : nullptr;
}

void Element::SetAlpha(int alpha) {
    if (alpha == alpha_) {
        return;
    }
    alpha_ = alpha;
    alphaEnable_ = true;
    Invalidate();
}

bool Element::SetVisible(bool visible, bool /*restart*/) {
    if (visible == visible_) {
        return false;
    }
    visible_ = visible;
    Invalidate();
    return true;
}

bool Element::SetRank(int rank) {
    if (rank < 0 || rank > MAX_RANK || rank == rank_) {
        return false;
    }
    rank_ = rank;
    Invalidate();
    return OnRankChange(rank);
}

bool Element::OnRankChange(int /*rank*/) {
    return Fire(onRankChange_, rank_);
}

void Element::SetBounds(const RectT<int>& bounds) {
    if (bounds == bounds_) {
        return;
    }
    bounds_ = bounds;
    Fire(boundsCallback_, this, RectT<int>(bounds));
    OnBoundsChange(bounds_);
    Invalidate();
}

bool Element::GetPadding(RectT<int>& padding) const {
    padding = EMPTY_RECT;
    return false;
}

bool Element::PackSides(int64_t left, int64_t top, int64_t right, int64_t bottom,
                        RectT<int>& packed) {
    packed = {SaturatedInt(left), SaturatedInt(top), SaturatedInt(right - left),
              SaturatedInt(bottom - top)};
    return packed != EMPTY_RECT;
}

void Element::GetOutLine(UIOutLine& outline) const {
    outline.SetRect(bounds_.x, bounds_.y, bounds_.Right(), bounds_.Bottom());
    outline.SetAlpha(0);
}

bool Element::SetLayoutDirection(int direction) {
    if (direction != LAYOUT_DIRECTION_LTR && direction != LAYOUT_DIRECTION_RTL) {
        LogError("Element::SetLayoutDirection: invalid layout direction %d", direction);
        return false;
    }
    if (direction == layoutDirection_) {
        return false;
    }
    layoutDirection_ = direction;
    const bool hostAsks = Fire(layoutDirectionCallback_, this, direction);
    const bool kindAsks = OnLayoutDirectionChanged(direction);
    if (!hostAsks && !kindAsks) {
        return false;
    }
    Invalidate();
    return true;
}

void Element::SetAutoMirror(bool value) {
    SharedProps* props = GetElementProps();
    if (value == props->GetAutoMirror()) {
        return;
    }
    props->SetAutoMirror(value);  // those of a container tell its children
    Invalidate();
}

ElementWithPlugin::~ElementWithPlugin() = default;

}  // namespace KIVO::QOR
