#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/shared_data_pointer.h"
#include "qor/text/layout_strategies.h"
#include "qorcoreui/layer/ui_layer.h"
#include "qorcoreui/task/text_info.h"
#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

class AutoScroll;
class ConstLayout;
class RenderTaskTextLayer;
class RichText;

using TruncateAt = QORPaint::TruncateAt;

/// Carries a text into the scene. It shows its layout once that was asked for, and until then the
/// lines of SetTextInfo.
///
/// A setter lays nothing out: it notes how much of the layout is stale, and the owner calls
/// CreateOrUpdateLayout before the next frame. Unless said otherwise, one that is given the value
/// there is does nothing.
class UITextLayer : public UILayer {
public:
    /// What has to be laid out again.
    enum class LayoutDirty : uint8_t { EVERYTHING = 0, LINES = 1, NOTHING = 2 };

    /// The paint stays with the caller and outlives the layer. Without one the layer has its own.
    explicit UITextLayer(QORPaint* paint = nullptr);
    /// A layout that others still hold keeps its lines, but loses paint and text.
    ~UITextLayer() override;

    const SelfReference<UITextLayer>& GetSelfReference() const { return self_; }

    // The layout. It is always the same object. ---------------------------------------------------

    /// Lays out what is stale and shows it. A running marquee starts over, if the text still needs
    /// one.
    std::shared_ptr<ConstLayout> CreateOrUpdateLayout();
    /// Measures the paragraphs alone, for those who do not know their width yet.
    std::shared_ptr<ConstLayout> CreateAndCalcuParagraphInfos();
    /// Hands the render task the layout, or the text info when there is none.
    void SetRenderObject();
    /// LINES never makes up for EVERYTHING, and counts as that for justified or shortened text.
    void UpdateLayoutDirtyFlag(LayoutDirty dirty);
    LayoutDirty GetLayoutDirtyFlag() const { return layoutDirty_; }

    // The text. -----------------------------------------------------------------------------------

    /// Takes the place of a rich text. A marquee rests while the text fits.
    void SetText(const std::u16string& text);
    /// The text of the rich text when there is one.
    const std::u16string& GetText() const;
    const std::u16string& GetPlainText() const { return text_; }
    /// Stays with the caller, who sets it again after each change of it.
    void SetRichText(RichText* richText);
    RichText* GetRichText() const { return richText_.Get(); }
    bool IsRichText() const { return GetRichText() != nullptr; }
    /// Lines that were laid out elsewhere.
    void SetTextInfo(const TextInfo& info);
    const TextInfo& GetTextInfo() const { return textInfo_; }

    // What is kept in the paint. ------------------------------------------------------------------

    const QORPaint* GetPaint() const { return &paint_; }
    /// Whoever changes it calls UpdatePaint.
    QORPaint& GetPaintRef() { return paint_; }
    /// Shows the paint as it is now. `relayout` is for changes that move letters.
    void UpdatePaint(bool relayout);

    void SetTextSize(uint32_t pixels);
    uint32_t GetTextSize() const { return static_cast<uint32_t>(paint_.GetTextSize()); }
    /// A scale that is not above 0 is logged and refused.
    void SetTextHorizontalScale(float scale);
    float GetTextHorizontalScale() const { return paint_.GetScaleX(); }
    /// Copies the font; null sets the default one.
    void SetFont(const Font* font);
    const Font* GetFont() const { return &paint_.GetFont(); }
    void SetTextColor(const Colors::RgbColor& color);
    Colors::RgbColor GetTextColor() const;
    void SetTextAlignment(uint32_t flags);
    uint32_t GetTextAlignment() const { return paint_.GetTextAlignment(); }
    void SetLocaleList(uint32_t id);
    uint32_t GetLocaleList() const { return paint_.GetLocaleListId(); }
    /// Moves what is drawn inside the layer; the layout's queries do not follow.
    void SetTextPosition(const Vector2<int>& position);
    /// Stops the marquee.
    void SetMultipleLine(bool multiple);
    bool GetMultipleLine() const { return paint_.IsMultipleLine(); }
    /// 0 is logged and refused.
    void SetMaxLines(uint32_t lines);
    uint32_t GetMaxLines() const { return static_cast<uint32_t>(paint_.GetMaxLines()); }
    void SetLineSpacing(float extra, float multiplier);
    float GetLineSpacingExtra() const { return paint_.GetLineHeightOffset(); }
    float GetLineSpacingMultiplier() const { return paint_.GetLineHeightCoefficient(); }
    /// Stops the marquee.
    void SetEllipsize(TruncateAt mode);
    TruncateAt GetEllipsize() const { return static_cast<TruncateAt>(paint_.GetTruncationMode()); }

