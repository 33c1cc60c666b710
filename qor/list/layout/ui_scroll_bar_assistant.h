#pragma once

#include <memory>

namespace KIVO::QOR {

class UIComponent;
class UIListLayoutManager;
class UIOrientationHelper;
class UIState;

/// Estimates the three values of a list's scroll bar from the outermost visible children:
/// `startChild`, the one nearest to the start of the list, and `endChild`.
///
/// The values count items. For a smooth scroll bar they are in pixels, as if all items had the
/// average length of the visible ones. All values are 0 if the list has no items or no children.
class UIScrollBarAssistant {
public:
    /// Returns how much lies before the visible part.
    static int ComputeScrollOffset(const std::shared_ptr<UIState>& state,
                                   const std::shared_ptr<UIOrientationHelper>& helper,
                                   const UIComponent* startChild, const UIComponent* endChild,
                                   const UIListLayoutManager* layoutManager,
                                   bool smoothScrollbarEnabled, bool reverseLayout);
    /// Returns how much is visible. `reverseLayout` has no effect.
    static int ComputeScrollShowContent(const std::shared_ptr<UIState>& state,
                                        const std::shared_ptr<UIOrientationHelper>& helper,
                                        const UIComponent* startChild, const UIComponent* endChild,
                                        const UIListLayoutManager* layoutManager,
                                        bool smoothScrollbarEnabled, bool reverseLayout = false);
    /// Returns the length of the whole content. `reverseLayout` has no effect.
    static int ComputeScrollTotalContent(const std::shared_ptr<UIState>& state,
                                         const std::shared_ptr<UIOrientationHelper>& helper,
                                         const UIComponent* startChild, const UIComponent* endChild,
                                         const UIListLayoutManager* layoutManager,
                                         bool smoothScrollbarEnabled, bool reverseLayout = false);
};

}  // namespace KIVO::QOR
