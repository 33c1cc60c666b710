#pragma once

#include <array>
#include <climits>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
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

/// The component that shows text, and the base of buttons, tabs, clocks and the text field.
///
/// It keeps a source, plain or rich, and derives from it what its text layer shows: filters change
/// the source, conversions and the hint only the picture. The bodies of showing lie in qor/label/,
/// those of editing in qor/editing/, and what most texts can do without in Editing.
///
/// Offsets and lengths count UTF-16 units; colours given as numbers are ARGB. Paint, rich text,
/// filters, elements and the tint list stay with the caller.
class UIText : public UIComponent {
    QOR_TYPE(UIText, UIComponent)

public:
    /// The text writes into the paint, which outlives it. Without one it has its own, and the
    /// default colours. The editor is the text's from the moment that it becomes editable.
    explicit UIText(QORPaint* paint = nullptr, UITextFieldHelper* editor = nullptr);
    ~UIText() override;

    std::string GetClassName() const override { return "UIText"; }
    /// Never null.
    UITextLayer* GetTextLayer() const { return textLayer_; }
    /// Null until the first measuring.
    const std::shared_ptr<ConstLayout>& GetLayout() const { return layout_; }
    int ConvertVp2Px(int vp) const;

    // The source, and what is shown of it. --------------------------------------------------------

    enum class ConversionType : int {
        NONE = 0,
        UPPER_CASE = 1,
        PASSWORD = 2,
        SINGLE_LINE = 3,  // which a text of one line gets in any case
        CRLF_TO_LF = 4,
    };

    /// Hears that `count` units stand at `start` of `text`, in place of `before`.
    struct TextObserver {
        std::function<void(const std::u16string& text, uint32_t start, uint32_t before, int count)>
            onTextChanged_;
        bool enabled_ = true;
    };

    /// Does nothing when the text is the same plain text already.
    void SetText(const std::u16string& text);
    void SetText(const std::wstring& text);
    /// The filters change it in place. Whoever else does so sets it again. Null is ignored.
    void SetRichText(RichText* richText);
    /// The source, plain or rich; empty once a rich text was destroyed.
    const std::u16string& GetText() const;
    /// GetText for the host. A clock stops updating while nobody follows it, so it overrides this
    /// to catch up first.
    virtual const std::u16string& ReadText() { return GetText(); }
    std::wstring GetWstrText() const;
    uint32_t Length() const { return static_cast<uint32_t>(GetText().size()); }
    bool IsRichText() const { return isRichText_; }
    /// Null while the source is plain.
    RichText* GetRichText() const { return richText_.Get(); }
    /// Empty unless the text was made editable.
    std::u16string GetEditableText() const { return editable_ ? GetText() : u""; }
    const std::u16string& GetDisplayText() const;

    /// Shown, without any conversion, while the source is empty.
    void SetHint(const std::u16string& hint);
    const std::u16string& GetHint() const { return *hint_; }
    bool IsHintShowing() const { return GetText().empty() && !hint_->empty(); }
    void SetTextConversion(ConversionType type);
    ConversionType GetTextConversion() const { return conversionType_; }
    bool IsAllUpperCase() const { return isAllUppercase_; }

    /// Null is ignored. A change that is being reported still reaches the observers it began with.
    void AddTextObserver(std::shared_ptr<TextObserver> observer);
    void ClearTextObservers() { textObservers_.Reset(); }

    /// Call it after each change of source, hint or conversion. The next layout scrolls to the
    /// cursor.
    void OnTextUpdateInternal();

    /// Whether the direction strategy makes the text run right to left. A password never does.
    bool IsTextRtl() const;
    /// Whether the first letter of the source, or else of the hint, runs right to left. Without
    /// both, the layout direction decides.
    bool IsFirstCharRTL() const;

    // Colours. Lists are copied, and null is ignored. ---------------------------------------------

    /// What the observer manager is called with, beside the old and the new value.
    static constexpr char16_t TEXT_COLOR_OBSERVERS_HANDLER[] =
        u"kivo.qor.components.Text$TextColorObserversHandler";
    static constexpr char16_t TEXT_SIZE_OBSERVERS_HANDLER[] =
        u"kivo.qor.components.Text$TextSizeObserversHandler";

    /// Sets one colour for all states. If the text has that colour in its present state already,
    /// nothing changes, and a colour list stays.
    virtual void SetTextColor(const Colors::RgbColor& color);
    virtual void SetTextColor(UIStateColor* colors);
    void SetHintTextColor(const Colors::RgbColor& color);
    void SetHintTextColor(UIStateColor* colors);
    /// The colour in the present state.
    const Colors::RgbColor& GetTextColor() const { return textColor_; }
    const Colors::RgbColor& GetHintTextColor() const { return hintColor_; }
    /// Null without a list. Good until the next setter of that colour.
    UIStateColor* GetTextStateColor() const;
    UIStateColor* GetHintStateColor() const;
    /// Looks text, hint and link colour up for the present state, and shows them.
    void OnStateColorUpdateInternal();

    // The paint. ----------------------------------------------------------------------------------

    /// A negative one is ignored.
    void SetTextSize(int size);
    /// The size that is drawn, which under automatic sizing is not the one that was set.
    int GetTextSize() const;
    /// Ems.
    void SetLetterSpacing(float spacing);
    float GetLetterSpacing() const;
    void SetTextHorizontalScale(float scale);
    float GetTextHorizontalScale() const;
    const QORPaint* GetPaint() const;
    /// After the paint was changed from outside.
    void UpdatePaint();
    /// The width of "M".
    float GetTextEMSWidth() const;

    // Measuring. Limits count the around elements in, and the paddings out. -----------------------

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    /// Sets both the least and the largest width.
    void SetTextWidth(int width);
    /// Less than 1 is logged and refused.
    void SetMaxLines(int lines);
    void SetMinTextLines(int lines);
    /// -1 while that limit is in pixels.
    int GetMaxLines() const { return maxHeightInPixels_ ? -1 : maxLines_; }
    int GetMinLines() const { return minHeightInPixels_ ? -1 : minLines_; }

    // GetLineCount and the two getters after it return 0 until the first measuring.
    int GetLineCount() const;
    int GetLineHeight() const;
    int GetTextWidth() const;

