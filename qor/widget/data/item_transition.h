#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/widget/data/item_window.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIBaseDataComponent;
class UIComponentTransition;

/// Animates the items of a data container after insertions and removals: new ones grow in, removed
/// ones shrink away, and the others glide. Removed ones stay children until they have shrunk away.
class ItemTransition {
public:
    using Item = ItemWindow::Position2Component;
    using Release = std::function<void(const Item&)>;

    /// `release` gives an item back to the host.
    ItemTransition(UIBaseDataComponent& list, const ItemWindow& window, Release release)
        : list_(list), window_(window), release_(std::move(release)) {}

    UIComponentTransition* Get() const { return transition_.Get(); }
    /// Ends the present transition. `transition` may be null.
    void Set(UIComponentTransition* transition);

    /// Notes where the items are before an insertion or a removal, if that is to be animated.
    void SetUp(const ItemShift& shift, bool isAnimated);
    /// Keeps an item that the change removes. False when it does not shrink away.
    bool TakeRemoved(const Item& item);
    /// Starts what is set up. The change has to be laid out.
    void Run();
    /// Ends what runs, drops what is set up, and releases the removed items.
    void End();

    /// Drops a component that is destroyed or shown again. False when it was no removed item.
    bool Forget(const UIComponent* component);
    /// Scrolls the removed items along.
    void MoveRemoved(const Vector2<int>& distance);

private:
    void ReleaseLeaving();

    UIBaseDataComponent& list_;
    const ItemWindow& window_;
    const Release release_;
    SharedDataPointer<UIComponentTransition> transition_;
    bool isSetUp_ = false;
    ItemShift inserted_;         // items that grow in with the next run
    std::vector<Item> removed_;  // items that shrink away with the next run
    std::vector<Item> leaving_;  // items that shrink away now
};

}  // namespace KIVO::QOR
