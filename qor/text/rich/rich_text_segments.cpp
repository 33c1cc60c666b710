// The part of RichText that cuts the text into segments with one text form each, and that finds the
// indents of its lines.
#include <algorithm>

#include "qor/text/rich/rich_text.h"
#include "qor/text/rich/text_form_rich_style.h"

namespace KIVO::QOR {
namespace {

QORPaint MakePaint(const TextForm& form) {
    QORPaint paint;
    paint.SetColor(form.GetTextColor());
    paint.SetTextSize(form.GetScaledTextSize());
    paint.SetFont(form.GetFont());
    paint.SetScaleX(form.GetScaleX());
    paint.SetStrikeThrough(form.GetStrikethrough());
    paint.SetUnderline(form.GetUnderline());
    return paint;
}

}  // namespace

struct RichText::Segment {
    uint32_t start;
    uint32_t end;
    const TextForm* form;  // null if no style covers the segment
};

std::vector<RichText::Segment> RichText::GetSegments() const {
    if (text_.empty()) {
        return {};  // if a text form was applied, the search below would find an empty segment
    }
    std::vector<uint32_t> ends;
    FindAllTransitionPointsByTypeID(0, Length(), RichStyle::TypeID::TEXT_FORM, ends);
    std::vector<Segment> segments;
    for (const uint32_t end : ends) {
        segments.push_back({segments.empty() ? 0 : segments.back().end, end, /*form=*/nullptr});
    }

    RangedStyles ranges;
    GetRangedRichStylesByTypeID(0, Length(), RichStyle::TypeID::TEXT_FORM, ranges);
    // The styles come in the order in which they were applied, so later ones win.
    for (const auto& range : ranges) {
        const auto* style = dynamic_cast<const TextFormRichStyle*>(range->style.Get());
        if (style == nullptr) {
            continue;
        }
        auto segment = std::ranges::lower_bound(segments, range->start, {}, &Segment::start);
        for (; segment != segments.end() && segment->end <= range->end; ++segment) {
            segment->form = &style->GetTextForm();
        }
    }
    return segments;
}

std::vector<std::wstring> RichText::GetTextList() const {
    std::vector<std::wstring> texts;
    for (const Segment& segment : GetSegments()) {
        texts.emplace_back(text_.begin() + segment.start, text_.begin() + segment.end);
    }
    return texts;
}

std::vector<QORPaint> RichText::GetPaintList() const {
    std::vector<QORPaint> paints;
    for (const Segment& segment : GetSegments()) {
        paints.push_back(segment.form != nullptr ? MakePaint(*segment.form) : QORPaint());
    }
    return paints;
}

std::vector<TextForm> RichText::GetStyleList() const {
    std::vector<TextForm> forms;
    for (const Segment& segment : GetSegments()) {
        forms.push_back(segment.form != nullptr ? *segment.form : TextForm());
    }
    return forms;
}

uint32_t RichText::GetLeadingMargin(bool first) const {
    RangedStyles ranges;
    GetRangedRichStylesByTypeID(0, Length(), RichStyle::TypeID::INDENT, ranges);
    const IndentsCapability* last =
        ranges.empty() ? nullptr : RichStyleUtils::CastToIndents(ranges.back()->style.Get());
    const size_t line = first ? 0 : 1;
    return last != nullptr && line < last->GetIndents().size() ? last->GetIndents()[line] : 0;
}

}  // namespace KIVO::QOR
