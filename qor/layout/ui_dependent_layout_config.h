#pragma once

#include <array>
#include <cstddef>
#include <memory>

#include "qor/component/ui_margin_layout_config.h"

namespace KIVO::QOR {

/// The rules that tie a child of a dependent layout to its siblings and to the layout.
class UIDependentLayoutConfig : public UIMarginLayoutConfig {
    QOR_TYPE(UIDependentLayoutConfig, UIMarginLayoutConfig)

public:
    enum Property : size_t {
        // From here to ALIGN_PARENT_TOP a value is the id of a sibling, the anchor; 0 for none.
        ABOVE,
        BELOW,
        LEFT_OF,
        RIGHT_OF,
        ALIGN_TOP,
        ALIGN_BOTTOM,
        ALIGN_LEFT,
        ALIGN_RIGHT,
        ALIGN_BASELINE,
        // From here on anything but 0 switches the rule on.
        ALIGN_PARENT_TOP,
        ALIGN_PARENT_BOTTOM,
        ALIGN_PARENT_LEFT,
        ALIGN_PARENT_RIGHT,
        HORIZONTAL_CENTER,
        VERTICAL_CENTER,
        CENTER_IN_PARENT,
        // The relative ones become rules of left and right, and replace those.
        START_OF,
        END_OF,
        ALIGN_START,
        ALIGN_END,
        ALIGN_PARENT_START,
        ALIGN_PARENT_END,
        RULE_COUNT,
    };
    using Rules = std::array<int, RULE_COUNT>;

    /// What sets a rule that names no anchor.
    static constexpr int RULE_TRUE = -1;
    /// The rules by which a child depends on a sibling.
    static constexpr std::array RULES_VERTICAL{ABOVE, BELOW, ALIGN_BASELINE, ALIGN_TOP,
                                               ALIGN_BOTTOM};
    static constexpr std::array RULES_HORIZONTAL{LEFT_OF,  RIGHT_OF, ALIGN_LEFT,  ALIGN_RIGHT,
                                                 START_OF, END_OF,   ALIGN_START, ALIGN_END};

    explicit UIDependentLayoutConfig(int width = MATCH_CONTENT, int height = MATCH_CONTENT)
        : UIMarginLayoutConfig(width, height) {}
    /// Without the edges. Like its margins, the copy's rules hold for left to right.
    UIDependentLayoutConfig(const UIDependentLayoutConfig& other);
    UIDependentLayoutConfig& operator=(const UIDependentLayoutConfig&) = default;

    std::unique_ptr<UILayoutConfig> clone() const override;

    /// 0 removes the rule. An unknown rule changes nothing.
    void AddRule(size_t rule, int value);
    /// Resolves them for this direction first.
    Rules GetRules(int direction);
    /// As last resolved, with what was set since.
    const Rules& GetRulesInForce() const { return rules_; }

    bool HasRelativeRules() const;
    bool ShouldResolveLayoutDirection(int direction) const;
    void ResolveLayoutDirection(int direction) override;
    void ResolveRules(int direction);

    /// Whether the edge of the layout stands in for an anchor that is missing.
    bool alignWithParent = false;
    /// In the content of the layout: what measuring has found, and where the child is placed.
    Sides edges;

private:
    Rules rules_{};
    Rules initialRules_{};
    bool needsLayoutResolution_ = false;  // a relative rule was removed
    bool rulesChanged_ = false;
};

}  // namespace KIVO::QOR
