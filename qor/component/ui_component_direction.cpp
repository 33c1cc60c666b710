// Padding, and the layout direction that it depends on.
//
// To *resolve* a property is to find its value for the layout direction, for example which of the
// start and the end padding is the left one. ResolveRtlPropertiesIfNeeded resolves whatever is not
// resolved yet. In names, `Context` stands for the locale of the host.

#include <algorithm>

#include "base/call_if_set.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_component_container.h"
#include "qor/element/element.h"

namespace KIVO::QOR {

std::atomic<bool> UIComponent::isDirtyLayoutDirectionFromContext_ = true;
std::atomic<bool> UIComponent::isLayoutRtlInContext_ = false;

// Padding. ----------------------------------------------------------------------------------------

void UIComponent::SetPadding(int left, int top, int right, int bottom) {
    ResetResolvedPadding();
    userPadding_.Set({left, top, right, bottom});
    InternalSetPadding();
}

void UIComponent::SetPaddingRelative(int start, int top, int end, int bottom) {
    ResetResolvedPadding();
    userPadding_.SetRelative(start, top, end, bottom, IsLayoutRtl());
    InternalSetPadding();
}

void UIComponent::SetBgPadding(int left, int top, int right, int bottom, bool apply) {
    RelativeSides padding;
    padding.Set({left, top, right, bottom});
    ChangeBgPadding(padding, apply);
}

void UIComponent::SetBgPaddingRelative(int start, int top, int end, int bottom, bool apply) {
    RelativeSides padding;
    padding.SetRelative(start, top, end, bottom, IsLayoutRtl());
    ChangeBgPadding(padding, apply);
}

void UIComponent::ChangeBgPadding(const RelativeSides& padding, bool apply) {
    if (!(padding == backgroundPadding_)) {
        ResetResolvedPadding();
        backgroundPadding_ = padding;
    }
    if (apply) {
        InternalSetPadding();
    }
}

void UIComponent::SetPaddingFromBackground(bool apply) {
    const Element* background = GetBackground();
    if (background == nullptr) {
        return;
    }
    RectT<int> padding;  // {left, top, right - left, bottom - top}, see Element::GetPadding
    background->GetPadding(padding);
    const int right = SaturatingAdd(padding.x, padding.width);
    const int bottom = SaturatingAdd(padding.y, padding.height);
    if (background->IsMirrored()) {
        // The background is drawn mirrored, so its left padding is needed on the right, where the
        // line starts.
        SetBgPaddingRelative(padding.x, padding.y, right, bottom, apply);
    } else {
        SetBgPadding(padding.x, padding.y, right, bottom, apply);
    }
}

bool UIComponent::InternalSetPadding() {
    Sides bars;
    if (!IsScrollbarOverlapEnabled()) {
        (IsLayoutRtl() ? bars.left : bars.right) =
            IsVerticalScrollBarEnabled() ? GetScrollbarThickness() : 0;
        bars.bottom = IsHorizontalScrollBarEnabled() ? GetScrollbarThickness() : 0;
    }
    Sides padding;
    for (int Sides::*side : {&Sides::left, &Sides::top, &Sides::right, &Sides::bottom}) {
        const int64_t wanted = std::max(userPadding_.*side, backgroundPadding_.*side);
        padding.*side = std::max(SaturatedInt(wanted + bars.*side), 0);
    }
    if (padding == padding_) {
        return false;
    }
    padding_ = padding;
    RequestLayout();
    SetDirty();
    SetElementBounds();
    return true;
}

Sides UIComponent::GetResolvedUserPadding() {
    if (!IsPaddingResolved()) {
        ResolvePadding();
    }
    return userPadding_;
}

int UIComponent::GetPaddingLeft() {
    return GetResolvedUserPadding().left;
}

int UIComponent::GetPaddingRight() {
    return GetResolvedUserPadding().right;
}

int UIComponent::GetPaddingStart() {
    return IsLayoutRtl() ? GetResolvedUserPadding().right : GetResolvedUserPadding().left;
}

int UIComponent::GetPaddingEnd() {
    return IsLayoutRtl() ? GetResolvedUserPadding().left : GetResolvedUserPadding().right;
}

// The direction. ----------------------------------------------------------------------------------

void UIComponent::SetLayoutDirection(unsigned direction) {
    const uint32_t bits = direction << RAW_DIRECTION_SHIFT & RAW_DIRECTION_MASK;
    if (bits == (directionFlags_ & RAW_DIRECTION_MASK)) {
        return;
    }
    directionFlags_ = (directionFlags_ & ~RAW_DIRECTION_MASK) | bits;
    ResetRtlProperties();
    ResolveRtlPropertiesIfNeeded();
    RequestLayout();
    Invalidate();
}

bool UIComponent::NeedRtlPropertiesResolution() const {
    return !IsLayoutDirectionResolved() || !IsPaddingResolved() || !AreElementsResolved();
}

bool UIComponent::CanResolveLayoutDirection() const {
    return !IsLayoutDirectionInherited() ||
           (parent_ != nullptr && parent_->CanResolveLayoutDirection());
}

bool UIComponent::NeedResolveRtlFromContext() const {
    return GetRawLayoutDirection() == LAYOUT_DIRECTION_LOCALE || !CanResolveLayoutDirection();
}

bool UIComponent::IsLayoutRtlInContext() {
    if (!isDirtyLayoutDirectionFromContext_) {
        return isLayoutRtlInContext_;
    }
    if (!*isLayoutRtlFromContextCallback_) {
        return false;  // and leaves it to the next component with a callback to ask the host
    }
    const bool rtl = CallIfSet(*isLayoutRtlFromContextCallback_);
    isLayoutRtlInContext_ = rtl;
    isDirtyLayoutDirectionFromContext_ = false;
    return rtl;
}

// Resolving. --------------------------------------------------------------------------------------

bool UIComponent::ResolveRtlPropertiesIfNeeded() {
    if (!NeedRtlPropertiesResolution()) {
        return false;
    }
    if (!IsLayoutDirectionResolved()) {
        ResolveLayoutDirection();
        ResolveLayoutConfig();
    }
    if (!AreElementsResolved()) {
        ResolveElements();
    }
    if (!IsPaddingResolved()) {
        ResolvePadding();
    }
    RefreshCornerMark();
    OnRtlPropertiesChangedInternal(GetLayoutDirection());  // again, if ResolvePadding has run
    return true;
}

bool UIComponent::ResolveLayoutDirection() {
    const bool wasResolved = IsLayoutDirectionResolved();
    const bool wasRtl = IsLayoutRtl();
    directionFlags_ &= ~(RESOLVED_RTL | DIRECTION_RESOLVED);

    bool rtl = GetRawLayoutDirection() == LAYOUT_DIRECTION_RTL;
    if (NeedResolveRtlFromContext()) {
        rtl = IsLayoutRtlInContext();
    } else if (IsLayoutDirectionInherited()) {
        if (!parent_->IsLayoutDirectionResolved()) {
            return false;
        }
        rtl = parent_->IsLayoutRtl();
    }
    directionFlags_ |= DIRECTION_RESOLVED;
    if (rtl) {
        directionFlags_ |= RESOLVED_RTL;
    }
    if (rtl != wasRtl || !wasResolved) {
        // A getter may have resolved the padding for the old direction.
        directionFlags_ &= ~PADDING_RESOLVED;
    }
    return true;
}

void UIComponent::ResolveLayoutConfig() {
    CallIfSet(*resolveLayoutConfigCallback_, GetLayoutDirection());
    layoutConfig_->ResolveLayoutDirection(GetLayoutDirection());
}

void UIComponent::ResolveElements() {
    if (!IsLayoutDirectionResolved() && IsLayoutDirectionInherited()) {
        return;  // the direction is not known yet, so the elements stay unresolved
    }
    directionFlags_ |= ELEMENTS_RESOLVED;
    // A new direction needs a layout, but Measure skips a component whose specs are unchanged. So
    // request the layout here. A component that is not attached needs that only if it keeps an
    // earlier size, such as a row that comes back to its list.
    const bool directionChanged = std::exchange(shownRtl_, IsLayoutRtl()) != IsLayoutRtl();
    const bool keepsMeasuredSize = (measureFlags_ & LAYOUT_REQUESTED) == 0;
    if (directionChanged && (attachedToWindow_ || keepsMeasuredSize)) {
        RequestLayout();
        Invalidate();
    }
    OnResolveElements(IsLayoutDirectionResolved() ? GetLayoutDirection() : GetRawLayoutDirection());
}

void UIComponent::OnResolveElements(int direction) {
    for (const LayerSlot slot :
         {LAYER_SLOT_BACKGROUND, LAYER_SLOT_CORNER_MARK_BACKGROUND, LAYER_SLOT_FOREGROUND,
          LAYER_SLOT_FOCUS_BORDER, LAYER_SLOT_FOCUS_SHAPE}) {
        if (Element* element = GetSlotElement(slot)) {
            element->SetLayoutDirection(direction);
        }
    }
    contentGroup_.SetElementLayoutDirection(direction);
    PlaceCornerMark(GetWidth());
    SetPaddingFromBackground(/*apply=*/false);
}

void UIComponent::ResolvePadding() {
    userPadding_.Resolve(IsLayoutRtl());
    backgroundPadding_.Resolve(IsLayoutRtl());
    // The flag is set before the listeners run: one that reads the padding must not resolve it
    // again.
    directionFlags_ |= PADDING_RESOLVED;
    InternalSetPadding();
    // The listeners for the direction are also called when the padding is resolved. But if one of
    // them sets another padding and reads it, that must not call the listeners again.
    if ((directionFlags_ & NOTIFYING_OF_PADDING) != 0) {
        return;
    }
    directionFlags_ |= NOTIFYING_OF_PADDING;
    OnRtlPropertiesChangedInternal(GetLayoutDirection());
    directionFlags_ &= ~NOTIFYING_OF_PADDING;
    // A padding that a listener has set is already for this direction.
    directionFlags_ |= PADDING_RESOLVED;
}

void UIComponent::OnRtlPropertiesChangedInternal(int direction) {
    CallIfSet(*rtlPropertiesCallback_, direction);
    OnRtlPropertiesChanged(direction);
}

void UIComponent::ResetResolvedLayoutDirection() {
    directionFlags_ &= ~(RESOLVED_RTL | DIRECTION_RESOLVED);
}

void UIComponent::ResetResolvedPadding() {
    directionFlags_ &= ~PADDING_RESOLVED;
}

void UIComponent::ResetResolvedElements() {
    directionFlags_ &= ~ELEMENTS_RESOLVED;
}

void UIComponent::ResetRtlProperties() {
    ResetResolvedLayoutDirection();
    ResetResolvedPadding();
    ResetResolvedElements();
}

}  // namespace KIVO::QOR
