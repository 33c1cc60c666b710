#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "qor/layout/ui_directional_layout.h"

namespace KIVO::QOR {

class UIImage;
class UITextField;

/// A row of a query field and four images, which can be collapsed ("iconified") to one of them.
///
/// The caller makes the five parts, adds them as children, hands them to the setters, and then
/// calls InitSearchBar. Bar and parts may end in any order: a part that is gone counts as not set.
class UISearchBar : public UIDirectionalLayout {
    QOR_TYPE(UISearchBar, UIDirectionalLayout)

public:
    /// What it returns is ignored.
    using QueryListener = std::function<bool(const std::u16string& query)>;

    UISearchBar();

    std::string GetClassName() const override { return UIComponentContainer::GetClassName(); }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    /// Links to the bar read null before the container releases its children.
    const SelfReference<UISearchBar>& GetSelfReference() const { return selfAsBar_; }

    // The parts. Null is ignored. -----------------------------------------------------------------

    /// Despite its name, sets the text field of the bar. SetQuery sets the text.
    void SetSearchText(UITextField* field);
    /// The magnifier beside the field of a bar that is not iconified by default.
    void SetSearchIcon(UIImage* icon);
    /// All that an iconified bar shows. It expands the bar.
    void SetSearchButton(UIImage* button) { SetButton(searchButton_, button); }
    /// Clears the query, or else collapses a bar that is iconified by default.
    void SetCloseButton(UIImage* button) { SetButton(closeButton_, button); }
    void SetSubmitButton(UIImage* button) { SetButton(submitButton_, button); }
    /// Wires, styles and configures the parts; nothing unless all five are set. The field's focus
    /// callback and the buttons' click callbacks are replaced.
    void InitSearchBar();

    // The query. Each Update gives the field the stored value again. ------------------------------

    /// An empty text is not submitted.
    void SetQuery(const std::u16string& text, bool submit);
    std::u16string GetQuery() const;
    void SetQueryHint(const std::u16string& hint);
    const std::u16string& GetQueryHint() const { return queryHint_; }
    void UpdateQueryHint();
    void SetTextColor(const Colors::RgbColor& color);
    void UpdateTextColor();
    /// 0 until one is set, and InitSearchBar gives the field that too.
    void SetTextSize(int size);
    /// The field's text size; 0 without a field.
    int GetTextSize() const;
    void UpdateTextSize();

    // What is shown. ------------------------------------------------------------------------------

    /// False acts as the search button and true as the close button, which may leave the bar open.
    void SetIconified(bool iconified);
    bool IsIconified() const { return iconified_; }
    /// Whether the bar starts collapsed and can be collapsed again, as at first.
    void SetIconifiedByDefault(bool iconified);
    bool IsIconifiedByDefault() const { return iconifiedByDefault_; }
    void SetSubmitButtonEnabled(bool enabled);
    bool IsSubmitButtonEnabled() const { return submitButtonEnabled_; }
    /// Show or hide the button, as the flags have it for a field with or without text.
    void UpdateSubmitButton(bool hasText);
    void UpdateCloseButton(bool hasText);

    // Measuring. An iconified bar is measured like any row. ---------------------------------------

    /// Only one above 0 counts, and then in place of the preferred width.
    void SetMaxWidth(int width);
    int GetMaxWidth() const { return maxWidth_; }
    static constexpr int GetPreferredWidth() { return 1000; }
    static constexpr int GetPreferredHeight() { return 100; }
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;

    // Listeners. ----------------------------------------------------------------------------------

    /// Is asked before the bar collapses; true keeps it open.
    void SetOnCloseListener(std::function<bool()> listener) {
        closeListener_ = std::move(listener);
    }
    void SetOnQuerySubmitListener(QueryListener listener) { submitListener_ = std::move(listener); }
    void SetOnQueryChangeListener(QueryListener listener) { changeListener_ = std::move(listener); }
    /// Is given the field.
    void SetOnQueryFocusChangeListener(std::function<void(UIComponent*, bool)> listener) {
        focusListener_ = std::move(listener);
    }
    /// Is given the bar, when that has been expanded.
    void SetOnSearchClickListener(Callback listener) { searchClickListener_ = std::move(listener); }

private:
    using Link = SharedDataPointer<UIComponent>;

    static void SetButton(Link& link, UIImage* button);
    /// Null when there is none.
    UITextField* GetField() const;
    bool HasQuery() const;
    /// Whether the parts are there that tell a collapsed bar from an open one.
    bool CanShowState() const { return GetField() != nullptr && searchButton_ && searchIcon_; }

    void ListenToParts();
    void ConfigureParts();
    void UpdateComponentsVisibility(bool iconified);
    void UpdateButtons(bool hasText);

    void OnTextChanged(std::u16string text);
    void Expand();
    void Close();
    void Submit();

    Link field_;
    Link searchButton_;
    Link searchIcon_;
    Link closeButton_;
    Link submitButton_;

    std::function<bool()> closeListener_;
    QueryListener submitListener_;
    QueryListener changeListener_;
    std::function<void(UIComponent*, bool)> focusListener_;
    Callback searchClickListener_;

    std::u16string queryHint_ = u"Search...";
    std::u16string lastQuery_;
    int maxWidth_ = 0;
    int textSize_ = 0;
    Colors::RgbColor textColor_ = Colors::RgbPalette::Black();
    bool iconified_ = false;
    bool iconifiedByDefault_ = true;
    bool submitButtonEnabled_ = false;
    SelfReference<UISearchBar> selfAsBar_{this};  // ends first
};

}  // namespace KIVO::QOR
