#pragma once

#include <map>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// The components of one scene, by their ids and by their barrier-free ids. It owns none of them.
class ComponentTree {
public:
    ComponentTree() = default;
    /// A tree has no use for the size of its scene.
    ComponentTree(int /*width*/, int /*height*/) {}
    virtual ~ComponentTree() = default;

    /// Null leaves the tree without a root.
    void SetUIRoot(UIComponentContainer* root);
    void SetUIRoot(UIComponentContainer& root) { SetUIRoot(&root); }
    /// Null without one, and once it is destroyed.
    UIComponentContainer* GetUIRoot() const;

    /// Under both its ids; an id that is taken keeps its entry. Both return true.
    bool AddComponent(UIComponent& component);
    bool DelComponent(UIComponent& component);
    bool ContainsComponent(const UIComponent& component) const;
    bool ContainsComponent(const long& id) const { return components_.contains(id); }
    /// Null when there is none.
    UIComponent* GetComponentInTree(long id) const;
    UIComponent* GetComponentByBarrierfreeComponentId(int id) const;

    /// An id that is taken keeps its entry.
    void InsertBarrierfreeComponent(int id, UIComponent& component);
    void EraseBarrierfreeComponent(int id) { barrierfreeComponents_.erase(id); }
    /// Despite its name, also registers an unknown id, without a component: it returns null, and
    /// InsertBarrierfreeComponent does nothing for this id until it is erased.
    UIComponent* GetBarrierfreeComponent(int id) { return barrierfreeComponents_[id].Get(); }

private:
    SharedDataPointer<UIComponent> root_;
    std::map<long, UIComponent*> components_;
    std::map<int, SharedDataPointer<UIComponent>> barrierfreeComponents_;
};

}  // namespace KIVO::QOR
