/*
 * Passes calls on to one wrapped element and connects the two through a callback, so that a change
 * in the wrapped element also invalidates the wrapper. Visibility, direction, state and bounds are
 * kept in the wrapper too and handed to an element that is set later; other values live only in
 * the wrapped element. The pointer becomes empty when that element is destroyed, so the methods
 * test it before each use.
 */
#include "qor/element/element_wrapper.h"

namespace KIVO::QOR {

ElementWrapper::ElementWrapper(Element* element) {
    // Comes before SetElement, because the callback knows the wrapper only through this call and
    // needs it to refuse an element that contains the wrapper.
    elementCallback_.AddParent(this);
    if (element != nullptr) {
        SetElement(element);
    }
}

void ElementWrapper::SetElement(Element* element) {
    // Attaches to the new element before letting go of the old one, so a refusal leaves the
    // wrapper as it was.
    if (element != nullptr && !elementCallback_.Attach(*element)) {
        return;  // `element` contains this wrapper
    }
    // If the same element is set again, its callback has to stay; removing it here would undo the
    // Attach above.
    if (element_ && element_ != element) {
        element_->RemoveAttributesChangedCallBack(&elementCallback_);
    }
    element_ = element;
    if (element != nullptr) {
        element->SetVisible(IsVisible(), /*restart=*/true);
        element->SetLayoutDirection(GetLayoutDirection());
        element->UpdateState(state_);
        // Goes through the virtual function, so a subclass can place the element within the
        // wrapper's own bounds.
        element->SetBounds(GetElementBounds(GetBounds()));
    }
    // Needed for null as well, so that the old element disappears from the screen.
    Invalidate();
}

void ElementWrapper::UpdateState(UIComponentState state) {
    state_ = state;
    if (element_) {
        element_->UpdateState(state);
    }
}

bool ElementWrapper::SetVisible(bool visible, bool restart) {
    const bool changed = Element::SetVisible(visible, restart);
    // The wrapped element comes first in the condition. After `changed ||`, it would be skipped
    // whenever the wrapper itself had changed.
    return (element_ && element_->SetVisible(visible, restart)) || changed;
}

bool ElementWrapper::OnLayoutDirectionChanged(int direction) {
    if (element_) {
        element_->SetLayoutDirection(direction);
    }
    return true;
}

void ElementWrapper::OnBoundsChange(const RectT<int>& bounds) {
    if (!element_) {
        return;
    }
    // Computes from the new bounds passed in, as SetElement does from the current ones.
    element_->SetBounds(GetElementBounds(bounds));
    Invalidate();
}

int ElementWrapper::GetType() const {
    return element_ ? element_->GetType() : TYPE_EMPTY_WRAPPER;
}

const Element* ElementWrapper::Unwrap() const {
    // Follows nested wrappers down to the innermost element; an empty wrapper counts as that
    // element itself.
    return element_ ? element_->Unwrap() : this;
}

Element::SharedProps* ElementWrapper::GetElementProps() const {
    return element_ ? element_->GetElementProps() : Element::GetElementProps();
}

bool ElementWrapper::IsStateful() const {
    return element_ && element_->IsStateful();
}

bool ElementWrapper::HasFocusStateSpecified() const {
    return element_ && element_->HasFocusStateSpecified();
}

void ElementWrapper::SetStateColor(const UIStateColor& color) {
    if (element_) {
        element_->SetStateColor(color);
    }
}

void ElementWrapper::SetBlendMode(SkBlendMode mode) {
    if (element_) {
        element_->SetBlendMode(mode);
    }
}

void ElementWrapper::SetTintList(UIComponentState state) {
    if (element_) {
        element_->SetTintList(state);
    }
}

sk_sp<SkColorFilter> ElementWrapper::GetTintList() const {
    return element_ ? element_->GetTintList() : nullptr;
}

bool ElementWrapper::IsTintEnabled() const {
    return element_ && element_->IsTintEnabled();
}

void ElementWrapper::SetColorFilter(const float* matrix) {
    if (element_) {
        element_->SetColorFilter(matrix);
    }
}

const float* ElementWrapper::GetColorFilter() const {
    return element_ ? element_->GetColorFilter() : nullptr;
}

// The alpha is not stored here. A value set on an empty wrapper is lost, and an element set later
// keeps its own.
void ElementWrapper::SetAlpha(int alpha) {
    if (element_) {
        element_->SetAlpha(alpha);
    }
}

int ElementWrapper::GetAlpha() const {
    return element_ ? element_->GetAlpha() : MAX_ALPHA;
}

bool ElementWrapper::GetAlphaEnable() const {
    return element_ && element_->GetAlphaEnable();
}

void ElementWrapper::SkipAnimation() {
    if (element_) {
        element_->SkipAnimation();
    }
}

int ElementWrapper::GetOptimalWidth() const {
    // Reports -1 when there is no element to ask.
    return element_ ? element_->GetOptimalWidth() : -1;
}

int ElementWrapper::GetOptimalHeight() const {
    return element_ ? element_->GetOptimalHeight() : -1;
}

bool ElementWrapper::GetPadding(RectT<int>& padding) const {
    return element_ ? element_->GetPadding(padding) : Element::GetPadding(padding);
}

void ElementWrapper::SetAutoMirror(bool value) {
    if (element_) {
        // Changes the properties that GetElementProps returns: those of the wrapped element.
        Element::SetAutoMirror(value);
    }
}

bool ElementWrapper::GetAutoMirror() const {
    // The test for an element comes first, since an empty wrapper would otherwise answer from its
    // own properties.
    return element_ && Element::GetAutoMirror();
}

}  // namespace KIVO::QOR
