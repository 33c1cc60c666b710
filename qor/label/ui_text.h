#pragma once

#include <array>
#include <climits>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/rarely_set.h"
#include "qor/component/ui_component.h"
#include "qor/text/bidi/bidi_analyzer.h"

namespace KIVO::QOR {

class ConstLayout;
class Font;
class InputFilter;
class QORPaint;
class RichText;
class Scroller;
class Selection;
struct Editing;
struct TextRange;
class UIStateColor;
class UITextFieldHelper;
class UITextLayer;
class UrlRichStyle;
enum class JustifyStrategy : uint8_t;

/// Shows a text, and lets the user edit it after SetEditable(true). Also the base of buttons, tabs,
/// clocks and the text field.
///
/// Its terms:
/// - source: what SetText or SetRichText was given, after the input filters;
/// - shown text: a converted copy of the source or, while that is empty, the hint;
/// - around elements: the elements at the edges of the content, beside the text;
/// - additive paddings: space that a subclass keeps free between the around elements and the text.
///
/// The course of events:
/// 1. After a change of source, hint or conversion, ShowSource filters the source, gives the shown
///    text to the text layer, and requests a layout.
/// 2. OnMeasureContent chooses the automatic font size, measures the width, breaks the lines to fit
///    it, and measures the height.
/// 3. OnLayout places the text layer and the around elements. After a change of the text, it also
///    scrolls to the cursor.
///
/// The functions for editing, such as Insert, end in ReplaceRange. It changes a part of the source,
/// calls ShowSource, moves the cursor and reports the change.
///
/// The files in qor/label/ define what shows the text, those in qor/editing/ what edits it. The
/// state that only editable and selectable texts need is in an object of its own, Editing.
///
/// Offsets and lengths count UTF-16 units; colours given as numbers are ARGB. The caller keeps
/// owning the paint, rich text, filters, elements and tint list.
class UIText : public UIComponent {
    QOR_TYPE(UIText, UIComponent)

public:
    /// The text changes the paint, which must outlive it. If `paint` is null, the text has a paint
    /// of its own and the default colours. The text owns `editor` from the first SetEditable(true)
    /// on.
    explicit UIText(QORPaint* paint = nullptr, UITextFieldHelper* editor = nullptr);
    ~UIText() override;

    std::string GetClassName() const override { return "UIText"; }
    /// Never null.
    UITextLayer* GetTextLayer() const { return textLayer_; }
    /// Null until the first measuring.
    const std::shared_ptr<ConstLayout>& GetLayout() const { return layout_; }
    int ConvertVp2Px(int vp) const;

    // Source and shown text. ----------------------------------------------------------------------

    enum class ConversionType : int {
        NONE = 0,
        UPPER_CASE = 1,
        PASSWORD = 2,
        SINGLE_LINE = 3,  // every single-line text is also converted like this
        CRLF_TO_LF = 4,
    };

    /// Called after each change of the source. Use only `text`, the whole new source, if you can:
    /// what the numbers mean depends on the kind of change, and existing listeners rely on that.
    ///
    /// - `start`: where the change begins;
    /// - `before`: the length of the old source; after SetRichText, that of the new source; after
    ///   SetText, that of the last plain one;
    /// - `count`: the number of added units, or minus the number of deleted ones; after Replace,
    ///   the length of the replaced range minus that of the new text.
    struct TextObserver {
        std::function<void(const std::u16string& text, uint32_t start, uint32_t before, int count)>
            onTextChanged_;
        bool enabled_ = true;  // false switches the observer off
    };

    /// Does nothing if the source is already this plain text.
    void SetText(const std::u16string& text);
    void SetText(const std::wstring& text);
    /// Shows a rich text, which the input filters change in place. Call this again after you have
    /// changed it. Null is ignored.
    void SetRichText(RichText* richText);
    /// Returns the source, plain or rich. It is empty if the rich text was destroyed.
    const std::u16string& GetText() const;
    /// Like GetText, but called for the host. A clock does not update its text while nobody can
    /// notice, so its override first updates the text.
    virtual const std::u16string& ReadText() { return GetText(); }
    std::wstring GetWstrText() const;
    uint32_t Length() const { return static_cast<uint32_t>(GetText().size()); }
    bool IsRichText() const { return isRichText_; }
    /// Returns null while the source is plain.
    RichText* GetRichText() const { return richText_.Get(); }
    /// Returns the source, or an empty text unless SetEditable(true) was called.
    std::u16string GetEditableText() const { return editable_ ? GetText() : u""; }
    /// Returns the shown text.
    const std::u16string& GetDisplayText() const;

    /// Sets the text that is shown, without any conversion, while the source is empty.
    void SetHint(const std::u16string& hint);
    const std::u16string& GetHint() const { return *hint_; }
    bool IsHintShowing() const { return GetText().empty() && !hint_->empty(); }
    void SetTextConversion(ConversionType type);
    ConversionType GetTextConversion() const { return conversionType_; }
    bool IsAllUpperCase() const { return isAllUppercase_; }

    /// Null is ignored. An observer that is added or removed during a report has no effect on that
    /// report.
    void AddTextObserver(std::shared_ptr<TextObserver> observer);
    void ClearTextObservers() { textObservers_.Reset(); }

    /// Shows the source again. Call this after each change of source, hint or conversion. The next
    /// layout then scrolls to the cursor.
    void OnTextUpdateInternal();

    /// Returns whether the text runs from right to left, as its direction strategy says. A text
    /// with the input type of a password never does.
    bool IsTextRtl() const;
    /// Returns whether the first character runs from right to left. Looks at the hint if the source
    /// is empty. If both are empty, returns whether the layout runs from right to left.
    bool IsFirstCharRTL() const;

    // Colours. ------------------------------------------------------------------------------------

    // The names of the properties whose changes are reported to ObserverManager::onChange, each
    // with the old and the new value.
    static constexpr char16_t TEXT_COLOR_OBSERVERS_HANDLER[] =
        u"kivo.qor.components.Text$TextColorObserversHandler";
    static constexpr char16_t TEXT_SIZE_OBSERVERS_HANDLER[] =
        u"kivo.qor.components.Text$TextSizeObserversHandler";

    // The setters copy a colour list, and ignore null.

    /// Sets one colour for all states, in place of the colour list. Does nothing if the text
    /// already has this colour in its present state: the colour list stays then.
    virtual void SetTextColor(const Colors::RgbColor& color);
    virtual void SetTextColor(UIStateColor* colors);
    void SetHintTextColor(const Colors::RgbColor& color);
    void SetHintTextColor(UIStateColor* colors);
    // The colours for the present state of the component.
    const Colors::RgbColor& GetTextColor() const { return textColor_; }
    const Colors::RgbColor& GetHintTextColor() const { return hintColor_; }
    // The colour lists. A text that was created with a paint of the caller has no lists until a
    // colour is set: the result is null then. A list is valid until its colour is set again.
    UIStateColor* GetTextStateColor() const;
    UIStateColor* GetHintStateColor() const;
    /// Updates the colours of text, hint and links to the present state of the component.
    void OnStateColorUpdateInternal();

    // The paint. ----------------------------------------------------------------------------------

    /// Sets the size in pixels. A negative size is ignored.
    void SetTextSize(int size);
    /// Returns the size that is drawn. An automatic font size may differ from the one that was set.
    int GetTextSize() const;
    /// Sets the space that is added to each letter, in multiples of the text size.
    void SetLetterSpacing(float spacing);
    float GetLetterSpacing() const;
    void SetTextHorizontalScale(float scale);
    float GetTextHorizontalScale() const;
    const QORPaint* GetPaint() const;
    /// Call this after you have changed the paint.
    void UpdatePaint();
    /// Returns the width of the letter M, which is 1 em for the limits in ems.
    float GetTextEMSWidth() const;

    // Measuring. ----------------------------------------------------------------------------------

