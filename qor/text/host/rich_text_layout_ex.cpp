#include "qor/text/host/rich_text_layout_ex.h"

#include <algorithm>

#include "base/logger.h"
#include "qor/text/lines/text_placement.h"
#include "qor/text/rich/rich_text.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {
namespace {

/// The background of a piece, when its form has one.
std::shared_ptr<Decoration> CreateDecorate(const TextForm& form, const QORPaint::FontMetrics& font,
                                           const TextLine& piece) {
    if (!form.IsMarkBackgroundColor()) {
        return nullptr;
    }
    return std::make_shared<Decoration>(
        Decoration{piece.x, piece.y + font.ascent, piece.width, font.bottom - font.top,
                   Colors::RgbColor::FromArgbInt(form.GetBackgroundColor())});
}

}  // namespace

RichTextLayoutEx::RichTextLayoutEx(const RichText* richText, const QORPaint& paint, const Box& box,
                                   float width)
    : Layout("RichTextLayoutEx", richText != nullptr ? richText->GetTotalText() : L"", paint) {
    if (text_.empty()) {
        broken_.Append(L" ", 0, 1, {}, false, width, false);
        return;
    }
    ReadSegments(*richText);
    BreakLines(width);
    if (segments_.empty()) {
        return;
    }
    width_ = box.Width();
    UpdateMeasureResult();
    CollectParaInfo(box);
    GenerateTotalDirections();
}

template <typename Visit>
void RichTextLayoutEx::ForEachPiece(size_t start, size_t end, Visit visit) const {
    auto segment = std::ranges::upper_bound(segments_, start, {}, &Segment::end);
    for (; segment != segments_.end() && start < end; ++segment) {
        visit(*segment, start, std::min(segment->end, end));
        start = segment->end;
    }
}

void RichTextLayoutEx::ReadSegments(const RichText& richText) {
    const std::vector<std::wstring> texts = richText.GetTextList();
    const std::vector<QORPaint> paints = richText.GetPaintList();
    const std::vector<TextForm> forms = richText.GetStyleList();
    segments_.reserve(texts.size());
    size_t end = 0;
    for (size_t i = 0; i < texts.size(); ++i) {
        end += texts[i].size();
        segments_.push_back({end, paints[i], forms[i], paints[i].GetFontMetrics()});
    }
    firstMargin_ = static_cast<float>(richText.GetLeadingMargin(true));
    otherMargin_ = static_cast<float>(richText.GetLeadingMargin(false));
}

void RichTextLayoutEx::BreakLines(float width) {
    std::vector<BrokenText::Run> runs;
    for (const Segment& segment : segments_) {
        runs.push_back({segment.end, &segment.paint});
    }
    const auto append = [&](BrokenText& lines, size_t start, size_t end, float margin) {
        lines.Append(text_, start, end, runs, paint_.IsMultipleLine(), width - margin,
                     IsLayoutRtl());
    };

    // The first line has its own width: a trial tells where it ends.
    size_t split = 0;
    if (firstMargin_ > 0) {
        BrokenText trial;
        append(trial, 0, std::min(text_.find(L'\n'), text_.size() - 1) + 1, firstMargin_);
        split = trial.GetLineEnd(0);
    }
    append(broken_, 0, split, firstMargin_);
    append(broken_, split, text_.size(), otherMargin_);
}

void RichTextLayoutEx::UpdateMeasureResult() {
    lineCount_ = broken_.GetLineCount();
    lines_.resize(lineCount_);
    for (size_t i = 0; i < lineCount_; ++i) {
        Line& line = lines_[i];
        ForEachPiece(broken_.GetLineStart(i), broken_.GetLineEnd(i),
                     [&](const Segment& segment, size_t, size_t) {
                         line.metrics.AddPiece(segment.form, segment.font);
                     });
        line.above = height_;
        height_ += line.metrics.GetHeight() + GetSpacingAfter(i);
    }
}

void RichTextLayoutEx::CollectParaInfo(const Box& box) {
    textInfo_.SetAsRichText(true);
    float top = ComputeStartTop(paint_, box.Height(), height_);
    for (size_t i = 0; i < lineCount_; ++i) {
        Line& line = lines_[i];
        line.firstPiece = textInfo_.GetLineCount();
        if (i > 0) {
            top += GetDisplayLineSpacing(i);
        }
        const float margin = GetMargin(i);
        const float start =
            ComputeStartLeft(paint_, box.Width(), broken_.GetLines().GetLineWidth(i) + margin) +
            (GetParagraphDirection() == LEFT_TO_RIGHT ? margin : 0);
        float x = start;
        ForEachPiece(broken_.GetLineStart(i), broken_.GetLineEnd(i),
                     [&](const Segment& segment, size_t from, size_t to) {
                         TextLine piece;
                         piece.text = BrokenText::Cut(text_, from, to);
                         piece.x = x;
                         piece.top = top + line.metrics.GetShift(segment.form, segment.font);
                         piece.y = piece.top + line.metrics.GetBaseline();
                         piece.width = broken_.Measure(from, to);
                         piece.decoration = CreateDecorate(segment.form, segment.font, piece);
                         textInfo_.AddLine(piece);
                         textInfo_.AddPaintForRichText(segment.paint);
                         x += piece.width;
                     });
        edges_.push_back({start, x});
        top += line.metrics.GetHeight();
    }
}

