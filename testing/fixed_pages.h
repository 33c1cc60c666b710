#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "qor/component/ui_component_container.h"
#include "qor/widget/pager/ui_page_slider_provider.h"

namespace KIVO::QOR {

/// Provides a page slider with pages that exist from the start. A page that the slider has removed
/// is unchanged when it is shown again.
template <size_t COUNT>
class FixedPages : public UIPageSliderProvider {
protected:
    size_t GetCount() const override { return pages_.size(); }
    uint64_t InstantiateItem(UIComponentContainer& container, size_t position) override {
        container.AddComponent(&pages_[position], MATCH_PARENT, MATCH_PARENT);
        return position;
    }
    void DestroyItem(UIComponentContainer& container, size_t position, uint64_t) override {
        container.RemoveComponent(&pages_[position]);
    }
    /// Never called by the slider.
    bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }

    std::array<UIComponentContainer, COUNT> pages_;
};

}  // namespace KIVO::QOR