    // Limits of width and height hold for the content: the text with its around elements, but
    // without the paddings.

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    /// Sets both the minimum and the maximum width.
    void SetTextWidth(int width);
    /// Logs and ignores a number below 1.
    void SetMaxLines(int lines);
    void SetMinTextLines(int lines);
    // These return -1 if the limit was set in pixels.
    int GetMaxLines() const { return maxHeightInPixels_ ? -1 : maxLines_; }
    int GetMinLines() const { return minHeightInPixels_ ? -1 : minLines_; }

    // These return 0 until the first measuring.
    int GetLineCount() const;
    int GetLineHeight() const;
    int GetTextWidth() const;

    // The space that around elements and additive paddings take up, and the rest of the content,
    // which the text has.
    int GetNonTextWidth() const;
    int GetNonTextHeight() const;
    int GetTextSpaceWidth() const;
    int GetTextSpaceHeight() const;

    // Layout and alignment. -----------------------------------------------------------------------

    /// An alignment combines at most one horizontal and one vertical flag with the relative ones.
    enum TextAlignment : uint32_t {
        ALIGN_LEFT = 0x4,
        ALIGN_HORIZONTAL_CENTER = 0x8,
        ALIGN_RIGHT = 0x10,
        ALIGN_TOP = 0x20,
        ALIGN_VERTICAL_CENTER = 0x40,
        ALIGN_BOTTOM = 0x80,
        ALIGN_LAYOUT_RELATIVE = 0x100,  // RIGHT is the layout's end, LEFT and CENTER its start
        ALIGN_TEXT_RELATIVE = 0x200,    // LEFT and RIGHT are the start and end of the text
        ALIGN_HORIZONTAL_MASK = ALIGN_LEFT | ALIGN_HORIZONTAL_CENTER | ALIGN_RIGHT,
        ALIGN_VERTICAL_MASK = ALIGN_TOP | ALIGN_VERTICAL_CENTER | ALIGN_BOTTOM,
        ALIGN_DEFAULT = ALIGN_TEXT_RELATIVE | ALIGN_LEFT | ALIGN_VERTICAL_CENTER,
    };

    void OnLayout(const RectT<int>& rect) override;
    void SetVisibility(unsigned visibility) override;
    void SetVisibilityOfTree(bool shown) override;
    /// Places the text and the around elements again, and updates the lines.
    void ReLayoutText();

    /// Returns false and writes to the log if the alignment is invalid.
    virtual bool SetTextAlignment(unsigned alignment);
    uint32_t GetTextAlignment() const { return textAlignment_; }
    static bool ValidateTextAlignment(unsigned alignment);
    bool IsTextAlignmentRelative() const { return (textAlignment_ & ALIGN_LAYOUT_RELATIVE) != 0; }
    bool IsTextAlignmentTextRelative() const { return (textAlignment_ & ALIGN_TEXT_RELATIVE) != 0; }
    /// Returns the alignment with start and end of the layout replaced by left and right.
    uint32_t GetTextAlignmentResolved() const;
    /// Gives the resolved alignment to the text layer if it has changed.
    void ResoloveTextAlignment();

    /// With `updateConversion`, also sets the conversion to NONE for several lines, or to
    /// SINGLE_LINE for one. This makes a password readable.
    void SetMultipleLine(bool multiple, bool updateConversion);
    bool IsMultipleLine() const;
    /// Despite its name, only requests a layout. SetScrollable makes the text scroll.
    void SetHorizontallyScrollable(bool scrollable);

    // Automatic font size. ------------------------------------------------------------------------

    // Each measuring chooses the largest candidate size at which the text fits.

    /// With `userSizeFirst`, the text keeps the size of SetTextSize as long as it fits.
    void SetAutoFontSize(bool on, bool userSizeFirst);
    bool IsAutoFontSize() const { return autoFontSize_; }
    /// Sets whether a size may wrap the text. If not, a size fits only if the text has one line.
    void SetAutoFontWrapFirst(bool wrapFirst);

    /// Sets the candidates: `min`, `min + step` and so on, and `max`. The defaults are 5 for `min`,
    /// 2 for `step` and the smaller side of the text's space for `max`. Ignored if `min` is
    /// negative, `max` is less than `min` or `step` is less than 1.
    void SetAutoFontSizeConfiguration(int min, int max, int step);
    // These log and ignore a negative value.
    void SetAutoFontSizeMinSize(int size);
    void SetAutoFontSizeMaxSize(int size);
    void SetAutoFontSizeStep(int step);
    /// Sets a list of candidates, in any order. Logs and ignores an empty list.
    void SetAutoFontSizePreSet(const std::vector<uint32_t>& sizes);
    // These return 0 if automatic sizing is off, or if none of the three was set.
    int GetMinAutoFontSize() const { return autoFontSize_ ? autoFont_->min : 0; }
    int GetMaxAutoFontSize() const { return autoFontSize_ ? autoFont_->max : 0; }
    int GetAutoFontSizeStep() const { return autoFontSize_ ? autoFont_->step : 0; }
    /// Returns the candidates in ascending order.
    std::vector<uint32_t> GetAutoFontSizeRule() const { return autoFont_->candidates; }
    size_t GetAutoFontSizeRuleSize() const { return autoFont_->candidates.size(); }
    /// Chooses the font size again for the present size of the component.
    void ArrangeAutoFont();

    // The around elements. ------------------------------------------------------------------------

    enum ElementSide : uint8_t {
        ELEMENT_START = 0,
        ELEMENT_TOP = 1,
        ELEMENT_END = 2,
        ELEMENT_BOTTOM = 3,
        ELEMENT_LEFT = 4,
        ELEMENT_RIGHT = 5,
        ELEMENT_NONE = 6,
    };

    /// Sets the elements, which may be null, and may be destroyed before the text. An element
    /// without bounds gets its optimal size, or 100 pixels where it has none. Left and right keep
    /// their sides when the layout direction changes.
    void SetAroundElements(Element* left, Element* top, Element* right, Element* bottom);
    void SetAroundElementsRelative(Element* start, Element* top, Element* end, Element* bottom);
    /// Returns left, top, right and bottom, with null where there is no element.
    std::vector<Element*> GetAroundElements() const;
    /// Returns start, top, end and bottom, with null where there is no element.
    std::vector<Element*> GetAroundElementsRelative() const;
    /// Sets the gap between the text and each element.
    void SetAroundElementsPadding(int padding);
    int GetAroundElementsPadding() const { return around_->padding; }
    /// Only stores the list for the host: the elements are not tinted.
    void SetAroundElementsTintList(UIStateColor* tint) { around_.Edit().tint = tint; }
    UIStateColor* GetAroundElementsTintList() const { return around_->tint; }

    /// Stores an element of a style until ApplyStyleElementsFromAttr.
    void SetStyleElement(ElementSide side, Element* element);
    /// Shows the elements that SetStyleElement has stored, and forgets them. Ignores left and right
    /// if start or end is set. Does nothing if the text has a host object, which sets them itself.
    void ApplyStyleElementsFromAttr();

    // Left and right become start and end, or the reverse. Other sides are returned as they are.
    ElementSide ConvertElementTypeToRelative(ElementSide side) const;
    ElementSide ConvertElementTypeToAbsolute(ElementSide side) const;
    /// Returns null if no element was set on that side.
    UIElementLayer* GetTargetElementLayer(ElementSide side) const;
    bool IsTargetElementValid(ElementSide side) const { return GetTargetElement(side) != nullptr; }
    /// Despite their names, these return the first side that shows the element, or ELEMENT_NONE.
    ElementSide VerifyTargetElementRelative(const Element* element) const;
    ElementSide VerifyTargetElement(const Element* element) const;
    /// Returns the height or width of the element on that side, with or without the gap. Returns 0
    /// if there is none.
    int GetTargetElementData(ElementSide side, bool height, bool withPadding) const;
    // The space that the element on that side takes up in the content, with the gap.
    int GetElementLeftWidth() const { return GetWidthWithGap(ELEMENT_LEFT); }
    int GetElementRightWidth() const { return GetWidthWithGap(ELEMENT_RIGHT); }
    int GetElementStartWidth() const { return GetWidthWithGap(ELEMENT_START); }
    int GetElementEndWidth() const { return GetWidthWithGap(ELEMENT_END); }
    int GetElementTopHeight() const { return GetHeightWithGap(ELEMENT_TOP); }
    int GetElementBottomHeight() const { return GetHeightWithGap(ELEMENT_BOTTOM); }

