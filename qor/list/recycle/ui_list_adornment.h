#pragma once

#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/list/recycle/ui_around.h"

namespace KIVO::QOR {

class CanvasHolder;
class UIComponent;
class UIListComponent;
class UIState;

/// Draws under and over the items of a list, and keeps room around them. The list does not own it.
class UIListAdornment {
public:
    virtual ~UIListAdornment() = default;
    const SelfReference<UIListAdornment>& GetSelfReference() const { return self_; }

    /// Beneath the items.
    virtual void OnDraw(CanvasHolder* /*canvas*/, UIListComponent* /*list*/,
                        std::shared_ptr<UIState> /*state*/) {}
    virtual void OnDrawOver(CanvasHolder* /*canvas*/, UIListComponent* /*list*/,
                            std::shared_ptr<UIState> /*state*/) {}
    /// Writes the room that it wants on each side of the child.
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
