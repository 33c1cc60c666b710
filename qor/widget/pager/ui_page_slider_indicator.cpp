#include "qor/widget/pager/ui_page_slider_indicator.h"

#include <algorithm>
#include <utility>

#include "base/call_if_set.h"
#include "qor/device/system_parameters.h"
#include "qor/element/shape_element.h"
#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {
namespace {

/// The system parameter for the animation. If it is GRAVITATIONAL, the host draws the indicator.
constexpr const char* ANIMATION_OPTION_KEY = "zqv_qj.graphic.pagesliderindicator_animation_option";
constexpr unsigned GRAVITATIONAL = 1;

constexpr int DEFAULT_ITEM_SIZE = 100;
constexpr int DEFAULT_STROKE_WIDTH = 2;

Vector2<int> GetItemSize(const Element* element) {
    if (element == nullptr || element->GetBounds() == Element::DEFAULT_BOUNDS_RECT) {
        return {DEFAULT_ITEM_SIZE, DEFAULT_ITEM_SIZE};
    }
    return {element->GetBounds().width, element->GetBounds().height};
}

}  // namespace

UIPageSliderIndicator::UIPageSliderIndicator()
    : animationOption_(system::GetUintParameter(ANIMATION_OPTION_KEY, GRAVITATIONAL)) {
    SetClassName("UIPageSliderIndicator");
}

UIPageSliderIndicator::~UIPageSliderIndicator() {
    LeaveSlider();
}

// The selection. ----------------------------------------------------------------------------------

void UIPageSliderIndicator::SetPageSlider(UIPageSlider* slider) {
    LeaveSlider();
    slider_ = slider;
    UpdateFromSlider();
    if (slider != nullptr) {
        slider->GetPageChangeListeners().RegisterObserver(pageChangeListener_);
    }
}

void UIPageSliderIndicator::LeaveSlider() {
    if (slider_) {
        slider_->GetPageChangeListeners().UnregisterObserver(pageChangeListener_);
    }
}

void UIPageSliderIndicator::UpdateFromSlider() {
    UpdateLayersCount();
    if (slider_) {
        selected_ = static_cast<int64_t>(slider_->GetCurrentItem());
    }
    UpdateLayers();
}

void UIPageSliderIndicator::PageChangeListener::OnPageSelected(size_t item) {
    // If an earlier listener has turned the slider to another page, `item` is out of date, and
    // SetCurrentItem would turn the slider back.
    if (item == indicator_.slider_->GetCurrentItem()) {
        indicator_.SetCurrentItem(item);
    }
}

void UIPageSliderIndicator::SetCurrentItem(size_t item) {
    if (slider_ && slider_->GetCurrentItem() != item) {
        slider_->SetCurrentItem(item, /*smooth=*/true);
    }
    selected_ = NO_SELECTION;
    if (slider_ && slider_->GetCurrentItem() < GetItemCount()) {
        selected_ = static_cast<int64_t>(slider_->GetCurrentItem());
    }
    UpdateLayersCount();
    UpdateLayers();

    listeners_.ForEach([&](const auto& listener) { CallIfSet(listener->onSelected, item); });
    RequestLayout();
}

void UIPageSliderIndicator::RemoveOnSelectedCallback(
    std::shared_ptr<ItemSelectionListener> listener) {
    listeners_.Remove(listener);
}

// The look. ---------------------------------------------------------------------------------------

bool UIPageSliderIndicator::IsGravitationalAnimationOn() const {
    return animationEnabled_ && animationOption_ == GRAVITATIONAL;
}

void UIPageSliderIndicator::EnableAnimation(bool enabled) {
    if (std::exchange(animationEnabled_, enabled) != enabled) {
        RequestUpdate();
    }
}

void UIPageSliderIndicator::SetItemElement(Element* normal, Element* selected) {
    normalElement_ = normal;
    selectedElement_ = selected;
    if (IsGravitationalAnimationOn()) {
        EnableAnimation(false);  // also requests the update
    } else {
        RequestUpdate();
    }
}

void UIPageSliderIndicator::SetItemOffset(int offset) {
    itemOffset_ = offset;
    RequestUpdate();
}

void UIPageSliderIndicator::RequestUpdate() {
    UpdateLayersCount();
    UpdateLayers();
    if (WrapsItems()) {
        RequestLayout();
    }
}