    void RefreshElement(Element* element) override;
    void OnRtlPropertiesChanged(int direction) override;

    // Paddings, and distances from the edges of the component. ------------------------------------

    /// A negative padding counts as 0.
    void SetPadding(int left, int top, int right, int bottom) override;
    void SetPaddingRelative(int start, int top, int end, int bottom) override;

    /// Returns the largest box that the text can have in a parent of that size, according to the
    /// layout configuration.
    virtual Rect GetPossibleRect(int width, int height) const;
    // The additive paddings.
    virtual int GetAdditivePaddingLeft() const { return 0; }
    virtual int GetAdditivePaddingTop() const { return 0; }
    virtual int GetAdditivePaddingRight() const { return 0; }
    virtual int GetAdditivePaddingBottom() const { return 0; }
    // The sums of the additive paddings.
    int ContentWidthAdditive() const;
    int ContentHeightAdditive() const;
    virtual int GetAroundElementStartHeight() const;
    /// Returns the height of what stands before the text: the start element or, if that is higher,
    /// the box of a button such as a check box. The text gets at least this height.
    virtual int GetCompoundElementStartHeight() const { return GetAroundElementStartHeight(); }

    // The padding, plus the space of the element on that side with its gap.
    int GetCombinedPaddingLeft();
    int GetCombinedPaddingRight();
    int GetCombinedPaddingStart();
    int GetCombinedPaddingEnd();
    int GetCombinedPaddingTop() const;
    int GetCombinedPaddingBottom() const;
    // The distance from the edge of the component to the nearest line. It depends on the vertical
    // alignment.
    int GetTextToTopSpace() const;
    int GetTextToBottomSpace() const;
    int GetNonTextWidthIncludePadding();
    int GetNonTextHeightIncludePadding() const;

    /// Sets the top padding to `distance` minus what the font needs above the baseline. Does
    /// nothing if that leaves no padding.
    void SetFirstBaselineToTopHeight(uint32_t distance);
    /// Sets the bottom padding to `distance` minus what the font needs below the baseline. Does
    /// nothing if that leaves no padding.
    void SetLastBaselineToBottomHeight(uint32_t distance);
    int GetFirstBaselineToTopHeight() const;
    int GetLastBaselineToBottomHeight() const;

    // Limits, line spacing, truncation and marquee. -----------------------------------------------

    // A limit is in the unit in which it was last set: in pixels, or in ems for the width and in
    // lines for the height. The getter for the other unit returns -1.

    void SetMaxTextWidth(uint32_t width) { SetMaxWidth(static_cast<int>(width)); }
    void SetMaxWidth(int width);
    void SetMinTextWidth(int width);
    void SetMaxWidthInEms(int ems);
    void SetMinWidthInEms(int ems);
    void SetMaxTextHeight(uint32_t height);
    void SetMinTextHeight(int height);
    int GetMaxTextWidth() const { return maxWidthInPixels_ ? maxTextWidth_ : -1; }
    int GetMinTextWidth() const { return minWidthInPixels_ ? minTextWidth_ : -1; }
    int GetMaxWidthInEms() const { return maxWidthInPixels_ ? -1 : maxWidthInEms_; }
    int GetMinWidthInEms() const { return minWidthInPixels_ ? -1 : minWidthInEms_; }
    int GetMaxTextHeight() const { return maxHeightInPixels_ ? maxTextHeight_ : -1; }
    int GetMinTextHeight() const { return minHeightInPixels_ ? minTextHeight_ : -1; }
    /// Sets both the minimum and the maximum width.
    void SetTextWidthInEms(int ems);
    /// Sets both the minimum and the maximum height.
    void SetTextHeight(int height);
    /// Like SetTextHeight, but in lines. Unlike SetMaxLines, this only changes the height: the last
    /// visible line gets no ellipsis.
    void SetLines(uint32_t lines);
    bool IsSingleLine() const { return singleLine_; }

    /// The height of a line is that of its font times `multiplier`, plus `extra` pixels.
    void SetLineSpacing(float extra, float multiplier);
    float GetLineSpacingExtra() const;
    float GetLineSpacingMultiplier() const;
    /// Sets the height of each line in pixels, but only if the multiplier of SetLineSpacing is 1.
    /// With another multiplier, the lines get a different height: this function computes the extra
    /// pixels with the old multiplier, and then sets the multiplier to 1. Hosts may rely on that.
    void SetLineHeight(uint32_t height);

    /// `mode` is a QORPaint::TruncateAt. Ignores other numbers, and any mode while the text is
    /// editable.
    virtual void SetEllipsize(int mode);
    int GetEllipsize() const;
    /// Starts the marquee with the next layout, if the mode is MARQUEE. It pauses while the text
    /// fits.
    void StartAutoScroll();
    void StopAutoScroll();
    /// Returns whether the text has a single line that is wider than the space for it.
    bool SupportAutoScroll() const;
    /// Starts the marquee if the text is focused or selected.
    void StartAutoScrollIfPossible();
    /// Calls StartAutoScrollIfPossible or StopAutoScroll. Does nothing unless the mode is MARQUEE.
    void ToggleAutoScroll(bool on);
    // The number of the marquee's cycles, or -1 for no end. The duration is how long the text moves
    // in each cycle; 0 stands for a fixed speed.
    void SetAutoScrollCount(int count);
    int GetAutoScrollCount();
    void SetAutoScrollDuration(long ms);
    long GetAutoScrollDuration();
    /// Sets over how many pixels a moving text fades out at the edges.
    void SetFadeEffectBoundaryWidth(int width);
    int GetFadeEffectBoundaryWidth() const;

    // The font, and the strategies of the layout. -------------------------------------------------

    /// Copies the font. Null sets the default font.
    void SetFont(const Font* font);
    const Font* GetFont() const;
    /// Sets the family variant of the paint.
    void SetFontFamilyType(uint32_t type);
    uint32_t GetFontFamilyType() const;
    /// Sets OpenType features, such as "-kern".
    void SetFontFeatures(const std::u16string& features);
    std::u16string GetFontFeatures() const;

    /// Stores the settings of a variable font, such as "'wght' 700", and gives them to the
    /// callback, which applies them. Empty settings are only stored. Returns whether there are any.
    bool SetFontVariations(const std::u16string& variations);
    const std::u16string& GetFontVariations() const { return fontVariations_->settings; }
    /// Despite its name, gives the settings to the callback again, even if they have not changed.
    /// Does nothing if they are empty.
    void CheckFontVariationsChanged();
    void SetFontVariationFunctionCallback(std::function<void(const std::u16string&)> callback) {
        fontVariations_.Edit().callback = std::move(callback);
    }

    void SetJustifyStrategy(JustifyStrategy strategy);
    JustifyStrategy GetJustifyStrategy() const { return justifyStrategy_; }
    /// `strategy` is a HyphenationStrategy.
    void SetHyphenationStrategy(uint32_t strategy);
    uint32_t GetHyphenationStrategy() const { return hyphenationStrategy_; }
    /// `strategy` is a LineBreakStrategy.
    void SetLineBreakStrategy(uint32_t strategy);
    uint32_t GetLineBreakStrategy() const { return lineBreakStrategy_; }
    void SetTextDirectionStrategy(BidiAnalyzer::BidiStrategy strategy);
    BidiAnalyzer::BidiStrategy GetTextDirectionStrategy() const;
    /// Sets whether a fallback font, which shows missing letters, can make its line higher.
    void SetFallbackFontMetricsEnabled(bool enabled);
    bool IsFallbackFontMetricsEnabled() const;
    /// Sets whether the font's own padding is kept above the first line and below the last.
    void SetPaddingForText(bool included);
    bool IsFontPaddingIncluded() const { return includeFontPadding_; }

