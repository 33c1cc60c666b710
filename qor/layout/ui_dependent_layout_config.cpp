#include "qor/layout/ui_dependent_layout_config.h"

#include <algorithm>
#include <utility>

#include "qor/element/ui_gravity.h"

namespace KIVO::QOR {

namespace {

using Config = UIDependentLayoutConfig;

/// Two rules for start and end, and the rules for left and right that they replace.
struct RelativePair {
    Config::Property start;
    Config::Property end;
    Config::Property left;
    Config::Property right;
};

constexpr RelativePair RELATIVE_PAIRS[] = {
    {Config::ALIGN_START, Config::ALIGN_END, Config::ALIGN_LEFT, Config::ALIGN_RIGHT},
    {Config::START_OF, Config::END_OF, Config::LEFT_OF, Config::RIGHT_OF},
    {Config::ALIGN_PARENT_START, Config::ALIGN_PARENT_END, Config::ALIGN_PARENT_LEFT,
     Config::ALIGN_PARENT_RIGHT},
};

}  // namespace

UIDependentLayoutConfig::UIDependentLayoutConfig(const UIDependentLayoutConfig& other)
    : UIMarginLayoutConfig(other),
      alignWithParent(other.alignWithParent),
      rules_(other.rules_),
      initialRules_(other.initialRules_),
      rulesChanged_(other.rulesChanged_) {
    // The direction of the copy is left to right, and its relativeRuleRemoved_ is false. If `other`
    // differs in that, the copied rules have to be resolved again.
    if (other.relativeRuleRemoved_ || other.GetLayoutDirection() != LAYOUT_DIRECTION_LTR) {
        ResolveRules(LAYOUT_DIRECTION_LTR);
    }
}

std::unique_ptr<UILayoutConfig> UIDependentLayoutConfig::clone() const {
    return std::make_unique<UIDependentLayoutConfig>(*this);
}

void UIDependentLayoutConfig::AddRule(size_t rule, int value) {
    if (rule >= RULE_COUNT) {
        return;
    }
    // The rules from START_OF on are relative: for start and end. When the last of them is removed,
    // ResolveRules still has to run again: it restores the rule for left or right that the removed
    // one had replaced.
    if (rule >= START_OF && value == 0 && initialRules_[rule] != 0) {
        relativeRuleRemoved_ = true;
    }
    rules_[rule] = value;
    initialRules_[rule] = value;
    rulesChanged_ = true;
}

UIDependentLayoutConfig::Rules UIDependentLayoutConfig::GetRules(int direction) {
    ResolveLayoutDirection(direction);
    return rules_;
}

bool UIDependentLayoutConfig::HasRelativeRules() const {
    return std::any_of(initialRules_.begin() + START_OF, initialRules_.end(),
                       [](int value) { return value != 0; });
}

bool UIDependentLayoutConfig::ShouldResolveLayoutDirection(int direction) const {
    return (rulesChanged_ || direction != GetLayoutDirection()) &&
           (relativeRuleRemoved_ || HasRelativeRules());
}

void UIDependentLayoutConfig::ResolveLayoutDirection(int direction) {
    if (ShouldResolveLayoutDirection(direction)) {
        ResolveRules(direction);
    }
    UIMarginLayoutConfig::ResolveLayoutDirection(direction);
}

void UIDependentLayoutConfig::ResolveRules(int direction) {
    const bool rtl = direction == LAYOUT_DIRECTION_RTL;
    rules_ = initialRules_;
    for (const RelativePair& pair : RELATIVE_PAIRS) {
        const int start = std::exchange(rules_[pair.start], 0);
        const int end = std::exchange(rules_[pair.end], 0);
        if (start != 0 || end != 0) {
            rules_[pair.left] = rtl ? end : start;
            rules_[pair.right] = rtl ? start : end;
        }
    }
    relativeRuleRemoved_ = false;
    rulesChanged_ = false;
}

}  // namespace KIVO::QOR
