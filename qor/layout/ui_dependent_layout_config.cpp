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
      givenRules_(other.givenRules_),
      rulesInForce_(other.rulesInForce_),
      rulesChanged_(other.rulesChanged_) {
    // The copy starts with the direction from left to right. Its rules have to be resolved again if
    // `other` has resolved them for another direction, or has lost a relative rule since.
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
    // A removed rule for start or end may have replaced a rule for left or right, which holds
    // again. So ResolveRules has to run once more, even if no relative rule is left.
    const bool isRelative = rule >= START_OF;
    if (isRelative && value == 0 && givenRules_[rule] != 0) {
        relativeRuleRemoved_ = true;
    }
    rulesInForce_[rule] = value;
    givenRules_[rule] = value;
    rulesChanged_ = true;
}

UIDependentLayoutConfig::Rules UIDependentLayoutConfig::GetRules(int direction) {
    ResolveLayoutDirection(direction);
    return rulesInForce_;
}

bool UIDependentLayoutConfig::HasRelativeRules() const {
    return std::any_of(givenRules_.begin() + START_OF, givenRules_.end(),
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
    rulesInForce_ = givenRules_;
    for (const RelativePair& pair : RELATIVE_PAIRS) {
        const int start = std::exchange(rulesInForce_[pair.start], 0);
        const int end = std::exchange(rulesInForce_[pair.end], 0);
        if (start != 0 || end != 0) {
            rulesInForce_[pair.left] = rtl ? end : start;
            rulesInForce_[pair.right] = rtl ? start : end;
        }
    }
    relativeRuleRemoved_ = false;
    rulesChanged_ = false;
}

}  // namespace KIVO::QOR