    /// What around elements and additive paddings take of the content, and what they leave.
    int GetNonTextWidth() const;
    int GetNonTextHeight() const;
    int GetTextSpaceWidth() const;
    int GetTextSpaceHeight() const;

    // Layout and alignment. -----------------------------------------------------------------------

    /// A word has at most one horizontal and one vertical bit.
    enum TextAlignment : uint32_t {
        ALIGN_LEFT = 0x4,
        ALIGN_HORIZONTAL_CENTER = 0x8,
        ALIGN_RIGHT = 0x10,
        ALIGN_TOP = 0x20,
        ALIGN_VERTICAL_CENTER = 0x40,
        ALIGN_BOTTOM = 0x80,
        ALIGN_LAYOUT_RELATIVE = 0x100,  // right is the layout's end, anything else its start
        ALIGN_TEXT_RELATIVE = 0x200,    // left and right are the start and end of the text
        ALIGN_HORIZONTAL_MASK = ALIGN_LEFT | ALIGN_HORIZONTAL_CENTER | ALIGN_RIGHT,
        ALIGN_VERTICAL_MASK = ALIGN_TOP | ALIGN_VERTICAL_CENTER | ALIGN_BOTTOM,
        ALIGN_DEFAULT = ALIGN_TEXT_RELATIVE | ALIGN_LEFT | ALIGN_VERTICAL_CENTER,
    };

    void OnLayout(const RectT<int>& rect) override;
    void SetVisibility(unsigned visibility) override;
    void SetVisibilityOfTree(bool shown) override;
    /// Places the text and the around elements again, and brings the lines up to date.
    void ReLayoutText();

    /// False, with a log line, for an invalid word.
    virtual bool SetTextAlignment(unsigned alignment);
    uint32_t GetTextAlignment() const { return textAlignment_; }
    static bool ValidateTextAlignment(unsigned alignment);
    bool IsTextAlignmentRelative() const { return (textAlignment_ & ALIGN_LAYOUT_RELATIVE) != 0; }
    bool IsTextAlignmentTextRelative() const { return (textAlignment_ & ALIGN_TEXT_RELATIVE) != 0; }
    /// With the layout's start and end turned into left and right.
    uint32_t GetTextAlignmentResolved() const;
    /// Hands the resolved alignment to the layer, when it has changed.
    void ResoloveTextAlignment();

    /// `updateConversion` puts SINGLE_LINE or NONE in place of any conversion, that of a password
    /// too.
    void SetMultipleLine(bool multiple, bool updateConversion);
    bool IsMultipleLine() const;
    void SetHorizontallyScrollable(bool scrollable);

    // Automatic font size: each measuring takes the largest candidate that fits. ------------------

    /// With `userSizeFirst` the size that was set is kept for as long as it fits.
    void SetAutoFontSize(bool on, bool userSizeFirst);
    bool IsAutoFontSize() const { return autoFontSize_; }
    /// While this is off, a size fits only if it keeps the text on one line.
    void SetAutoFontWrapFirst(bool wrapFirst);

    /// The candidates are min, min + step and so on, and max; at first 5, 2 and the smaller side of
    /// the text's box. Refused: a negative min, a max below it, a step below 1.
    void SetAutoFontSizeConfiguration(int min, int max, int step);
    /// A negative one is logged and refused.
    void SetAutoFontSizeMinSize(int size);
    void SetAutoFontSizeMaxSize(int size);
    void SetAutoFontSizeStep(int step);
    /// The candidates themselves, in any order. An empty list is logged and refused.
    void SetAutoFontSizePreSet(const std::vector<uint32_t>& sizes);
    /// 0 while automatic sizing is off, and for a default.
    int GetMinAutoFontSize() const { return autoFontSize_ ? autoFont_->min : 0; }
    int GetMaxAutoFontSize() const { return autoFontSize_ ? autoFont_->max : 0; }
    int GetAutoFontSizeStep() const { return autoFontSize_ ? autoFont_->step : 0; }
    /// Ascending.
    std::vector<uint32_t> GetAutoFontSizeRule() const { return autoFont_->rule; }
    size_t GetAutoFontSizeRuleSize() const { return autoFont_->rule.size(); }
    /// Sizes the text anew for the box that it has.
    void ArrangeAutoFont();

    // The elements around the text. They stand at the edges of the content. -----------------------

    enum ElementSide : uint8_t {
        ELEMENT_START = 0,
        ELEMENT_TOP = 1,
        ELEMENT_END = 2,
        ELEMENT_BOTTOM = 3,
        ELEMENT_LEFT = 4,
        ELEMENT_RIGHT = 5,
        ELEMENT_NONE = 6,
    };

    /// An element may be null, and may be destroyed before the text. One without bounds gets its
    /// optimal size, or else 100 by 100. Left and right stay where they are when the layout
    /// direction changes.
    void SetAroundElements(Element* left, Element* top, Element* right, Element* bottom);
    void SetAroundElementsRelative(Element* start, Element* top, Element* end, Element* bottom);
    /// Left, top, right and bottom; null where there is no element.
    std::vector<Element*> GetAroundElements() const;
    /// Start, top, end and bottom; null where there is no element.
    std::vector<Element*> GetAroundElementsRelative() const;
    /// The gap between the text and each of them.
    void SetAroundElementsPadding(int padding);
    int GetAroundElementsPadding() const { return around_->padding; }
    /// Only kept for the host.
    void SetAroundElementsTintList(UIStateColor* tint) { around_.Edit().tint = tint; }
    UIStateColor* GetAroundElementsTintList() const { return around_->tint; }

    /// A style leaves its elements here, by ElementSide, for ApplyStyleElementsFromAttr.
    void SetStyleElement(ElementSide side, Element* element);
    /// Shows the elements of SetStyleElement and forgets them. Left and right are ignored when
    /// start or end is set. Does nothing in a text that is bound to its host object.
    void ApplyStyleElementsFromAttr();

