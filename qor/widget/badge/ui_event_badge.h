#pragma once

#include <string>

#include "qor/label/ui_text.h"
#include "qor/layout/ui_stack_layout.h"

namespace KIVO::QOR {

/// A small count, for example of unread messages. Without text, the badge is a *dot* of its minimum
/// size. Around one character (on a watch, up to two) it is a circle, and around more it is a
/// *pill*. The host formats the numbers and sets the background.
class UIEventBadge : public UIStackLayout {
    // Leaves out the stack layout, so that QorDynamicCast<UIStackLayout> returns null for a badge.
    // Callers may rely on it.
    QOR_TYPE(UIEventBadge, UIComponentContainer)

public:
    enum class ModeState : int { DOT = 0, COUNT = 1 };

    /// The text of a dot, which is empty.
    static const std::u16string TEXT_NULL;

    UIEventBadge();
    ~UIEventBadge() override;

    std::string GetClassName() const override { return "UIEventBadge"; }
    /// Applies the properties of a component and of a badge, but not those of a stack layout.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// Adds the text to the badge. Call it once, before the setters: on a badge that is a pill
    /// already, it would add the pill's padding again.
    void InitEventBadge();
    void DeInitEventBadge();

    // Count and mode. -----------------------------------------------------------------------------

    // Negative numbers and unknown modes only write a warning to the log.

    void SetCount(int count);
    int GetCount() const { return count_; }
    /// Sets the highest count that is shown. For a higher count, the badge shows the text of the
    /// maximum and "+".
    void SetMaxCount(int maxCount);
    int GetMaxCount() const { return maxCount_; }
    void SetMode(const ModeState& mode);
    ModeState GetMode() const { return mode_; }
    // The texts for the count and for the maximum. A new text is shown after the next change of
    // count, maximum or mode.
    void SetCountFormat(std::u16string text) { countText_ = std::move(text); }
    void SetMaxCountFormat(std::u16string text) { maxCountText_ = std::move(text); }
    const std::u16string& GetShownText() const { return text_.GetText(); }

    // Appearance. ---------------------------------------------------------------------------------

    /// Sets the additional padding on the left and right of a pill. While the badge is a pill, the
    /// getters of the padding include it.
    void SetLeftRightPadding(int padding);
    int GetLeftRightPadding() const { return leftRightPadding_; }
    /// Sets the padding without the additional one of a pill. A left or right padding that equals
    /// the present one stays as it is, so that a caller can set what the getter has returned.
    void SetPadding(int left, int top, int right, int bottom) override;
    void SetPaddingRelative(int start, int top, int end, int bottom) override;
    /// Sets the fill colour of the background. If the background is no shape, sets nothing, and
    /// GetElementColor returns white.
    void SetElementColor(const Colors::RgbColor& color);
    Colors::RgbColor GetElementColor() const;
    void SetCountFont(const Font* font) { text_.SetFont(font); }
    void SetCountColor(const Colors::RgbColor& color) { text_.SetTextColor(color); }
    Colors::RgbColor GetCountColor() const { return text_.GetTextColor(); }
    void SetCountSize(int size) { text_.SetTextSize(size); }
    int GetCountSize() const { return text_.GetTextSize(); }

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

private:
    /// Returns whether the text is too long for a circle.
    bool IsPill() const;
    void UpdateText();
    /// Adds the padding of a new pill, or removes that of a badge that is no pill any longer.
    void UpdateLeftRightPadding();
    /// Adds `change` to the padding of a pill. Subtracts it if the badge has become a circle only
    /// because it has come to a watch: callers may rely on that.
    void ChangePillPadding(int change);
    void AddSidePadding(int change);
    /// Returns the padding that a side gets if the application sets it to `padding`.
    int WithPillPadding(int padding, int presentPadding) const;

    int count_ = 0;
    int maxCount_ = 99;
    ModeState mode_ = ModeState::DOT;
    int leftRightPadding_ = 0;
    std::u16string countText_;
    std::u16string maxCountText_;
    UIText text_;
    bool paddingApplied_ = false;  // set while the padding includes leftRightPadding_
};

}  // namespace KIVO::QOR