    // The input type. -----------------------------------------------------------------------------

    /// An input type combines a class, flags and a variation.
    enum InputType : uint32_t {
        INPUT_CLASS_MASK = 0xF,
        INPUT_CLASS_NONE = 1,  // not editable
        INPUT_CLASS_TEXT = 2,
        INPUT_CLASS_NUMBER = 3,
        INPUT_CLASS_PASSWORD = 7,
        INPUT_FLAG_MULTI_LINE = 0x200,
        INPUT_VARIATION_MASK = 0xFF0000,
        INPUT_VARIATION_NUMBER_PASSWORD = 0x10000,
        INPUT_VARIATION_TEXT_PASSWORD = 0x80000,
        INPUT_VARIATION_TEXT_WEB_PASSWORD = 0xE0000,
    };

    /// Sets the type and restarts the input method. The type of a password sets the conversion to
    /// PASSWORD, and any other type removes it. The text class with the multi-line flag allows
    /// several lines. The native passes the second argument, which has no effect.
    void SetTextInputType(uint32_t type, bool unused = false);
    uint32_t GetTextInputType() const { return textInputType_; }
    static bool IsPasswordTextInputType(unsigned type);
    /// Returns whether the type has the text class and the multi-line flag.
    static bool ShouldUpdateMultiLineInputType(uint32_t type);
    /// Changes the multi-line flag of the input type, if that has the text class.
    void UpdateSingleLineForEditor(bool singleLine);

    // Shadow, links, selection colour, filters and styles. ----------------------------------------

    void SetTextShadow(float dx, float dy, float radius, uint32_t color);
    // A style sets its shadow with the following setters. Each changes one property of a stored
    // shadow. The stored shadow is then drawn in place of the shadow of SetTextShadow. At first,
    // the stored shadow is white, without offset and radius.
    void SetTextShadowColor(const Colors::RgbColor& color);
    void SetTextShadowOffsetX(float dx);
    void SetTextShadowOffsetY(float dy);
    void SetTextShadowRadius(float radius);
    // The getters return the shadow that is drawn.
    uint32_t GetTextShadowColor() const;
    float GetTextShadowOffsetX() const;
    float GetTextShadowOffsetY() const;
    float GetTextShadowRadius() const;
    bool HasOverlaps() const override;

    /// Sets whether links can be clicked, and whether the component takes clicks for them. A new
    /// source with links sets both to true. A new source without links only makes the component
    /// stop taking clicks for links.
    void SetHyperLinkClickable(bool clickable);
    bool IsHyperLinkClickable() const { return hyperLinkClickable_; }
    /// Only stores the flags for the host: the text does not search for links.
    void SetHyperLinkFlag(uint32_t categories) { hyperLinkFlag_ = categories; }
    uint32_t GetHyperLinkFlag() const { return hyperLinkFlag_; }
    /// Copies the list. Null is ignored.
    void SetHyperLinkColor(UIStateColor* colors);
    /// Ignored while the source is plain.
    void SetHyperLinkColor(uint32_t color);
    /// Returns null if there is no list. It is valid until the next call of a setter.
    UIStateColor* GetHyperLinkStateColor() const { return hyperLinkStateColor_.get(); }
    /// Returns the URL styles of a rich source, in the order in which they were set.
    std::vector<UrlRichStyle*> GetUrls() const;

    void SetSelectionColor(Colors::RgbColor color);
    Colors::RgbColor GetSelectionColor();

    /// Filters the source now and after each change, until the filter is destroyed. Filters run in
    /// the order in which they were added. Null is ignored.
    void AddInputFilter(InputFilter* filter);
    /// Removes all filters, and the limit of SetMaxCharacters.
    void ClearInputFilters();
    static constexpr uint32_t NO_CHARACTER_LIMIT = UINT32_MAX;
    /// Sets up to which length Append and Insert add text.
    void SetMaxCharacters(uint32_t limit) { maxCharacters_ = limit; }

    /// Applies the properties of a component, then those of a text, and then the around elements.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    /// Returns whether the next frame will lay out the text.
    bool IsWaitingUpdate() const { return NeedLayout(); }

    // Accessibility. ------------------------------------------------------------------------------

    /// Returns the source or, if that is empty, the hint.
    std::u16string GetBarrierfreeText() const { return GetText().empty() ? *hint_ : GetText(); }
    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

    // Editing: changing the source. ---------------------------------------------------------------

    // All these edits but Append do nothing unless the text is editable. Afterwards, the cursor is
    // behind the new text, or where the deleted text was. If the input filters then change the
    // source, the cursor is behind what they have left of the text that was before the cursor.

    /// Stands for the position of the cursor, as an argument of Insert and Delete.
    static constexpr uint32_t AT_CURSOR = UINT32_MAX;

    /// Adds as much of `text` as SetMaxCharacters allows, but never half of a surrogate pair.
    void Append(const std::u16string& text);
    /// Replaces the selection, or else inserts at `position`. An input filter that limits the
    /// length cuts `text`, and not the source.
    void Insert(const std::u16string& text, uint32_t position);
    /// Deletes the selection. If there is none, moves `count` cursor steps from `position`, and
    /// deletes the text in between. AT_CURSOR stands for the end of the text if the cursor is at 0
    /// and the text is not focused.
    void Delete(uint32_t count, bool backward, uint32_t position);
    /// `start` may be behind `end`.
    void DeleteText(uint32_t start, uint32_t end);
    /// Ignores SetMaxCharacters. If `start` is behind `end`, inserts at `end` and deletes nothing.
    void Replace(const std::u16string& text, uint32_t start, uint32_t end);

    /// Returns what the filters and SetMaxCharacters leave of `text` if it replaces that range.
    std::u16string FitInput(std::u16string text, uint32_t start, uint32_t end) const;

    // These return at most `count` units.
    std::u16string GetTextBeforeCursor(uint32_t count, uint32_t cursor) const;
    std::u16string GetTextAfterCursor(uint32_t count, uint32_t cursor) const;
    std::u16string GetTextBeforeCursor(uint32_t count) const;
    std::u16string GetTextAfterCursor(uint32_t count) const;

    // Editing: turning it on. ---------------------------------------------------------------------

    /// Returns whether SetEditable(true) was called, the input type allows it and the text is
    /// enabled.
    bool IsEditable() const {
        return editable_ && textInputType_ != INPUT_CLASS_NONE && IsEnabled();
    }
    bool isCurrentViewEditable() override { return IsEditable(); }
    RectT<int> GetCursorRect() override;
    bool TakeCursorMove() override;
    /// True creates the cursor and the editor, makes the text selectable, and ends any truncation.
    void SetEditable(bool editable);
    /// Sets the editor that the next SetEditable(true) uses. The destructor of the text deletes the
    /// editor that is in use then, but none that was set and replaced before: the caller may have
    /// given that to another text.
    void SetEditor(UITextFieldHelper* editor);
    /// Returns null until the first SetEditable(true).
    UITextFieldHelper* GetEditor() const;
    /// True makes the text scrollable, clickable and focusable. False restores the earlier
    /// settings. While the text is editable, false only stops it from taking long clicks.
    void SetTextSelectable(bool selectable);
    bool IsTextSelectable() const;

    // Editing: the selection. ---------------------------------------------------------------------

    // If its start equals its end, the selection is only a cursor.

