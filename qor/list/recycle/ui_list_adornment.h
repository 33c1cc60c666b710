#pragma once

#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/list/recycle/ui_around.h"

namespace KIVO::QOR {

class CanvasHolder;
class UIComponent;
class UIListComponent;
class UIState;

/// Draws something under and over the items of a list, such as dividers, and reserves space around
/// the items. The list does not own it.
class UIListAdornment {
public:
    virtual ~UIListAdornment() = default;
    const SelfReference<UIListAdornment>& GetSelfReference() const { return self_; }

    /// Draws under the items.
    virtual void OnDraw(CanvasHolder* /*canvas*/, UIListComponent* /*list*/,
                        std::shared_ptr<UIState> /*state*/) {}
    /// Draws over the items.
    virtual void OnDrawOver(CanvasHolder* /*canvas*/, UIListComponent* /*list*/,
                            std::shared_ptr<UIState> /*state*/) {}
    /// Sets `offsets` to the space that the adornment needs on each side of the child.
    virtual void GetItemOffsets(UIAround* offsets, UIComponent* /*child*/,
                                UIListComponent* /*list*/, std::shared_ptr<UIState> /*state*/) {
        if (offsets != nullptr) {
            *offsets = {};
        }
    }

private:
    SelfReference<UIListAdornment> self_{this};
};

}  // namespace KIVO::QOR