    // The other inputs of the layout. -------------------------------------------------------------

    void SetWidthLimit(float width);
    float GetWidthLimit() const { return widthLimit_; }
    const LayoutStrategies& GetStrategies() const { return strategies_; }
    void SetBidiStrategy(BidiAnalyzer::BidiStrategy strategy);
    BidiAnalyzer::BidiStrategy GetBidiStrategy() const { return strategies_.bidi; }
    void SetFontPaddingStrategy(FontPaddingStrategy strategy);
    FontPaddingStrategy GetFontPaddingStrategy() const { return strategies_.fontPadding; }
    void SetLineBreakStrategy(LineBreakStrategy strategy);
    LineBreakStrategy GetLineBreakStrategy() const { return strategies_.lineBreak; }
    void SetHyphenationStrategy(HyphenationStrategy strategy);
    HyphenationStrategy GetHyphenationStrategy() const { return strategies_.hyphenation; }
    void SetJustifyStrategy(JustifyStrategy strategy);
    JustifyStrategy GetJustifyStrategy() const { return strategies_.justify; }
    void SetFallbackFontMetricsEnabled(bool enabled);
    bool IsFallbackFontMetricsEnabled() const { return strategies_.fallbackFontMetrics; }

    // Selection and marquee. ----------------------------------------------------------------------

    /// Highlights a range of the layout; an empty one removes the highlight. Ignored while the
    /// layer is in no scene.
    void SetSelection(uint32_t start, uint32_t end, const Colors::RgbColor& color);

    /// Whether the text is not of multiple lines, and its layout is wider than the layer.
    bool CanDoAutoScroll() const;
    /// Only in the mode MARQUEE. It waits for a layout that CanDoAutoScroll. `rtl` moves it to the
    /// right.
    void StartAutoScroll(bool rtl, float density);
    void StopAutoScroll();
    /// Suspends the marquee while it is out of view or its text fits, then starts it over. Call
    /// after any change of visibility, size or text.
    void UpdateAutoScrollSuspension();
    /// See AutoScroll.
    void SetAutoScrollCount(int count);
    int GetAutoScrollCount();
    void SetAutoScrollDuration(long ms);
    long GetAutoScrollDuration();
    /// How far a moving text fades at the edges of the layer, in pixels.
    void SetFadeEffectBoundaryWidth(int width);
    int GetFadeEffectBoundaryWidth() const { return fadeBoundaryWidth_; }

protected:
    void BeforeAddToScene() override;
    void AfterAddToScene() override;

private:
    /// The highlight that the render task was last given.
    class SelectionHelper {
    public:
        /// Nothing is highlighted then, whatever the area.
        bool IsInCursorMode() const { return cursorMode_; }
        void EnterCursorMode() { cursorMode_ = true; }
        void ExitCursorMode() { cursorMode_ = false; }
        void UpdateSelectionArea(uint32_t start, uint32_t end, const Colors::RgbColor& color);
        bool IsSelectionChanged(uint32_t start, uint32_t end, const Colors::RgbColor& color) const;

    private:
        uint32_t start_ = 0;
        uint32_t end_ = 0;
        Colors::RgbColor color_;
        bool cursorMode_ = false;
    };

    /// Null while the layer is in no scene.
    RenderTaskTextLayer* GetTask() const;
    /// Makes the layout or hands it the inputs again.
    void BindLayout();
    void UpdateTaskContent(RenderTaskTextLayer& task);
    template <typename T>
    void SetLayoutInput(T& input, T value, LayoutDirty dirty);
    AutoScroll& GetAutoScroll();
    bool IsAutoScrolling() const;
    /// Stops a running marquee. UpdateAutoScrollSuspension starts it over once the layer is in view
    /// and its text does not fit.
    void PauseAutoScroll();
    /// The width of all lines in a row, in whole pixels.
    int GetScrollingWidth() const;

    TextInfo textInfo_;
    std::unique_ptr<AutoScroll> autoScroll_;  // made on first use
    bool autoScrollRests_ = false;
    float density_ = 0;  // at the start of the marquee
    std::u16string text_;
    std::unique_ptr<QORPaint> ownPaint_;
    QORPaint& paint_;
    SharedDataPointer<RichText> richText_;
    bool showsRichText_ = false;  // also when that is gone by now
    std::shared_ptr<ConstLayout> layout_;
    float widthLimit_ = 0;
    int fadeBoundaryWidth_ = 0;
    LayoutDirty layoutDirty_ = LayoutDirty::NOTHING;
    LayoutStrategies strategies_;
    SelectionHelper selection_;
    SelfReference<UITextLayer> self_{this};
};

}  // namespace KIVO::QOR
