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

/// Rows of equally wide boxes; rules choose the number of columns by the width.
///
/// Each component that is added is put into a box of its own, a stack that comes and goes with it.
/// The boxes are the container's children, and belong to it.
class UIAdaptiveBoxLayout : public UIComponentContainer {
    QOR_TYPE(UIAdaptiveBoxLayout, UIComponentContainer)

public:
    /// For widths from `minWidth` up to, and without, `maxWidth`.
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

    /// One without widths or without columns is logged and refused.
    void AddAdaptiveRule(unsigned minWidth, unsigned maxWidth, unsigned columns);
    /// Removes every rule that has these three values.
    void RemoveAdaptiveRule(unsigned minWidth, unsigned maxWidth, unsigned columns);
    void ClearAdaptiveRules();
    /// By the first rule that matches. Without one: 1, from 1500 pixels 2, from 4000 on 3.
    unsigned GetColumns(unsigned width) const;

    // Children. -----------------------------------------------------------------------------------

    /// Also refuses a component that is in this layout already.
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    using UIComponentContainer::AddComponent;
    /// Takes what was added, not its box.
    bool RemoveComponentInLayout(UIComponent* child) override;
    void RemoveComponentAt(size_t index) override;
    void RemoveComponents(size_t start, size_t count) override;
    bool RemoveRemoveAllComponents() override;
    void OnComponentRemoved(UIComponent* box) override;
    /// With its box.
    void BringChildToFront(UIComponent* child) override;
    void BringChildToRear(UIComponent* child) override;

    // Measuring and layout. -----------------------------------------------------------------------

    /// Despite its name, does nothing: in this layout, automatic layout is always off.
    void SetAutoLayout(bool enabled) override;
    /// Where nothing fits in, no box is measured.
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    /// Rows that begin below the content are not shown.
    void OnLayout(const RectT<int>& rect) override;
    using UIComponentContainer::OnLayout;

private:
    class Box;

    /// The child itself when it has none.
    UIComponent* FindBox(UIComponent* child) const;
    /// Whether one of the boxes is on its way to another place.
    bool IsMovingBox(const UIComponent& child) const;
    /// Takes the child out of its box, and the box out of the layout. Returns false if the child
    /// has no box. Under a transition both are still shown until the box has disappeared.
    bool RemoveBoxOf(UIComponent* child);
    /// Gives `visit` each box that takes a column, with its origin; the rows are as high as their
    /// boxes are measured after the visit. Returns the height of them all.
    template <typename Visitor>
    int WalkRows(const Visitor& visit);

    std::vector<AdaptiveRule> rules_;
    std::unordered_map<UIComponent*, std::unique_ptr<Box>> boxes_;
    std::vector<std::unique_ptr<Box>> leaving_;
    unsigned columns_ = 1;
    int boxWidth_ = 1;
    bool layoutEnabled_ = true;  // not while an empty box is put in
};

}  // namespace KIVO::QOR
