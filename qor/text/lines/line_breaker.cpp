/*
 * Turns a measured paragraph into lines through minikin, and joins the lines of several paragraphs
 * under one numbering. ComputeLineBreaks yields a Result whose offsets count from its own
 * paragraph. AddResult stores it as a part, together with the line and offset totals reached so
 * far. Queries to the union find the part that has the line, then ask its Result with the line
 * number relative to that part. Paragraphs must therefore be added in text order.
 */
#include "qor/text/lines/line_breaker.h"

#include <algorithm>

#include "base/logger.h"
#include "qor/text/lines/measured_text.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {
namespace {

/// Gives every line the same width.
class QORLineWidth : public minikin::LineWidth {
public:
    explicit QORLineWidth(float width) : width_(width) {}
    float getAt(size_t) const override { return width_; }
    float getMin() const override { return 0; }  // LineWidth allows any lower bound

private:
    float width_;
};

/// Returns the value at `index`. If there is none, logs the error and returns 0.
template <typename T>
T GetChecked(const std::vector<T>& values, size_t index, const char* errorMessage) {
    if (index >= values.size()) {
        LogError("%s", errorMessage);
        return 0;
    }
    return values[index];
}

}  // namespace

int LineBreaker::Result::GetLineBreakOffset(size_t line) const {
    return GetChecked(lines_.breakPoints, line, "Invalid line break offset index.");
}

float LineBreaker::Result::GetLineWidth(size_t line) const {
    return GetChecked(lines_.widths, line, "Invalid line width index.");
}

float LineBreaker::Result::GetLineAscent(size_t line) const {
    return GetChecked(lines_.ascents, line, "Invalid font ascent index.");
}

float LineBreaker::Result::GetLineDescent(size_t line) const {
    return GetChecked(lines_.descents, line, "Invalid font descent index.");
}

void LineBreaker::ResultUnion::AddResult(Result result) {
    const size_t count = result.GetLineCount();
    // Without lines, `count - 1` below would wrap around.
    if (count == 0) {
        return;
    }
    const int length = result.GetLineBreakOffset(count - 1);  // where the last line ends
    // The totals must grow only after this, as they still tell where the new part begins. After a
    // paragraph with 3 lines and 10 units, the next part gets firstLine 3 and start 10.
    parts_.push_back({lineCount_, length_, std::move(result)});
    lineCount_ += count;
    length_ += length;
}

int LineBreaker::ResultUnion::GetLineBreakOffset(size_t line) const {
    const Part* part = FindPart(line);
    return part != nullptr ? part->start + part->result.GetLineBreakOffset(line - part->firstLine)
                           : 0;
}

// Suits only values that do not depend on where the paragraph lies. An offset needs the start of
// the part added, as in GetLineBreakOffset.
float LineBreaker::ResultUnion::GetFromPart(float (Result::*query)(size_t) const,
                                            size_t line) const {
    const Part* part = FindPart(line);
    return part != nullptr ? (part->result.*query)(line - part->firstLine) : 0;
}

const LineBreaker::ResultUnion::Part* LineBreaker::ResultUnion::FindPart(size_t line) const {
    // Also covers a union without parts, so std::prev below has an element to step back to.
    if (line >= lineCount_) {
        return nullptr;
    }
    const auto next = std::ranges::upper_bound(parts_, line, {}, &Part::firstLine);
    return &*std::prev(next);
}

LineBreaker::Result LineBreaker::ComputeLineBreaks(const MeasuredText& measured,
                                                   const std::string& text, float width) const {
    return ComputeLineBreaks(measured, MeasuredTextBuilder::WidenBytes(text).data(), text.size(),
                             width);
}

LineBreaker::Result LineBreaker::ComputeLineBreaks(const MeasuredText& measured,
                                                   const std::wstring& text, float width) const {
    // The length comes from `text`, so the conversion must keep one unit for each wide character.
    return ComputeLineBreaks(measured, TextUtils::WstringToChar16(text).data(), text.size(), width);
}

LineBreaker::Result LineBreaker::ComputeLineBreaks(const MeasuredText& measured,
                                                   const char16_t* text, size_t length,
                                                   float width) const {
    Result result;
    if (text == nullptr) {
        LogError("Text is null, return the result zero.");
        return result;
    }
    // Must come before the call below, which dereferences this pointer.
    if (measured.GetMinikinMeasuredText() == nullptr) {
        LogDebug("MinikinMeasuredText is null.");
        return result;
    }
    result.SetLineBreakResult(minikin::breakIntoLines(
        {text, static_cast<uint32_t>(length)}, minikin::BreakStrategy::Greedy,
        minikin::HyphenationFrequency::None, /*justified=*/false,
        *measured.GetMinikinMeasuredText(), QORLineWidth(width), /*tabStops=*/{nullptr, 0, 0}));
    return result;
}

}  // namespace KIVO::QOR
