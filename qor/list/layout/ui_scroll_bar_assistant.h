#pragma once

#include <memory>

namespace KIVO::QOR {

class UIComponent;
class UIListLayoutManager;
class UIOrientationHelper;
class UIState;

/// Estimates the three values of a list's scroll bar from the children nearest to its start and its
/// end. They count items; for a smooth scroll bar pixels, as if all items were as large as the
/// average of those that show. All are 0 without items or children.
class UIScrollBarAssistant {
public:
    /// How far the list is scrolled.
    static int ComputeScrollOffset(const std::shared_ptr<UIState>& state,
                                   const std::shared_ptr<UIOrientationHelper>& helper,
                                   const UIComponent* startChild, const UIComponent* endChild,
                                   const UIListLayoutManager* layoutManager,
                                   bool smoothScrollbarEnabled, bool reverseLayout);
    /// How much shows, and how much there is. Neither depends on the order of the items.
    static int ComputeScrollShowContent(const std::shared_ptr<UIState>& state,
                                        const std::shared_ptr<UIOrientationHelper>& helper,
                                        const UIComponent* startChild, const UIComponent* endChild,
                                        const UIListLayoutManager* layoutManager,
                                        bool smoothScrollbarEnabled, bool reverseLayout = false);
    static int ComputeScrollTotalContent(const std::shared_ptr<UIState>& state,
                                         const std::shared_ptr<UIOrientationHelper>& helper,
                                         const UIComponent* startChild, const UIComponent* endChild,
                                         const UIListLayoutManager* layoutManager,
                                         bool smoothScrollbarEnabled, bool reverseLayout = false);
};

}  // namespace KIVO::QOR