    // Left and right become start and end, or the reverse. Other sides are returned as they are.
    ElementSide ConvertElementTypeToRelative(ElementSide side) const;
    ElementSide ConvertElementTypeToAbsolute(ElementSide side) const;
    /// Null where no element was set.
    UIElementLayer* GetTargetElementLayer(ElementSide side) const;
    bool IsTargetElementValid(ElementSide side) const { return GetTargetElement(side) != nullptr; }
    /// Despite their names, these return the first side that shows the element, or ELEMENT_NONE.
    ElementSide VerifyTargetElementRelative(const Element* element) const;
    ElementSide VerifyTargetElement(const Element* element) const;
    /// The height or width of a side's element, with or without the gap; 0 without an element.
    int GetTargetElementData(ElementSide side, bool height, bool withPadding) const;
    /// What the element of a side takes of the content, gap included.
    int GetElementLeftWidth() const { return GetTargetElementData(ELEMENT_LEFT, false, true); }
    int GetElementRightWidth() const { return GetTargetElementData(ELEMENT_RIGHT, false, true); }
    int GetElementStartWidth() const { return GetTargetElementData(ELEMENT_START, false, true); }
    int GetElementEndWidth() const { return GetTargetElementData(ELEMENT_END, false, true); }
    int GetElementTopHeight() const { return GetTargetElementData(ELEMENT_TOP, true, true); }
    int GetElementBottomHeight() const { return GetTargetElementData(ELEMENT_BOTTOM, true, true); }

    void RefreshElement(Element* element) override;
    void OnRtlPropertiesChanged(int direction) override;

    // Paddings, and distances from the component's edge. ------------------------------------------

    /// A negative one counts as 0.
    void SetPadding(int left, int top, int right, int bottom) override;
    void SetPaddingRelative(int start, int top, int end, int bottom) override;

    /// The largest box for the text that the layout configuration allows in a parent of that size.
    virtual Rect GetPossibleRect(int width, int height) const;
    /// Room that a subclass keeps free beside the text, inside the content.
    virtual int GetAdditivePaddingLeft() const { return 0; }
    virtual int GetAdditivePaddingTop() const { return 0; }
    virtual int GetAdditivePaddingRight() const { return 0; }
    virtual int GetAdditivePaddingBottom() const { return 0; }
    int ContentWidthAdditive() const;
    int ContentHeightAdditive() const;
    virtual int GetAroundElementStartHeight() const;
    /// The text gets at least this height: that of the start element, or more where a subclass
    /// draws a box in its place.
    virtual int GetCompoundElementStartHeight() const { return GetAroundElementStartHeight(); }

    /// The padding, and the element of that side with its gap.
    int GetCombinedPaddingLeft();
    int GetCombinedPaddingRight();
    int GetCombinedPaddingStart();
    int GetCombinedPaddingEnd();
    int GetCombinedPaddingTop() const;
    int GetCombinedPaddingBottom() const;
    // From the component's edge to the nearest line, with the room that the alignment leaves.
    int GetTextToTopSpace() const;
    int GetTextToBottomSpace() const;
    int GetNonTextWidthIncludePadding();
    int GetNonTextHeightIncludePadding() const;

    /// Sets the top padding. A distance that the font needs for itself changes nothing.
    void SetFirstBaselineToTopHeight(uint32_t distance);
    /// Sets the bottom padding, unless the font needs the distance for itself.
    void SetLastBaselineToBottomHeight(uint32_t distance);
    int GetFirstBaselineToTopHeight() const;
    int GetLastBaselineToBottomHeight() const;

    // Limits, line spacing, truncation and marquee. -----------------------------------------------

    /// Each of the four limits has the unit in which it was last set: pixels, or else ems for the
    /// width and lines for the height. The getter of the other unit returns -1.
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
    // Width in ems, height and lines set both the least and the largest.
    void SetTextWidthInEms(int ems);
    void SetTextHeight(int height);
    /// Unlike SetMaxLines it only sizes the component: it brings no ellipsis to the last line.
    void SetLines(uint32_t lines);
    bool IsSingleLine() const { return singleLine_; }

    /// A line is as high as its font times the multiplier, plus the extra pixels.
    void SetLineSpacing(float extra, float multiplier);
    float GetLineSpacingExtra() const;
    float GetLineSpacingMultiplier() const;
    /// Adds what is missing to the extra, and then drops the multiplier: with one that is not 1 the
    /// height is missed.
    void SetLineHeight(uint32_t height);

    /// A QORPaint::TruncateAt. Any other number is ignored, and so is all by an editable text.
    virtual void SetEllipsize(int mode);
    int GetEllipsize() const;
    /// The marquee starts with the next layout in which the text does not fit, if the mode is
    /// MARQUEE.
    void StartAutoScroll();
    void StopAutoScroll();
    /// Whether there is just one line, too wide for the room that it has.
    bool SupportAutoScroll() const;
    /// Starts the marquee if the text is focused or selected.
    void StartAutoScrollIfPossible();
    /// Does nothing unless the mode is MARQUEE.
    void ToggleAutoScroll(bool on);
    /// See AutoScroll.
    void SetAutoScrollCount(int count);
    int GetAutoScrollCount();
    void SetAutoScrollDuration(long ms);
    long GetAutoScrollDuration();
    /// How far the text fades at the marquee's edges.
    void SetFadeEffectBoundaryWidth(int width);
    int GetFadeEffectBoundaryWidth() const;

    // The font, and the strategies of the layout. -------------------------------------------------

    /// Copies the font; null sets the default one.
    void SetFont(const Font* font);
    const Font* GetFont() const;
    /// The paint's family variant.
    void SetFontFamilyType(uint32_t type);
    uint32_t GetFontFamilyType() const;
    /// OpenType features. They show with the next layout, which this does not ask for.
    void SetFontFeatures(const std::u16string& features);
    std::u16string GetFontFeatures() const;

    /// Stores the settings and hands them to the callback, which applies them. Empty settings are
    /// only stored, and return false.
    bool SetFontVariations(const std::u16string& variations);
    const std::u16string& GetFontVariations() const { return fontVariations_->settings; }
    /// Despite its name, hands the settings to the callback again, changed or not. Does nothing if
    /// they are empty.
    void CheckFontVariationsChanged();
    void SetFontVariationFunctionCallback(std::function<void(const std::u16string&)> callback) {
        fontVariations_.Edit().callback = std::move(callback);
    }

