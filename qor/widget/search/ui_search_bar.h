#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "qor/layout/ui_directional_layout.h"

namespace KIVO::QOR {

class UIImage;
class UITextField;

/// A bar to search with: a text field for the query and four images, which act as its icon and
/// buttons. An iconified bar is collapsed to the search button.
///
/// The caller creates these five parts, adds them as children, passes them to the setters, and then
/// calls InitSearchBar. The bar and its parts may be destroyed in any order. A destroyed part
/// counts as not set.
class UISearchBar : public UIDirectionalLayout {
    QOR_TYPE(UISearchBar, UIDirectionalLayout)

public:
    /// The return value is ignored.
    using QueryListener = std::function<bool(const std::u16string& query)>;

    UISearchBar();

    /// Returns the class name of a plain container: hosts may rely on it.
    std::string GetClassName() const override { return UIComponentContainer::GetClassName(); }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    /// Makes each SharedDataPointer<UISearchBar> null before the bar releases its children. Their
    /// callbacks could otherwise reach a bar that is half destroyed.
    const SelfReference<UISearchBar>& GetSelfReference() const { return selfAsBar_; }

    // The parts. ----------------------------------------------------------------------------------

    // The setters ignore null.

    /// Despite its name, sets the text field of the bar. SetQuery sets the text.
    void SetSearchText(UITextField* field);
    /// Sets the magnifier beside the text field. It is only visible if the bar is not iconified by
    /// default.
    void SetSearchIcon(UIImage* icon);
    /// Sets the button that expands the bar. An iconified bar shows nothing else.
    void SetSearchButton(UIImage* button) { SetButton(searchButton_, button); }
    /// Sets the button that clears the query. If there is no query, it collapses a bar that is
    /// iconified by default.
    void SetCloseButton(UIImage* button) { SetButton(closeButton_, button); }
    void SetSubmitButton(UIImage* button) { SetButton(submitButton_, button); }
    /// Prepares the parts: sets their callbacks, their looks and their layout configurations. Does
    /// nothing unless all five are set. Replaces the focus callback of the text field and the click
    /// callbacks of the buttons.
    void InitSearchBar();

    // The query. ----------------------------------------------------------------------------------

    // The Update functions set the stored value on the text field again.

    /// Sets the text, and submits it if `submit` is set and the text is not empty.
    void SetQuery(const std::u16string& text, bool submit);
    std::u16string GetQuery() const;
    void SetQueryHint(const std::u16string& hint);
    const std::u16string& GetQueryHint() const { return queryHint_; }
    void UpdateQueryHint();
    void SetTextColor(const Colors::RgbColor& color);
    void UpdateTextColor();
    /// InitSearchBar also gives the field this size, which is 0 if it was never set.
    void SetTextSize(int size);
    /// Returns the text size of the field, or 0 without a field.
    int GetTextSize() const;
    void UpdateTextSize();

    // The visible parts. --------------------------------------------------------------------------

    /// Does the same as a click: for true on the close button, and for false on the search button.
    /// So true may only clear the query, and leave the bar open.
    void SetIconified(bool iconified);
    bool IsIconified() const { return iconified_; }
    /// Sets whether the bar starts collapsed and can be collapsed again; true by default.
    void SetIconifiedByDefault(bool byDefault);
    bool IsIconifiedByDefault() const { return iconifiedByDefault_; }
    void SetSubmitButtonEnabled(bool enabled);
    bool IsSubmitButtonEnabled() const { return submitButtonEnabled_; }
    /// Shows or hides the submit button. `hasText` tells whether the field has text.
    void UpdateSubmitButton(bool hasText);
    /// Shows or hides the close button. `hasText` tells whether the field has text.
    void UpdateCloseButton(bool hasText);

    // Measuring. ----------------------------------------------------------------------------------

    /// Sets the largest width of an expanded bar. It also replaces the preferred width. Values
    /// below 1 set no limit.
    void SetMaxWidth(int width);
    int GetMaxWidth() const { return maxWidth_; }
    static constexpr int GetPreferredWidth() { return 1000; }
    static constexpr int GetPreferredHeight() { return 100; }
    /// An expanded bar gets its preferred size where the specs allow that. An iconified bar is
    /// measured like any UIDirectionalLayout.
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;

    // Listeners. ----------------------------------------------------------------------------------

    /// The listener is called before the bar collapses. If it returns true, the bar stays open.
    void SetOnCloseListener(std::function<bool()> listener) {
        closeListener_ = std::move(listener);
    }
    void SetOnQuerySubmitListener(QueryListener listener) { submitListener_ = std::move(listener); }
    void SetOnQueryChangeListener(QueryListener listener) { changeListener_ = std::move(listener); }
    /// The listener gets the text field, and whether that has the focus.
    void SetOnQueryFocusChangeListener(std::function<void(UIComponent*, bool)> listener) {
        focusListener_ = std::move(listener);
    }
    /// The listener gets the bar. It is called after the search button or SetIconified has expanded
    /// the bar.
    void SetOnSearchClickListener(Callback listener) { searchClickListener_ = std::move(listener); }

private:
    using Link = SharedDataPointer<UIComponent>;

    static void SetButton(Link& link, UIImage* button);
    /// Returns null if there is none.
    UITextField* GetField() const;
    bool HasQuery() const;
    /// Returns whether the bar has its text field, search button and search icon. The close and the
    /// submit button may be missing.
    bool HasMainParts() const { return GetField() != nullptr && searchButton_ && searchIcon_; }

    void ListenToParts();
    void ConfigureParts();
    /// Stores whether the bar is iconified, and shows the parts that it has then. Does nothing
    /// unless HasMainParts.
    void UpdateComponentsVisibility(bool iconified);
    void UpdateButtons(bool hasText);

    /// `text` is a copy, because the change listener may set another text.
    void OnTextChanged(std::u16string text);
    void Expand();
    /// Clears the query. If there is none, collapses the bar, as SetCloseButton describes.
    void ClearOrCollapse();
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
    std::u16string lastQuery_;  // the text after its last change
    int maxWidth_ = 0;
    int textSize_ = 0;
    Colors::RgbColor textColor_ = Colors::RgbPalette::Black();
    bool iconified_ = false;
    bool iconifiedByDefault_ = true;
    bool submitButtonEnabled_ = false;
    SelfReference<UISearchBar> selfAsBar_{this};  // the last member, so it is destroyed first
};

}  // namespace KIVO::QOR