    /// Never null.
    Selection* GetSelection();
    void CreateSelectionIfNeeded() { GetOrCreateEditing(); }
    /// An offset beyond the text counts as 0. Always returns true.
    bool SetSelectText(uint32_t start, uint32_t end);
    /// Also sets the colour of the highlight and the selected state of the component. Plays the
    /// click sound unless the range is empty.
    bool SetSelectText(uint32_t start, uint32_t end, Colors::RgbColor color);
    // The start may be behind the end. Both are -1 before the first selection.
    int GetSelectionStart();
    int GetSelectionEnd();
    bool IsTextSelected() const;
    /// Returns false if the text is empty.
    bool SelectAllText();
    /// Despite its name, selects the word at `index`. Only spaces and line feeds separate words.
    void FindWordByIndex(uint32_t index);
    /// Leaves the cursor at the end of the selection.
    void CancelSelection();
    /// Sets whether everything is selected when the text gets the focus, and at the first click
    /// after that.
    void SetAutoSelectEnabled(bool enabled);
    bool IsAutoSelectEnabled() const;
    /// Despite its name, shows the selection, scrolls to the end that has moved, and informs the
    /// editor.
    void CheckSelectionChangeState();
    /// Returns the layout of the present source, in which a key can move the selection. If an edit
    /// has changed the source since the last frame, lays it out first. Returns null until the first
    /// measuring, and while the hint is shown.
    std::shared_ptr<ConstLayout> GetCurrentLayout();

    // Editing: the cursor. ------------------------------------------------------------------------

    // The cursor is drawn as an element, which SetTextCursorElement has to set first. Whether it
    // can be seen depends on several things:
    // - The host wants a cursor, and the text is editable: SetCursorVisible, IsCursorVisible.
    // - The text is also enabled, and nothing is selected: IsCursorShowable.
    // - The cursor is drawn at the moment: SetCursorVisibility, ShowCursor, HideCursor.
    // - It blinks: StartCursor, StopCursor.

    /// The offset of a cursor that is nowhere. The text does not scroll to it.
    static constexpr uint32_t NO_CURSOR = INT_MAX;

    /// Logs and ignores true if there is no editor.
    void SetCursorVisible(bool visible);
    bool IsCursorVisible() const;
    bool IsCursorShowable() const;
    /// Returns whether the cursor has a layer. It gets one with the first SetEditable(true). Until
    /// then, the functions that change the layer do nothing.
    bool IsCursorValid() const { return GetCursorLayer() != nullptr; }
    UIElementLayer* GetCursorLayer() const;
    /// Null is ignored.
    void SetTextCursorElement(Element* element);
    Element* GetTextCursorElement() const;

    /// Sets the offset, as each change of the selection does. A blinking cursor that has moved
    /// stays visible for a whole blink.
    void SetCursorPosition(uint32_t offset);
    uint32_t GetCursorPosition() const;
    /// Moves only the drawn cursor to a point of the content. The offset stays the same.
    void SetCursorPosition(Vector2<int> position);
    /// Sets the height of the drawn cursor to DeterminCursorHeight.
    void SetCursorHeight(uint32_t offset);
    /// Returns the height of the line at `offset`, plus 2 vp.
    int DeterminCursorHeight(uint32_t offset);
    /// Returns the height for the present offset of the cursor.
    int GetCursorHeight() { return DeterminCursorHeight(GetCursorPosition()); }
    /// Returns 0 if the text is not editable.
    int GetCursorWidth() const;
    /// The callback is called when the cursor of the focused text has moved. Both arguments are the
    /// new offset.
    void SetOnCursorChangeCallback(const std::function<void(uint32_t, uint32_t)>& callback);
    /// Calls the callback of SetOnCursorChangeCallback.
    void OnCursorChange(uint32_t offset);

    /// True has no effect on a blinking cursor, except with `force`.
    void SetCursorVisibility(bool visible, bool force);
    void ShowCursor();
    /// Makes the cursor invisible, and stops the blinking.
    void HideCursor();
    /// Shows the cursor and lets it blink. If IsCursorShowable is false, only writes to the log.
    void StartCursor();
    void StopCursor() { HideCursor(); }
    /// Called by the editor. Like StartCursor, but the next layout also scrolls to the cursor.
    void StartBlink();
    /// Called by the editor. Like StopCursor, but also runs the input filters again.
    void StopBlink();
    /// Shows a hidden cursor, and hides a visible one, as in each half of a blink.
    void OnCursorTimer();

    /// Scrolls until a cursor at `offset` is in view. Returns false if the text did not have to
    /// scroll, or could not. While a new text waits for its layout, does nothing and returns false:
    /// the layout will scroll to the cursor. A text that is not scrollable moves only to the left
    /// and up: callers may rely on it.
    bool MoveToPosition(uint32_t offset);
    /// Scrolls until a cursor at `offset` is in view, even if a new text waits for its layout. A
    /// text that is not scrollable moves to the right too, but not down.
    void ShowTargetCursorOffset(uint32_t offset);
    /// Returns whether the text does not have to scroll to show its cursor. A container around the
    /// text may still have scrolled the cursor out of view.
    bool IsScrolledToCursor();
    /// Scrolls to the cursor, unless its offset is NO_CURSOR.
    void CheckCursorPositionAndTryScroll();
    /// Makes the containers around a focused text scroll to the cursor with the next frame.
    void MarkCursorMoved();
    /// Moves a cursor that was scrolled out of view to the nearest offset in view. Returns whether
    /// it had to.
    bool AdjustCursorPosition();
    /// Sets whether each drag of the text ends with AdjustCursorPosition.
    void SetAutoCursorAdjustmentEnabled(bool enabled);

    // Editing: offsets, points and lines. ---------------------------------------------------------

    /// Returns the top of a cursor at `offset`, in the content, as if the text was not scrolled.
    /// Returns (0, 0) without a layout.
    Vector2<int> GetCursorCoordsByPosition(uint32_t offset) const;
    /// Returns the top of a cursor at `offset`, in the content, with the present scroll offset.
    Vector2<int> GetCursorPositionByOffset(uint32_t offset) const;
    /// Returns the top of a cursor at `offset`, in the window.
    Vector2<int> GetAbsoluteCursorCoordsByPosition(uint32_t offset);
    /// Returns the rectangle of a cursor at `offset`, in the content.
    RectT<int> GetCursorRectByOffset(uint32_t offset);
    // The top of the cursor on the screen, for the input method.
    int GetCursorPositionOnScreenX();
    int GetCursorPositionOnScreenY();
    /// Returns 0 without a layout. For a line without a height, returns the result of the last
    /// call.
    int GetLineHeightByOffset(uint32_t offset);

    /// Returns the cursor offset that is nearest to a point of the component, or 0 without a
    /// layout.
    uint32_t GetCursorOffsetByCoordinates(Vector2<double> point) const;
    uint32_t GetCursorOffsetByCoordinates(Vector2<float> point) const;
    /// Like GetCursorOffsetByCoordinates, but returns UINT32_MAX without a layout.
    uint32_t GetOffsetByCoordinates(float x, float y);
    /// Like GetCursorOffsetByCoordinates, but ignores the scroll offset.
    uint32_t FindCursorPosition(int x, int y) const;
    /// Returns the offset that a cursor at `offset` gets if it is moved by `distance`.
    uint32_t GetNewCursorPositionByDistance(uint32_t offset, Vector2<int> distance) const;
    /// Returns the x in the layout for an x of the component. An x before the text counts as its
    /// start.
    float ConvertToHorizontal(float x);
    uint32_t GetLineAtMotionY(float y) const;
    /// Returns whether the point is between the left and the right end of its line.
    bool IsClickOnText(Vector2<float> point);
    /// Despite its name, also swaps the ends of a selection whose start is behind its end. Returns
    /// whether the point is in the selection.
    bool IsClickInSelection(Vector2<float> point);

    /// Returns whether the lower end of a cursor at `offset` is out of view.
    bool IsTargetCursorOffsetOutOfRange(uint32_t offset);
    /// Like IsTargetCursorOffsetOutOfRange, but for a cursor that is moved by `shiftX`. Also counts
    /// the width of the cursor.
    bool IsTargetCursorPositionOutOfRange(uint32_t offset, int shiftX);
    /// Returns the offset nearest to `offset` at which a cursor is in view.
    uint32_t FindNearestCursor(int offset);

