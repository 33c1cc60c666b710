#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/widget/data/item_cache.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIBaseDataComponent;
class UIComponentTransition;

/// Animates the items of a data container after insertions and removals: new items grow, removed
/// ones shrink, and the others move to their new places.
///
/// The container calls SetUp before the change, TakeRemoved for each item that it removes, and Run
/// after the next layout. Removed items stay its children until they have shrunk.
class ItemTransition {
public:
    using Item = ItemCache::Position2Component;
    using Release = std::function<void(const Item&)>;

    /// `release` gives an item back to the host.
    ItemTransition(UIBaseDataComponent& list, const ItemCache& cache, Release release)
        : list_(list), cache_(cache), release_(std::move(release)) {}

    UIComponentTransition* Get() const { return transition_.Get(); }
    /// Replaces the transition, and ends the animations of the old one. `transition` may be null.
    void Set(UIComponentTransition* transition);

    /// Prepares the animation of an insertion or a removal, unless `isAnimated` is false.
    void SetUp(const ItemShift& shift, bool isAnimated);
    /// Takes over an item that the change removes, and releases it after its animation. Returns
    /// false if the removal is not animated.
    bool TakeRemoved(const Item& item);
    /// Starts the animations that were prepared.
    void Run();
    /// Ends the running animations, drops the prepared ones, and releases the removed items.
    void End();

    /// To be called when a component is destroyed or shown again. If it belongs to a removed item,
    /// forgets that item without releasing it, and returns true.
    bool Forget(const UIComponent* component);
    /// Moves the removed items, so that they scroll with the others.
    void MoveRemoved(const Vector2<int>& distance);

private:
    void ReleaseLeaving();

    UIBaseDataComponent& list_;
    const ItemCache& cache_;
    const Release release_;
    SharedDataPointer<UIComponentTransition> transition_;
    bool isSetUp_ = false;
    ItemShift inserted_;         // the items that the next Run lets grow
    std::vector<Item> removed_;  // the items that the next Run lets shrink
    std::vector<Item> leaving_;  // the items that are shrinking now
};

}  // namespace KIVO::QOR