float RichTextLayoutEx::CalculateTextWidth(const RichText* richText) const {
    if (richText == nullptr) {
        return -1;
    }
    const std::vector<std::wstring> texts = richText->GetTextList();
    const std::vector<QORPaint> paints = richText->GetPaintList();
    float width = 0;
    for (size_t i = 0; i < texts.size(); ++i) {
        width += MeasureWidestLine(texts[i], paints[i]);
    }
    return width;
}

void RichTextLayoutEx::DrawText(CanvasHolder* canvas) const {
    if (canvas == nullptr) {
        return;
    }
    for (size_t i = 0; i < textInfo_.GetLineCount(); ++i) {
        const TextLine& piece = textInfo_.GetLines()[i];
        if (piece.decoration != nullptr) {
            piece.decoration->DrawDecorBefore(nullptr, canvas);
        }
        QORPaint paint = textInfo_.GetPaint(i);
        paint.SetBidiFlags(paint_.GetBidiFlags());
        canvas->DrawText(paint, piece.text, piece.x, piece.y, nullptr);
    }
}

// Queries. ----------------------------------------------------------------------------------------

bool RichTextLayoutEx::IsValidLineNum(size_t line) const {
    if (line >= broken_.GetLineCount()) {
        LogError("IsValidLineNum():invalid lineNum ");
        return false;
    }
    return true;
}

float RichTextLayoutEx::GetDisplayLineSpacing(size_t line) const {
    if (line >= lines_.size()) {
        LogError("GetDisplayLineSpacing():invalid index number");
        return 0;
    }
    return (paint_.GetLineHeightCoefficient() - 1) * lines_[line].metrics.GetHeight() +
           paint_.GetLineHeightOffset();
}

float RichTextLayoutEx::GetSpacingAfter(size_t line) const {
    return line + 1 == lineCount_ ? 0 : GetDisplayLineSpacing(line);
}

float RichTextLayoutEx::GetAscent(size_t line) const {
    return IsValidLineNum(line) ? GetLine(line).metrics.GetAscent() : 0;
}

float RichTextLayoutEx::GetDescent(size_t line) const {
    return IsValidLineNum(line) ? GetLine(line).metrics.GetDescent() + GetSpacingAfter(line) : 0;
}

int RichTextLayoutEx::GetBaseline(size_t line) const {
    if (!IsValidLineNum(line)) {
        return -1;
    }
    const Line found = GetLine(line);
    return TruncToInt(found.above + found.metrics.GetBaseline());
}

int RichTextLayoutEx::GetTop(size_t line) const {
    return IsValidLineNum(line) ? TruncToInt(GetLine(line).above) : -1;
}

int RichTextLayoutEx::GetBottom(size_t line) const {
    if (!IsValidLineNum(line)) {
        return -1;
    }
    return TruncToInt(static_cast<float>(GetTop(line)) + GetLine(line).metrics.GetHeight() +
                      GetSpacingAfter(line));
}

int RichTextLayoutEx::GetLineIndexByCoordinate(int y) const {
    return static_cast<float>(y) > height_ ? -1 : Layout::GetLineIndexByCoordinate(y);
}

float RichTextLayoutEx::GetCoordinateForVertical(int offset) const {
    const int line = GetLineIndexByCharIndex(offset);
    if (line < 0) {
        return -1;
    }
    size_t reached = broken_.GetLineStart(line);
    for (const TextLine& piece :
         std::span(textInfo_.GetLines()).subspan(GetLine(line).firstPiece)) {
        reached += piece.text.size();
        if (reached > static_cast<size_t>(offset)) {
            return piece.y;
        }
    }
    return 0;
}

float RichTextLayoutEx::MeasureLine(size_t line, bool trimmed) const {
    if (!IsValidLineNum(line)) {
        return -1;
    }
    const size_t end = broken_.GetLineEnd(line);
    float width = GetMargin(line);
    ForEachPiece(
        broken_.GetLineStart(line), end, [&](const Segment& segment, size_t from, size_t to) {
            const std::wstring text = BrokenText::Cut(text_, from, to);
            width += segment.paint.MeasureText(
                trimmed && to == end ? TextUtils::TrimRight(text, L" ") : text, IsLayoutRtl());
        });
    return width;
}

float RichTextLayoutEx::MeasureRange(size_t start, size_t end, bool rtl) const {
    float width = 0;
    ForEachPiece(start, end, [&](const Segment& segment, size_t from, size_t to) {
        width += segment.paint.MeasureText(BrokenText::Cut(text_, from, to), rtl);
    });
    return width;
}

}  // namespace KIVO::QOR
