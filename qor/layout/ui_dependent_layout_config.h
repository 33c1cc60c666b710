#pragma once

#include <array>
#include <cstddef>
#include <memory>

#include "qor/component/ui_margin_layout_config.h"

namespace KIVO::QOR {

/// The layout configuration for the children of a dependent layout. Its rules place a child
/// relative to a sibling, the anchor, or to the layout.
class UIDependentLayoutConfig : public UIMarginLayoutConfig {
    QOR_TYPE(UIDependentLayoutConfig, UIMarginLayoutConfig)

public:
    enum Property : size_t {
        // The value of these rules is the id of the anchor, or 0 for none.
        ABOVE,
        BELOW,
        LEFT_OF,
        RIGHT_OF,
        ALIGN_TOP,
        ALIGN_BOTTOM,
        ALIGN_LEFT,
        ALIGN_RIGHT,
        ALIGN_BASELINE,
        // Any value but 0 switches these rules on.
        ALIGN_PARENT_TOP,
        ALIGN_PARENT_BOTTOM,
        ALIGN_PARENT_LEFT,
        ALIGN_PARENT_RIGHT,
        HORIZONTAL_CENTER,
        VERTICAL_CENTER,
        CENTER_IN_PARENT,
        // The layout direction decides which rules for left and right these rules replace. The
        // first four have an anchor.
        START_OF,
        END_OF,
        ALIGN_START,
        ALIGN_END,
        ALIGN_PARENT_START,
        ALIGN_PARENT_END,
        RULE_COUNT,
    };
    using Rules = std::array<int, RULE_COUNT>;

    /// The usual value to switch on a rule that has no anchor.
    static constexpr int RULE_TRUE = -1;
    // The rules that have an anchor, by axis.
    static constexpr std::array RULES_VERTICAL{ABOVE, BELOW, ALIGN_BASELINE, ALIGN_TOP,
                                               ALIGN_BOTTOM};
    static constexpr std::array RULES_HORIZONTAL{LEFT_OF,  RIGHT_OF, ALIGN_LEFT,  ALIGN_RIGHT,
                                                 START_OF, END_OF,   ALIGN_START, ALIGN_END};

    explicit UIDependentLayoutConfig(int width = MATCH_CONTENT, int height = MATCH_CONTENT)
        : UIMarginLayoutConfig(width, height) {}
    /// Makes a configuration for another component: copies neither the edges nor the layout
    /// direction. An assignment copies these too.
    UIDependentLayoutConfig(const UIDependentLayoutConfig& other);
    UIDependentLayoutConfig& operator=(const UIDependentLayoutConfig&) = default;

    std::unique_ptr<UILayoutConfig> clone() const override;

    /// Sets the value of a rule; 0 removes the rule. Ignores unknown rules.
    void AddRule(size_t rule, int value);
    /// Resolves the rules for this layout direction, and returns them.
    Rules GetRules(int direction);
    /// Returns the rules as they were last resolved, with the values that were set since then.
    const Rules& GetRulesInForce() const { return rulesInForce_; }

    /// Returns whether a rule for start or end is set.
    bool HasRelativeRules() const;
    /// Returns whether ResolveRules may change the rules in force.
    bool ShouldResolveLayoutDirection(int direction) const;
    /// Resolves the rules if necessary, and the margins.
    void ResolveLayoutDirection(int direction) override;
    /// Replaces the rules for start and end by those for left and right.
    void ResolveRules(int direction);

    /// Whether the edge of the layout replaces an anchor that does not exist.
    bool alignWithParent = false;
    /// The edges of the child in the content of the layout. They are set when the layout is
    /// measured, and used when it places the child.
    Sides edges;

private:
    Rules givenRules_{};    // the values as they were set
    Rules rulesInForce_{};  // see GetRulesInForce
    // Changes since the rules were last resolved. The relative rules are those for start and end.
    bool relativeRuleRemoved_ = false;
    bool rulesChanged_ = false;
};

}  // namespace KIVO::QOR
