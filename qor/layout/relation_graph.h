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

    /// Returns the children in an order in which each comes after its anchors: those that it names
    /// in one of `rules`, by an id above 0. Children in a cycle, and those that depend on one, are
    /// left out, with a log message. No child may have been destroyed since it was added.
    ///
    /// Children without an anchor come in reverse order, and the others as soon as all their
    /// anchors have come. The children are measured in this order, and hosts may rely on it.
    Components GetSortedComponents(std::span<const Property> rules) const;

    /// Returns the sibling with the id `anchorId`, which `child` names in this rule, or null. If
    /// that sibling is hidden, its own anchor for the same rule takes its place, and so on.
    /// `direction` is the layout direction for which the rules are resolved.
    UIComponent* GetRelatedComponent(const UIComponent& child, Property rule, int anchorId,
                                     int direction) const;

private:
    UIComponent* Find(int id) const;

    Components children_;
    std::unordered_map<int, size_t> indexById_;  // the indices in children_
};

}  // namespace KIVO::QOR