    /// Writes the rectangle around the selection, in the window.
    void GetSelectionRect(RectT<int>& rect);
    /// Returns the rectangle of the text layer or, until the first measuring, of the whole content.
    RectT<int> GetTextContentRect() const;
    // The size of the text, and the size of the space for it. Both rectangles are at (0, 0).
    RectT<int> GetActualTextRect() const;
    RectT<int> GetContentWindowRect() const;
    /// Returns the baseline of the first line, from the top of the component, or -1 until the first
    /// measuring.
    int GetBaseLine() const override;
    /// Returns the baseline of a line, from the top of the component, or 0 until the first
    /// measuring.
    int GetBaseLine(uint32_t line) const;
    /// Writes the rectangle of a line in the component, as if the text was not scrolled. It is
    /// empty until the first measuring.
    void GetBoundingRect(uint32_t line, Rect& bounds);
    // The ascent and the descent of the paint's font; 0 until the first measuring.
    float GetLineAscent() const;
    float GetLineDescent() const;

    // Editing: scrolling. -------------------------------------------------------------------------

    // A single line scrolls sideways, several lines scroll up and down.

    /// Turning it off scrolls back to the start.
    void SetScrollable(bool scrollable);
    bool IsScrollable() const { return scrollable_; }
    /// Clamps the offset to GetScrollRangeRect.
    void ScrollTo(int x, int y) override;
    /// Returns the minimum and maximum scroll offsets. Those of a right-to-left line are negative.
    Sides GetScrollRangeRect() const;
    bool IsScrollRTL() const;
    // By how many pixels the text is larger than its box.
    int ComputeHorizontalScrollRange() const;
    int ComputeVerticalScrollRange() const override;
    bool CanDoTextScroll() const;
    // The size of the text, but 0 in the direction in which it does not scroll.
    int GetScrollContentWidth() const override;
    int GetScrollContentHeight() const override;
    // The size of the text layer.
    int GetScrollContentShowWidth() const override;
    int GetScrollContentShowHeight() const override;
    /// Makes the component take drags in the direction in which the text can scroll.
    void UpdateDragMode();
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    /// Scrolls the text with the mouse wheel.
    bool OnMouseEvent(const MouseEvent& event) override;
    /// Replaces the scroller. The text owns the new one.
    void SetScroller(Scroller* scroller);

    // Editing: touches, long presses and dragged text. --------------------------------------------

    /// Gives the touch to the rich text style under the finger, if that listens. Flings a text that
    /// is not editable when the finger lifts.
    bool OnTouchEvent(const TouchEvent& event) override;
    /// Places the cursor, or calls the listener of a link.
    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleTap() override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& info) override;

    /// Selects the word under the finger. HandleLongPressMotion then extends the selection. If the
    /// finger is on selected text, drags a copy of that text instead. The copy is called the
    /// shadow.
    void HandleLongPressStart(const LongPressInfo& info) override;
    void HandleLongPressMotion(const LongPressInfo& info) override;
    void HandleLongPressEnd(const LongPressInfo& info) override;
    Vector2<int> GetShadowComponentStartPosition() const override;
    Vector2<int> GetShadowComponentUpdatePosition(const LongPressInfo& info) const override;
    void HandleShadowComponentUpdate(const LongPressInfo& info) override;
    /// Inserts the text of a shadow that was dropped here.
    void HandleShadowComponentDrop(const LongPressInfo& info) override;
    bool IsTextDisplayedWithPassword() const {
        return conversionType_ == ConversionType::PASSWORD ||
               IsPasswordTextInputType(textInputType_);
    }

    /// Returns whether a tap or a long press has asked for the keyboard since the text got the
    /// focus.
    bool IsFocusedByTouch() const;
    /// Until the next tap, a long press does not bring up the keyboard.
    void IgnoreLongPressUpEvent();
    /// Returns false if the text is not editable, or if its editor wants no keyboard.
    bool RequestInputMethodShowKeyboard() const;

    // Editing: menu, clipboard and keys. ----------------------------------------------------------

    /// The host uses these numbers. Undo, redo and share are known, but do nothing.
    enum MenuItem : int {
        MENU_SELECT_ALL = 0,
        MENU_UNDO = 1,
        MENU_REDO = 2,
        MENU_CUT = 3,
        MENU_COPY = 4,
        MENU_PASTE = 5,
        MENU_SHARE = 6,
        MENU_PASTE_PLAIN = 7,
    };

    /// Returns false for an unknown item.
    bool OnTextMenuItemClick(int id);
    // The host keeps the clipboard, so each of these does nothing until its callback is set. A
    // password can't be copied or cut.

    /// Leaves the cursor behind the selection.
    void Copy();
    void Cut();
    void Paste();
    bool CanCopy() const { return IsTextSelected(); }
    bool CanCut() const { return IsTextSelected(); }
    bool CanPaste() const { return GetEditor() != nullptr; }
    bool CanSelect() const {
        return (GetEditor() != nullptr || IsTextSelectable()) && Length() > 0;
    }
    /// Nothing is copied or cut while `hasListener` returns false: nobody would store the text.
    void SetOnCopyFunctionCallback(std::function<void(const std::u16string&)> callback,
                                   std::function<bool()> hasListener = nullptr);
    /// The callback has to insert the text of the clipboard.
    void SetOnPasteFunctionCallback(std::function<void()> callback);

    /// Offers the key to the component's callback, then to the text, and then to UnifiedEvent,
    /// which turns keys into gestures and edit commands.
    bool DispatchKeyEvent(const KeyEvent& event) override;
    /// The listener replaces the usual effect of Enter and of the input method's actions. Ignored
    /// if there is no editor.
    void SetOnEditorActionListener(const std::function<bool(int)>& listener);
    /// Returns whether Enter does something else than to break the line.
    bool CanReplaceOnEnter() const;

    // Call these before and after a batch of edits. Batches can be nested. The outermost one calls
    // the callbacks for start and end of editing.
    void LockEditingState();
    void UnlockEditingState();
    // The editor calls these when the outermost batch begins and ends.
    void OnLockEditingState() const;
    void OnUnlockEditingState() const;
    void SetOnEditStartCallback(std::function<void()> callback);
    void SetOnEditEndCallback(std::function<void()> callback);
    bool IsInputMethodActive() const;
    /// Despite its name, leaves the text as it is.
    void ClearComposingText() {}
    /// Lets the editor report changes of cursor and text to the input method.
    void AfterUpdate() override;

    // Editing: the handles. -----------------------------------------------------------------------

    // A finger drags a handle, also called a bubble, to move the cursor or an end of the selection.

    /// The numbers are the same as in Bubble::BubbleType.
    enum BubbleKind : uint8_t { CURSOR_BUBBLE, LEFT_BUBBLE, RIGHT_BUBBLE };

    /// How the host wants a handle to look. Null and -1 stand for the default look.
    struct BubbleLook {
        SharedDataPointer<Element> element;
        int width = -1;
        int height = -1;
    };
    BubbleLook GetBubbleLook(BubbleKind kind) const;

    // An element may be null, and may be destroyed before the text. The getters then return the
    // default element.
    void SetTextCursorBubbleElement(Element* element) { SetBubbleElement(CURSOR_BUBBLE, element); }
    void SetSelectionLeftBubbleElement(Element* element) { SetBubbleElement(LEFT_BUBBLE, element); }
    void SetSelectionRightBubbleElement(Element* element) {
        SetBubbleElement(RIGHT_BUBBLE, element);
    }
    Element* GetTextCursorBubbleElement() const { return GetBubbleElement(CURSOR_BUBBLE); }
    Element* GetSelectionLeftBubbleElement() const { return GetBubbleElement(LEFT_BUBBLE); }
    Element* GetSelectionRightBubbleElement() const { return GetBubbleElement(RIGHT_BUBBLE); }
    // A negative length counts as 0. The getters return -1 if none was set.
    void SetBubbleSize(int width, int height) { ResizeBubble(CURSOR_BUBBLE, width, height); }
    void SetLeftBubbleSize(int width, int height) { ResizeBubble(LEFT_BUBBLE, width, height); }
    void SetRightBubbleSize(int width, int height) { ResizeBubble(RIGHT_BUBBLE, width, height); }
    int GetBubbleWidth() const { return GetBubbleLook(CURSOR_BUBBLE).width; }
    int GetBubbleHeight() const { return GetBubbleLook(CURSOR_BUBBLE).height; }
    int GetSelectionLeftBubbleWidth() const { return GetBubbleLook(LEFT_BUBBLE).width; }
    int GetSelectionLeftBubbleHeight() const { return GetBubbleLook(LEFT_BUBBLE).height; }
    int GetSelectionRightBubbleWidth() const { return GetBubbleLook(RIGHT_BUBBLE).width; }
    int GetSelectionRightBubbleHeight() const { return GetBubbleLook(RIGHT_BUBBLE).height; }

