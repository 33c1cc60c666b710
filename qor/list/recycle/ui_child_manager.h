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

/// The children of a list as its layout manager sees them. A child whose item animates out is
/// hidden: it stays in the container and is drawn, but is not laid out. An *index* counts the shown
/// children, an *offset* all of them.
class UIChildManager {
public:
    /// The real work on the container, by offsets. This base is a container that stays empty.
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
    /// Borrowed until ClearCallback.
    void RegisterCallback(Callback& callback) { container_ = &callback; }
    void ClearCallback() { container_ = &noContainer_; }
    std::string ToString() const { return "null"; }

    // Finding children. Null or -1 when there is none. --------------------------------------------

    int GetShownChildCount() const;
    UIComponent* GetShownChildOfIndex(int index) const;
    int GetAllChildCount() const { return container_->GetChildCount(); }
    /// Despite its name, returns one child, by its offset.
    UIComponent* GetAllChildOfIndex(int offset) const { return container_->GetChildAt(offset); }
    int GetOffsetOfIndex(int index) const;
    /// A hidden child has no index.
    int IndexOfChild(const UIComponent& child) const;
    /// The layout position of the first shown child.
    int GetFirtShowPosition() const;

    // Adding and removing. An index that no shown child has appends, and removes nothing. ---------

    void AddComponent(UIComponent& child, int index, bool hidden);
    void AddComponent(UIComponent& child, bool hidden) { AddComponent(child, -1, hidden); }
    void RemoveView(UIComponent& child);
    void RemoveViewOfIndex(int index);
    /// Hidden ones too. The remove-view callbacks hear nothing.
    void RemoveAllViews();

    /// For the time of a pass: the child stays in the scene, and no callback hears of it.
    void UnboundViewFromParent(int index);
    void BoundViewToParent(UIComponent& child, int index, UILayoutConfig& config, bool hidden);
    /// For an unbound child that does not come back.
    void RemoveUnboundedComponent(UIComponent* child, bool animate);

    // Hidden children. One that is destroyed, or removed past this manager, is hidden no more. ----

    void Hide(UIComponent& child);
    void Unhide(UIComponent& child);
    bool IsHidden(const UIComponent& child) const;
    /// Despite its name, returns one child: the first to be hidden among those whose owner has this
    /// layout position and is neither invalid nor removed.
    UIComponent* GetHiddenViews(int position) const;
    /// True when it was hidden and is removed now, and when it was no child at all.
    bool RemoveViewIfHidden(UIComponent& child);

    // Observers, called in the order of their keys before a child is added or removed. A key keeps
    // its first function. -------------------------------------------------------------------------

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
    /// Ascending.
    std::vector<int> GetHiddenOffsets() const;
    /// Updates the list of hidden children for a child that is about to be added, and returns its
    /// offset.
    int PrepareToAdd(UIComponent& child, int index, bool hidden);
    bool IsInHiddenList(const UIComponent& child) const;
    void AddToHiddenList(UIComponent& child);
    /// Returns whether the child was in that list.
    bool RemoveFromHiddenList(UIComponent& child);

    SelfReference<UIChildManager> self_{this};
    Callback noContainer_;
    Callback* container_ = &noContainer_;
    /// In the order of hiding. Only those count that are in the container.
    std::vector<SharedDataPointer<UIComponent>> hiddenChildren_;
    ViewCallbacks addViewCallbacks_;
    ViewCallbacks removeViewCallbacks_;
};

}  // namespace KIVO::QOR
