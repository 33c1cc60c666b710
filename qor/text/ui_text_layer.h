#pragma once

#include <cstdint>
#include <memory>
#include <optional>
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

/// Shows a text: the lines of its layout or, before the layout is created, those of SetTextInfo.
///
/// Setters do not lay out the text. They store which part of the layout is out of date, and the
/// owner then calls CreateOrUpdateLayout before the next frame. A setter does nothing if the value
/// does not change, except where its comment says otherwise.
class UITextLayer : public UILayer {
public:
    /// What the next layout has to do: measure the text and break it into lines, only break it into
    /// lines, or nothing.
    enum class LayoutDirty : uint8_t { EVERYTHING = 0, LINES = 1, NOTHING = 2 };

    /// The caller owns the paint, which must outlive the layer. For null, the layer has its own.
    explicit UITextLayer(QORPaint* paint = nullptr);
    /// A layout that others still hold keeps its lines, but loses its paint and text.
    ~UITextLayer() override;

    const SelfReference<UITextLayer>& GetSelfReference() const { return self_; }

    // The layout. ---------------------------------------------------------------------------------

    /// Lays out what is out of date, and shows the result. Each call returns the same layout. A
    /// running marquee begins again, if the text still does not fit.
    std::shared_ptr<ConstLayout> CreateOrUpdateLayout();
    /// Only measures the paragraphs, for callers that do not know the width of the text yet.
    /// Returns the same layout as CreateOrUpdateLayout.
    std::shared_ptr<ConstLayout> CreateAndCalcuParagraphInfos();
    /// Gives the render task the layout or, if there is none, the text info.
    void SetRenderObject();
    /// Sets what the next layout has to do. LINES becomes EVERYTHING if the text is justified or
    /// shortened, or if the flag is EVERYTHING already.
    void UpdateLayoutDirtyFlag(LayoutDirty dirty);
    LayoutDirty GetLayoutDirtyFlag() const { return layoutDirty_; }

    // The text. -----------------------------------------------------------------------------------

    /// Also replaces a rich text. A marquee pauses while the text fits.
    void SetText(const std::u16string& text);
    /// Returns the characters of the rich text, if there is one, or else the plain text.
    const std::u16string& GetText() const;
    const std::u16string& GetPlainText() const { return text_; }
    /// Shows a rich text, which the caller keeps owning. Call this again after each change of the
    /// rich text.
    void SetRichText(RichText* richText);
    RichText* GetRichText() const { return richText_.Get(); }
    bool IsRichText() const { return GetRichText() != nullptr; }
    /// Sets the lines to show while there is no layout.
    void SetTextInfo(const TextInfo& info);
    const TextInfo& GetTextInfo() const { return textInfo_; }

    // The properties of the paint. ----------------------------------------------------------------

    const QORPaint* GetPaint() const { return &paint_; }
    /// Call UpdatePaint after you have changed the paint.
    QORPaint& GetPaintRef() { return paint_; }
    /// Shows the changes of the paint. Set `relayout` if they have an effect on the layout.
    void UpdatePaint(bool relayout);

    void SetTextSize(uint32_t pixels);
    uint32_t GetTextSize() const { return static_cast<uint32_t>(paint_.GetTextSize()); }
    /// Logs a warning and changes nothing unless `scale` is above 0.
    void SetTextHorizontalScale(float scale);
    float GetTextHorizontalScale() const { return paint_.GetScaleX(); }
    /// Copies the font. Null sets the default font.
    void SetFont(const Font* font);
    const Font* GetFont() const { return &paint_.GetFont(); }
    void SetTextColor(const Colors::RgbColor& color);
    Colors::RgbColor GetTextColor() const;
    void SetTextAlignment(uint32_t flags);
    uint32_t GetTextAlignment() const { return paint_.GetTextAlignment(); }
    void SetLocaleList(uint32_t id);
    uint32_t GetLocaleList() const { return paint_.GetLocaleListId(); }
    /// Moves the text that is drawn. The coordinates that the layout returns stay the same.
    void SetTextPosition(const Vector2<int>& position);
    /// Stops the marquee.
    void SetMultipleLine(bool multiple);
    bool GetMultipleLine() const { return paint_.IsMultipleLine(); }
    /// Logs a warning and changes nothing if `lines` is 0.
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