    /// Called when the user lets go of a handle.
    void OnBubbleDragFinish();
    void OnAbsPositionChange() override;

    // Editing: focus and state. -------------------------------------------------------------------

    /// Losing the focus removes the selection, and hides cursor and handles.
    void OnFocusChanged(bool focused) override;
    void ClearFocusWhenDisabled() override;
    /// Called by the host when the window gets or loses the focus.
    void OnWindowFocusChanged(bool focused);
    /// False also takes the focus away.
    void SetEnabled(bool enabled) override;
    bool IsVisible() const { return GetVisibility() == VISIBLE; }
    /// Starts or stops the marquee, too.
    void SetSelected(bool selected) override;
    void OnComponentStateChanged() override;

protected:
    void LayoutAndRedraw();
    /// Call this in a widget whose drags do something else than scroll the text.
    void DisableTextScrollGesture() { textScrollGesture_ = false; }
    /// Returns whether the text is in view or has observers. Otherwise a clock need not update it.
    virtual bool IsTextNeeded() const { return !textObservers_->empty() || CanBeSeen(); }
    /// Requests a frame, in which a clock updates its text again. Call this when a listener was
    /// added.
    void ResumeTextUpdates();

private:
    UITextLayer* textLayer_;  // deleted with the component's layers
    std::shared_ptr<ConstLayout> layout_;

    // The source. ---------------------------------------------------------------------------------

    /// Filters and converts the source, gives the result to the text layer, and requests a layout.
    void ShowSource();
    void DoInputFilter();
    /// Applies the present conversions to a string or a rich text.
    template <typename Text>
    void Convert(Text& text) const;
    std::u16string DoTextConversion() const;
    void DoRichTextConversion();
    /// Stores the conversion, but does not change the shown text.
    void StoreConversion(ConversionType type);
    /// Shows the source that SetText or SetRichText has stored. Removes the selection, and takes
    /// clicks if the source has links.
    void ResetToNewSource();
    /// Reports that the whole source is new. The editor gets `oldLength`, the text observers get
    /// `observedOldLength`, and accessibility services get `oldText`.
    void ReportNewSource(uint32_t oldLength, uint32_t observedOldLength,
                         const std::u16string& oldText);
    /// Calls the observers with the present source.
    void NotifyTextObservers(uint32_t start, uint32_t before, int count);
    void SendBarrierfreeEventOnTextChange(const std::u16string& oldText, uint32_t addedCount);

    std::u16string text_;
    SharedDataPointer<RichText> richText_;
    std::unique_ptr<RichText> displayRichText_;  // the shown text, if the source is rich
    RarelySet<std::u16string> hint_;
    uint32_t shownLength_ = 0;  // length of the source when it was last shown
    bool isRichText_ = false;
    bool isAllUppercase_ = false;
    ConversionType conversionType_ = ConversionType::NONE;
    RarelySet<std::vector<SharedDataPointer<InputFilter>>> inputFilters_;
    RarelySet<std::vector<std::shared_ptr<TextObserver>>> textObservers_;

    // Colours and paint. --------------------------------------------------------------------------

    static constexpr uint32_t DEFAULT_TEXT_COLOR = 0xFF000000;
    static constexpr uint32_t DEFAULT_DISABLED_TEXT_COLOR = 0x61000000;
    static constexpr uint32_t DEFAULT_HINT_COLOR = 0xFF888888;
    static constexpr uint32_t DEFAULT_LINK_COLOR = 0xFF0000FF;

    void SetDefaultColors();
    // These replace one of the three lists by a copy of `colors`, or by one colour for all states.
    void ReplaceStateColor(std::unique_ptr<UIStateColor>& list, const UIStateColor* colors);
    void ReplaceStateColor(std::unique_ptr<UIStateColor>& list, uint32_t color);
    /// Gives the link colour to the links of a rich source. Returns whether there are any.
    bool PropagateLinkColor();
    void CallOnTextSizeChange(int oldSize, int newSize);
    void NotifyObserverManager(const char16_t* property, int oldValue, int newValue);

    std::unique_ptr<UIStateColor> textStateColor_;
    std::unique_ptr<UIStateColor> hintStateColor_;
    std::unique_ptr<UIStateColor> hyperLinkStateColor_;
    Colors::RgbColor textColor_ = Colors::RgbColor::FromArgbInt(DEFAULT_TEXT_COLOR);
    uint32_t reportedTextColor_ = DEFAULT_TEXT_COLOR;  // the old value in the next report
    Colors::RgbColor hintColor_ = Colors::RgbColor::FromArgbInt(DEFAULT_HINT_COLOR);
    uint32_t hyperLinkColor_ = DEFAULT_LINK_COLOR;
    bool hintColorApplied_ = false;  // set while the hint's colour is drawn
    int textSize_ = 0;               // as set by the caller, without automatic sizing

    // Measuring. ----------------------------------------------------------------------------------

    // These return the width and the height of the content. `mode` and `size` are those of a
    // measure spec.
    int MeasureWidth(uint32_t mode, int size);
    int MeasureHeight(uint32_t mode, int size) const;
    /// Returns the width at which lines are broken if the text's box has that width. A single line
    /// that gets no ellipsis is never broken.
    int MeasureWidthLimit(int width);
    void MakeLayout(float widthLimit);
    /// Lays out the text for a box of that width.
    void MakeLayoutFor(int width) { MakeLayout(static_cast<float>(MeasureWidthLimit(width))); }
    /// Measures the paragraphs without breaking them into lines. Returns the width of the longest.
    int MeasureLongestParagraph();
    int GetMinimumTextWidthByElements() const;
    int GetMinimumTextHeightByElements() const;
    /// Returns whether text that does not fit is replaced by an ellipsis.
    bool IsEllipsized() const;
    /// Returns the height in whole pixels, rounded up, or 0 without a layout.
    int GetLayoutHeight() const;
    bool HasTooManyLines() const { return !maxHeightInPixels_ && GetLineCount() > maxLines_; }
    int GetHeightOfAllowedLines() const;

    int maxTextWidth_ = INT_MAX;
    int minTextWidth_ = 0;
    int maxWidthInEms_ = INT_MAX;
    int minWidthInEms_ = 0;
    int maxTextHeight_ = INT_MAX;
    int minTextHeight_ = 0;
    int maxLines_ = INT_MAX;
    int minLines_ = 0;
    // Set if the limit is in pixels, and not in ems or lines.
    bool maxWidthInPixels_ = true;
    bool minWidthInPixels_ = true;
    bool maxHeightInPixels_ = false;
    bool minHeightInPixels_ = false;
    bool measuredExactly_ = false;  // the last measure specs were both EXACTLY

    // Layout and alignment. -----------------------------------------------------------------------

    /// Returns the paddings that are below 0, and 0 for the others. UIText::SetPadding stores
    /// none below 0, but UIComponent::SetPadding does.
    Sides GetNegativePadding();
    /// Returns the content, extended by its negative paddings, in the coordinates of the layers.
    Sides GetContentBox();
    void SetTextLayerRect();
    void SetAroundElementsRect();
    void LayoutAroundElements(const Sides& box);
    /// Gives the resolved alignment to the text layer. But a text that scrolls or has too many
    /// lines begins at the start of its layer.
    void OnLayoutForTextAlignment();
    /// Moves the scroll offset back into its range, if a layout has left it outside.
    void OnLayoutForScrollCheck();
    /// Scrolls to the cursor if scrollsToCursorAfterLayout_ is set, and updates the handles.
    void OnLayoutForCursorPosition();
    void ApplyResolvedTextAlignment();