    void SetJustifyStrategy(JustifyStrategy strategy);
    JustifyStrategy GetJustifyStrategy() const { return justifyStrategy_; }
    /// A HyphenationStrategy.
    void SetHyphenationStrategy(uint32_t strategy);
    uint32_t GetHyphenationStrategy() const { return hyphenationStrategy_; }
    /// A LineBreakStrategy.
    void SetLineBreakStrategy(uint32_t strategy);
    uint32_t GetLineBreakStrategy() const { return lineBreakStrategy_; }
    void SetTextDirectionStrategy(BidiAnalyzer::BidiStrategy strategy);
    BidiAnalyzer::BidiStrategy GetTextDirectionStrategy() const;
    /// Whether a line grows with the fonts that stand in for missing letters.
    void SetFallbackFontMetricsEnabled(bool enabled);
    bool IsFallbackFontMetricsEnabled() const;
    /// Whether the font's own room above the first line and below the last is kept.
    void SetPaddingForText(bool included);
    bool IsFontPaddingIncluded() const { return includeFontPadding_; }

    // The input type. -----------------------------------------------------------------------------

    /// The word holds a class, flags and a variation.
    enum InputType : uint32_t {
        INPUT_CLASS_MASK = 0xF,
        INPUT_CLASS_NONE = 1,  // cannot be edited
        INPUT_CLASS_TEXT = 2,
        INPUT_CLASS_NUMBER = 3,
        INPUT_CLASS_PASSWORD = 7,
        INPUT_FLAG_MULTI_LINE = 0x200,
        INPUT_VARIATION_MASK = 0xFF0000,
        INPUT_VARIATION_NUMBER_PASSWORD = 0x10000,
        INPUT_VARIATION_TEXT_PASSWORD = 0x80000,
        INPUT_VARIATION_TEXT_WEB_PASSWORD = 0xE0000,
    };

    /// A password type brings the password conversion, and another takes it away. The multi-line
    /// flag of the text class turns multiple lines on. The input method is restarted.
    void SetTextInputType(uint32_t type, bool unused = false);
    uint32_t GetTextInputType() const { return textInputType_; }
    static bool IsPasswordTextInputType(unsigned type);
    static bool ShouldUpdateMultiLineInputType(uint32_t type);
    /// Keeps the multi-line flag of the text class in step.
    void UpdateSingleLineForEditor(bool singleLine);

    // Shadow, links, selection colour, filters and styles. ----------------------------------------

    void SetTextShadow(float dx, float dy, float radius, uint32_t color);
    // A style sets its shadow in these four parts, which begin as white, without offset or radius.
    // Setting one of them replaces the whole shadow of SetTextShadow.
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

    /// Whether links can be clicked. True also makes the component clickable. Setting a text with
    /// links does the same as true; setting one without links makes the component unclickable
    /// again.
    void SetHyperLinkClickable(bool clickable);
    bool IsHyperLinkClickable() const { return hyperLinkClickable_; }
    /// Only kept for the host: a text recognises no links by itself.
    void SetHyperLinkFlag(uint32_t categories) { hyperLinkFlag_ = categories; }
    uint32_t GetHyperLinkFlag() const { return hyperLinkFlag_; }
    /// Copies the list; null is ignored.
    void SetHyperLinkColor(UIStateColor* colors);
    /// Ignored while the source is plain.
    void SetHyperLinkColor(uint32_t color);
    /// Null without a list. Good until the next setter.
    UIStateColor* GetHyperLinkStateColor() const { return hyperLinkStateColor_.get(); }
    /// The links of a rich source, in the order in which they were set.
    std::vector<UrlRichStyle*> GetUrls() const;

    void SetSelectionColor(Colors::RgbColor color);
    Colors::RgbColor GetSelectionColor();

    /// Filters the text now and after each change. Filters run in the order in which they were
    /// added, until they are destroyed. Null is ignored.
    void AddInputFilter(InputFilter* filter);
    /// Removes all filters, and the limit of SetMaxCharacters.
    void ClearInputFilters();
    /// The length up to which editing adds text.
    static constexpr uint32_t NO_CHARACTER_LIMIT = UINT32_MAX;
    void SetMaxCharacters(uint32_t limit) { maxCharacters_ = limit; }

    /// The properties of a component, those of a text, and then the elements among them.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    /// Whether a frame pass is going to reach the text.
    bool IsWaitingUpdate() const { return NeedLayout(); }

    // Accessibility. ------------------------------------------------------------------------------

    /// The source, or else the hint.
    std::u16string GetBarrierfreeText() const { return GetText().empty() ? *hint_ : GetText(); }
    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

    // Editing: changing the source. ---------------------------------------------------------------

    // An edit leaves the cursor behind what the filters have left of the text before it. All but
    // Append need an editable text.

    /// Given to an edit as its position, it stands for that of the cursor.
    static constexpr uint32_t AT_CURSOR = UINT32_MAX;

    /// Adds what the limit has room for, and never half of a surrogate pair.
    void Append(const std::u16string& text);
    /// Replaces the selection, or else inserts at `position`. Where a filter keeps the text short,
    /// new letters are dropped, and not those that are there already.
    void Insert(const std::u16string& text, uint32_t position);
    /// Deletes the selection, or else what `count` steps of the cursor pass from `position`.
    /// Without the focus, a cursor at 0 counts as one at the end.
    void Delete(uint32_t count, bool backward, uint32_t position);
    /// The ends may come in either order.
    void DeleteText(uint32_t start, uint32_t end);
    /// Ignores the limit. With `start` behind `end` it only inserts, at `end`.
    void Replace(const std::u16string& text, uint32_t start, uint32_t end);

    /// What filters and limit leave of a text that is to take the place of a range.
    std::u16string FitInput(std::u16string text, uint32_t start, uint32_t end) const;

    /// At most `count` units.
    std::u16string GetTextBeforeCursor(uint32_t count, uint32_t cursor) const;
    std::u16string GetTextAfterCursor(uint32_t count, uint32_t cursor) const;
    std::u16string GetTextBeforeCursor(uint32_t count) const;
    std::u16string GetTextAfterCursor(uint32_t count) const;

    // Editing: who may edit. ----------------------------------------------------------------------

    /// Whether the text was made editable, its input type allows that, and it is enabled.
    bool IsEditable() const {
        return editable_ && textInputType_ != INPUT_CLASS_NONE && IsEnabled();
    }
    bool isCurrentViewEditable() override { return IsEditable(); }
    RectT<int> GetCursorRect() override;
    bool TakeCursorMove() override;
    /// True brings cursor and editor, makes the text selectable, and ends any truncation.
    void SetEditable(bool editable);
    /// Replaces the editor that the constructor was given; the next SetEditable(true) binds it. The
    /// text destroys only the editor that was bound last.
    void SetEditor(UITextFieldHelper* editor);
    /// Null until the text is first editable.
    UITextFieldHelper* GetEditor() const;
    /// True makes the text scrollable, clickable and focusable. False restores the earlier
    /// settings; a text that is still editable only gives up long clicks.
    void SetTextSelectable(bool selectable);
    bool IsTextSelectable() const;

