/*
 * Draws the bar as layers: the ring, the strings in their slots with a key behind them, then the
 * selected string on its dot. Each layout hands a stored task to the canvas, and running that task
 * draws one frame from the current state. The ring comes first because drawing it also refreshes
 * the centre and radius from which slot points are computed. While the bar opens or closes, fading
 * strings replace the strings at rest, and key and selection are left out.
 */
#include <cmath>
#include <limits>
#include <numbers>

#include "base/logger.h"
#include "qor/text/label/text_layout.h"
#include "qor/widget/index/ui_index_bar.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

namespace {

constexpr const wchar_t* OPEN_KEY = L">";
constexpr const wchar_t* CLOSE_KEY = L"<";

}  // namespace

// Has to run before the first layout, which passes drawTask_ on. The task captures this, so it
// must not run after the bar is gone.
void UIIndexBar::InitIndexBar() {
    drawTask_ = [this](const UIComponent*, CanvasHolder* canvas) { DrawBar(*canvas); };
}

void UIIndexBar::OnLayout(const RectT<int>& rect) {
    UIComponent::OnLayout(rect);
    // Setting the task again draws the bar again, so each layout request does that.
    SetDrawTaskOverContent(drawTask_, canvas_.get());
}

Vector2<float> UIIndexBar::GetSlotPoint(int slot) const {
    const double radians = GetSlotAngle(slot) * std::numbers::pi / 180;
    // Angles run clockwise from the top and y grows downwards, so 90 degrees gives the point to
    // the right of the centre.
    return {center_.x + GetIndexRadius() * static_cast<float>(std::sin(radians)),
            center_.y - GetIndexRadius() * static_cast<float>(std::cos(radians))};
}

void UIIndexBar::Prepare() {
    const auto side = static_cast<float>(std::min(GetWidth(), GetHeight()));
    // Half the stroke lies outside the radius. A side of 160 with a stroke of 20 gives 70, so the
    // ring's outer edge at 80 just touches the border.
    const float fitted = (side - arcPaint_.GetSkPaint().getStrokeWidth()) / 2;
    if (radius_ == 0 && fitted != fittedRadius_) {
        fittedRadius_ = fitted;
        LogDebug("IndexBar radius is not set. use default radius = [%f]", fitted);
    }
    center_ = {static_cast<float>(GetWidth() / 2), static_cast<float>(GetHeight() / 2)};
}

void UIIndexBar::DrawRing(CanvasHolder* canvas) {
    Prepare();
    const float radius = GetIndexRadius();
    const Rect ring(center_.x - radius, center_.y - radius, 2 * radius, 2 * radius);
    // DrawArc counts angles from 3 o'clock.
    canvas->DrawArc(ring, {GetStartAngle() - THREE_O_CLOCK, sweep_, /*useCenter=*/false},
                    arcPaint_);
}

void UIIndexBar::DrawBar(CanvasHolder& canvas) {
    if (strings_.empty()) {
        LogError("IndexBar init is invalid. stringSize = [%d]", GetCount());
        return;
    }
    DrawRing(&canvas);
    if (status_ == OPENING || status_ == CLOSING) {
        DrawFading(canvas);
        return;
    }
    DrawAtRest(canvas);
    // Runs before the selection is drawn, so a drag shows in the same frame. The callback may
    // change the bar, so selected_ is read only afterwards.
    if (selecting_) {
        SelectTouched();
    }
    if (selected_ != NO_INDEX) {
        DrawSelection(canvas);
    }
}

void UIIndexBar::DrawAtRest(CanvasHolder& canvas) const {
    const QORPaint paint = GetStringPaint(/*alpha=*/1);
    const int shown = status_ == EXPANDED ? GetCount() : GetVisibleCount();
    for (int slot = 0; slot < shown; ++slot) {
        // With firstVisible_ = 6 and four visible strings, slots 0 to 3 show strings 6 to 9. An
        // expanded bar needs firstVisible_ to be 0, or the index would pass the end.
        DrawInSlot(canvas, strings_[firstVisible_ + slot], slot, paint);
    }
    if (status_ == EXPANDED) {
        DrawKey(canvas, CLOSE_KEY, shown);
    } else if (HasOpenKey()) {
        DrawKey(canvas, OPEN_KEY, shown);
    }
}

void UIIndexBar::DrawFading(CanvasHolder& canvas) {
    // A string joins once the arc reaches half its slot: 54 degrees at 12 per slot is 4.5, which
    // rounds to 5 strings.
    const int swept = TruncToInt(std::round(sweep_ / GetAnglePerSlot()));
    const int shown = std::clamp(swept, GetVisibleCount(), GetCount());
    for (int slot = 0; slot < shown; ++slot) {
        const std::wstring& text = strings_[slot];
        const auto entry = appearedAt_.find(text);
        const bool hasAppeared = entry != appearedAt_.end();
        if (status_ == OPENING && !hasAppeared) {
            // Entries are keyed by text, so equal strings share one tick and fade together.
            appearedAt_[text] = tick_;
            return;  // only one new string appears in each frame
        }
        // When the bar closes, a string may have no entry: the strings were replaced while the bar
        // was open, for example. It counts as one that appeared first, and so fades out last.
        const int appeared = hasAppeared ? entry->second : 0;
        const float alpha =
            status_ == OPENING ? GetOpeningAlpha(appeared) : GetClosingAlpha(appeared);
        DrawInSlot(canvas, text, slot, GetStringPaint(alpha));
    }
}

void UIIndexBar::DrawSelection(CanvasHolder& canvas) const {
    const int slot = selected_ - firstVisible_;
    const Vector2<float> point = GetSlotPoint(slot);
    canvas.DrawCircle(point.x, point.y, selectedPaint_.GetSkPaint().getStrokeWidth() / 2,
                      selectedPaint_);
    // Drawn again because the dot covers the string from DrawAtRest.
    DrawInSlot(canvas, strings_[selected_], slot, stringSelectedPaint_);
}

void UIIndexBar::DrawKey(CanvasHolder& canvas, const std::wstring& key, int slot) const {
    const Vector2<float> point = GetSlotPoint(slot);
    canvas.Save();
    canvas.Rotate(GetSlotAngle(slot), point.x, point.y);  // turns the arrow along the ring
    DrawInSlot(canvas, key, slot, GetStringPaint(/*alpha=*/1));
    canvas.Restore();
}

void UIIndexBar::DrawInSlot(CanvasHolder& canvas, const std::wstring& text, int slot,
                            const QORPaint& paint) const {
    const TextLayout layout(text, paint, std::numeric_limits<float>::max(), IsLayoutRtl(),
                            /*includeFontPadding=*/true);
    const Vector2<float> point = GetSlotPoint(slot);
    // Centres the text on the slot point; DrawText takes the baseline, hence the offset from the
    // layout's top.
    canvas.DrawText(paint, text, point.x - layout.GetWidth() / 2,
                    point.y + layout.GetDisplayBaseLine() - layout.GetHeight() / 2,
                    /*decoration=*/nullptr);
}

QORPaint UIIndexBar::GetStringPaint(float alpha) const {
    QORPaint paint = stringPaint_;
    paint.setAlphaf(alpha);
    return paint;
}

}  // namespace KIVO::QOR
