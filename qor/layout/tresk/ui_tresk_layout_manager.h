#pragma once

#include <climits>
#include <cstdint>

#include "qor/component/layout_axis.h"
#include "qor/component/ui_layout_manager.h"
#include "qor/layout/tresk/ui_tresk_layout_config.h"

namespace KIVO::QOR {

/// The settings of a tresk layout, which tells what they mean. Unless a setter says otherwise, a
/// change asks the container for a layout, and what is refused is not logged.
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
    /// The equalize type without a gap before the first child and after the last.
    static constexpr int EQUALIZE_BETWEEN = 1;

    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;

    /// An axis that it leaves out gets START or TOP.
    virtual void SetAlignment(uint64_t gravity);
    uint64_t GetAlignment() const { return alignment_; }

    // The modes. ----------------------------------------------------------------------------------

    /// Asks for a layout only for HIDE, EQUALIZE and SCALE.
    void SetOption(Option option, bool enabled);
    bool HasOption(Option option) const { return (options_ & option) != 0; }
    /// Drops all options but those of the strongest mode.
    void PriorityProcess() { options_ = GetOptionsInForce(); }
    /// Whether the container is to match its parent on that axis.
    bool IsStretching(LayoutAxis axis) const;

    // The limits of the size. ---------------------------------------------------------------------

    /// Is remembered even where the filtered maximum refuses it.
    void SetMaxSize(LayoutAxis axis, int size);
    int GetMaxSize(LayoutAxis axis) const { return GetSizing(axis).maxSize; }
    /// Each refuses a size that is negative or crosses the other limit.
    void SetFilteredMin(LayoutAxis axis, int size);
    void SetFilteredMax(LayoutAxis axis, int size);
    const SizeLimits& GetFilteredLimits(LayoutAxis axis) const { return GetSizing(axis).filtered; }
    /// The spec with its size inside the filtered limits.
    uint32_t UpdateMeasureSpec(LayoutAxis axis, uint32_t spec) const;

    // Folding. These setters ask for no layout. ---------------------------------------------------

    void SetFoldDirection(int direction) { foldDirection_ = direction; }
    int GetFoldDirection() const { return foldDirection_; }
    void SetFoldAlignment(uint64_t gravity) { foldAlignment_ = gravity; }
    uint64_t GetFoldAlignment() const { return foldAlignment_; }
    /// Only a row folds, and none that is as wide as its content.
    bool IsNeedFoldProcess() const;

    // Extending. ----------------------------------------------------------------------------------

    void SetLayoutDefaultExtendMargin(int margin) { Change(defaultExtendMargin_, margin); }
    int GetLayoutDefaultExtendMargin() const;
    void SetLayoutMinExtendMargin(int margin) { Change(minExtendMargin_, margin); }
    int GetLayoutMinExtendMargin() const { return minExtendMargin_; }
    void SetLayoutExtendRevealLength(int length) { Change(extendRevealLength_, length); }
    int GetLayoutExtendRevealLength() const { return extendRevealLength_; }
    /// 16 vp, in pixels: what is revealed at first, and then also the default margin.
    int GetStandardExtendLength() const;

    // Equalizing. The minimum stays below the maximum. --------------------------------------------

    void SetEqualizeType(int type) { Change(equalizeType_, type); }
    int GetEqualizeType() const { return equalizeType_; }
    void SetMinEqualizeMargin(int margin);
    int GetMinEqualizeMargin() const { return minEqualizeMargin_; }
    void SetMaxEqualizeMargin(int margin);
    int GetMaxEqualizeMargin() const { return maxEqualizeMargin_; }

private:
    static constexpr int NOT_SET = INT_MIN;

    struct Sizing {
        int maxSize = INT_MAX;
        SizeLimits filtered;
    };

    Sizing& GetSizing(LayoutAxis axis) { return *axis.Of(&width_, &height_); }
    const Sizing& GetSizing(LayoutAxis axis) const { return *axis.Of(&width_, &height_); }
    unsigned GetOptionsInForce() const;
    void Change(int& setting, int value);
    void RequestLayout();

    unsigned options_ = 0;
    uint64_t alignment_ = DEFAULT_GRAVITY;
    Sizing width_;
    Sizing height_;
    int foldDirection_ = 0;
    uint64_t foldAlignment_ = DEFAULT_GRAVITY;
    int defaultExtendMargin_ = NOT_SET;
    int minExtendMargin_ = 0;
    int extendRevealLength_ = 0;
    int equalizeType_ = 0;
    int minEqualizeMargin_ = 0;
    int maxEqualizeMargin_ = INT_MAX;
};

}  // namespace KIVO::QOR
