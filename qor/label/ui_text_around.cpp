// The elements around the text of a text component, and the distances from its edges.
#include <algorithm>
#include <cstdlib>

#include "base/numbers.h"
#include "qor/label/ui_text.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

namespace {

constexpr UIText::ElementSide RELATIVE_SIDES[] = {UIText::ELEMENT_START, UIText::ELEMENT_TOP,
                                                  UIText::ELEMENT_END, UIText::ELEMENT_BOTTOM};

/// When its element is destroyed, requests a layout that gives the space to the text.
class AroundElementLayer : public UIElementLayer {
public:
    explicit AroundElementLayer(UIComponent& owner) : owner_(owner) {}

    void OnDestroy(const Element* element) override {
        UIElementLayer::OnDestroy(element);
        owner_.RequestLayout();
    }

private:
    UIComponent& owner_;
};

/// Returns the optimal width or height of an element, or 100 if it has none.
int OrFallback(int optimalSize) {
    constexpr int FALLBACK_SIZE = 100;
    return optimalSize == -1 ? FALLBACK_SIZE : optimalSize;
}

/// Returns the bounds of an element. An element that holds others, such as a frame animation, has
/// the bounds of its parts. If these have none, they fill the bounds that were set on the holder.
RectT<int> GetBoundsOrOwn(const Element& element) {
    const RectT<int> bounds = element.GetBounds();
    return bounds == Element::DEFAULT_BOUNDS_RECT ? element.Element::GetBounds() : bounds;
}

/// Returns how much of the spare height of the text layer is on one side of the lines. `near` and
/// `far` are the alignments to that side and to the other.
int GetShareOfSpare(int spare, uint32_t alignment, uint32_t near, uint32_t far) {
    if (spare <= 0 || (alignment & near) != 0) {
        return 0;
    }
    return (alignment & far) != 0 ? spare : spare / 2;
}

}  // namespace

// Setting the elements. --------------------------------------------------------------------------

void UIText::SetAroundElements(Element* left, Element* top, Element* right, Element* bottom) {
    // The elements are stored as start and end. When the direction changes, OnRtlPropertiesChanged
    // swaps these, so that left and right keep their sides.
    lastLayoutDirection_ = GetLayoutDirection();
    if (IsLayoutRtl()) {
        std::swap(left, right);
    }
    SetAroundElements({left, top, right, bottom}, /*relative=*/false);
}

void UIText::SetAroundElementsRelative(Element* start, Element* top, Element* end,
                                       Element* bottom) {
    SetAroundElements({start, top, end, bottom}, /*relative=*/true);
}

void UIText::SetAroundElements(const std::array<Element*, 4>& elements, bool relative) {
    aroundElementsRelative_ = relative;
    RequestLayout();
    for (const ElementSide side : RELATIVE_SIDES) {
        SetAroundElement(side, elements[side]);
    }
    RefreshElementState();
}

void UIText::SetAroundElement(ElementSide side, Element* element) {
    if (element == nullptr && around_->layers[side] == nullptr) {
        return;
    }
    UIElementLayer*& layer = around_.Edit().layers[side];
    if (element == nullptr) {
        RemoveLayer(*layer);
        delete std::exchange(layer, nullptr);
        return;
    }
    if (element->GetBounds() == Element::DEFAULT_BOUNDS_RECT) {
        const SizeT<int> optimal{element->GetOptimalWidth(), element->GetOptimalHeight()};
        // An element that holds others has no optimal size, and keeps its own bounds. Those of a
        // VectorElement no longer count if it has got shared properties without bounds.
        if (optimal.width != -1 || !element->HasOwnBounds()) {
            element->SetBounds({0, 0, OrFallback(optimal.width), OrFallback(optimal.height)});
        }
    }
    if (layer == nullptr) {
        layer = new AroundElementLayer(*this);
        AddLayer(*layer);
    }
    // The element is drawn at its bounds, so the layer reaches from (0, 0) to their far corner.
    const RectT<int> bounds = GetBoundsOrOwn(*element);
    layer->SetWidth(SaturatingAdd(bounds.x, bounds.width));
    layer->SetHeight(SaturatingAdd(bounds.y, bounds.height));
    ShowElement(*layer, element);
}

void UIText::SetAroundElementsPadding(int padding) {
    around_.Edit().padding = padding;
    LayoutAndRedraw();
}

void UIText::SetStyleElement(ElementSide side, Element* element) {
    around_.Edit().fromStyle.at(side) = element;
}