    // Editing: the selection. An empty one is the cursor. -----------------------------------------

    /// Never null.
    Selection* GetSelection();
    void CreateSelectionIfNeeded() { GetOrCreateEditing(); }
    /// An offset beyond the text counts as 0. Always true.
    bool SetSelectText(uint32_t start, uint32_t end);
    /// Also sets the component's selected state. Unless the selection is empty, the click sound
    /// plays.
    bool SetSelectText(uint32_t start, uint32_t end, Colors::RgbColor color);
    // The start may lie behind the end. Both are -1 before the first selection.
    int GetSelectionStart();
    int GetSelectionEnd();
    bool IsTextSelected() const;
    /// False for an empty text.
    bool SelectAllText();
    /// Despite its name, selects the word there. Only spaces and line feeds part words.
    void FindWordByIndex(uint32_t index);
    /// Leaves the cursor at the selection's end.
    void CancelSelection();
    /// Whether all is selected when the focus comes.
    void SetAutoSelectEnabled(bool enabled);
    bool IsAutoSelectEnabled() const;
    /// Despite its name, shows a selection that was set, scrolls to the end that has moved, and
    /// informs the editor.
    void CheckSelectionChangeState();
    /// The layout to move the selection through: that of the text as it is now, also between an
    /// edit and the next frame. Null until the first measuring, and while the hint shows.
    std::shared_ptr<ConstLayout> GetCurrentLayout();

    // Editing: the cursor. It draws nothing until it is given an element.
    // - Wanted: SetCursorVisible, IsCursorVisible.
    // - Allowed now, for the text is editable and nothing selected: IsCursorShowable.
    // - Drawn now: SetCursorVisibility, ShowCursor, HideCursor.
    // - Blinking: StartCursor, StopCursor. -------------------------------------------------------

    static constexpr uint32_t NO_CURSOR = INT_MAX;

    /// True is refused without an editor.
    void SetCursorVisible(bool visible);
    bool IsCursorVisible() const;
    bool IsCursorShowable() const;
    /// Whether the text was ever editable. Until then the layer is null, and nothing reaches it.
    bool IsCursorValid() const { return GetCursorLayer() != nullptr; }
    UIElementLayer* GetCursorLayer() const;
    /// Null is ignored.
    void SetTextCursorElement(Element* element);
    Element* GetTextCursorElement() const;

    /// The offset; it follows the selection's end. A cursor that has moved shows for a whole blink.
    void SetCursorPosition(uint32_t offset);
    uint32_t GetCursorPosition() const;
    /// Moves the drawn cursor to a point of the content. Its offset stays.
    void SetCursorPosition(Vector2<int> position);
    /// Draws it as high as DeterminCursorHeight says.
    void SetCursorHeight(uint32_t offset);
    /// 2 vp more than the line of the offset.
    int DeterminCursorHeight(uint32_t offset);
    /// Where the cursor is.
    int GetCursorHeight() { return DeterminCursorHeight(GetCursorPosition()); }
    int GetCursorWidth() const;
    /// The callback runs when the cursor's handle has moved; both arguments are the new offset.
    void SetOnCursorChangeCallback(const std::function<void(uint32_t, uint32_t)>& callback);
    void OnCursorChange(uint32_t offset);

    /// While it blinks, only `force` shows it.
    void SetCursorVisibility(bool visible, bool force);
    void ShowCursor();
    /// Makes the cursor invisible, and stops the blinking.
    void HideCursor();
    /// Logged and refused unless the cursor is showable.
    void StartCursor();
    void StopCursor() { HideCursor(); }
    /// StartCursor for the editor, which also rebuilds the shown text.
    void StartBlink();
    /// StopCursor for the editor, which also rebuilds the shown text.
    void StopBlink();
    void OnCursorTimer();

    /// Scrolls the offset into view. False when there was no step to make, and while a new text
    /// waits for its layout, which scrolls to the cursor.
    bool MoveToPosition(uint32_t offset);
    /// Scrolls the offset into view, even in a text that is not scrollable.
    void ShowTargetCursorOffset(uint32_t offset);
    /// Whether the text's own scroll position shows the cursor.
    bool IsScrolledToCursor();
    void CheckCursorPositionAndTryScroll();
    /// With the next frame, the scrollers around show the cursor.
    void ShowCursorAround();
    /// Moves a cursor that was scrolled out of view to the nearest place in it.
    bool AdjustCursorPosition();
    /// Whether each drag ends with AdjustCursorPosition.
    void SetAutoCursorAdjustmentEnabled(bool enabled);

    // Editing: offsets, points and lines. ---------------------------------------------------------

    /// The top of a cursor at `offset`, in the content, as if unscrolled. (0, 0) without a layout.
    Vector2<int> GetCursorCoordsByPosition(uint32_t offset) const;
    /// The top of a cursor at `offset`, in the content as scrolled now.
    Vector2<int> GetCursorPositionByOffset(uint32_t offset) const;
    /// The top of a cursor at `offset`, in the window.
    Vector2<int> GetAbsoluteCursorCoordsByPosition(uint32_t offset);
    /// In the content.
    RectT<int> GetCursorRectByOffset(uint32_t offset);
    /// The top of the cursor, for the input method.
    int GetCursorPositionOnScreenX();
    int GetCursorPositionOnScreenY();
    /// 0 without a layout. A line without a height has that of the last one asked for.
    int GetLineHeightByOffset(uint32_t offset);

