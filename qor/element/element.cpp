/*
 * Holds the drawing attributes, bounds, rank and layout direction of an element and reports their
 * changes. A setter stores its value and calls Invalidate, which informs the attribute callbacks
 * and then the invalidate callback. Element and attribute callback are linked both ways: the
 * element maps keys to callbacks, the callback maps elements to keys. Whichever is destroyed first
 * removes its entry from the other, so neither keeps a dangling pointer.
 */
#include "qor/element/element.h"

#include <algorithm>
#include <limits>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/element/ui_outline.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

const RectT<int> Element::EMPTY_RECT;
// Stands for bounds that are not set. BoundsUnion skips this value, whereas it counts an empty
// rectangle.
const RectT<int> Element::DEFAULT_BOUNDS_RECT(0, 0, std::numeric_limits<int>::max(),
                                              std::numeric_limits<int>::max());

Element::AttributesChangedCallback::~AttributesChangedCallback() {
    for (const auto& [element, key] : keys_) {
        element->attrsChangedCallbacks_.erase(key);
    }
}

Element::~Element() {
    self_.Clear();
    notificator_.NotifyDestroyed();
    // The callbacks are still registered during this call. One may remove itself, so the loop
    // below meets only those that are left.
    NotifyAttributeCallbacks();
    for (const auto& [key, callback] : attrsChangedCallbacks_) {
        callback->keys_.erase(this);
    }
}

void Element::Invalidate() {
    // SetSize only adapts the element to the size of one component. The callbacks may belong to
    // others, which show it in their own size: they must not be drawn again for that.
    if (!inSetSize_) {
        NotifyAttributeCallbacks();
    }
    CallIfSet(invalidateCallback_);
}

void Element::NotifyAttributeCallbacks() {
    // Each call may add and remove callbacks, so the next one is looked up by its key. Callbacks
    // that are added meanwhile get keys after `endKey`, and are not called.
    const uint64_t endKey = ID::GenerateID();
    auto next = attrsChangedCallbacks_.begin();
    while (next != attrsChangedCallbacks_.end() && next->first < endKey) {
        const uint64_t key = next->first;
        next->second->OnAttributeChanged();
        // Works even if the entry of `key` is gone, when an iterator to it would be invalid. With
        // keys 3, 5 and 8, if the callback of 3 removes itself and 5, the next one is 8.
        next = attrsChangedCallbacks_.upper_bound(key);
    }
}

void Element::AddAttributesChangedCallBack(AttributesChangedCallback* callback) {
    // A callback that is added twice keeps its first key, and so its place in the order. It is
    // called once per change, and one removal is enough.
    const auto [entry, isNew] = callback->keys_.try_emplace(this);
    if (isNew) {
        entry->second = ID::GenerateID();
        attrsChangedCallbacks_.emplace(entry->second, callback);
    }
}

void Element::RemoveAttributesChangedCallBack(AttributesChangedCallback* callback) {
    // For a callback that was never added, extract returns an empty node and nothing happens.
    if (const auto entry = callback->keys_.extract(this)) {
        attrsChangedCallbacks_.erase(entry.mapped());
    }
}

void Element::SetInvalidateCallback(std::function<void()> callback) {
    invalidateCallback_ = std::move(callback);
    if (QORUIDirector* director = QORUIDirector::GetExistingInstance()) {
        // An animation that nobody could see has paused. It goes on with the next frame.
        director->ScheduleDoFrame(/*force=*/false);
    }
}

bool Element::CanBeSeen() const {
    return invalidateCallback_ ||
           std::ranges::any_of(attrsChangedCallbacks_,
                               [](const auto& entry) { return entry.second->CanBeSeen(); });
}

bool Element::IsWithin(const Element& element) const {
    return this == &element || std::ranges::any_of(attrsChangedCallbacks_, [&](const auto& entry) {
               return entry.second->CanInvalidate(element);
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
    const std::optional<Tint> tint = color ? std::optional(Tint{*color, blendMode_}) : std::nullopt;
    // A tint includes the blend mode, so after SetBlendMode the same colour can still yield a new
    // tint and a new filter.
    if (tint == tint_) {
        return;
    }
    tint_ = tint;
    if (tint) {
        tintFilter_ = SkColorFilters::Blend(static_cast<SkColor>(tint->color), tint->mode);
    }
    Invalidate();
}

void Element::SetColorFilter(const float* matrix) {
    // Null only clears the flag; the old numbers stay, but GetColorFilter no longer returns them.
    // A matrix is copied, so the caller may release its array afterwards.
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
    // The result is that of OnRankChange, so false does not prove that the rank stayed.
    // CropElement returns true there, and its SetInitialRank depends on that.
    return OnRankChange(rank);
}

bool Element::OnRankChange(int /*rank*/) {
    return CallIfSet(onRankChange_, rank_);
}

void Element::SetBounds(const RectT<int>& bounds) {
    // Set before the early return: even if the rectangle is the same, its source may have changed
    // from SetSize to a direct call or back.
    boundsFromSetSize_ = inSetSize_;
    if (bounds == bounds_) {
        return;
    }
    bounds_ = bounds;
    // The listener gets a copy: it may change the object that `bounds` refers to.
    CallIfSet(boundsCallback_, this, RectT<int>(bounds));
    // The listener may have called SetBounds itself, so the current bounds are passed on, not the
    // argument.
    OnBoundsChange(bounds_);
    Invalidate();
}

void Element::SetSize(SizeT<int> size) {
    // The flag covers the whole call, so an Invalidate caused by the bounds listener skips the
    // attribute callbacks as well.
    inSetSize_ = true;
    SetBounds({0, 0, size.width, size.height});
    inSetSize_ = false;
}

bool Element::GetPadding(RectT<int>& padding) const {
    padding = EMPTY_RECT;
    return false;
}

bool Element::PackSides(int64_t left, int64_t top, int64_t right, int64_t bottom,
                        RectT<int>& packed) {
    // Turns sides into a position and a size: 2, 3, 10, 8 becomes x 2, y 3, width 8, height 5. The
    // subtraction is done in 64 bits and its result then limited to int.
    packed = {SaturatedInt(left), SaturatedInt(top), SaturatedInt(right - left),
              SaturatedInt(bottom - top)};
    return packed != EMPTY_RECT;
}

void Element::GetOutLine(UIOutLine& outline) const {
    outline.SetRect(bounds_.x, bounds_.y, bounds_.Right(), bounds_.Bottom());
    outline.SetAlpha(0);  // it is unknown how opaque the element is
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
    const bool hostWantsRedraw = CallIfSet(layoutDirectionCallback_, this, direction);
    // Both results are fetched before they are combined, since a short-circuit would keep the
    // element from hearing of the change when the host wants a redraw.
    const bool elementWantsRedraw = OnLayoutDirectionChanged(direction);
    if (!hostWantsRedraw && !elementWantsRedraw) {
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
    props->SetAutoMirror(value);  // the properties of a container pass it on to the children
    Invalidate();
}

ElementWithPlugin::~ElementWithPlugin() = default;

}  // namespace KIVO::QOR
