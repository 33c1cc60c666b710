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

/// Shows which page of a slider is the current one, and can turn the slider to another page.
///
/// By default, the host draws the indicator, with an animation that is called gravitational. The
/// engine then only stores the selection and the size. If that animation is off, the engine draws a
/// centred row of items: one element for each page.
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

    /// The slider may be null, and may be destroyed before the indicator.
    void SetPageSlider(UIPageSlider* slider);
    UIPageSlider* GetPageSlider() const { return slider_.Get(); }
    /// Returns the number of pages; 0 without a slider.
    size_t GetItemCount() const { return slider_ ? slider_->GetItemCount() : 0; }
    /// Turns the slider to the page at this position, and notifies the selection listeners.
    void SetCurrentItem(size_t item);
    int64_t GetCurrentItem() const { return selected_; }
    /// Returns the list, to which the caller can add listeners.
    SelectionListeners& GetSelectionListeners() { return listeners_; }
    void RemoveOnSelectedCallback(std::shared_ptr<ItemSelectionListener> listener);

    /// Sets the looks of the items, and switches the gravitational animation off. `selected` shows
    /// the current page. An item has the size of its element's bounds, or 100 x 100 pixels without
    /// bounds.
    ///
    /// Null stands for a default element. But if only `normal` is null, the items keep their old
    /// looks: callers may rely on that. The caller owns the elements, and may destroy them before
    /// the indicator.
    void SetItemElement(Element* normal, Element* selected);
    /// Returns null if the default element is shown.
    Element* GetNormalElement() const { return normalElement_.Get(); }
    Element* GetSelectedElement() const { return selectedElement_.Get(); }
    /// Despite its name, sets the gap between two items, in pixels.
    void SetItemOffset(int offset);
    int GetItemOffset() const { return itemOffset_; }
    /// Allows the gravitational animation, as by default, or switches it off.
    void EnableAnimation(bool enabled);
    /// Returns whether the host draws the indicator: the animation is allowed, and the system has
    /// chosen it.
    bool IsGravitationalAnimationOn() const;
    /// Despite its name, only sets the size that the indicator wants while the gravitational
    /// animation is on.
    void SetContentWidthHeight(int width, int height) { animationSize_ = {width, height}; }
    /// Call this after an element has changed its look or its bounds.
    void RequestUpdate();

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    using UIComponent::OnLayout;
    void OnLayout(const RectT<int>& rect) override;

private:
    class PageChangeListener : public UIPageSlider::UIPageChangeListener {
    public:
        explicit PageChangeListener(UIPageSliderIndicator& indicator) : indicator_(indicator) {}
        void OnPageSelected(size_t item) override;
        /// Needed for a slider that gets another provider: it reports its state, but no selected
        /// page.
        void OnPageScrollStateChanged(int /*state*/) override { indicator_.UpdateFromSlider(); }

    private:
        UIPageSliderIndicator& indicator_;
    };

    /// The sizes of the two kinds of items.
    struct ItemSizes {
        Vector2<int> GetRowSize(size_t count, int gap) const;

        Vector2<int> normal;
        Vector2<int> selected;
    };

    void LeaveSlider();
    void UpdateFromSlider();
    /// Returns whether the size of the indicator depends on the items.
    bool WrapsItems() const;
    /// Makes one layer for each page, or none while the host draws the indicator. If their number
    /// has changed, also clears the selection of a page that no longer exists.
    void UpdateLayersCount();
    /// Gives the layers their elements and places.
    void UpdateLayers();
    ItemSizes GetItemSizes() const;
    Element* GetOrCreateDefaultElement(bool selected);

    PageChangeListener pageChangeListener_{*this};
    SharedDataPointer<UIPageSlider> slider_;
    int64_t selected_ = NO_SELECTION;
    int itemOffset_ = 0;
    SharedDataPointer<Element> normalElement_;
    SharedDataPointer<Element> selectedElement_;
    std::unique_ptr<ShapeElement> defaultNormalElement_;
    std::unique_ptr<ShapeElement> defaultSelectedElement_;
    std::vector<UIElementLayer*> itemLayers_;  // the component deletes them with itself
    bool animationEnabled_ = true;
    unsigned animationOption_;  // the system's choice, read once by the constructor
    Vector2<int> animationSize_;
    SelectionListeners listeners_;
};

}  // namespace KIVO::QOR