bool UIPageSliderIndicator::WrapsItems() const {
    return GetLayoutConfig()->width == MATCH_CONTENT || GetLayoutConfig()->height == MATCH_CONTENT;
}

Element* UIPageSliderIndicator::GetOrCreateDefaultElement(bool selected) {
    auto& element = selected ? defaultSelectedElement_ : defaultNormalElement_;
    if (element == nullptr) {
        const auto color = selected ? Colors::RgbColor(0, 255, 0) : Colors::RgbColor(0, 0, 255);
        element = std::make_unique<ShapeElement>();
        element->SetCornerRadius(DEFAULT_ITEM_SIZE / 2.0f);
        element->SetColor(color);
        element->SetStroke(DEFAULT_STROKE_WIDTH, color);
        element->SetBounds({0, 0, DEFAULT_ITEM_SIZE, DEFAULT_ITEM_SIZE});
    }
    return element.get();
}

UIPageSliderIndicator::ItemSizes UIPageSliderIndicator::GetItemSizes() const {
    return {GetItemSize(normalElement_.Get()), GetItemSize(selectedElement_.Get())};
}

Vector2<int> UIPageSliderIndicator::ItemSizes::GetRowSize(size_t count, int gap) const {
    // A double, because the provider may report any number of pages.
    const double width =
        (static_cast<double>(normal.x) + gap) * (static_cast<double>(count) - 1) + selected.x;
    return {TruncToInt(width), std::max(normal.y, selected.y)};
}

// Measuring and layout. ---------------------------------------------------------------------------

void UIPageSliderIndicator::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    const Vector2<int> wanted = IsGravitationalAnimationOn()
                                    ? animationSize_
                                    : GetItemSizes().GetRowSize(GetItemCount(), itemOffset_);
    SetContentMeasuredDimension(GetWidthByMeasureSpec(widthSpec, wanted.x),
                                GetHeightByMeasureSpec(heightSpec, wanted.y));
}

void UIPageSliderIndicator::OnLayout(const RectT<int>& rect) {
    UIComponent::OnLayout(rect);
    UpdateFromSlider();
}

void UIPageSliderIndicator::UpdateLayersCount() {
    const size_t count = IsGravitationalAnimationOn() ? 0 : GetItemCount();
    if (count == itemLayers_.size()) {
        return;
    }
    while (itemLayers_.size() < count) {
        AddLayer(*itemLayers_.emplace_back(new UIElementLayer()));
    }
    while (itemLayers_.size() > count) {
        const std::unique_ptr<UIElementLayer> layer(itemLayers_.back());
        itemLayers_.pop_back();
        RemoveLayer(*layer);
    }
    if (selected_ >= static_cast<int64_t>(GetItemCount())) {
        selected_ = NO_SELECTION;
    }
    SetDirty();
    if (WrapsItems()) {
        RequestLayout();
    }
}

void UIPageSliderIndicator::UpdateLayers() {
    if (IsGravitationalAnimationOn() || itemLayers_.empty()) {
        return;
    }
    const bool hasOnlySelectedElement = !normalElement_ && selectedElement_;
    if (hasOnlySelectedElement) {
        return;  // the items keep their old looks: callers may rely on that
    }
    Element* const normal =
        normalElement_ ? normalElement_.Get() : GetOrCreateDefaultElement(/*selected=*/false);
    Element* const selected =
        selectedElement_ ? selectedElement_.Get() : GetOrCreateDefaultElement(/*selected=*/true);
    const ItemSizes sizes = GetItemSizes();
    const Vector2<int> row = sizes.GetRowSize(itemLayers_.size(), itemOffset_);
    const int64_t count = std::ssize(itemLayers_);
    const int64_t highlighted = IsLayoutRtl() ? count - 1 - selected_ : selected_;

    int64_t x = std::max<int64_t>(0, (int64_t{GetContentWidth()} - row.x) / 2);
    for (int64_t i = 0; i < count; ++i) {
        const Vector2<int> size = i == highlighted ? sizes.selected : sizes.normal;
        const int64_t y =
            row.y <= GetContentHeight() ? (int64_t{GetContentHeight()} - size.y) / 2 : 0;
        ShowElement(*itemLayers_[i], i == highlighted ? selected : normal);
        itemLayers_[i]->SetRect({SaturatedInt(x), SaturatedInt(y), size.x, size.y});
        x += int64_t{size.x} + itemOffset_;
    }
}

}  // namespace KIVO::QOR
