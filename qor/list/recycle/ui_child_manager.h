#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentOwner;
class UILayoutConfig;

/// Manages the children of a list for its layout manager, which deals only with the shown ones.
///
/// Its terms:
///
/// - a *shown* child has been placed by the layout manager;
/// - a *hidden* child stays in the container only until its animation ends, or while the user types
///   in it. It is drawn, but the layout manager ignores it;
/// - an *index* counts only the shown children, an *offset* all of them.
class UIChildManager {
public:
    /// The container that holds the children. Its functions use offsets. This base class is a
    /// container that stays empty, which the manager uses while no other is set.
    class Callback {
    public:
        virtual ~Callback() = default;

        virtual int GetChildCount() const { return 0; }
        virtual void AddComponent(UIComponent* /*child*/, int /*offset*/) {}
        virtual int IndexOfChild(const UIComponent* /*child*/) const { return -1; }
        virtual void RemoveViewAt(int /*offset*/) {}
        virtual void RemoveUnboundedComponent(UIComponent* /*child*/, bool /*animate*/) {}
        virtual UIComponent* GetChildAt(int /*offset*/) const { return nullptr; }
        virtual void RemoveAllViews() {}
        virtual UIComponentOwner* GetChildComponentOwner(UIComponent* /*child*/) const {
            return nullptr;
        }
        virtual void BoundViewToParent(UIComponent* /*child*/, int /*offset*/,
                                       UILayoutConfig* /*config*/) {}
        virtual void UnboundViewFromParent(int /*offset*/) {}
        virtual void OnEnteredHiddenState(UIComponent* /*child*/) {}
        virtual void OnLeftHiddenState(UIComponent* /*child*/) {}
    };

    using ViewCallback = std::function<void(UIComponent&)>;

    const SelfReference<UIChildManager>& GetSelfReference() const { return self_; }
    /// Sets the container, which must exist until ClearCallback.
    void RegisterCallback(Callback& callback) { container_ = &callback; }
    void ClearCallback() { container_ = &noContainer_; }
    /// Despite its name, describes nothing: always returns "null".
    std::string ToString() const { return "null"; }

    // Finding children. ---------------------------------------------------------------------------
    //
    // These functions return null or -1 if there is no such child.

    int GetShownChildCount() const;
    UIComponent* GetShownChildOfIndex(int index) const;
    int GetAllChildCount() const { return container_->GetChildCount(); }
    /// Despite its name, returns one child, by its offset.
    UIComponent* GetAllChildOfIndex(int offset) const { return container_->GetChildAt(offset); }
    int GetOffsetOfIndex(int index) const;
    /// A hidden child has no index.
    int IndexOfChild(const UIComponent& child) const;
    /// Returns the layout position of the first shown child.
    int GetFirtShowPosition() const;

    // Adding and removing. ------------------------------------------------------------------------
    //
    // If no shown child has the index, functions that add append the child, and functions that
    // remove do nothing.

    void AddComponent(UIComponent& child, int index, bool hidden);
    void AddComponent(UIComponent& child, bool hidden) { AddComponent(child, -1, hidden); }
    void RemoveView(UIComponent& child);
    void RemoveViewOfIndex(int index);
    /// Removes the hidden children too. Does not call the observers.
    void RemoveAllViews();

    // A layout pass unbinds children and binds them again. Meanwhile they stay in the scene, and no
    // observer is called.

    void UnboundViewFromParent(int index);
    void BoundViewToParent(UIComponent& child, int index, UILayoutConfig& config, bool hidden);
    /// Removes an unbound child that will not be bound again. A list ignores `animate`.
    void RemoveUnboundedComponent(UIComponent* child, bool animate);

    // Hidden children. ----------------------------------------------------------------------------
    //
    // A hidden child that is destroyed, or removed without this manager, no longer counts as
    // hidden.

    void Hide(UIComponent& child);
    void Unhide(UIComponent& child);
    bool IsHidden(const UIComponent& child) const;
    /// Despite its name, returns one child: the first to be hidden among those whose owner has this
    /// layout position and is neither invalid nor removed.
    UIComponent* GetHiddenViews(int position) const;
    /// Removes the child if it is hidden. Returns false for a shown child, which stays. Returns
    /// false too, and logs an error, if a hidden child was removed without this manager.
    bool RemoveViewIfHidden(UIComponent& child);

    // Observers. ----------------------------------------------------------------------------------
    //
    // Observers are called before a child is added or removed, in the order of their keys. A key
    // that is registered already keeps its function.

    void RegisterAddViewCallback(void* key, const ViewCallback& callback) {
        addViewCallbacks_.emplace(key, callback);
    }
    void UnregisterAddViewCallback(void* key) { addViewCallbacks_.erase(key); }
    void RegisterRemoveViewCallback(void* key, const ViewCallback& callback) {
        removeViewCallbacks_.emplace(key, callback);
    }
    void UnregisterRemoveViewCallback(void* key) { removeViewCallbacks_.erase(key); }

private:
    using ViewCallbacks = std::map<void*, ViewCallback>;

    /// A callback may register or unregister others, or itself.
    static void CallAll(const ViewCallbacks& callbacks, UIComponent& child);
    /// Returns the offsets of the hidden children in ascending order.
    std::vector<int> GetHiddenOffsets() const;
    /// Called before a child is added. Updates the list of hidden children, and returns the offset
    /// for the child.
    int PrepareToAdd(UIComponent& child, int index, bool hidden);
    bool IsInHiddenList(const UIComponent& child) const;
    void AddToHiddenList(UIComponent& child);
    /// Returns whether the child was in that list.
    bool RemoveFromHiddenList(UIComponent& child);

    SelfReference<UIChildManager> self_{this};
    Callback noContainer_;
    Callback* container_ = &noContainer_;
    /// The hidden children, the first to be hidden first. Entries that are not in the container do
    /// not count.
    std::vector<SharedDataPointer<UIComponent>> hiddenChildren_;
    ViewCallbacks addViewCallbacks_;
    ViewCallbacks removeViewCallbacks_;
};

}  // namespace KIVO::QOR
