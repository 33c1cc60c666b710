#pragma once

#include <cstdint>
#include <string>

#include "qor/component/ui_component_container.h"
#include "qor/layout/tresk/ui_tresk_directional_layout_manager.h"

namespace KIVO::QOR {

/// A column or a row that adapts its children to the space that it gets. There are seven modes:
/// folding, scaling, hiding, equalizing, weights, extending and stretching. If several modes are
/// on, the next measuring switches off all but the first of them in this order.
///
/// The settings belong to the layout's own manager, even while another layout manager is installed.
/// A setter that gets a negative length logs and ignores it.
class UITreskLayout : public UIComponentContainer {
    QOR_TYPE(UITreskLayout, UIComponentContainer)

    using enum UITreskLayoutManager::Option;

public:
    UITreskLayout();

    std::string GetClassName() const override { return "UITreskLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    UITreskLayoutManager* GetTreskLayoutManager() { return &manager_; }
    /// Does nothing while the manager itself changes the layout or its children.
    void RequestLayout() override {
        if (!manager_.IgnoresLayoutRequests()) {
            UIComponentContainer::RequestLayout();
        }
    }

    void OnComponentRemoved(UIComponent* child) override {
        if (!IsMoving(*child)) {  // a moving child is only removed to be added at another index
            manager_.ForgetChild(*child);
        }
    }

    /// Sets UILayoutManager::HORIZONTAL or VERTICAL, which is the default.
    void SetOrientation(int orientation) { manager_.SetOrientation(orientation); }
    int GetOrientation() const { return manager_.GetOrientation(); }
    /// Sets the gravity of the row or column. While folding, it places the block of all lines.
    void SetAlignment(uint64_t gravity) { manager_.SetAlignment(gravity); }
    uint64_t GetAlignment() const { return manager_.GetAlignment(); }

    // The limits of the size. ---------------------------------------------------------------------

    // The limits that apply are called filtered. They limit the size that the content is offered,
    // and the size to which all children are scaled together.

    // SetMaxWidth and SetMaxHeight set the filtered maximum. GetMaxWidth and GetMaxHeight return
    // the last value that was set, even if the filtered maximum has refused it.
    void SetMaxWidth(int width);
    int GetMaxWidth() const { return manager_.GetMaxSize(X_AXIS); }
    void SetMaxHeight(int height);
    int GetMaxHeight() const { return manager_.GetMaxSize(Y_AXIS); }
    // The filtered limits silently refuse a size that is negative or crosses the other limit.
    void SetLayoutHorizontalFilteredMin(int width) { manager_.SetFilteredMin(X_AXIS, width); }
    int GetLayoutHorizontalFilteredMin() const { return manager_.GetFilteredLimits(X_AXIS).min; }
    void SetLayoutHorizontalFilteredMax(int width) { manager_.SetFilteredMax(X_AXIS, width); }
    int GetLayoutHorizontalFilteredMax() const { return manager_.GetFilteredLimits(X_AXIS).max; }
    void SetLayoutVerticalFilteredMin(int height) { manager_.SetFilteredMin(Y_AXIS, height); }
    int GetLayoutVerticalFilteredMin() const { return manager_.GetFilteredLimits(Y_AXIS).min; }
    void SetLayoutVerticalFilteredMax(int height) { manager_.SetFilteredMax(Y_AXIS, height); }
    int GetLayoutVerticalFilteredMax() const { return manager_.GetFilteredLimits(Y_AXIS).max; }

    // Folding. ------------------------------------------------------------------------------------

    // Breaks a row into several lines, unless its width is MATCH_CONTENT.

    void SetLayoutFoldEnabled(bool enabled) { SetAndRequestLayout(FOLD, enabled); }
    bool GetLayoutFoldEnabled() const { return manager_.HasOption(FOLD); }
    /// With 0, each new line lies below the earlier ones; with any other value above them.
    void SetFoldDirection(int direction);
    int GetFoldDirection() const { return manager_.GetFoldDirection(); }
    /// Places each line in the block of all lines, and each child within the height of its line.
    void SetFoldAlignment(uint64_t gravity);
    uint64_t GetFoldAlignment() const { return manager_.GetFoldAlignment(); }

    // Scaling. ------------------------------------------------------------------------------------

    // Scales each child that has both scale ratios. If there is none, scales all children by the
    // same factor, so that together they fit into the layout. The getters of a scaled child return
    // scaled paddings.

    void SetLayoutScaleEnabled(bool enabled) { manager_.SetOption(SCALE, enabled); }
    bool GetLayoutScaleEnabled() const { return manager_.HasOption(SCALE); }
    /// Despite its name, has no effect: each scaling sets the option to whether a child has both
    /// scale ratios.
    void SetSpecifiedChildScaleEnabled(bool enabled) {
        manager_.SetOption(SPECIFIED_CHILD_SCALE, enabled);
    }
    bool GetSpecifiedChildScaleEnabled() const { return manager_.HasOption(SPECIFIED_CHILD_SCALE); }

    // Hiding. -------------------------------------------------------------------------------------

    // Hides children until the others fit, unless the length of the layout is MATCH_CONTENT. Those
    // with the greatest hide priority are hidden first. The others become visible, also if the
    // application has hidden them.

    void SetLayoutHideEnabled(bool enabled) { manager_.SetOption(HIDE, enabled); }
    bool GetLayoutHideEnabled() const { return manager_.HasOption(HIDE); }

    // Equalizing. ---------------------------------------------------------------------------------

    // Divides the free space into equal gaps.

    void SetLayoutEqualizeEnabled(bool enabled) { manager_.SetOption(EQUALIZE, enabled); }
    bool GetLayoutEqualizeEnabled() const { return manager_.HasOption(EQUALIZE); }
    /// EQUALIZE_BETWEEN makes gaps only between the children. Any other type also makes a gap
    /// before the first child and after the last.
    void SetEqualizeType(int type) { manager_.SetEqualizeType(type); }
    int GetEqualizeType() const { return manager_.GetEqualizeType(); }
    // A minimum that is not less than the maximum is ignored, and so is a maximum that is not
    // greater than the minimum.
    void SetMinEqualizeMargin(int margin);
    int GetMinEqualizeMargin() const { return manager_.GetMinEqualizeMargin(); }
    void SetMaxEqualizeMargin(int margin);
    int GetMaxEqualizeMargin() const { return manager_.GetMaxEqualizeMargin(); }

    // Weights. ------------------------------------------------------------------------------------

    // Divides the length among the children by their weight ratios.

    void SetLayoutWeightEnabled(bool enabled) { SetAndRequestLayout(WEIGHT, enabled); }
    bool GetLayoutWeightEnabled() const { return manager_.HasOption(WEIGHT); }

    // Extending. ----------------------------------------------------------------------------------

    // Puts the default margin between the children.

    void SetLayoutExtendEnabled(bool enabled) { SetAndRequestLayout(EXTEND, enabled); }
    bool GetLayoutExtendEnabled() const { return manager_.HasOption(EXTEND); }
    /// Changes the margin so that whole children fill the length, except for a strip at the end in
    /// which the next child begins. Measuring switches this off if the children have different
    /// lengths.
    void SetLayoutExtendRevealEnabled(bool enabled) { SetAndRequestLayout(EXTEND_REVEAL, enabled); }
    bool GetLayoutExtendRevealEnabled() const { return manager_.HasOption(EXTEND_REVEAL); }
    /// Sets the length of that strip. The default is 16 vp.
    void SetLayoutExtendRevealLength(int length);
    int GetLayoutExtendRevealLength() const { return manager_.GetLayoutExtendRevealLength(); }
    /// If no margin is set, it is 16 vp with reveal and otherwise 0.
    void SetLayoutDefaultExtendMargin(int margin);
    int GetLayoutDefaultExtendMargin() const { return manager_.GetLayoutDefaultExtendMargin(); }
    void SetLayoutMinExtendMargin(int margin);
    int GetLayoutMinExtendMargin() const { return manager_.GetLayoutMinExtendMargin(); }

    // Stretching. ---------------------------------------------------------------------------------

    // Makes the configured size of the layout MATCH_PARENT, whatever size is set. The size stays
    // MATCH_PARENT when stretching is switched off.

    void SetWidth(int width) override;
    void SetHeight(int height) override;

    void SetLayoutHorizontalStretchEnabled(bool enabled) {
        SetAndRequestLayout(HORIZONTAL_STRETCH, enabled);
    }
    bool GetLayoutHorizontalStretchEnabled() const {
        return manager_.HasOption(HORIZONTAL_STRETCH);
    }
    void SetLayoutVerticalStretchEnabled(bool enabled) {
        SetAndRequestLayout(VERTICAL_STRETCH, enabled);
    }
    bool GetLayoutVerticalStretchEnabled() const { return manager_.HasOption(VERTICAL_STRETCH); }

private:
    /// Sets an option, and requests a layout even if nothing has changed. Scaling, hiding and
    /// equalizing do not need this function: SetOption requests a layout when they change.
    void SetAndRequestLayout(UITreskLayoutManager::Option option, bool enabled);

    UITreskDirectionalLayoutManager manager_;
};

}  // namespace KIVO::QOR
