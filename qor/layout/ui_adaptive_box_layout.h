#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "qor/component/ui_component_container.h"
#include "qor/layout/ui_adaptive_box_layout_config.h"

namespace KIVO::QOR {

/// Shows its children in rows of equally wide boxes. Rules choose the number of columns by the
/// width.
///
/// AddComponent puts each component into a box of its own, a stack layout, and adds that box. So
/// the direct children of this container are boxes, which it owns. A box is removed together with
/// its component.
class UIAdaptiveBoxLayout : public UIComponentContainer {
    QOR_TYPE(UIAdaptiveBoxLayout, UIComponentContainer)

public:
    /// The number of columns for widths from `minWidth` up to, and without, `maxWidth`.
    struct AdaptiveRule {
        unsigned minWidth;
        unsigned maxWidth;
        unsigned columns;

        bool operator==(const AdaptiveRule&) const = default;
    };

    UIAdaptiveBoxLayout();
    ~UIAdaptiveBoxLayout() override;

    std::string GetClassName() const override { return "UIAdaptiveBoxLayout"; }

    // The rules. ----------------------------------------------------------------------------------

    /// Adds a rule. Refuses one that matches no width or has no columns, with a log message.
    void AddAdaptiveRule(unsigned minWidth, unsigned maxWidth, unsigned columns);
    /// Removes every rule that has these three values.
    void RemoveAdaptiveRule(unsigned minWidth, unsigned maxWidth, unsigned columns);
    void ClearAdaptiveRules();
    /// Returns the number of columns of the first rule that matches. If there is none, returns 1,
    /// from 1500 pixels on 2, and from 4000 pixels on 3.
    unsigned GetColumns(unsigned width) const;

    // Children. -----------------------------------------------------------------------------------

    /// Returns false, and logs an error, for a component that is in this layout already.
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    using UIComponentContainer::AddComponent;
    /// Removes a component that was added, with its box.
    bool RemoveComponentInLayout(UIComponent* child) override;
    void RemoveComponentAt(size_t index) override;
    void RemoveComponents(size_t firstIndex, size_t count) override;
    /// Removes all boxes with their components.
    bool RemoveRemoveAllComponents() override;
    /// Deletes a box that was removed.
    void OnComponentRemoved(UIComponent* box) override;
    /// Moves the box of the child.
    void BringChildToFront(UIComponent* child) override;
    /// Moves the box of the child.
    void BringChildToRear(UIComponent* child) override;

    // Measuring and layout. -----------------------------------------------------------------------

    /// Despite its name, does nothing: this layout never adapts widths to the window's column grid.
    void SetAutoLayout(bool enabled) override;
    /// Measures no box if the specs leave no width or no height.
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    /// Places the boxes. Makes those invisible whose row begins below the lower end of `rect`.
    void OnLayout(const RectT<int>& rect) override;
    using UIComponentContainer::OnLayout;

private:
    class Box;

    /// Adds a new box to the layout, and then the child to the box.
    bool AddInNewBox(UIComponent* child, int index, const UILayoutConfig& requestedConfig);
    /// Returns the component in the box, or null if this child of the layout is no box.
    static UIComponent* GetContent(const UIComponent* child);
    /// Returns the box of the child, or the child itself if it has none.
    UIComponent* FindBox(UIComponent* child) const;
    /// Returns whether `child` is a box that is removed only to be added at another index.
    bool IsMovingBox(const UIComponent& child) const;
    /// Removes the child from its box, and the box from the layout. Returns false if the child has
    /// no box. With a transition, both stay visible until the box has disappeared.
    bool RemoveBoxOf(UIComponent* child);
    /// Calls `visit` for each box that takes a column, with its position. `visit` may measure the
    /// box, whose height then counts for its row. Returns the height of all rows.
    template <typename Visitor>
    int WalkRows(const Visitor& visit);

    std::vector<AdaptiveRule> rules_;
    std::unordered_map<UIComponent*, std::unique_ptr<Box>> boxes_;  // key: the child in the box
    std::vector<std::unique_ptr<Box>> leaving_;  // boxes whose removal has not ended yet
    unsigned columns_ = 1;
    int boxWidth_ = 1;
    bool layoutEnabled_ = true;  // false while AddComponent adds a box that is still empty
};

}  // namespace KIVO::QOR
