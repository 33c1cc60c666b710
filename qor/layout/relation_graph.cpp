/*
 * Sorts the children of a dependent layout so that anchors come before the children that name
 * them, and looks up anchors by id. Both tasks use the map that Add fills from ids to positions in
 * children_, so all children must be added before either query. The sort counts the anchors each
 * child still waits for; the lookup walks past hidden siblings.
 */
#include "qor/layout/relation_graph.h"

#include "base/logger.h"
#include "qor/layout/layout_config_conversion.h"
#include "qor/layout/layout_pass.h"

namespace KIVO::QOR {

namespace {

constexpr int NO_ID = -1;

void ReportCycle(size_t ruleCount, size_t expected, size_t actual) {
    LogWarn(
        "void KIVO::QOR::UIDependentLayoutManager::RelationGraph::GetSortedComponents("
        "vector<KIVO::QOR::UIComponent *> &, array<RLP::Property, S>, "
        "KIVO::QOR::OnDestroyListener<KIVO::QOR::UIComponent> *) [S = %zu] abort. "
        "Expected:%zu Actual:%zu",
        ruleCount, expected, actual);
}

}  // namespace

void RelationGraph::Clear() {
    children_.clear();
    indexById_.clear();
}

void RelationGraph::Add(UIComponent& child) {
    if (child.GetId() != NO_ID) {
        // The current size is the index that the child gets below, so this must come before
        // emplace_back. A repeated id keeps its first index.
        indexById_.try_emplace(child.GetId(), children_.size());
    }
    children_.emplace_back(&child);
}

RelationGraph::Components RelationGraph::GetSortedComponents(
    std::span<const Property> rules) const {
    // 1. Find the children that depend on each anchor, and those without an anchor.
    std::vector<std::vector<size_t>> dependents(children_.size());
    std::vector<int> remainingAnchors(children_.size());
    std::vector<size_t> ready;
    for (size_t index = 0; index < children_.size(); ++index) {
        const auto& ids =
            GetConfigOrDefaults<UIDependentLayoutConfig>(*children_[index]).GetRulesInForce();
        for (const Property rule : rules) {
            const auto anchor = ids[rule] > 0 ? indexById_.find(ids[rule]) : indexById_.end();
            // A child that names itself is not counted, or it would wait for itself forever.
            if (anchor != indexById_.end() && anchor->second != index) {
                // An anchor named in two rules is entered and counted twice, so taking it lowers
                // the count from 2 to 0 and the child gets ready once.
                dependents[anchor->second].push_back(index);
                ++remainingAnchors[index];
            }
        }
        if (remainingAnchors[index] == 0) {
            ready.push_back(index);
        }
    }

    // 2. Take the children that are ready. A child gets ready when its last anchor is taken.
    Components sorted;
    sorted.reserve(children_.size());
    while (!ready.empty()) {
        // Taking from the back sets the order: if child 0 of three names child 2, ready starts as
        // {1, 2} and the result is 2, 0, 1.
        const size_t index = ready.back();
        ready.pop_back();
        sorted.push_back(children_[index]);
        for (const size_t dependent : dependents[index]) {
            if (--remainingAnchors[dependent] == 0) {
                ready.push_back(dependent);
            }
        }
    }
    if (sorted.size() != children_.size()) {
        ReportCycle(rules.size(), children_.size(), sorted.size());
    }
    return sorted;
}

UIComponent* RelationGraph::Find(int id) const {
    // 0 stands for no anchor. Ids below 0 can be anchors, though they do not count for the order.
    const auto found = id != 0 ? indexById_.find(id) : indexById_.end();
    return found != indexById_.end() ? children_[found->second].Get() : nullptr;
}

UIComponent* RelationGraph::GetRelatedComponent(const UIComponent& child, Property rule,
                                                int anchorId, int direction) const {
    UIComponent* anchor = Find(anchorId);
    for (size_t steps = 0; anchor != nullptr && IsHidden(*anchor); ++steps) {
        auto* config = QorDynamicCast<UIDependentLayoutConfig>(anchor->GetLayoutConfig());
        // With two ids, a third hidden anchor in the chain must be a repeat.
        if (config == nullptr || steps == indexById_.size()) {
            return nullptr;  // after that many steps the hidden anchors are in a cycle
        }
        anchor = Find(config->GetRules(direction)[rule]);
    }
    // Hidden anchors can lead back to the child itself, which then counts as having no anchor.
    return anchor != &child ? anchor : nullptr;
}

}  // namespace KIVO::QOR
