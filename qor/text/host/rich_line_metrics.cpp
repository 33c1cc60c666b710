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

void RaiseTo(float& largest, float value) {
    largest = std::max(largest, value);
}

}  // namespace

void RichLineMetrics::AddPiece(const TextForm& form, const QORPaint::FontMetrics& font) {
    const float height = font.bottom - font.top;
    RaiseTo(formHeight_, form.GetLineHeight());

    if (form.GetSuperscript() || form.GetSubscript()) {
        Extent& script = form.GetSuperscript() ? superscript_ : subscript_;
        script = {std::max(script.height, height), -font.top, -font.ascent, font.descent};
    } else {
        RaiseTo(normal_.height, height);
        RaiseTo(normal_.baseline, -font.top);
        RaiseTo(normal_.ascent, -font.ascent);
        RaiseTo(normal_.descent, font.descent);
    }

    Room& room = IsRaised(form) ? raised_ : IsLowered(form) ? lowered_ : level_;
    room.isUsed = true;
    RaiseTo(room.height, height);
    RaiseTo(room.shift, GetScriptShift(font));
    RaiseTo(room.shiftedHeight, GetScriptShift(font) + height);
}

const RichLineMetrics::Extent& RichLineMetrics::GetLeadingKind() const {
    return normal_.height > 0 ? normal_ : superscript_.height > 0 ? superscript_ : subscript_;
}

float RichLineMetrics::GetPlainHeight() const {
    return std::max(GetLeadingKind().height, formHeight_);
}

float RichLineMetrics::GetBaseline() const {
    const Extent& text = GetLeadingKind();
    const float centring = text.height >= 1 ? (GetPlainHeight() - text.height) / 2 : 0;
    return text.baseline + centring + GetRoomAbove();
}

float RichLineMetrics::GetRoomAbove() const {
    if (level_.height >= raised_.shiftedHeight || !(level_.isUsed || lowered_.isUsed)) {
        return 0;
    }
    const float excess = level_.height > 0 ? std::max(raised_.height - level_.height, 0.0f) : 0;
    return raised_.shift + excess;
}

float RichLineMetrics::GetRoomBelow() const {
    return level_.isUsed || raised_.isUsed ? lowered_.shift : 0;
}

float RichLineMetrics::GetShift(const TextForm& form, const QORPaint::FontMetrics& font) const {
    if (IsRaised(form) && (level_.isUsed || lowered_.isUsed)) {
        return -GetScriptShift(font);
    }
    return IsLowered(form) && (level_.isUsed || raised_.isUsed) ? GetScriptShift(font) : 0;
}

}  // namespace KIVO::QOR