    /// The place for a cursor that is nearest to a point of the component; 0 without a layout.
    uint32_t GetCursorOffsetByCoordinates(Vector2<double> point) const;
    uint32_t GetCursorOffsetByCoordinates(Vector2<float> point) const;
    /// As GetCursorOffsetByCoordinates, but UINT32_MAX without a layout.
    uint32_t GetOffsetByCoordinates(float x, float y);
    /// As GetCursorOffsetByCoordinates, for a component that is not scrolled.
    uint32_t FindCursorPosition(int x, int y) const;
    uint32_t GetNewCursorPositionByDistance(uint32_t offset, Vector2<int> distance) const;
    /// Turns an x of the component, clamped to the text's box, into one of the layout.
    float ConvertToHorizontal(float x);
    uint32_t GetLineAtMotionY(float y) const;
    /// Whether the point lies between the ends of its line.
    bool IsClickOnText(Vector2<float> point);
    /// Despite its name, also puts a backward selection in order. Returns whether the point is in
    /// the selection.
    bool IsClickInSelection(Vector2<float> point);

    /// Whether the foot of a cursor there is out of view.
    bool IsTargetCursorOffsetOutOfRange(uint32_t offset);
    /// Whether a cursor there, moved by `shiftX`, is out of view with any of its width.
    bool IsTargetCursorPositionOutOfRange(uint32_t offset, int shiftX);
    uint32_t FindNearestCursor(int offset);

    /// In the window.
    void GetSelectionRect(RectT<int>& rect);
    /// The text's layer; the whole content until the first measuring.
    RectT<int> GetTextContentRect() const;
    /// The size of the text itself, and that of the room for it; both at (0, 0).
    RectT<int> GetActualTextRect() const;
    RectT<int> GetContentWindowRect() const;
    /// The baseline of the first line, from the top of the component; -1 until the first measuring.
    int GetBaseLine() const override;
    /// The baseline of a line, from the top of the component; 0 until the first measuring.
    int GetBaseLine(uint32_t line) const;
    /// Where a line stands in the component, unscrolled; empty until the first measuring.
    void GetBoundingRect(uint32_t line, Rect& bounds);
    // The ascent and the descent of the paint's font; 0 until the first measuring.
    float GetLineAscent() const;
    float GetLineDescent() const;

    // Editing: scrolling. One line scrolls sideways, several lines up and down. -------------------

    /// Turning it off scrolls back to the start.
    void SetScrollable(bool scrollable);
    bool IsScrollable() const { return scrollable_; }
    /// Clamped to GetScrollRangeRect.
    void ScrollTo(int x, int y) override;
    /// The least and the largest offsets. A line that runs right to left has negative ones.
    Sides GetScrollRangeRect() const;
    bool IsScrollRTL() const;
    /// By how much the text is larger than its box.
    int ComputeHorizontalScrollRange() const;
    int ComputeVerticalScrollRange() const override;
    bool CanDoTextScroll() const;
    /// 0 along the axis that does not scroll.
    int GetScrollContentWidth() const override;
    int GetScrollContentHeight() const override;
    int GetScrollContentShowWidth() const override;
    int GetScrollContentShowHeight() const override;
    /// Takes drags along the axis that has something to scroll.
    void UpdateDragMode();
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    /// The wheel scrolls.
    bool OnMouseEvent(const MouseEvent& event) override;
    /// The text owns it from now on.
    void SetScroller(Scroller* scroller);

    // Editing: touches, long presses and dragged text. --------------------------------------------

    /// The touch styles hear it first. A text that is not editable is flung when the finger lifts.
    bool OnTouchEvent(const TouchEvent& event) override;
    /// Fires a link, or places the cursor.
    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleTap() override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& info) override;

    /// Selects a word, which moving extends. In the selection it drags a copy of that.
    void HandleLongPressStart(const LongPressInfo& info) override;
    void HandleLongPressMotion(const LongPressInfo& info) override;
    void HandleLongPressEnd(const LongPressInfo& info) override;
    Vector2<int> GetShadowComponentStartPosition() const override;
    Vector2<int> GetShadowComponentUpdatePosition(const LongPressInfo& info) const override;
    void HandleShadowComponentUpdate(const LongPressInfo& info) override;
    /// Inserts the text of the shadow.
    void HandleShadowComponentDrop(const LongPressInfo& info) override;
    bool IsTextDisplayedWithPassword() const {
        return conversionType_ == ConversionType::PASSWORD ||
               IsPasswordTextInputType(textInputType_);
    }

    bool IsFocusedByTouch() const;
    /// Until the next tap, the end of a long press brings no keyboard.
    void IgnoreLongPressUpEvent();
    /// False unless the text is editable, and its editor wants a keyboard.
    bool RequestInputMethodShowKeyboard() const;

    // Editing: menu, clipboard and keys. ----------------------------------------------------------

    /// The host's numbers. Undo, redo and sharing are taken, and do nothing.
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

    /// False for an unknown item.
    bool OnTextMenuItemClick(int id);
    /// The host keeps the clipboard: without its callback, each of these does nothing. Copying
    /// leaves the cursor behind the selection. A password is neither copied nor cut.
    void Copy();
    void Cut();
    void Paste();
    bool CanCopy() const { return IsTextSelected(); }
    bool CanCut() const { return IsTextSelected(); }
    bool CanPaste() const { return GetEditor() != nullptr; }
    bool CanSelect() const {
        return (GetEditor() != nullptr || IsTextSelectable()) && Length() > 0;
    }
    /// Nothing is cut or copied while `isHeard` returns false: the text would be lost.
    void SetOnCopyFunctionCallback(std::function<void(const std::u16string&)> callback,
                                   std::function<bool()> isHeard = nullptr);
    /// The callback has to insert the text of the clipboard.
    void SetOnPasteFunctionCallback(std::function<void()> callback);

    /// The callback, then the text's own keys, then UnifiedEvent.
    bool DispatchKeyEvent(const KeyEvent& event) override;
    /// Takes the place of what Enter does when it goes down. Dropped without an editor.
    void SetOnEditorActionListener(const std::function<bool(int)>& listener);
    /// Whether Enter must not break the line.
    bool CanReplaceOnEnter() const;

    /// Around a batch of edits. Batches nest, and the callbacks hear of the outermost.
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
    /// Lets the editor report cursor and text.
    void AfterUpdate() override;

    // Editing: the handles. -----------------------------------------------------------------------

    /// The numbers are those of Bubble::BubbleType.
    enum BubbleKind : uint8_t { CURSOR_BUBBLE, LEFT_BUBBLE, RIGHT_BUBBLE };

    /// What was set in place of the controller's defaults.
    struct BubbleLook {
        SharedDataPointer<Element> element;
        int width = -1;
        int height = -1;
    };
    BubbleLook GetBubbleLook(BubbleKind kind) const;

    /// An element may be null, and may be destroyed before the text. The getters then return the
    /// default element.
    void SetTextCursorBubbleElement(Element* element) { SetBubbleElement(CURSOR_BUBBLE, element); }
    void SetSelectionLeftBubbleElement(Element* element) { SetBubbleElement(LEFT_BUBBLE, element); }
    void SetSelectionRightBubbleElement(Element* element) {
        SetBubbleElement(RIGHT_BUBBLE, element);
    }
    Element* GetTextCursorBubbleElement() const { return GetBubbleElement(CURSOR_BUBBLE); }
    Element* GetSelectionLeftBubbleElement() const { return GetBubbleElement(LEFT_BUBBLE); }
    Element* GetSelectionRightBubbleElement() const { return GetBubbleElement(RIGHT_BUBBLE); }
    /// A negative length counts as 0; one that was never set is -1.
    void SetBubbleSize(int width, int height) { ResizeBubble(CURSOR_BUBBLE, width, height); }
    void SetLeftBubbleSize(int width, int height) { ResizeBubble(LEFT_BUBBLE, width, height); }
    void SetRightBubbleSize(int width, int height) { ResizeBubble(RIGHT_BUBBLE, width, height); }
    int GetBubbleWidth() const { return GetBubbleLook(CURSOR_BUBBLE).width; }
    int GetBubbleHeight() const { return GetBubbleLook(CURSOR_BUBBLE).height; }
    int GetSelectionLeftBubbleWidth() const { return GetBubbleLook(LEFT_BUBBLE).width; }
    int GetSelectionLeftBubbleHeight() const { return GetBubbleLook(LEFT_BUBBLE).height; }
    int GetSelectionRightBubbleWidth() const { return GetBubbleLook(RIGHT_BUBBLE).width; }
    int GetSelectionRightBubbleHeight() const { return GetBubbleLook(RIGHT_BUBBLE).height; }

    /// The UITextBubbleController calls this when the user lets go of a handle.
    void OnBubbleDragFinish();
    void OnAbsPositionChange() override;

    // Editing: focus and state. -------------------------------------------------------------------

    /// Losing the focus ends the selection, and hides cursor and handles.
    void OnFocusChanged(bool focused) override;
    void GiveUpDisabledFocus() override;
    /// The host calls this when the window gets or loses the focus.
    void OnWindowFocusChanged(bool focused);
    /// A text that is disabled gives up the focus.
    void SetEnabled(bool enabled) override;
    bool IsVisible() const { return GetVisibility() == VISIBLE; }
    /// A marquee runs while the text is selected.
    void SetSelected(bool selected) override;
    void OnComponentStateChanged() override;

