#pragma once

#include <climits>
#include <cstdint>

#include "qor/component/layout_axis.h"
#include "qor/component/ui_layout_manager.h"
#include "qor/layout/tresk/ui_tresk_layout_config.h"

namespace KIVO::QOR {

/// The settings of a tresk layout. UITreskLayout describes them.
///
/// Setters that change a value request a layout of the container, unless their comment says
/// otherwise. They do not log the values that they ignore.
class UITreskLayoutManager : public UILayoutManager {
    QOR_TYPE(UITreskLayoutManager, UILayoutManager)

public:
    enum Option : unsigned {
        FOLD = 1 << 0,
        HIDE = 1 << 1,
        WEIGHT = 1 << 2,
        EQUALIZE = 1 << 3,
        HORIZONTAL_STRETCH = 1 << 4,
        VERTICAL_STRETCH = 1 << 5,
        SCALE = 1 << 6,
        SPECIFIED_CHILD_SCALE = 1 << 7,
        EXTEND = 1 << 8,
        EXTEND_REVEAL = 1 << 9,
    };
    /// The equalize type without gaps before the first child and after the last. All other types
    /// have these gaps.
    static constexpr int EQUALIZE_BETWEEN = 1;

    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;

    /// If `gravity` says nothing about an axis, START or TOP is added.
    virtual void SetAlignment(uint64_t gravity);
    uint64_t GetAlignment() const { return alignment_; }

    // The modes. ----------------------------------------------------------------------------------

    /// Requests a layout only for HIDE, EQUALIZE and SCALE. For the other modes, UITreskLayout
    /// requests it.
    virtual void SetOption(Option option, bool enabled);
    /// Returns whether the option is on. It has no effect while a stronger mode is on too.
    bool HasOption(Option option) const { return (options_ & option) != 0; }
    /// Switches off all options except those of the strongest mode. UITreskLayout lists the modes
    /// in the order of their strength.
    void PriorityProcess() { options_ = GetOptionsInForce(); }
    /// Returns whether the container has to be MATCH_PARENT on this axis.
    bool IsStretching(LayoutAxis axis) const;

    // The limits of the size. ---------------------------------------------------------------------

    // The limits that apply are called filtered.

    /// Sets the filtered maximum, unless `size` crosses the filtered minimum. GetMaxSize returns
    /// `size` in both cases.
    void SetMaxSize(LayoutAxis axis, int size);
    int GetMaxSize(LayoutAxis axis) const { return GetSizing(axis).maxSize; }
    // SetFilteredMin and SetFilteredMax ignore a size that is negative or crosses the other limit.
    void SetFilteredMin(LayoutAxis axis, int size);
    void SetFilteredMax(LayoutAxis axis, int size);
    const SizeLimits& GetFilteredLimits(LayoutAxis axis) const { return GetSizing(axis).filtered; }
    /// Returns the spec with its size brought into the filtered limits.
    uint32_t ClampSpec(LayoutAxis axis, uint32_t spec) const;

    // Folding. ------------------------------------------------------------------------------------

    // SetFoldDirection and SetFoldAlignment leave it to UITreskLayout to request a layout.

    void SetFoldDirection(int direction) { foldDirection_ = direction; }
    int GetFoldDirection() const { return foldDirection_; }
    void SetFoldAlignment(uint64_t gravity) { foldAlignment_ = gravity; }
    uint64_t GetFoldAlignment() const { return foldAlignment_; }
    /// Returns whether the children have to be folded. Only a row folds, and only if its width is
    /// not MATCH_CONTENT.
    bool IsNeedFoldProcess() const;

    // Extending. ----------------------------------------------------------------------------------

    void SetLayoutDefaultExtendMargin(int margin) { Change(defaultExtendMargin_, margin); }
    int GetLayoutDefaultExtendMargin() const;
    void SetLayoutMinExtendMargin(int margin) { Change(minExtendMargin_, margin); }
    int GetLayoutMinExtendMargin() const { return minExtendMargin_; }
    void SetLayoutExtendRevealLength(int length) { Change(extendRevealLength_, length); }
    int GetLayoutExtendRevealLength() const { return extendRevealLength_; }
    /// Returns 16 vp in pixels: the default of the reveal length, and of the margin with reveal.
    int GetStandardExtendLength() const;

    // Equalizing. ---------------------------------------------------------------------------------

    // The setters ignore a minimum margin that is not less than the maximum, and a maximum that is
    // not greater than the minimum.

    void SetEqualizeType(int type) { Change(equalizeType_, type); }
    int GetEqualizeType() const { return equalizeType_; }
    void SetMinEqualizeMargin(int margin);
    int GetMinEqualizeMargin() const { return minEqualizeMargin_; }
    void SetMaxEqualizeMargin(int margin);
    int GetMaxEqualizeMargin() const { return maxEqualizeMargin_; }

protected:
    /// Returns whether the option is on, and belongs to the strongest mode.
    bool IsInForce(Option option) const { return (GetOptionsInForce() & option) != 0; }
    void RequestLayout();

private:
    static constexpr int NOT_SET = INT_MIN;

    struct Sizing {
        int maxSize = INT_MAX;  // as the application has set it; only GetMaxSize uses it
        SizeLimits filtered;    // the limits that apply
    };

    Sizing& GetSizing(LayoutAxis axis) { return *axis.Of(&width_, &height_); }
    const Sizing& GetSizing(LayoutAxis axis) const { return *axis.Of(&width_, &height_); }
    /// Returns the options of the strongest mode that is on.
    unsigned GetOptionsInForce() const;
    /// Stores the value. Requests a layout if it is a new one.
    void Change(int& setting, int value);

    unsigned options_ = 0;
    uint64_t alignment_ = DEFAULT_GRAVITY;
    Sizing width_;
    Sizing height_;
    int foldDirection_ = 0;
    uint64_t foldAlignment_ = DEFAULT_GRAVITY;
    int defaultExtendMargin_ = NOT_SET;
    int minExtendMargin_ = 0;
    int extendRevealLength_ = 0;  // UITreskLayout sets the standard length
    int equalizeType_ = 0;
    int minEqualizeMargin_ = 0;
    int maxEqualizeMargin_ = INT_MAX;
};

}  // namespace KIVO::QOR
