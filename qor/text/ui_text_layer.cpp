/*
 * Keeps a text with its paint and layout inputs, turns them into a layout, and feeds the result to
 * a render task that draws it. Setters store their value, mark in layoutDirty_ what has become
 * stale, and pass drawing properties on to the task if there is one. CreateOrUpdateLayout later
 * does the stale part of the work and hands the task the new lines. BeforeAddToScene builds the
 * task from the stored state, so values set before then are not lost. The marquee depends on all
 * of this: UpdateAutoScrollSuspension compares the layout, the width and the visibility, and
 * pauses or restarts it through autoScrollPaused_.
 */
#include "qor/text/ui_text_layer.h"

#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/text/auto_scroll.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui/task/render_task_text_layer.h"

namespace KIVO::QOR {

// ownPaint_ is declared before paint_ and so is initialised first; the reference can then bind to
// the new paint. Swapping the two members would dereference a pointer that is not set yet.
UITextLayer::UITextLayer(QORPaint* paint)
    : ownPaint_(paint == nullptr ? std::make_unique<QORPaint>() : nullptr),
      paint_(paint == nullptr ? *ownPaint_ : *paint) {}

UITextLayer::~UITextLayer() {
    // reset() clears the pointer before it destroys the marquee, so a call of the handler during
    // this finds IsAutoScrolling false and PauseAutoScroll does nothing.
    autoScroll_.reset();  // first: its end calls the handler, which uses this layer
    if (layout_ != nullptr) {
        // Callers may keep the layout, which only refers to the paint and the text.
        layout_->SetPaint(nullptr);
        layout_->SetText(nullptr);
    }
}

// The scene. -------------------------------------------------------------------------------------

RenderTaskTextLayer* UITextLayer::GetTask() const {
    // A null task stays null through the cast, so callers test the result to learn whether there
    // is a task to update.
    return static_cast<RenderTaskTextLayer*>(GetRenderTask());
}

// A new task starts from everything stored so far, because setters called without a task could not
// reach one. A property added to the task needs a line here as well as in its setter.
void UITextLayer::BeforeAddToScene() {
    if (GetTask() != nullptr) {
        return;
    }
    std::unique_ptr<RenderTaskTextLayer> task = RenderTaskTextLayer::Create();
    task->SetText(text_);
    task->SetPaint(paint_);
    task->SetWidth(GetWidth());
    task->SetHeight(GetHeight());
    task->SetFadeBoundaryWidth(fadeBoundaryWidth_);
    // A marquee may still be running here if the layer left a scene and came back before the next
    // frame; the new task then continues from its present state.
    if (IsAutoScrolling()) {
        task->SetAutoScrollInfo(autoScroll_->GetInfo());
    }
    UpdateTaskContent(*task);
    // GetTask returns null until this line, which is why UpdateTaskContent takes the task as an
    // argument.
    renderTask_ = std::move(task);
}

void UITextLayer::AfterAddToScene() {
    UILayer::AfterAddToScene();
    // Without a task UpdateAutoScrollSuspension returns early, so a marquee that was paused
    // meanwhile gets its chance to begin again here.
    UpdateAutoScrollSuspension();
}

// The layout takes precedence: once there is one, the text info is no longer what this passes on.
void UITextLayer::UpdateTaskContent(RenderTaskTextLayer& task) {
    if (layout_ != nullptr) {
        task.SetRenderPlugin(layout_->CreateLayoutRenderPlugin());
    } else {
        task.SetTextInfo(textInfo_);
    }
}

void UITextLayer::SetRenderObject() {
    if (RenderTaskTextLayer* task = GetTask()) {
        UpdateTaskContent(*task);
        Invalidate();
    }
}

// The layout. ------------------------------------------------------------------------------------

void UITextLayer::BindLayout() {
    // An existing layout is bound again rather than replaced, so callers that hold it see the new
    // lines too.
    if (layout_ == nullptr) {
        layout_ = std::make_shared<ConstLayout>(this);
    } else {
        layout_->SetTextLayer(this);
    }
}

std::shared_ptr<ConstLayout> UITextLayer::CreateOrUpdateLayout() {
    if (layout_ != nullptr && layoutDirty_ == LayoutDirty::NOTHING) {
        return layout_;
    }
    BindLayout();
    // With LINES, the paragraphs measured earlier are reused and only the line breaks are made
    // anew.
    layout_->DoLayout(/*measureParagraphs=*/layoutDirty_ == LayoutDirty::EVERYTHING,
                      /*makeLines=*/true);
    SetRenderObject();
    layoutDirty_ = LayoutDirty::NOTHING;
    // A running marquee begins again with the new lines.
    PauseAutoScroll();
    // PauseAutoScroll has just set autoScrollPaused_ if the marquee was running. This call starts
    // it again with the new widths, or leaves it waiting if the text now fits.
    UpdateAutoScrollSuspension();
    return layout_;
}

std::shared_ptr<ConstLayout> UITextLayer::CreateAndCalcuParagraphInfos() {
    if (layout_ == nullptr || layoutDirty_ == LayoutDirty::EVERYTHING) {
        BindLayout();
        layout_->DoLayout(/*measureParagraphs=*/true, /*makeLines=*/false);
        // Leaves the line breaking to the next CreateOrUpdateLayout. The flag is assigned
        // directly, because UpdateLayoutDirtyFlag would turn LINES back into EVERYTHING while the
        // old flag is still EVERYTHING.
        layoutDirty_ = LayoutDirty::LINES;
    }
    return layout_;
}

void UITextLayer::UpdateLayoutDirtyFlag(LayoutDirty dirty) {
    // Justified and shortened texts are always measured again, not only broken into new lines.
    const bool needsParagraphs =
        layoutDirty_ == LayoutDirty::EVERYTHING || strategies_.justify != JustifyStrategy::NONE ||
        (GetEllipsize() != QORPaint::TRUNCATE_NONE && GetEllipsize() != QORPaint::MARQUEE);
    // For example, after SetText the flag is EVERYTHING; a SetWidthLimit that follows asks for
    // LINES, and the flag has to stay EVERYTHING or the new text would never be measured.
    if (dirty == LayoutDirty::LINES && needsParagraphs) {
        dirty = LayoutDirty::EVERYTHING;
    }
    layoutDirty_ = dirty;
}

// Stores the value before it updates the flag, since UpdateLayoutDirtyFlag reads strategies_. No
// layout runs here, so several setters in a row cost one layout.
template <typename T>
void UITextLayer::SetLayoutInput(T& input, T value, LayoutDirty dirty) {
    if (input == value) {
        return;
    }
    input = value;
    UpdateLayoutDirtyFlag(dirty);
    Invalidate();
}

void UITextLayer::SetWidthLimit(float width) {
    // Filters out rounding noise, which the exact comparison in SetLayoutInput would treat as a
    // change.
    if (!NearlyEqual(width, widthLimit_)) {
        SetLayoutInput(widthLimit_, width, LayoutDirty::LINES);
    }
}

void UITextLayer::SetBidiStrategy(BidiAnalyzer::BidiStrategy strategy) {
    SetLayoutInput(strategies_.bidi, strategy, LayoutDirty::EVERYTHING);
}

void UITextLayer::SetFontPaddingStrategy(FontPaddingStrategy strategy) {
    SetLayoutInput(strategies_.fontPadding, strategy, LayoutDirty::LINES);
}

void UITextLayer::SetLineBreakStrategy(LineBreakStrategy strategy) {
    SetLayoutInput(strategies_.lineBreak, strategy, LayoutDirty::EVERYTHING);
}

void UITextLayer::SetHyphenationStrategy(HyphenationStrategy strategy) {
    SetLayoutInput(strategies_.hyphenation, strategy, LayoutDirty::EVERYTHING);
}

void UITextLayer::SetJustifyStrategy(JustifyStrategy strategy) {
    // EVERYTHING is needed for a change to NONE too: UpdateLayoutDirtyFlag sees the new value by
    // then and would let LINES pass, keeping paragraphs that were measured for justified text.
    SetLayoutInput(strategies_.justify, strategy, LayoutDirty::EVERYTHING);
}

void UITextLayer::SetFallbackFontMetricsEnabled(bool enabled) {
    SetLayoutInput(strategies_.fallbackFontMetrics, enabled, LayoutDirty::LINES);
}

// The text. --------------------------------------------------------------------------------------

void UITextLayer::SetText(const std::u16string& text) {
    // The comparison counts only while the plain text is what is shown. After a rich text, text_
    // may be equal and still has to be laid out again.
    if (!showsRichText_ && text == text_) {
        return;
    }
    text_ = text;
    richText_ = nullptr;
    showsRichText_ = false;
    RenderTaskTextLayer* task = GetTask();
    if (task != nullptr && task->GetText() != text_) {
        // Measures the text as a single line with the current paint, because layout_ still
        // describes the old text at this point.
        if (IsAutoScrolling() &&
            GetWidth() >= TruncToInt(paint_.MeasureText(text_, /*rtl=*/false))) {
            PauseAutoScroll();  // the new text fits
        }
        task->SetText(text_);
    }
    layoutDirty_ = LayoutDirty::EVERYTHING;
    Invalidate();
}

const std::u16string& UITextLayer::GetText() const {
    // SetRichText leaves text_ alone, so the earlier plain text is returned again once there is no
    // rich text.
    return richText_ ? richText_->GetText() : text_;
}

void UITextLayer::SetRichText(RichText* richText) {
    // There is no check for the same pointer, since its contents may have changed since the last
    // call.
    richText_ = richText;
    showsRichText_ = richText != nullptr;
    layoutDirty_ = LayoutDirty::EVERYTHING;
    Invalidate();
}

void UITextLayer::SetTextInfo(const TextInfo& info) {
    textInfo_ = info;
    if (RenderTaskTextLayer* task = GetTask()) {
        task->SetTextInfo(textInfo_);
    }
    Invalidate();
}

// The paint. -------------------------------------------------------------------------------------

void UITextLayer::UpdatePaint(bool relayout) {
    // The flag is set even without a task, so the next layout sees the change in any case; only
    // handing over the paint needs a task.
    if (relayout) {
        layoutDirty_ = LayoutDirty::EVERYTHING;
    }
    if (RenderTaskTextLayer* task = GetTask()) {
        task->SetPaint(paint_);
        Invalidate();
    }
}

void UITextLayer::SetTextSize(uint32_t pixels) {
    if (pixels == GetTextSize()) {
        return;
    }
    paint_.SetTextSize(static_cast<int>(pixels));
    UpdatePaint(/*relayout=*/true);
}

void UITextLayer::SetTextHorizontalScale(float scale) {
    // Written as a negation so that NaN, for which each comparison is false, is rejected along
    // with 0 and negative values.
    if (!(scale > 0)) {
        LogWarn("Invalid text ratio [%f].", scale);
        return;
    }
    if (NearlyEqual(scale, paint_.GetScaleX())) {
        return;
    }
    paint_.SetScaleX(scale);
    UpdatePaint(/*relayout=*/true);
}

void UITextLayer::SetFont(const Font* font) {
    // Compares addresses, not contents: this catches the layer's own font being passed back in.
    if (font == GetFont()) {
        return;
    }
    paint_.SetFont(font);
    UpdatePaint(/*relayout=*/true);
}

void UITextLayer::SetTextColor(const Colors::RgbColor& color) {
    if (color.AsArgbInt() == paint_.GetColor()) {
        return;
    }
    paint_.SetColor(color.AsArgbInt());
    // A colour changes no widths or line breaks, so the layout stays valid and a redraw is enough.
    UpdatePaint(/*relayout=*/false);
}

Colors::RgbColor UITextLayer::GetTextColor() const {
    return Colors::RgbColor::FromArgbInt(paint_.GetColor());
}

void UITextLayer::SetTextAlignment(uint32_t flags) {
    if (flags == GetTextAlignment()) {
        return;
    }
    paint_.SetTextAlignment(flags);
    UpdatePaint(/*relayout=*/true);
}

void UITextLayer::SetLocaleList(uint32_t id) {
    if (id == GetLocaleList()) {
        return;
    }
    paint_.SetLocaleListId(id);
    UpdatePaint(/*relayout=*/true);
}

void UITextLayer::SetTextPosition(const Vector2<int>& position) {
    const Vector2<float> wanted(static_cast<float>(position.x), static_cast<float>(position.y));
    const Vector2<float>& now = paint_.GetPosition();
    if (NearlyEqual(wanted.x, now.x) && NearlyEqual(wanted.y, now.y)) {
        return;
    }
    paint_.SetPosition(wanted);
    UpdatePaint(/*relayout=*/false);
}

void UITextLayer::SetMultipleLine(bool multiple) {
    if (multiple == GetMultipleLine()) {
        return;
    }
    paint_.SetMultipleLine(multiple);
    StopAutoScroll();
    UpdatePaint(/*relayout=*/false);
    // Goes through UpdateLayoutDirtyFlag instead of passing relayout, so that measured paragraphs
    // are kept where possible and a pending EVERYTHING is not lowered.
    UpdateLayoutDirtyFlag(LayoutDirty::LINES);
}

void UITextLayer::SetMaxLines(uint32_t lines) {
    if (lines == 0) {
        LogWarn("SetMaxLines 0 value is invalid");
        return;
    }
    if (lines == GetMaxLines()) {
        return;
    }
    paint_.SetMaxLines(static_cast<int>(lines));
    UpdatePaint(/*relayout=*/true);
}

void UITextLayer::SetLineSpacing(float extra, float multiplier) {
    // Both values have to be unchanged to return early; a change of one sets both again.
    if (NearlyEqual(extra, GetLineSpacingExtra()) &&
        NearlyEqual(multiplier, GetLineSpacingMultiplier())) {
        return;
    }
    paint_.SetLineHeightOffset(extra);
    paint_.SetLineHeightCoefficient(multiplier);
    UpdatePaint(/*relayout=*/false);
    UpdateLayoutDirtyFlag(LayoutDirty::LINES);
}

void UITextLayer::SetEllipsize(TruncateAt mode) {
    if (mode == GetEllipsize()) {
        return;
    }
    // Stops instead of pausing: this also clears autoScrollPaused_, so the marquee does not come
    // back by itself in the new mode and needs another StartAutoScroll.
    StopAutoScroll();
    paint_.SetTruncationMode(mode);
    UpdatePaint(/*relayout=*/true);
}

// The selection. ---------------------------------------------------------------------------------

void UITextLayer::SetSelection(uint32_t start, uint32_t end, const Colors::RgbColor& color) {
    LogInfo("UITextLayer SetSelection:start=%d,end=%d", static_cast<int>(start),
            static_cast<int>(end));
    RenderTaskTextLayer* task = GetTask();
    if (task == nullptr) {
        return;
    }
    const bool isCursor = start == end;  // a cursor has no highlight, wherever it is
    // Highlight() has zero offsets, so all cursors compare equal. Moving from 3, 3 to 8, 8 is no
    // change and returns below, while going from 3, 8 to 8, 8 removes the highlight.
    const Highlight wanted = isCursor ? Highlight() : Highlight{start, end, color};
    // highlight_ is empty until the first call that finds a task, and an empty optional equals no
    // value, so that call always reaches the task.
    if (highlight_ == wanted) {
        if (!isCursor) {
            LogWarn("Call SetSelection Without Changing Selection Area,Optimize it.");
        }
        return;
    }
    highlight_ = wanted;
    task->SetSelection(start, end, color);
    Invalidate();
}

// The marquee. -----------------------------------------------------------------------------------

AutoScroll& UITextLayer::GetOrCreateAutoScroll() {
    if (autoScroll_ == nullptr) {
        autoScroll_ = std::make_unique<AutoScroll>();
        SetComponentPositionChangeCallBack([this] { UpdateAutoScrollSuspension(); });
        // Receives each new state of the marquee and passes it to the task. It captures this
        // layer, so the marquee must not outlive it.
        autoScroll_->SetAutoScrollInfoHandle([this](const AutoScrollInfo& info) {
            RenderTaskTextLayer* task = GetTask();
            if (task != nullptr) {
                task->SetAutoScrollInfo(info);
            }
            // A marquee out of view pauses here, with the next frame, and not as soon as the layer
            // leaves the scene: a list may remove a changed row and add it again before that frame.
            if (task == nullptr || !CanBeSeen()) {
                PauseAutoScroll();
            }
            Invalidate();
        });
    }
    return *autoScroll_;
}

bool UITextLayer::IsAutoScrolling() const {
    return autoScroll_ != nullptr && autoScroll_->IsRunning();
}

int UITextLayer::GetScrollingWidth() const {
    // In the mode MARQUEE, even a text that allows only one line has several if it contains line
    // feeds or is wider than the width limit.
    int64_t width = 0;
    // Needs a layout; CanDoAutoScroll checks for one before it calls this. Each line is truncated
    // by itself: widths of 60.9 and 50.2 give 60 + 50 = 110, which does not scroll in a layer 110
    // wide. The 64-bit sum cannot overflow on the way to SaturatedInt.
    for (uint32_t line = 0; line < layout_->GetLineCount(); ++line) {
        width += TruncToInt(layout_->GetLineWidth(line, /*indent=*/true, /*trailing=*/true));
    }
    return SaturatedInt(width);
}

bool UITextLayer::CanDoAutoScroll() const {
    return layout_ != nullptr && !GetMultipleLine() && GetScrollingWidth() > GetWidth();
}

void UITextLayer::StartAutoScroll(bool rtl, float density) {
    if (GetEllipsize() != QORPaint::MARQUEE) {
        return;
    }
    // Kept for UpdateAutoScrollSuspension, which has no density of its own when it starts the
    // marquee again.
    density_ = density;
    // Create the marquee even if it can't start yet: this also sets the callback that starts it
    // later.
    AutoScroll& marquee = GetOrCreateAutoScroll();
    if (!CanDoAutoScroll()) {
        autoScrollPaused_ = true;
        return;
    }
    marquee.Start(GetWidth(), GetScrollingWidth(), layout_->GetLineStartX(0, /*indent=*/true), rtl,
                  density);
    UpdateAutoScrollSuspension();  // pauses it if the layer is out of view
}

void UITextLayer::StopAutoScroll() {
    if (autoScroll_ != nullptr) {
        autoScroll_->Stop();
    }
    autoScrollPaused_ = false;  // Stop calls the handler, which may have set this
}

// Acts on a running marquee only, so one that was stopped or has finished is not marked to begin
// again.
void UITextLayer::PauseAutoScroll() {
    if (IsAutoScrolling()) {
        autoScroll_->Stop();
        autoScrollPaused_ = true;
    }
}

void UITextLayer::UpdateAutoScrollSuspension() {
    // autoScrollPaused_ is set only where autoScroll_ exists, so hasMarquee also guarantees that
    // autoScroll_ can be dereferenced below.
    const bool hasMarquee = IsAutoScrolling() || autoScrollPaused_;
    if (!hasMarquee || GetTask() == nullptr) {
        return;  // in no scene, the paint that CanDoAutoScroll reads may be destroyed
    }
    const bool canMove = CanBeSeen() && CanDoAutoScroll();
    // After a change of the width, the marquee has to begin again with the new one.
    const bool hasOldWidth = autoScroll_->GetViewWidth() != GetWidth();
    // If a running marquee in view goes from width 100 to 80, it is paused here and, as that sets
    // autoScrollPaused_, started again right below with 80. If it cannot move, it stays paused for
    // a later call.
    if (!canMove || hasOldWidth) {
        PauseAutoScroll();
    }
    // The flag is cleared before the start because StartAutoScroll calls this method again, and
    // that inner call must not find it still set. The direction is read from the first line, as
    // the one passed originally is not stored.
    if (canMove && std::exchange(autoScrollPaused_, false)) {
        StartAutoScroll(layout_->IsLineMainDirectionRTL(0), density_);
    }
}

void UITextLayer::SetAutoScrollCount(int count) {
    // Creates the marquee if necessary, so the count can be set before StartAutoScroll and is kept
    // for it.
    GetOrCreateAutoScroll().SetCount(count);
}

int UITextLayer::GetAutoScrollCount() {
    return GetOrCreateAutoScroll().GetCount();
}

void UITextLayer::SetAutoScrollDuration(long ms) {
    GetOrCreateAutoScroll().SetDuration(ms);
}

long UITextLayer::GetAutoScrollDuration() {
    return GetOrCreateAutoScroll().GetDuration();
}

void UITextLayer::SetFadeEffectBoundaryWidth(int width) {
    fadeBoundaryWidth_ = width;
    RenderTaskTextLayer* task = GetTask();
    // Compares with the task's width, not the stored one, so a redraw is requested only if what is
    // drawn changes.
    if (task != nullptr && task->GetFadeBoundaryWidth() != width) {
        task->SetFadeBoundaryWidth(width);
        Invalidate();
    }
}

}  // namespace KIVO::QOR
