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

/// Passes the touches of one scene to its components. It keeps a tree of TouchConsumers, one for
/// each component under a finger. An event goes down that tree as far as the components forward it
/// (`ForwardTouch`), and back up until one consumes it (`OnTouchEvent`).
///
/// The first finger that comes down starts a new tree, and the last one that is lifted ends it. May
/// be used only on the UI thread. The components that get an event may remove any component.
class TouchEventDispatcher {
public:
    TouchEventDispatcher();
    ~TouchEventDispatcher();

    /// Passes the event to the components under the fingers. Returns whether one of them has
    /// consumed it. Ignores a down or an up if its index or the id of its pointer is out of range.
    bool Dispatch(UIComponentContainer& root, const TouchEvent& event);
    /// Ends the current touch without a cancel, and begins a new tree.
    void Reset(UIComponentContainer& root);
    /// Called when the pointer is up. Removes the consumers that track no other pointer.
    void Clear(int pointerId);
    /// Called in each frame. Sends a cancel to each component that has left its parent or the scene
    /// while a finger was on it. Each event does the same, but a resting finger sends none.
    void CancelDetached();
    /// Called when the component has left the scene. The component and all components below it get
    /// a cancel with the next event or frame, and nothing after that.
    void RemoveComponent(const UIComponent& component);

    /// With `force`, keeps the ancestors of the component from taking the current touch over,
    /// except for one that has already asked for it. Without `force`, allows it again.
    void RequestForceForward(const UIComponent& component, bool force);
    /// Takes the touch over from the components inside this one: they get a cancel with the next
    /// event. Returns false if RequestForceForward prevents it.
    bool TryInterceptTouch(const UIComponent& component);

    /// Returns the pointers that are down: bit n stands for the id n.
    uint32_t GetTrackedPointers() const;
    /// Returns the recognizers of all components under the pointer, the inner ones first.
    std::vector<std::shared_ptr<GestureRecognizer>> CollectRecognizers(int pointerId) const;

private:
    struct Tree;

    /// Returns null if the touch has not reached the component.
    TouchConsumer* FindConsumer(const UIComponent& component) const;
    void DropTree();

    std::shared_ptr<Tree> tree_;  // null after the last up; a running dispatch shares it
};

}  // namespace KIVO::QOR
