#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/listener_list.h"
#include "qor/widget/pager/ui_page_slider.h"

namespace KIVO::QOR {

class ShapeElement;

/// Shows which page of a slider is the current one, and can turn the slider.
///
/// At first the host draws it, as the gravitational animation, and the engine only keeps the
/// selection and the size. Without that animation it is a centred row of elements, one a page.
class UIPageSliderIndicator : public UIComponent {
    QOR_TYPE(UIPageSliderIndicator, UIComponent)

public:
    static constexpr int64_t NO_SELECTION = -1;

    struct ItemSelectionListener {
        std::function<void(size_t item)> onSelected;
    };
    using SelectionListeners = ListenerList<std::shared_ptr<ItemSelectionListener>>;

    UIPageSliderIndicator();
    ~UIPageSliderIndicator() override;

    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// May be null, and may end first.
    void SetPageSlider(UIPageSlider* slider);
    UIPageSlider* GetPageSlider() const { return slider_.Get(); }
    /// The slider's; 0 without one.
    size_t GetItemCount() const { return slider_ ? slider_->GetItemCount() : 0; }
    /// Turns the slider there, and tells the listeners.
    void SetCurrentItem(size_t item);
    int64_t GetCurrentItem() const { return selected_; }
    /// To add to.
    SelectionListeners& GetSelectionListeners() { return listeners_; }
    void RemoveOnSelectedCallback(std::shared_ptr<ItemSelectionListener> listener);

    /// Ends the gravitational animation. An item has the size of its element's bounds, or else
    /// 100 x 100. The elements stay with the caller, may be null, and may end first.
    void SetItemElement(Element* normal, Element* selected);
    /// Null where a default one shows.
    Element* GetNormalElement() const { return normalElement_.Get(); }
    Element* GetSelectedElement() const { return selectedElement_.Get(); }
    /// Despite its name, sets the gap between two items, in pixels.
    void SetItemOffset(int offset);
    int GetItemOffset() const { return itemOffset_; }
    void EnableAnimation(bool enabled);
    bool IsGravitationalAnimationOn() const;
    /// Despite its name, only sets the size that the indicator wants while the gravitational
    /// animation is on.
    void SetContentWidthHeight(int width, int height) { animationSize_ = {width, height}; }
    /// After a change of the items' look.
    void RequestUpdate();

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    using UIComponent::OnLayout;
    void OnLayout(const RectT<int>& rect) override;

private:
    class PageChangeListener : public UIPageSlider::UIPageChangeListener {
    public:
        explicit PageChangeListener(UIPageSliderIndicator& indicator) : indicator_(indicator) {}
        void OnPageSelected(size_t item) override;
        /// All that a slider tells when it gets another provider.
        void OnPageScrollStateChanged(int /*state*/) override { indicator_.UpdateFromSlider(); }

    private:
        UIPageSliderIndicator& indicator_;
    };

    struct ItemPaintData {
        Vector2<int> GetRowSize(size_t count, int gap) const;

        Vector2<int> normal;
        Vector2<int> selected;
    };

    void LeaveSlider();
    void UpdateFromSlider();
    bool WrapsItems() const;
    /// None while the host draws the animation.
    void UpdateLayersCount();
    void UpdateLayers();
    ItemPaintData GetItemPaintData() const;
    Element* GetOrCreateDefaultElement(bool selected);

    PageChangeListener pageChangeListener_{*this};
    SharedDataPointer<UIPageSlider> slider_;
    int64_t selected_ = NO_SELECTION;
    int itemOffset_ = 0;
    SharedDataPointer<Element> normalElement_;
    SharedDataPointer<Element> selectedElement_;
    std::unique_ptr<ShapeElement> defaultNormalElement_;
    std::unique_ptr<ShapeElement> defaultSelectedElement_;
    std::vector<UIElementLayer*> itemLayers_;  // they end with the component
    bool animationEnabled_ = true;
    unsigned animationOption_;
    Vector2<int> animationSize_;
    SelectionListeners listeners_;
};

}  // namespace KIVO::QOR
