#include "qor/component/component_tree.h"

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

namespace {

template <typename Id>
UIComponent* Find(const std::map<Id, UIComponent*>& components, Id id) {
    const auto found = components.find(id);
    return found != components.end() ? found->second : nullptr;
}

long KeyOf(const UIComponent& component) {
    return static_cast<long>(component.GetUniqueId());
}

}  // namespace

void ComponentTree::SetUIRoot(UIComponentContainer* root) {
    root_.SetPointer(root);
}

UIComponentContainer* ComponentTree::GetUIRoot() const {
    return static_cast<UIComponentContainer*>(root_.Get());
}

bool ComponentTree::AddComponent(UIComponent& component) {
    components_.emplace(KeyOf(component), &component);
    InsertBarrierfreeComponent(component.GetBarrierfreeComponentId(), component);
    return true;
}

bool ComponentTree::DelComponent(UIComponent& component) {
    components_.erase(KeyOf(component));
    EraseBarrierfreeComponent(component.GetBarrierfreeComponentId());
    return true;
}

bool ComponentTree::ContainsComponent(const UIComponent& component) const {
    return ContainsComponent(KeyOf(component));
}

UIComponent* ComponentTree::GetComponentInTree(long id) const {
    return Find(components_, id);
}

UIComponent* ComponentTree::GetComponentByBarrierfreeComponentId(int id) const {
    return Find(barrierfreeComponents_, id);
}

void ComponentTree::InsertBarrierfreeComponent(int id, UIComponent& component) {
    barrierfreeComponents_.emplace(id, &component);
}

}  // namespace KIVO::QOR
