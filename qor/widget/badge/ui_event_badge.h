#pragma once

#include <string>

#include "qor/label/ui_text.h"
#include "qor/layout/ui_stack_layout.h"

namespace KIVO::QOR {

/// A small count, as of unread messages: a dot of the minimum size without text, a circle around
/// one character, a pill around more. The host formats the numbers and sets the background.
class UIEventBadge : public UIStackLayout {
    QOR_TYPE(UIEventBadge, UIComponentContainer)

public:
    enum class ModeState : int { DOT = 0, COUNT = 1 };

    /// What a dot shows.
    static const std::u16string TEXT_NULL;

    UIEventBadge();
    ~UIEventBadge() override;

    std::string GetClassName() const override { return "UIEventBadge"; }
    /// Without the properties of a stack layout.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// Puts the text into the badge. Once, and first: a long text would get its padding again.
    void InitEventBadge();
    void DeInitEventBadge();

    // What is shown. Negative numbers and unknown modes are logged and refused. -------------------

    void SetCount(int count);
    int GetCount() const { return count_; }
    /// A count above it shows as the maximum's text and "+".
    void SetMaxCount(int maxCount);
    int GetMaxCount() const { return maxCount_; }
    void SetMode(const ModeState& mode);
    ModeState GetMode() const { return mode_; }
    /// The two numbers as text. They show with the next change of count, maximum or mode.
    void SetCountFormat(std::u16string text) { countText_ = std::move(text); }
    void SetMaxCountFormat(std::u16string text) { maxCountText_ = std::move(text); }
    const std::u16string& GetShownText() const { return text_.GetText(); }

    // The look. -----------------------------------------------------------------------------------

    /// Added to the padding of both sides while the badge is a pill. The getters of the padding
    /// include it.
    void SetLeftRightPadding(int padding);
    int GetLeftRightPadding() const { return leftRightPadding_; }
    /// Without what a pill adds. A side that is given as its getter has it stays as it is.
    void SetPadding(int left, int top, int right, int bottom) override;
    void SetPaddingRelative(int start, int top, int end, int bottom) override;
    /// The fill of the background. Where that is no shape, nothing is set, and the getter returns
    /// white.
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
    /// Whether the text is too long for a circle.
    bool IsPill() const;
    void UpdateText();
    /// Adds `change` to both sides of a pill that lacks it, or is forced to; takes it from a badge
    /// that is a pill no longer.
    void UpdateLeftRightPadding(int change, bool force);
    void AddSidePadding(int change);
    /// Returns the padding that a side gets if the application sets it to `padding`.
    int WithPillPadding(int padding, int present) const;

    int count_ = 0;
    int maxCount_ = 99;
    ModeState mode_ = ModeState::DOT;
    int leftRightPadding_ = 0;
    std::u16string countText_;
    std::u16string maxCountText_;
    UIText text_;
    bool paddingApplied_ = false;
};

}  // namespace KIVO::QOR
