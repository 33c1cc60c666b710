#pragma once

#include <cstdint>
#include <string>

#include "qor/component/ui_component_container.h"
#include "qor/layout/tresk/ui_tresk_directional_layout_manager.h"

namespace KIVO::QOR {

/// A column or a row that adapts its children to the space that it gets, in one of the modes below.
/// When several modes are on, measuring keeps the first of them here and switches the others off.
///
/// The settings are those of its own manager, even while another is installed. A negative length is
/// logged and refused.
class UITreskLayout : public UIComponentContainer {
    QOR_TYPE(UITreskLayout, UIComponentContainer)

    using enum UITreskLayoutManager::Option;

public:
    UITreskLayout();

    std::string GetClassName() const override { return "UITreskLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    UITreskLayoutManager* GetTreskLayoutManager() { return &manager_; }
    void RequestLayout() override {
        if (!manager_.IsAdapting()) {
            UIComponentContainer::RequestLayout();
        }
    }

    void OnComponentRemoved(UIComponent* child) override {
        if (!IsMoving(*child)) {
            manager_.Release(*child);
        }
    }

    /// UILayoutManager::HORIZONTAL or, as at first, VERTICAL.
    void SetOrientation(int orientation) { manager_.SetOrientation(orientation); }
    int GetOrientation() const { return manager_.GetOrientation(); }
    /// The gravity of a directional layout; where the block of folded lines stands.
    void SetAlignment(uint64_t gravity) { manager_.SetAlignment(gravity); }
    uint64_t GetAlignment() const { return manager_.GetAlignment(); }

    // The limits of the size that the content is offered, and scaled to. --------------------------

    // SetMaxWidth and SetMaxHeight set the filtered maximum, and read back even where that refuses
    // them.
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

    // Folding: a row breaks into lines, unless its width is MATCH_CONTENT. ------------------------

    void SetLayoutFoldEnabled(bool enabled) { Switch(FOLD, enabled); }
    bool GetLayoutFoldEnabled() const { return manager_.HasOption(FOLD); }
    /// With 0 a new line goes below the others, else above them.
    void SetFoldDirection(int direction);
    int GetFoldDirection() const { return manager_.GetFoldDirection(); }
    /// Where a line stands in the block, and a child in the height of its line.
    void SetFoldAlignment(uint64_t gravity);
    uint64_t GetFoldAlignment() const { return manager_.GetFoldAlignment(); }

    // Scaling: each child that has both ratios, or else all as a whole, from their natural sizes.
    // A child's paddings read scaled. -------------------------------------------------------------

    void SetLayoutScaleEnabled(bool enabled) { manager_.SetOption(SCALE, enabled); }
    bool GetLayoutScaleEnabled() const { return manager_.HasOption(SCALE); }
    /// Despite its name, has no effect: scaling sets the option itself, to whether any child has
    /// both ratios.
    void SetSpecifiedChildScaleEnabled(bool enabled) {
        manager_.SetOption(SPECIFIED_CHILD_SCALE, enabled);
    }
    bool GetSpecifiedChildScaleEnabled() const { return manager_.HasOption(SPECIFIED_CHILD_SCALE); }

    // Hiding: children go by priority until the rest fits, unless the length is MATCH_CONTENT. All
    // others are made visible, whoever has hidden them. -------------------------------------------

    void SetLayoutHideEnabled(bool enabled) { manager_.SetOption(HIDE, enabled); }
    bool GetLayoutHideEnabled() const { return manager_.HasOption(HIDE); }

    // Equalizing: the free space becomes equal gaps. ----------------------------------------------

    void SetLayoutEqualizeEnabled(bool enabled) { manager_.SetOption(EQUALIZE, enabled); }
    bool GetLayoutEqualizeEnabled() const { return manager_.HasOption(EQUALIZE); }
    /// With any type but EQUALIZE_BETWEEN both ends have a gap too.
    void SetEqualizeType(int type) { manager_.SetEqualizeType(type); }
    int GetEqualizeType() const { return manager_.GetEqualizeType(); }
    /// The minimum stays below the maximum.
    void SetMinEqualizeMargin(int margin);
    int GetMinEqualizeMargin() const { return manager_.GetMinEqualizeMargin(); }
    void SetMaxEqualizeMargin(int margin);
    int GetMaxEqualizeMargin() const { return manager_.GetMaxEqualizeMargin(); }

    // Weights: the children share the length by their ratios. -------------------------------------

    void SetLayoutWeightEnabled(bool enabled) { Switch(WEIGHT, enabled); }
    bool GetLayoutWeightEnabled() const { return manager_.HasOption(WEIGHT); }

    // Extending: the default margin stands between the children. ----------------------------------

    void SetLayoutExtendEnabled(bool enabled) { Switch(EXTEND, enabled); }
    bool GetLayoutExtendEnabled() const { return manager_.HasOption(EXTEND); }
    /// The margin then adapts so that whole children fill the length, but for a strip of the next.
    /// Children of different lengths switch it off.
    void SetLayoutExtendRevealEnabled(bool enabled) { Switch(EXTEND_REVEAL, enabled); }
    bool GetLayoutExtendRevealEnabled() const { return manager_.HasOption(EXTEND_REVEAL); }
    /// 16 vp at first.
    void SetLayoutExtendRevealLength(int length);
    int GetLayoutExtendRevealLength() const { return manager_.GetLayoutExtendRevealLength(); }
    /// Until it is set: 16 vp with reveal, else 0.
    void SetLayoutDefaultExtendMargin(int margin);
    int GetLayoutDefaultExtendMargin() const { return manager_.GetLayoutDefaultExtendMargin(); }
    void SetLayoutMinExtendMargin(int margin);
    int GetLayoutMinExtendMargin() const { return manager_.GetLayoutMinExtendMargin(); }

    // Stretching: the layout's own size becomes MATCH_PARENT, whatever is set, and stays so. ------

    void SetWidth(int width) override;
    void SetHeight(int height) override;

    void SetLayoutHorizontalStretchEnabled(bool enabled) { Switch(HORIZONTAL_STRETCH, enabled); }
    bool GetLayoutHorizontalStretchEnabled() const {
        return manager_.HasOption(HORIZONTAL_STRETCH);
    }
    void SetLayoutVerticalStretchEnabled(bool enabled) { Switch(VERTICAL_STRETCH, enabled); }
    bool GetLayoutVerticalStretchEnabled() const { return manager_.HasOption(VERTICAL_STRETCH); }

private:
    void Switch(UITreskLayoutManager::Option option, bool enabled);

    UITreskDirectionalLayoutManager manager_;
};

}  // namespace KIVO::QOR