void UIText::ApplyStyleElementsFromAttr() {
    const auto isSet = [](const SharedDataPointer<Element>& element) { return bool{element}; };
    // A host object sets the elements itself.
    if (IsObjectBound() || std::ranges::none_of(around_->fromStyle, isSet)) {
        return;
    }
    const auto [start, top, end, bottom, left, right] = std::exchange(around_.Edit().fromStyle, {});
    if (start || end) {
        SetAroundElementsRelative(start.Get(), top.Get(), end.Get(), bottom.Get());
    } else if (left || top || right || bottom) {
        SetAroundElements(left.Get(), top.Get(), right.Get(), bottom.Get());
    }
}

void UIText::RefreshElement(Element* element) {
    // An element that is around the text and also, for example, the background invalidates the
    // component twice: here and in the base class. Callers may rely on that.
    if (verifyElement(element) && VerifyTargetElement(element) != ELEMENT_NONE) {
        Invalidate();
    }
    UIComponent::RefreshElement(element);
}

void UIText::OnRtlPropertiesChanged(int direction) {
    const bool directionChanged = std::exchange(lastLayoutDirection_, direction) != direction;
    const bool hasLayers =
        around_->layers[ELEMENT_START] != nullptr || around_->layers[ELEMENT_END] != nullptr;
    if (directionChanged && !aroundElementsRelative_ && hasLayers) {
        // Elements that were set as left and right keep their sides, so start and end are swapped.
        auto& layers = around_.Edit().layers;
        std::swap(layers[ELEMENT_START], layers[ELEMENT_END]);
    }
    ResoloveTextAlignment();
}

// Finding an element. ----------------------------------------------------------------------------

UIText::ElementSide UIText::ConvertElementTypeToRelative(ElementSide side) const {
    if (side != ELEMENT_LEFT && side != ELEMENT_RIGHT) {
        return side;
    }
    return (side == ELEMENT_LEFT) != IsLayoutRtl() ? ELEMENT_START : ELEMENT_END;
}

UIText::ElementSide UIText::ConvertElementTypeToAbsolute(ElementSide side) const {
    if (side != ELEMENT_START && side != ELEMENT_END) {
        return side;
    }
    return side == ConvertElementTypeToRelative(ELEMENT_LEFT) ? ELEMENT_LEFT : ELEMENT_RIGHT;
}

UIElementLayer* UIText::GetTargetElementLayer(ElementSide side) const {
    const size_t index = ConvertElementTypeToRelative(side);
    return index < around_->layers.size() ? around_->layers[index] : nullptr;
}

Element* UIText::GetTargetElement(ElementSide side) const {
    const UIElementLayer* layer = GetTargetElementLayer(side);
    return layer != nullptr ? layer->GetElement() : nullptr;
}

std::vector<Element*> UIText::GetAroundElements() const {
    return {GetTargetElement(ELEMENT_LEFT), GetTargetElement(ELEMENT_TOP),
            GetTargetElement(ELEMENT_RIGHT), GetTargetElement(ELEMENT_BOTTOM)};
}

std::vector<Element*> UIText::GetAroundElementsRelative() const {
    return {GetTargetElement(ELEMENT_START), GetTargetElement(ELEMENT_TOP),
            GetTargetElement(ELEMENT_END), GetTargetElement(ELEMENT_BOTTOM)};
}

UIText::ElementSide UIText::VerifyTargetElementRelative(const Element* element) const {
    for (const ElementSide side : RELATIVE_SIDES) {
        if (element != nullptr && GetTargetElement(side) == element) {
            return side;
        }
    }
    return ELEMENT_NONE;
}

UIText::ElementSide UIText::VerifyTargetElement(const Element* element) const {
    return ConvertElementTypeToAbsolute(VerifyTargetElementRelative(element));
}

int UIText::GetTargetElementData(ElementSide side, bool height, bool withPadding) const {
    if (!IsTargetElementValid(side)) {
        return 0;
    }
    const UIElementLayer& layer = *GetTargetElementLayer(side);
    return SaturatingAdd(height ? layer.GetHeight() : layer.GetWidth(),
                         withPadding ? around_->padding : 0);
}

int UIText::GetAroundElementStartHeight() const {
    return GetTargetElementData(ELEMENT_START, /*height=*/true, /*withPadding=*/false);
}

// Paddings. --------------------------------------------------------------------------------------

void UIText::SetPadding(int left, int top, int right, int bottom) {
    UIComponent::SetPadding(std::max(left, 0), std::max(top, 0), std::max(right, 0),
                            std::max(bottom, 0));
    Invalidate();
}

void UIText::SetPaddingRelative(int start, int top, int end, int bottom) {
    UIComponent::SetPaddingRelative(std::max(start, 0), std::max(top, 0), std::max(end, 0),
                                    std::max(bottom, 0));
    Invalidate();
}

