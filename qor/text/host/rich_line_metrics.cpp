#include "qor/text/host/rich_line_metrics.h"

#include <algorithm>

#include "qor/text/rich/text_form.h"

namespace KIVO::QOR {
namespace {

bool IsRaised(const TextForm& form) {
    return form.GetSuperscript() && !form.GetSubscript();
}

bool IsLowered(const TextForm& form) {
    return form.GetSubscript() && !form.GetSuperscript();
}

float GetScriptShift(const QORPaint::FontMetrics& font) {
    return -font.ascent / 2;
}

void UpdateLargest(float& largest, float value) {
    largest = std::max(largest, value);
}

}  // namespace

void RichLineMetrics::AddPiece(const TextForm& form, const QORPaint::FontMetrics& font) {
    const float height = font.bottom - font.top;
    UpdateLargest(formHeight_, form.GetLineHeight());

    if (form.GetSuperscript() || form.GetSubscript()) {
        Extent& script = form.GetSuperscript() ? superscript_ : subscript_;
        // The last script piece decides all but the height, even if it is smaller than others.
        // Hosts rely on these metrics.
        script = {std::max(script.height, height), -font.top, -font.ascent, font.descent};
    } else {
        UpdateLargest(normal_.height, height);
        UpdateLargest(normal_.baseline, -font.top);
        UpdateLargest(normal_.ascent, -font.ascent);
        UpdateLargest(normal_.descent, font.descent);
    }

    ShiftGroup& group = IsRaised(form) ? raised_ : IsLowered(form) ? lowered_ : unshifted_;
    group.isUsed = true;
    UpdateLargest(group.height, height);
    UpdateLargest(group.shift, GetScriptShift(font));
    UpdateLargest(group.shiftedHeight, GetScriptShift(font) + height);
}

const RichLineMetrics::Extent& RichLineMetrics::GetDecidingExtent() const {
    return normal_.height > 0 ? normal_ : superscript_.height > 0 ? superscript_ : subscript_;
}

float RichLineMetrics::GetPlainHeight() const {
    return std::max(GetDecidingExtent().height, formHeight_);
}

float RichLineMetrics::GetBaseline() const {
    const Extent& text = GetDecidingExtent();
    // If a text form makes the line higher, the text stands in its middle. Text that is less than
    // a pixel high is not centred.
    const float centring = text.height >= 1 ? (GetPlainHeight() - text.height) / 2 : 0;
    return text.baseline + centring + GetRoomAbove();
}

float RichLineMetrics::GetRoomAbove() const {
    const bool raisedPiecesFit = unshifted_.height >= raised_.shiftedHeight;
    if (raisedPiecesFit || !AreSuperscriptsRaised()) {
        return 0;
    }
    const float extraHeight =
        unshifted_.height > 0 ? std::max(raised_.height - unshifted_.height, 0.0f) : 0;
    return raised_.shift + extraHeight;  // this can be more than the raised pieces need
}

float RichLineMetrics::GetRoomBelow() const {
    return AreSubscriptsLowered() ? lowered_.shift : 0;
}

float RichLineMetrics::GetShift(const TextForm& form, const QORPaint::FontMetrics& font) const {
    if (IsRaised(form) && AreSuperscriptsRaised()) {
        return -GetScriptShift(font);
    }
    return IsLowered(form) && AreSubscriptsLowered() ? GetScriptShift(font) : 0;
}

}  // namespace KIVO::QOR
