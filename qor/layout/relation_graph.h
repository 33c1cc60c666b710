#pragma once

#include <cstddef>
#include <span>
#include <unordered_map>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component.h"
#include "qor/layout/ui_dependent_layout_config.h"

namespace KIVO::QOR {

/// The children of a dependent layout, and how their rules name each other.
class RelationGraph {
public:
    using Property = UIDependentLayoutConfig::Property;
    using Components = std::vector<SharedDataPointer<UIComponent>>;

    void Clear();
    /// In child order. Of two with one id, the first is the anchor.
    void Add(UIComponent& child);

    /// Each anchor of these rules before those that name it, and otherwise the last child first.
    /// Children in a cycle, or behind one, are left out, which is logged. Only ids above 0 count.
    /// All that were added must still be there.
    Components GetSortedComponents(std::span<const Property> rules) const;

    /// The sibling that `id`, held by this rule of `child`, leads to. A hidden one passes on to its
    /// own anchor of the same rule, in this direction of the layout. Null when there is none.
    UIComponent* GetRelatedComponent(const UIComponent& child, Property rule, int id,
                                     int direction) const;

private:
    UIComponent* Find(int id) const;

    Components nodes_;
    std::unordered_map<int, size_t> keyNodes_;  // the index of each id
};

}  // namespace KIVO::QOR