int UIText::GetCombinedPaddingLeft() {
    const int padding = GetPaddingLeft();  // first, because it updates the layout direction
    return SaturatingAdd(padding, GetElementLeftWidth());
}

int UIText::GetCombinedPaddingRight() {
    const int padding = GetPaddingRight();  // first, because it updates the layout direction
    return SaturatingAdd(padding, GetElementRightWidth());
}

int UIText::GetCombinedPaddingStart() {
    return SaturatingAdd(GetPaddingStart(), GetElementStartWidth());
}

int UIText::GetCombinedPaddingEnd() {
    return SaturatingAdd(GetPaddingEnd(), GetElementEndWidth());
}

int UIText::GetCombinedPaddingTop() const {
    return SaturatingAdd(GetPaddingTop(), GetElementTopHeight());
}

int UIText::GetCombinedPaddingBottom() const {
    return SaturatingAdd(GetPaddingBottom(), GetElementBottomHeight());
}

int UIText::GetNonTextWidthIncludePadding() {
    return SaturatingAdd(GetNonTextWidth(), GetPaddingLeft(), GetPaddingRight());
}

int UIText::GetNonTextHeightIncludePadding() const {
    return SaturatingAdd(GetNonTextHeight(), GetPaddingTop(), GetPaddingBottom());
}

Rect UIText::GetPossibleRect(int width, int height) const {
    // With MATCH_CONTENT, the text can be as wide as its parent, but as high as it needs.
    const UILayoutConfig& config = *GetLayoutConfig();
    if (UILayoutConfig::IsFixedSize(config.width)) {
        width = config.width;
    }
    if (config.height != MATCH_PARENT) {
        height = config.height == MATCH_CONTENT ? INT_MAX : config.height;
    }
    width = SaturatingSubtract(width, GetHPadding(), GetElementStartWidth(), GetElementEndWidth());
    height =
        SaturatingSubtract(height, GetVPadding(), GetElementTopHeight(), GetElementBottomHeight());
    return Rect(0, 0, static_cast<float>(std::max(width, 0)),
                static_cast<float>(std::max(height, 0)));
}

// Distances from the edges to the lines. ---------------------------------------------------------

int UIText::GetTextToTopSpace() const {
    if (layout_ == nullptr) {
        return GetCombinedPaddingTop();
    }
    const int spare = SaturatingSubtract(textLayer_->GetHeight(), GetLayoutHeight());
    return SaturatingAdd(GetPaddingTop(), textLayer_->GetY(),
                         GetShareOfSpare(spare, textAlignment_, ALIGN_TOP, ALIGN_BOTTOM));
}

int UIText::GetTextToBottomSpace() const {
    if (layout_ == nullptr) {
        return GetCombinedPaddingBottom();
    }
    const int spare = SaturatingSubtract(textLayer_->GetHeight(), GetLayoutHeight());
    return SaturatingAdd(
        GetPaddingBottom(),
        SaturatingSubtract(GetContentHeight(), textLayer_->GetY(), textLayer_->GetHeight()),
        GetShareOfSpare(spare, textAlignment_, ALIGN_BOTTOM, ALIGN_TOP));
}

void UIText::SetFirstBaselineToTopHeight(uint32_t distance) {
    const QORPaint::FontMetrics font = GetPaint()->GetFontMetrics();
    const int64_t above = TruncToInt(includeFontPadding_ ? font.top : font.ascent);  // negative
    if (std::abs(above) < distance) {
        SetPadding(GetPaddingLeft(), SaturatedInt(distance + above), GetPaddingRight(),
                   GetPaddingBottom());
    }
}

void UIText::SetLastBaselineToBottomHeight(uint32_t distance) {
    const QORPaint::FontMetrics font = GetPaint()->GetFontMetrics();
    const int64_t below = TruncToInt(includeFontPadding_ ? font.bottom : font.descent);
    if (std::abs(below) < distance) {
        SetPadding(GetPaddingLeft(), GetPaddingTop(), GetPaddingRight(),
                   SaturatedInt(distance - below));
    }
}

// Unlike the setters, the getters always count the font's own padding. Hosts may rely on that.

int UIText::GetFirstBaselineToTopHeight() const {
    return TruncToInt(static_cast<float>(GetPaddingTop()) - GetPaint()->GetFontMetrics().top);
}

int UIText::GetLastBaselineToBottomHeight() const {
    return TruncToInt(static_cast<float>(GetPaddingBottom()) + GetPaint()->GetFontMetrics().bottom);
}

}  // namespace KIVO::QOR
