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
    nodes_.clear();
    keyNodes_.clear();
}

void RelationGraph::Add(UIComponent& child) {
    if (child.GetId() != NO_ID) {
        keyNodes_.try_emplace(child.GetId(), nodes_.size());
    }
    nodes_.emplace_back(&child);
}

RelationGraph::Components RelationGraph::GetSortedComponents(
    std::span<const Property> rules) const {
    // 1. Who waits for whom.
    std::vector<std::vector<size_t>> dependents(nodes_.size());
    std::vector<int> awaited(nodes_.size());
    std::vector<size_t> roots;
    for (size_t node = 0; node < nodes_.size(); ++node) {
        const auto& ids = OwnFieldsOf<UIDependentLayoutConfig>(*nodes_[node]).GetRulesInForce();
        for (const Property rule : rules) {
            const auto anchor = ids[rule] > 0 ? keyNodes_.find(ids[rule]) : keyNodes_.end();
            if (anchor != keyNodes_.end() && anchor->second != node) {
                dependents[anchor->second].push_back(node);
                ++awaited[node];
            }
        }
        if (awaited[node] == 0) {
            roots.push_back(node);
        }
    }

    // 2. Each that is taken frees those that waited for it last.
    Components sorted;
    sorted.reserve(nodes_.size());
    while (!roots.empty()) {
        const size_t node = roots.back();
        roots.pop_back();
        sorted.push_back(nodes_[node]);
        for (const size_t dependent : dependents[node]) {
            if (--awaited[dependent] == 0) {
                roots.push_back(dependent);
            }
        }
    }
    if (sorted.size() != nodes_.size()) {
        ReportCycle(rules.size(), nodes_.size(), sorted.size());
    }
    return sorted;
}

UIComponent* RelationGraph::Find(int id) const {
    const auto found = id != 0 ? keyNodes_.find(id) : keyNodes_.end();
    return found != keyNodes_.end() ? nodes_[found->second].Get() : nullptr;
}

UIComponent* RelationGraph::GetRelatedComponent(const UIComponent& child, Property rule, int id,
                                                int direction) const {
    UIComponent* anchor = Find(id);
    for (size_t steps = 0; anchor != nullptr && IsHidden(*anchor); ++steps) {
        auto* config = QorDynamicCast<UIDependentLayoutConfig>(anchor->GetLayoutConfig());
        if (config == nullptr || steps == keyNodes_.size()) {  // by then one has come again
            return nullptr;
        }
        anchor = Find(config->GetRules(direction)[rule]);
    }
    return anchor != &child ? anchor : nullptr;
}

}  // namespace KIVO::QOR
