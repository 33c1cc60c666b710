#pragma once

#include <map>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// Finds the components of a scene by their ids, or by their accessibility ids, which are called
/// Barrierfree in names. Does not own the components.
class ComponentTree {
public:
    ComponentTree() = default;
    /// Ignores the size of the scene.
    ComponentTree(int /*width*/, int /*height*/) {}
    virtual ~ComponentTree() = default;

    /// Sets the root, which may be null.
    void SetUIRoot(UIComponentContainer* root);
    void SetUIRoot(UIComponentContainer& root) { SetUIRoot(&root); }
    /// Returns null if no root was set, or if it was destroyed.
    UIComponentContainer* GetUIRoot() const;

    /// Adds the component with both its ids. An id that is already used keeps the component that it
    /// has. Always returns true.
    bool AddComponent(UIComponent& component);
    /// Always returns true.
    bool DelComponent(UIComponent& component);
    bool ContainsComponent(const UIComponent& component) const;
    bool ContainsComponent(const long& id) const { return components_.contains(id); }
    /// Returns null for an unknown id.
    UIComponent* GetComponentInTree(long id) const;
    /// Returns null for an unknown id.
    UIComponent* GetComponentByBarrierfreeComponentId(int id) const;

    /// Does nothing if the id is already used.
    void InsertBarrierfreeComponent(int id, UIComponent& component);
    void EraseBarrierfreeComponent(int id) { barrierfreeComponents_.erase(id); }
    /// Despite its name, also marks an unknown id as used: InsertBarrierfreeComponent then ignores
    /// the id until it is erased. Returns null for an unknown id. To only look an id up, call
    /// GetComponentByBarrierfreeComponentId.
    UIComponent* GetBarrierfreeComponent(int id) { return barrierfreeComponents_[id].Get(); }

private:
    SharedDataPointer<UIComponent> root_;
    std::map<long, UIComponent*> components_;
    std::map<int, SharedDataPointer<UIComponent>> barrierfreeComponents_;
};

}  // namespace KIVO::QOR