    /// Highlights the text between two offsets. An empty range removes the highlight. Does nothing
    /// while the layer is in no scene.
    void SetSelection(uint32_t start, uint32_t end, const Colors::RgbColor& color);

    /// Returns whether the text is laid out, allows only one line and is wider than the layer.
    bool CanDoAutoScroll() const;
    /// Starts a marquee, if GetEllipsize is MARQUEE. While CanDoAutoScroll returns false, the
    /// marquee is paused. `rtl` moves the text to the right. `density` is the pixels of 1 vp.
    void StartAutoScroll(bool rtl, float density);
    void StopAutoScroll();
    /// Pauses the marquee while the layer is out of view or the text fits, and begins it again
    /// after that. Call this after any change of visibility, size or text.
    void UpdateAutoScrollSuspension();
    /// Sets how often the marquee moves through the view, or AutoScroll::ENDLESS. Ignored while it
    /// runs.
    void SetAutoScrollCount(int count);
    int GetAutoScrollCount();
    /// Sets how long the marquee moves each time. 0 stands for a fixed speed. Other values are
    /// ignored while it runs.
    void SetAutoScrollDuration(long ms);
    long GetAutoScrollDuration();
    /// Sets over how many pixels a moving text fades out at the edges of the layer.
    void SetFadeEffectBoundaryWidth(int width);
    int GetFadeEffectBoundaryWidth() const { return fadeBoundaryWidth_; }

protected:
    void BeforeAddToScene() override;
    void AfterAddToScene() override;

private:
    /// The part of the text that is highlighted. Highlight() stands for no highlight.
    struct Highlight {
        bool operator==(const Highlight&) const = default;

        uint32_t start;
        uint32_t end;
        Colors::RgbColor color;
    };

    /// Returns null while the layer is in no scene.
    RenderTaskTextLayer* GetTask() const;
    /// Creates the layout, or gives it all inputs again.
    void BindLayout();
    void UpdateTaskContent(RenderTaskTextLayer& task);
    /// Sets one input. If that changes the value, calls UpdateLayoutDirtyFlag with `dirty`.
    template <typename T>
    void SetLayoutInput(T& input, T value, LayoutDirty dirty);
    AutoScroll& GetOrCreateAutoScroll();
    bool IsAutoScrolling() const;
    /// Stops a running marquee. UpdateAutoScrollSuspension begins it again when the layer is in
    /// view and the text does not fit.
    void PauseAutoScroll();
    /// Returns the width of all lines side by side, in whole pixels.
    int GetScrollingWidth() const;

    TextInfo textInfo_;
    std::unique_ptr<AutoScroll> autoScroll_;  // created when it is first used
    bool autoScrollPaused_ = false;           // set while the marquee waits until it can move
    float density_ = 0;                       // pixels of 1 vp, to start the marquee again
    std::u16string text_;
    std::unique_ptr<QORPaint> ownPaint_;  // null if paint_ belongs to the caller
    QORPaint& paint_;
    SharedDataPointer<RichText> richText_;
    /// Set by SetRichText. Stays set if the rich text is destroyed, so that SetText then takes
    /// effect even if the plain text is the same as before.
    bool showsRichText_ = false;
    std::shared_ptr<ConstLayout> layout_;
    float widthLimit_ = 0;
    int fadeBoundaryWidth_ = 0;
    LayoutDirty layoutDirty_ = LayoutDirty::NOTHING;
    LayoutStrategies strategies_;
    std::optional<Highlight> highlight_;  // the last one that the render task has got, if any
    SelfReference<UITextLayer> self_{this};
};

}  // namespace KIVO::QOR
