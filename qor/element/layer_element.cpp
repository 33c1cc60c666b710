/*
 * Stacks elements as layers that act as one element. The layers, the padding settings and the
 * mirror flag live in LayerSharedProps, which several LayerElements can use at once; its
 * childCallback_ is attached to the element of each layer and knows the LayerElements as parents.
 * Setters for a single layer find it with RequireChild, change its Child entry and then
 * invalidate. State, alpha, visibility, layout direction and mirroring are instead passed on to
 * the layers through ForEachElement.
 */
#include "qor/element/layer_element.h"

#include <algorithm>

#include "base/logger.h"
#include "qor/element/bounds_union.h"

namespace KIVO::QOR {
namespace {

/// Returns whether there is an element.
bool RequireElement(const Element* element) {
    if (element == nullptr) {
        LogDebug("element can't be nullptr");
    }
    return element != nullptr;
}

/// Returns whether `size` is UNSET or not negative.
bool RequireSize(int size, const char* name) {
    if (size < LayerElement::UNSET) {
        LogDebug("incorrect %s value", name);
    }
    return size >= LayerElement::UNSET;
}

}  // namespace

LayerElement::Sides LayerElement::Child::GetPadding() const {
    RectT<int> packed;  // {left, top, right - left, bottom - top}
    if (element) {
        element->GetPadding(packed);
    }
    // Right() and Bottom() turn the packed differences back into paddings. For paddings of 3, 4, 5
    // and 6, packed is {3, 4, 2, 2}, so Right() gives 3 + 2 = 5 and Bottom() gives 4 + 2 = 6.
    return {packed.x, packed.y, packed.Right(), packed.Bottom()};
}

// The properties. ---------------------------------------------------------------------------------

void LayerElement::LayerSharedProps::CloneFrom(const LayerSharedProps& other) {
    // The list is emptied before the loop, because Release keeps the callback of an element that
    // it still finds there. Afterwards there are no layers: only the settings of the whole stack
    // are taken over, and CloneItemFrom can copy those of a layer once both lists have its index.
    for (const Child& child : std::exchange(children_, {})) {
        Release(child.element.Get());
    }
    paddingMode_ = other.paddingMode_;
    padding_ = other.padding_;
    SetAutoMirror(other.GetAutoMirror());
}

void LayerElement::LayerSharedProps::CloneItemFrom(const LayerSharedProps& other, size_t index) {
    if (index >= children_.size() || index >= other.children_.size()) {
        LogError("LayerSharedProps error when copying item for index=%zu", index);
        return;
    }
    Child copy = other.children_[index];
    // Keeps the element already at this index, so only the settings of the layer are copied and no
    // callback has to be moved.
    copy.element = children_[index].element;
    children_[index] = std::move(copy);
}

// Call this after the layer has left children_. If an element is used at indices 0 and 2 and only
// layer 0 is replaced, layer 2 still needs the callback, so it stays attached.
void LayerElement::LayerSharedProps::Release(Element* element) {
    const auto shows = [element](const Child& child) { return child.element == element; };
    if (element != nullptr && std::ranges::none_of(children_, shows)) {
        element->RemoveAttributesChangedCallBack(&childCallback_);
    }
}

// When shared properties are destroyed, the element falls back to properties of its own.
LayerElement::LayerElement() : props_(/*onFallBack=*/[this] { AttachToProps(); }) {
    AttachToProps();
}

LayerElement::~LayerElement() {
    // The properties can outlive this element when they are shared, so they must not keep it as a
    // parent.
    props_->childCallback_.RemoveParent(this);
}

// Has to run whenever props_ refers to other properties, since each set has its own childCallback_
// and its own layers.
void LayerElement::AttachToProps() {
    props_->childCallback_.AddParent(this);
    Invalidate();
}

void LayerElement::SetSharedProps(LayerSharedProps* props) {
    if (props == nullptr || props == props_.Get()) {
        return;
    }
    // Refuse properties with a layer that contains this element.
    for (const Child& child : props->children_) {
        if (child.element && !PartCallback::RequireMayContain(*this, *child.element)) {
            return;
        }
    }
    // Must come before ReplaceProps. After it, props_ leads to the new properties, and the old
    // ones would keep this element as a parent.
    props_->childCallback_.RemoveParent(this);
    props_.ReplaceProps(props, /*copy=*/false);
    AttachToProps();
}

// The layers. -------------------------------------------------------------------------------------

LayerElement::Child* LayerElement::RequireChild(size_t index) const {
    if (index >= GetCount()) {
        LogDebug("incorrect index value");
        return nullptr;
    }
    // Points into the vector, so the pointer must not be used after a layer is added. It is
    // writable although the method is const.
    return &props_->children_[index];
}

bool LayerElement::AppendChild(Element& element) {
    if (!props_->childCallback_.Attach(element)) {
        return false;
    }
    // Gives the new layer the mirror setting of the stack, as SetAutoMirror only reaches the
    // layers present when it is called.
    element.SetAutoMirror(GetAutoMirrorInternal());
    props_->children_.push_back({.element = &element});
    return true;
}

int LayerElement::AddElement(Element* element) {
    if (!RequireElement(element) || !AppendChild(*element)) {
        return -1;
    }
    // The index is taken before Invalidate, so it stays that of the new layer even if a listener
    // adds more.
    const int index = static_cast<int>(GetCount()) - 1;
    Invalidate();
    return index;
}

// Skips null and refused elements without reporting them, and invalidates once for the whole list.
void LayerElement::AddElements(const std::vector<Element*>& elements) {
    for (Element* element : elements) {
        if (element != nullptr) {
            AppendChild(*element);
        }
    }
    Invalidate();
}

int LayerElement::ReplaceElement(size_t index, Element* element) {
    Child* child = RequireElement(element) ? RequireChild(index) : nullptr;
    if (child == nullptr || !props_->childCallback_.Attach(*element)) {
        return -1;
    }
    // The new entry holds only the element, so size, alignment and inlay return to their defaults.
    // Release runs after the exchange: if the same element is put back, it is found in the list
    // and keeps its callback.
    const Child old = std::exchange(*child, {.element = element});
    props_->Release(old.element.Get());
    Invalidate();
    return static_cast<int>(index);
}

Element* LayerElement::GetElement(size_t index) const {
    const Child* child = RequireChild(index);
    return child != nullptr ? child->element.Get() : nullptr;
}

Element* LayerElement::GetTop() const {
    if (GetCount() == 0) {
        LogDebug("layer list is empty");
        return nullptr;
    }
    // This is the layer with the highest index. The result can be null even if there are layers,
    // as a layer may have no element.
    return props_->children_.back().element.Get();
}

bool LayerElement::SetElementSize(size_t index, int width, int height) {
    Child* child = RequireChild(index);
    // Both sizes are checked before either is stored, so a refused call changes nothing.
    if (child == nullptr || !RequireSize(width, "width") || !RequireSize(height, "height")) {
        return false;
    }
    child->width = width;
    child->height = height;
    Invalidate();
    return true;
}

bool LayerElement::SetElementWidth(size_t index, int width) {
    const Child* child = RequireChild(index);
    return child != nullptr && SetElementSize(index, width, child->height);
}

bool LayerElement::SetElementHeight(size_t index, int height) {
    const Child* child = RequireChild(index);
    return child != nullptr && SetElementSize(index, child->width, height);
}

int LayerElement::GetElementWidth(size_t index) const {
    const Child* child = RequireChild(index);
    // UNSET is also the answer for a wrong index, so callers can't tell that from a layer without
    // a width.
    return child != nullptr ? child->width : UNSET;
}

int LayerElement::GetElementHeight(size_t index) const {
    const Child* child = RequireChild(index);
    return child != nullptr ? child->height : UNSET;
}

bool LayerElement::SetElementAlignment(size_t index, uint64_t gravity) {
    Child* child = RequireChild(index);
    if (child == nullptr) {
        return false;
    }
    child->gravity = gravity;
    Invalidate();
    return true;
}

uint64_t LayerElement::GetElementAlignment(size_t index) const {
    const Child* child = RequireChild(index);
    return child != nullptr ? child->gravity : NO_ALIGNMENT;
}

bool LayerElement::SetElementInlay(size_t index, int left, int top, int right, int bottom) {
    // Replaces all six sides, which drops a start or end inlay set earlier. SetElementInlayRtl
    // likewise drops left and right.
    return SetInlay(index, {left, top, right, bottom, UNSET, UNSET});
}

bool LayerElement::SetElementInlayRtl(size_t index, int start, int top, int end, int bottom) {
    return SetInlay(index, {UNSET, top, UNSET, bottom, start, end});
}

bool LayerElement::SetInlay(size_t index, const Sides& inlay) {
    Child* child = RequireChild(index);
    if (child == nullptr) {
        return false;
    }
    child->inlay = inlay;
    Invalidate();
    return true;
}

int LayerElement::GetInlay(size_t index, int Sides::*side) const {
    const Child* child = RequireChild(index);
    return child != nullptr ? child->inlay.*side : UNSET;
}

// Padding. ----------------------------------------------------------------------------------------

void LayerElement::SetPaddingMode(int mode) {
    if (mode != DEPENDENT && mode != INDEPENDENT) {
        LogDebug("incorrect padding mode: must be 0 (DEPENDENT) or 1 (INDEPENDENT)");
        return;
    }
    props_->paddingMode_ = mode;
    Invalidate();
}

void LayerElement::SetPadding(int left, int top, int right, int bottom) {
    // Clearing start and end matters, because GetPadding prefers them: a start left over from
    // SetPaddingRtl would hide the new left.
    props_->padding_ = {left, top, right, bottom, UNSET, UNSET};
    Invalidate();
}

void LayerElement::SetPaddingRtl(int start, int top, int end, int bottom) {
    props_->padding_ = {UNSET, top, UNSET, bottom, start, end};
    Invalidate();
}

bool LayerElement::GetPadding(RectT<int>& padding) const {
    // 1. Combine the paddings of the layers.
    Sides layerPadding;
    for (const Child& child : props_->children_) {
        const Sides childPadding = child.GetPadding();
        for (int Sides::*side : {&Sides::left, &Sides::top, &Sides::right, &Sides::bottom}) {
            // With 3 as the left padding so far and a layer that has 5, DEPENDENT gives 8 and
            // INDEPENDENT gives 5. Start and end are left out, as Child::GetPadding doesn't fill
            // them.
            layerPadding.*side = GetPaddingMode() == DEPENDENT
                                     ? SaturatingAdd(layerPadding.*side, childPadding.*side)
                                     : std::max(layerPadding.*side, childPadding.*side);
        }
    }

    // 2. Use the padding of the stack on each side where it is set. Start and end replace left and
    //    right, also in a right-to-left layout, where the component mirrors them.
    const auto withFallback = [](int padding, int fallback) {
        // Zero counts as set, and any negative value as not set. With start 4, left 9 and a layer
        // padding of 7, the result is 4; without start it is 9, and without both it is 7.
        return padding >= 0 ? padding : fallback;
    };
    const Sides& own = props_->padding_;
    const int ownLeft = withFallback(own.start, own.left);
    const int ownRight = withFallback(own.end, own.right);
    return PackSides(withFallback(ownLeft, layerPadding.left),
                     withFallback(own.top, layerPadding.top),
                     withFallback(ownRight, layerPadding.right),
                     withFallback(own.bottom, layerPadding.bottom), padding);
}

// Overridden functions of Element. ----------------------------------------------------------------

template <typename Function>
void LayerElement::ForEachElement(Function function) const {
    for (const Child& child : std::vector(props_->children_)) {  // `function` may change the layers
        // A layer without an element keeps its index but is skipped. Layers that `function` adds
        // are not visited in this pass.
        if (child.element) {
            function(*child.element);
        }
    }
}

void LayerElement::UpdateState(UIComponentState state) {
    SetTintList(state);
    ForEachElement([state](Element& element) { element.UpdateState(state); });
}

void LayerElement::SetAlpha(int alpha) {
    ForEachElement([alpha](Element& element) { element.SetAlpha(alpha); });
}

bool LayerElement::SetVisible(bool visible, bool restart) {
    bool changed = false;
    // Uses |= and not ||, which would stop calling SetVisible after the first layer that reports a
    // change.
    ForEachElement([&](Element& element) { changed |= element.SetVisible(visible, restart); });
    return changed;
}

bool LayerElement::OnLayoutDirectionChanged(int direction) {
    ForEachElement([direction](Element& element) { element.SetLayoutDirection(direction); });
    // Reports a change whatever the layers answer, as their results are not collected.
    return true;
}

RectT<int> LayerElement::GetBounds() const {
    BoundsUnion all;
    for (const Child& child : props_->children_) {
        all.Add(child.element.Get(), /*rightMargin=*/child.inlay.right,
                /*bottomMargin=*/child.inlay.bottom);
    }
    return all.Get();
}

void LayerElement::SetAutoMirror(bool value) {
    props_->SetAutoMirror(value);
    ForEachElement([value](Element& element) { element.SetAutoMirror(value); });
}

bool LayerElement::GetAutoMirror() const {
    // A component mirrors the padding of an element only if this returns true.
    return GetPaddingStart() >= 0 || GetPaddingEnd() >= 0;
}

}  // namespace KIVO::QOR
