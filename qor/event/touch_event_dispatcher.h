#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace KIVO::QOR {

class GestureRecognizer;
class TouchConsumer;
class UIComponent;
class UIComponentContainer;
struct TouchEvent;

/// Carries the touches of one scene to its components. It keeps a tree of TouchConsumers, one for
/// each component under a finger. An event goes down that tree as far as the components forward it
/// (`ForwardTouch`), and back up until one consumes it (`OnTouchEvent`).
///
/// For the UI thread. A component that hears an event may remove any component.
class TouchEventDispatcher {
public:
    TouchEventDispatcher();
    ~TouchEventDispatcher();

    /// Whether a component consumed the event. False for a down or an up whose index or pointer id
    /// is out of range, which nobody hears of.
    bool Dispatch(UIComponentContainer& root, const TouchEvent& event);
    /// Forgets the touch that is under way and begins a new tree.
    void Reset(UIComponentContainer& root);
    /// The pointer is up: consumers that had no other one go.
    void Clear(int pointerId);
    /// Call it in each frame: a component that has left its parent or the scene while a finger is
    /// on it gets a cancel, even if the finger rests.
    void CancelDetached();
    /// Call it when the component has left the scene. It and all below it get a cancel with the
    /// next event or frame, and nothing after that.
    void RemoveComponent(const UIComponent& component);

    /// While `force` holds, no ancestor of the component takes this touch away from it.
    void RequestForceForward(const UIComponent& component, bool force);
    /// Whether the component may take the touch over. If so, those below it get a cancel with the
    /// next event.
    bool TryInterceptTouch(const UIComponent& component);

    /// A bit for the id of each pointer that is down.
    uint32_t GetTrackedPointers() const;
    /// The recognizers of all components under the pointer, the inner ones first.
    std::vector<std::shared_ptr<GestureRecognizer>> CollectRecognizers(int pointerId) const;

private:
    struct Tree;

    /// Null when the touch has not reached the component.
    TouchConsumer* FindConsumer(const UIComponent& component) const;
    void DropTree();
    /// Frees the removed consumers, unless a dispatch is walking the tree.
    void Tidy();

    std::shared_ptr<Tree> tree_;  // null between touches; a running dispatch holds a share
};

}  // namespace KIVO::QOR
