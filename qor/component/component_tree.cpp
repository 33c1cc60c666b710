/*
 * Keeps two maps side by side: one from unique ids to plain pointers, and one from accessibility
 * ids to pointers that can be empty. Adding or deleting a component updates both, while the
 * accessibility map can also be changed alone.
 */
#include "qor/component/component_tree.h"

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

namespace {

long KeyOf(const UIComponent& component) {
    return static_cast<long>(component.GetUniqueId());
}

}  // namespace

void ComponentTree::SetUIRoot(UIComponentContainer* root) {
    root_.SetPointer(root);
}

UIComponentContainer* ComponentTree::GetUIRoot() const {
    // The cast is valid because SetUIRoot accepts only containers.
    return static_cast<UIComponentContainer*>(root_.Get());
}

bool ComponentTree::AddComponent(UIComponent& component) {
    components_.emplace(KeyOf(component), &component);
    InsertBarrierfreeComponent(component.GetBarrierfreeComponentId(), component);
    return true;
}

bool ComponentTree::DelComponent(UIComponent& component) {
    // Both keys are read from the component, so it must still exist and have the ids under which
    // it was added.
    components_.erase(KeyOf(component));
    EraseBarrierfreeComponent(component.GetBarrierfreeComponentId());
    return true;
}

bool ComponentTree::ContainsComponent(const UIComponent& component) const {
    return ContainsComponent(KeyOf(component));
}

UIComponent* ComponentTree::GetComponentInTree(long id) const {
    const auto found = components_.find(id);
    return found != components_.end() ? found->second : nullptr;
}

UIComponent* ComponentTree::GetComponentByBarrierfreeComponentId(int id) const {
    // Uses find, because operator[] would insert an empty entry that blocks a later emplace. An
    // entry that is found can still hold null.
    const auto found = barrierfreeComponents_.find(id);
    return found != barrierfreeComponents_.end() ? found->second.Get() : nullptr;
}

void ComponentTree::InsertBarrierfreeComponent(int id, UIComponent& component) {
    barrierfreeComponents_.emplace(id, &component);
}

}  // namespace KIVO::QOR
