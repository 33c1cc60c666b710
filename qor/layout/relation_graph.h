#pragma once

#include <cstddef>
#include <span>
#include <unordered_map>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component.h"
#include "qor/layout/ui_dependent_layout_config.h"

namespace KIVO::QOR {

/// The children of a dependent layout, and the relations between them: a rule of a child can name
/// the id of a sibling, its anchor.
class RelationGraph {
public:
    using Property = UIDependentLayoutConfig::Property;
    using Components = std::vector<SharedDataPointer<UIComponent>>;

    void Clear();
    /// Call it in the order of the children. If two have the same id, only the first can be an
    /// anchor.
    void Add(UIComponent& child);

    /// Sorts the children so that the anchors which these rules name come before the children that
    /// name them. Children without an anchor come in reverse order. The others follow as soon as
    /// all their anchors have come. Only ids above 0 count as anchors. Children in a cycle, and
    /// those that depend on one, are left out, with a log message. No child may have been destroyed
    /// since it was added.
    Components GetSortedComponents(std::span<const Property> rules) const;

    /// Returns the anchor that `child` names by `id` in this rule, or null. If that is hidden, its
    /// own anchor for the same rule takes its place, and so on. `direction` is the layout direction
    /// for which the rules are resolved.
    UIComponent* GetRelatedComponent(const UIComponent& child, Property rule, int id,
                                     int direction) const;

private:
    UIComponent* Find(int id) const;

    Components children_;
    std::unordered_map<int, size_t> indexById_;  // the indices in children_
};

}  // namespace KIVO::QOR
