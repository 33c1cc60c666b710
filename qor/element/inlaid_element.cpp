#include "qor/element/inlaid_element.h"

#include <algorithm>
#include <array>
#include <utility>

namespace KIVO::QOR {
namespace {

using InlayValue = InlaidElement::InlayValue;

/// Returns the optimal width or height of an InlaidElement: that of the wrapped element plus the
/// inlays on both sides. Returns -1 if the wrapped element has none, or gets no space.
int GetInlaidDimension(int elementSize, const InlayValue& before, const InlayValue& after) {
    const float shares = before.GetProportionPart() + after.GetProportionPart();
    const bool hasSpaceForElement = shares < 1;
    if (elementSize < 0 || !hasSpaceForElement) {
        return -1;
    }
    // Here the shares are parts of the element's size. In GetInlay, they are parts of the larger
    // bounds. Callers may rely on that.
    return SaturatingAdd(TruncToInt((1 + shares) * static_cast<float>(elementSize)),
                         before.GetAbsolutePart(), after.GetAbsolutePart());
}

/// Returns left, top, right and bottom, which PackSides has put into a rectangle.
std::array<int64_t, 4> UnpackSides(const RectT<int>& packed) {
    return {packed.x, packed.y, packed.Right(), packed.Bottom()};
}

}  // namespace

void InlayValue::SetAbsolutePart(int pixels) {
    absolutePart_ = std::max(pixels, 0);
}

void InlayValue::SetProportionPart(float share) {
    proportionPart_ = share >= 0 && share < 1 ? share : 0;
}

int InlayValue::GetInlay(int size) const {
    return SaturatingAdd(TruncToInt(static_cast<float>(size) * proportionPart_), absolutePart_);
}

void InlaidElement::InlaidElementSharedProps::CopyFrom(const InlaidElementSharedProps& from) {
    SetAutoMirror(from.GetAutoMirror());
    left = from.left;
    top = from.top;
    right = from.right;
    bottom = from.bottom;
}

void InlaidElement::InlaidElementSharedProps::SetAbsoluteInlay(int l, int t, int r, int b) {
    left.SetAbsolutePart(l);
    top.SetAbsolutePart(t);
    right.SetAbsolutePart(r);
    bottom.SetAbsolutePart(b);
}

void InlaidElement::InlaidElementSharedProps::SetProportionInlay(float l, float t, float r,
                                                                 float b) {
    left.SetProportionPart(l);
    top.SetProportionPart(t);
    right.SetProportionPart(r);
    bottom.SetProportionPart(b);
}

bool InlaidElement::InlaidElementSharedProps::GetInlay(const RectT<int>& bounds,
                                                       RectT<int>& inlay) const {
    const RectT<int> knownBounds = bounds == DEFAULT_BOUNDS_RECT ? EMPTY_RECT : bounds;
    return PackSides(left.GetInlay(knownBounds.width), top.GetInlay(knownBounds.height),
                     right.GetInlay(knownBounds.width), bottom.GetInlay(knownBounds.height), inlay);
}

InlaidElement::InlaidElementSharedProps* InlaidElement::SetSharedProps(
    InlaidElementSharedProps* props, bool copy) {
    return props_.ReplacePropsAndInvalidate(*this, props, copy);
}

void InlaidElement::SetInlay(int left, int top, int right, int bottom) {
    props_->SetAbsoluteInlay(left, top, right, bottom);
    OnBoundsChange(GetBounds());
}

void InlaidElement::SetInlay(float left, float top, float right, float bottom) {
    props_->SetProportionInlay(left, top, right, bottom);
    OnBoundsChange(GetBounds());
}

RectT<int> InlaidElement::GetElementBounds(const RectT<int>& bounds) const {
    if (bounds == DEFAULT_BOUNDS_RECT) {
        return bounds;
    }
    RectT<int> inlay;
    props_->GetInlay(bounds, inlay);
    const auto [left, top, right, bottom] = UnpackSides(inlay);
    return {SaturatedInt(bounds.x + (IsMirrored() ? right : left)), SaturatedInt(bounds.y + top),
            SaturatedInt(bounds.width - left - right), SaturatedInt(bounds.height - top - bottom)};
}

int InlaidElement::GetType() const {
    return GetElement() != nullptr ? TYPE_INLAID : TYPE_EMPTY_WRAPPER;
}

bool InlaidElement::GetPadding(RectT<int>& padding) const {
    RectT<int> inner;
    ElementWrapper::GetPadding(inner);
    auto [left, top, right, bottom] = UnpackSides(inner);
    // GetPadding returns the sides as they are before mirroring. If only one of the two elements is
    // mirrored, the paddings of the wrapped one are on the other sides for the wrapper.
    if (GetElement() != nullptr && GetElement()->IsMirrored() != IsMirrored()) {
        std::swap(left, right);
    }
    RectT<int> inlay;
    props_->GetInlay(GetBounds(), inlay);
    return PackSides(left + inlay.x, top + inlay.y, right + inlay.Right(), bottom + inlay.Bottom(),
                     padding);
}

int InlaidElement::GetOptimalWidth() const {
    return GetInlaidDimension(ElementWrapper::GetOptimalWidth(), props_->left, props_->right);
}

int InlaidElement::GetOptimalHeight() const {
    return GetInlaidDimension(ElementWrapper::GetOptimalHeight(), props_->top, props_->bottom);
}

void InlaidElement::SetAutoMirror(bool value) {
    props_->SetAutoMirror(value);
    if (Element* element = GetElement()) {
        element->SetAutoMirror(value);
    }
}

bool InlaidElement::OnLayoutDirectionChanged(int direction) {
    const bool changed = ElementWrapper::OnLayoutDirectionChanged(direction);
    OnBoundsChange(GetBounds());
    return changed;
}

}  // namespace KIVO::QOR