protected:
    void LayoutAndRedraw();
    /// For a widget whose drags do something else than scroll its text.
    void DisableTextScrollGesture() { textScrollGesture_ = false; }
    /// Whether the text is in view or has observers. If not, a clock may stop updating.
    virtual bool IsFollowed() const { return !textObservers_->empty() || CanBeSeen(); }
    /// Call it once somebody follows the text: it requests a frame in which a clock goes on.
    void WakeUp();

private:
    UITextLayer* textLayer_;  // ends with the component's layers
    std::shared_ptr<ConstLayout> layout_;

    // The source. ---------------------------------------------------------------------------------

    /// Filters the source, converts it, hands it to the layer, and requests a layout.
    void ShowSource();
    void DoInputFilter();
    /// The conversions that are in force, for a string or a rich text.
    template <typename Text>
    void Convert(Text& text) const;
    std::u16string DoTextConversion() const;
    void DoRichTextConversion();
    /// Stores the conversion, but leaves the shown text as it is.
    void StoreConversion(ConversionType type);
    /// Shows a whole new source, and tells of it. The observers hear that it replaces `before`
    /// units, or else as many as it has.
    void OnSourceReplaced(const std::u16string& oldText, std::optional<uint32_t> before);
    /// Gives them the source.
    void NotifyTextObservers(uint32_t start, uint32_t before, int count);
    void SendBarrierfreeEventOnTextChange(const std::u16string& before, uint32_t added);

    std::u16string text_;
    SharedDataPointer<RichText> richText_;
    std::unique_ptr<RichText> displayRichText_;  // the converted copy that the layer shows
    RarelySet<std::u16string> hint_;
    uint32_t shownLength_ = 0;  // of the source, when it was last shown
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
    /// Puts a copy, or one colour for all states, in place of one of the three lists.
    void ReplaceStateColor(std::unique_ptr<UIStateColor>& list, const UIStateColor* colors);
    void ReplaceStateColor(std::unique_ptr<UIStateColor>& list, uint32_t color);
    /// Gives the links of a rich source the link colour. Returns whether there are any.
    bool PropagateLinkColor();
    void CallOnTextSizeChange(int oldSize, int newSize);
    void NotifyObserverManager(const char16_t* handler, int oldValue, int newValue);

    std::unique_ptr<UIStateColor> textStateColor_;
    std::unique_ptr<UIStateColor> hintStateColor_;
    std::unique_ptr<UIStateColor> hyperLinkStateColor_;
    Colors::RgbColor textColor_ = Colors::RgbColor::FromArgbInt(DEFAULT_TEXT_COLOR);
    uint32_t appliedTextColor_ = DEFAULT_TEXT_COLOR;  // what the observers were last told
    Colors::RgbColor hintColor_ = Colors::RgbColor::FromArgbInt(DEFAULT_HINT_COLOR);
    uint32_t hyperLinkColor_ = DEFAULT_LINK_COLOR;
    bool hintColorApplied_ = false;
    int textSize_ = 0;  // as it was set

    // Measuring. ----------------------------------------------------------------------------------

    /// The content's width.
    int MeasureWidth(uint32_t mode, int size);
    int MeasureHeight(uint32_t mode, int size) const;
    /// The width to break lines at, for a box of that width: a single line that gets no ellipsis is
    /// never broken.
    int MeasureWidthLimit(int width);
    void MakeLayout(float widthLimit);
    /// Lays the text out for a box of that width.
    void MakeLayoutFor(int width) { MakeLayout(static_cast<float>(MeasureWidthLimit(width))); }
    int MeasureLongestParagraph();
    int GetMinimumTextWidthByElements() const;
    int GetMinimumTextHeightByElements() const;
    /// Whether the layer gives up text for an ellipsis.
    bool IsEllipsized() const;
    /// Rounded up; 0 without a layout.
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
    // Which of its two forms each limit has.
    bool maxWidthInPixels_ = true;
    bool minWidthInPixels_ = true;
    bool maxHeightInPixels_ = false;
    bool minHeightInPixels_ = false;
    bool measuredExactly_ = false;  // both ways, the last time

    // Layout and alignment. -----------------------------------------------------------------------

    /// By how much negative paddings reach out of the content; none is above 0.
    Sides GetNegativePadding();
    /// The content with its negative paddings, in the coordinates of the layers.
    Sides GetContentBox();
    void SetTextLayerRect();
    /// Moves `top` by the vertical alignment.
    void RelocateTextLayerForTop(int available, int textHeight, int& top) const;
    void SetAroundElementsRect();
    void LayoutAroundElements(const Sides& box);
    /// A text that scrolls, or is cut to a number of lines, begins at the start of its layer.
    void OnLayoutForTextAlignment();
    void OnLayoutForScrollCheck();
    void OnLayoutForCursorPosition();
    void ApplyResolvedTextAlignment();

    uint32_t textAlignment_ = 0;
    uint32_t resolvedTextAlignment_ = 0;
    bool alignmentOverridden_ = false;
    bool singleLine_ = true;
    bool horizontallyScrollable_ = false;
    int textTopOffset_ = 0;  // how far down a layer stands that was cut to its lines
    bool scrollsToCursorAfterLayout_ = false;

    // Automatic font size. ------------------------------------------------------------------------

    enum AutoFontSizeDefault : uint32_t {
        DEFAULT_MIN_SIZE = 0x1,
        DEFAULT_MAX_SIZE = 0x2,
        DEFAULT_STEP = 0x4,
    };

    // `room` is what the text shares with the elements around it, which may grow with its letters.
    void ArrangeAutoFont(uint32_t widthSpec, uint32_t heightSpec);
    /// What measuring would give a text of the user's size.
    SizeT<int> MeasureAutoFontRoom(uint32_t widthSpec, uint32_t heightSpec);
    /// What is left of the room beside letters of the layer's size.
    SizeT<int> GetBoxIn(const SizeT<int>& room) const;
    /// What is left of the room beside letters of the smallest size.
    SizeT<int> GetLargestBoxIn(const SizeT<int>& room);
    void StartAdjustFontSize(const SizeT<int>& room);
    uint32_t CalculateAutoFontSize(const SizeT<int>& room);
    size_t GetPreSetStartIndex() const;
    /// Whether the text fits into the room at this size. Leaves the layer at it.
    bool CheckTargetFontFitState(uint32_t size, const SizeT<int>& room);
    /// The default maximum between two measurings.
    int CalculateMaxAutoFontSize() const;
    /// Brings the candidates in line with the settings and the box.
    void ArrangeAutoFontSizeConfiguration(const SizeT<int>& box);
    /// False when the three are refused.
    bool InternalSetAutoFontSizeConfiguration(int min, int max, int step);
    /// Rebuilds the candidates after a new minimum, maximum or step was stored.
    void OnAutoFontSizeSetting(AutoFontSizeDefault setting);
    void InternalMakePresetList(int min, int max, int step);

    struct AutoFont {
        std::vector<uint32_t> rule;
        int min = 0;
        int max = 0;
        int step = 0;
        uint32_t defaults = DEFAULT_MIN_SIZE | DEFAULT_MAX_SIZE | DEFAULT_STEP;
    };
    RarelySet<AutoFont> autoFont_;
    bool autoFontSize_ = false;
    bool autoFontSizeUserSizeFirst_ = false;
    bool autoFontWrapFirst_ = true;
    bool autoFontSizePresetByUser_ = false;

    // The elements around the text. ---------------------------------------------------------------

    Element* GetTargetElement(ElementSide side) const;
    /// `side` is one of the first four.
    void SetAroundElement(ElementSide side, Element* element);
    void SetAroundElements(const std::array<Element*, ELEMENT_LEFT>& elements, bool relative);

    struct AroundElements {
        std::array<UIElementLayer*, ELEMENT_LEFT> layers{};  // start, top, end, bottom
        std::array<SharedDataPointer<Element>, ELEMENT_NONE> ofStyle;
        UIStateColor* tint = nullptr;
        int padding = 0;
    };
    RarelySet<AroundElements> around_;
    int lastLayoutDirection_ = LAYOUT_DIRECTION_LTR;  // by which left and right were filed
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

    /// The one edit behind all others. The range lies in the source; the last two are what the
    /// observers are told.
    void ReplaceRange(TextRange range, std::u16string_view text, uint32_t toldStart, int toldCount);
    /// What the limit allows of a text that takes the place of so many units.
    std::u16string_view FitToLimit(std::u16string_view text, uint32_t replaced) const;
    /// Filters a text that is to replace a part of `dest`.
    void RunFilters(std::u16string& text, const std::u16string& dest, TextRange replaced) const;
    /// How long the filters leave a text.
    uint32_t GetFilteredLength(std::u16string text) const;
    bool CheckEditable() const;
    /// Whether there is a clipboard for the text.
    bool MayCopy() const;
    /// Tells the editor, where there is one: OnEditingTextChange.
    void NotifyEditorOfTextChange(int start, int before, int after);

    // Editing: places and scrolling. --------------------------------------------------------------

    /// Where the layout begins in the content, and how far it is scrolled from its left top.
    Vector2<int> GetLayoutOrigin() const;
    Vector2<int> GetScrollShift() const;
    /// Whether the bottom edge of a cursor can be seen, or would be if the line fitted in.
    bool IsCursorFootInView(const RectT<int>& cursor) const;

    std::unique_ptr<Scroller> scroller_;
    int lastLineHeight_ = 0;
    bool scrollable_ = false;
    bool textScrollGesture_ = true;  // drags are taken only where the text can still scroll

    // Editing: all else, which most texts never have. ---------------------------------------------

    Editing& GetOrCreateEditing();
    void SetBubbleElement(BubbleKind kind, Element* element);
    Element* GetBubbleElement(BubbleKind kind) const;
    void ResizeBubble(BubbleKind kind, int width, int height);

    bool editable_ = false;  // never without the next
    std::unique_ptr<Editing> editing_;
};

}  // namespace KIVO::QOR