    uint32_t textAlignment_ = 0;
    uint32_t resolvedTextAlignment_ = 0;
    bool alignmentOverridden_ = false;  // set while the text overflows, and is aligned to its start
    bool singleLine_ = true;
    bool horizontallyScrollable_ = false;  // the last value given to SetHorizontallyScrollable
    int textTopOffset_ = 0;  // by how much the vertical alignment moves a layer with too many lines
    bool scrollsToCursorAfterLayout_ = false;

    // Automatic font size. ------------------------------------------------------------------------

    /// The three settings from which the candidates are made, as flags.
    enum AutoFontSetting : uint32_t {
        MIN_SIZE_SETTING = 0x1,
        MAX_SIZE_SETTING = 0x2,
        STEP_SETTING = 0x4,
        ALL_SETTINGS = MIN_SIZE_SETTING | MAX_SIZE_SETTING | STEP_SETTING,
    };

    // `space` is the size of the content, which the text shares with the around elements. A
    // subclass can draw a box there that grows with the font size.

    void ArrangeAutoFont(uint32_t widthSpec, uint32_t heightSpec);
    /// Returns the size that the content would have with the font size of SetTextSize.
    SizeT<int> MeasureAutoFontSpace(uint32_t widthSpec, uint32_t heightSpec);
    /// Returns what the text gets of the space at the present font size.
    SizeT<int> GetBoxIn(const SizeT<int>& space) const;
    /// Returns what the text gets of the space at the smallest font size.
    SizeT<int> GetLargestBoxIn(const SizeT<int>& space);
    /// Chooses the font size for the space, and lays out the text with it.
    void StartAdjustFontSize(const SizeT<int>& space);
    /// Returns the largest candidate at which the text fits, or the first if there is none.
    uint32_t CalculateAutoFontSize(const SizeT<int>& space);
    /// Returns the index of the candidate that is tried first: the present size or the next larger
    /// one. If all are smaller, returns the last.
    size_t GetPreSetStartIndex() const;
    /// Sets the font size of the layer, and lays out the text. Returns whether it then fits into
    /// the space.
    bool TryTextSize(uint32_t size, const SizeT<int>& space);
    /// Returns the default maximum for the present size of the text.
    int CalculateMaxAutoFontSize() const;
    /// Makes the candidates anew if they depend on the box, or do not match the settings yet.
    void ArrangeAutoFontSizeConfiguration(const SizeT<int>& box);
    /// Stores the three settings, and makes the candidates from them. Returns false if it refuses
    /// the settings.
    bool InternalSetAutoFontSizeConfiguration(int min, int max, int step);
    /// Updates the candidates after a new minimum, maximum or step was stored.
    void OnAutoFontSizeSetting(AutoFontSetting setting);
    /// Makes the candidates from these values, but does not store the values as settings.
    void InternalMakePresetList(int min, int max, int step);

    struct AutoFont {
        std::vector<uint32_t> candidates;  // in ascending order
        // 0 stands for the default.
        int min = 0;
        int max = 0;
        int step = 0;
        /// The settings that the caller has made. A list of candidates counts as all three.
        uint32_t madeSettings = 0;
    };
    RarelySet<AutoFont> autoFont_;
    bool autoFontSize_ = false;
    bool autoFontSizeUserSizeFirst_ = false;
    bool autoFontWrapFirst_ = true;
    bool candidatesAreGiven_ = false;  // by SetAutoFontSizePreSet

    // The elements around the text. ---------------------------------------------------------------

    Element* GetTargetElement(ElementSide side) const;
    int GetWidthWithGap(ElementSide side) const {
        return GetTargetElementData(side, /*height=*/false, /*withPadding=*/true);
    }
    int GetHeightWithGap(ElementSide side) const {
        return GetTargetElementData(side, /*height=*/true, /*withPadding=*/true);
    }
    /// `side` is START, TOP, END or BOTTOM.
    void SetAroundElement(ElementSide side, Element* element);
    /// `elements` are start, top, end and bottom.
    void SetAroundElements(const std::array<Element*, 4>& elements, bool relative);

    struct AroundElements {
        std::array<UIElementLayer*, 4> layers{};                         // start, top, end, bottom
        std::array<SharedDataPointer<Element>, ELEMENT_NONE> fromStyle;  // by ElementSide
        UIStateColor* tint = nullptr;
        int padding = 0;
    };
    RarelySet<AroundElements> around_;
    // The layout direction for which the left and right elements are stored as start and end.
    int lastLayoutDirection_ = LAYOUT_DIRECTION_LTR;
    bool aroundElementsRelative_ = false;

    // Marquee, font, strategies and input type. ---------------------------------------------------

    bool autoScrollPending_ = false;  // the next layout starts the marquee
    bool includeFontPadding_ = true;
    JustifyStrategy justifyStrategy_{};
    uint32_t hyphenationStrategy_ = 0;
    uint32_t lineBreakStrategy_ = 0;
    struct FontVariations {
        std::u16string settings;
        std::function<void(const std::u16string&)> callback;
    };
    RarelySet<FontVariations> fontVariations_;
    uint32_t textInputType_ = INPUT_CLASS_NONE;

    // Shadow, links and the length limit. ---------------------------------------------------------

    void ApplyTextShadowFields();

    struct TextShadow {
        Colors::RgbColor color{0xFF, 0xFF, 0xFF};
        float dx = 0;
        float dy = 0;
        float radius = 0;
    };
    RarelySet<TextShadow> textShadow_;
    bool hasTextShadow_ = false;
    bool hyperLinkClickable_ = true;
    uint32_t hyperLinkFlag_ = 0;
    uint32_t maxCharacters_ = NO_CHARACTER_LIMIT;

    // Editing: changing the source. ---------------------------------------------------------------

    /// Replaces a range of the source; all edits call this. The observers get `observedStart` and
    /// `observedCount`.
    void ReplaceRange(TextRange range, std::u16string_view text, uint32_t observedStart,
                      int observedCount);
    /// Returns what SetMaxCharacters allows of a text that takes the place of `replaced` units.
    std::u16string_view FitToLimit(std::u16string_view text, uint32_t replaced) const;
    /// Filters a text that is to replace a part of `dest`.
    void RunFilters(std::u16string& text, const std::u16string& dest, TextRange replaced) const;
    /// Returns the length that the filters leave of a text.
    uint32_t GetFilteredLength(std::u16string text) const;
    /// Returns the same as IsEditable. If that is false, writes to the log.
    bool CheckEditable() const;
    /// Returns whether the text may go to a clipboard, and there is one.
    bool IsCopyAllowed() const;
    /// Calls OnEditingTextChange of the editor, if there is one.
    void NotifyEditorOfTextChange(int start, int before, int after);

    // Editing: places and scrolling. --------------------------------------------------------------

    /// Returns where the layout begins in the content while the text is not scrolled.
    Vector2<int> GetLayoutOrigin() const;
    /// Returns the distance from the upper left corner of the layout to the part in view.
    Vector2<int> GetScrollShift() const;
    /// Returns whether the lower end of a cursor is in view. If the line is higher than the text's
    /// box, only the part in the box counts.
    bool IsCursorFootInView(const RectT<int>& cursor) const;

    std::unique_ptr<Scroller> scroller_;
    int lastLineHeight_ = 0;  // the last result of GetLineHeightByOffset
    bool scrollable_ = false;
    bool textScrollGesture_ = true;  // drags scroll the text

    // Editing: the state that most texts never need. ----------------------------------------------

    Editing& GetOrCreateEditing();
    void SetBubbleElement(BubbleKind kind, Element* element);
    Element* GetBubbleElement(BubbleKind kind) const;
    void ResizeBubble(BubbleKind kind, int width, int height);

    bool editable_ = false;             // set by SetEditable, which also creates editing_
    std::unique_ptr<Editing> editing_;  // created when first needed
};

}  // namespace KIVO::QOR
