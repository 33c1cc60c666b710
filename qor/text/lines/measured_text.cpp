/*
 * Measures text with minikin and looks up its advances, for one paragraph or across several. A
 * builder copies the text, takes style runs in text order and builds a MeasuredText, which
 * MeasuredTextUnion places behind the paragraphs it already has. A builder made from a null
 * pointer has no minikin builder, so both later steps check for that.
 */
#include "qor/text/lines/measured_text.h"

#include <algorithm>

#include "base/logger.h"
#include "platform/minikin/MeasuredText.h"
#include "qorcoreui_adapter/text/minikin_utils.h"

namespace KIVO::QOR {

size_t MeasuredText::GetSize() const {
    return measured_ != nullptr ? measured_->widths.size() : 0;
}

float MeasuredText::GetCharWidthAt(size_t index) const {
    return index < GetSize() ? measured_->widths[index] : 0;
}

const float* MeasuredText::GetAdvances(size_t index) const {
    return index < GetSize() ? &measured_->widths[index] : nullptr;
}

// The widened temporary lives until the delegated constructor returns, and by then the units are
// copied.
MeasuredTextBuilder::MeasuredTextBuilder(const std::string& text)
    : MeasuredTextBuilder(WidenBytes(text).data(), text.size()) {}

MeasuredTextBuilder::MeasuredTextBuilder(const std::wstring& text)
    : text_(text.begin(), text.end()), runs_(std::make_unique<minikin::MeasuredTextBuilder>()) {}

MeasuredTextBuilder::MeasuredTextBuilder(const char16_t* text, size_t length) {
    if (text == nullptr) {
        LogError("Measured text is nullptr.");
        return;
    }
    text_.assign(text, length);
    runs_ = std::make_unique<minikin::MeasuredTextBuilder>();
}

MeasuredTextBuilder::~MeasuredTextBuilder() = default;

std::u16string MeasuredTextBuilder::WidenBytes(const std::string& text) {
    std::u16string units(text.size(), 0);
    // Each byte is extended with its sign: 0x80 becomes 0xFF80.
    std::ranges::transform(text, units.begin(), [](signed char c) { return char16_t(c); });
    return units;
}

void MeasuredTextBuilder::AppendStyleRun(const QORPaint& paint, uint32_t length, bool isRtl) {
    if (runs_ == nullptr) {
        return;
    }
    // A run begins where the last one ended: lengths 5 and 3 give 0 to 5 and 5 to 8.
    runs_->addStyleRun(static_cast<int>(end_), static_cast<int>(end_ + length),
                       MinikinUtils::PrepareMinikinPaint(paint), isRtl);
    end_ += length;
}

MeasuredText MeasuredTextBuilder::Build() {
    if (runs_ == nullptr) {
        return MeasuredText();
    }
    const minikin::U16StringPiece text(text_.data(), static_cast<uint32_t>(text_.size()));
    return MeasuredText(
        runs_->build(text, /*hyphenation=*/false, /*layout=*/true, /*hint=*/nullptr));
}

void MeasuredTextUnion::AddMeasuredText(MeasuredText part) {
    // Read before the move, which leaves `part` without advances.
    const size_t size = part.GetSize();
    parts_.push_back({length_, std::move(part)});
    length_ += size;
}

void MeasuredTextUnion::Clear() {
    parts_.clear();
    // An old length would let GetAdvances search an empty list.
    length_ = 0;
}

float MeasuredTextUnion::GetCharWidthAt(size_t index) const {
    const float* advance = GetAdvances(index);
    return advance != nullptr ? *advance : 0;
}

const float* MeasuredTextUnion::GetAdvances(size_t index) const {
    if (index >= length_) {
        return nullptr;
    }
    // Finds the last part that starts at or before the index. With starts 0 and 3, index 5 gives
    // the second part, at offset 2. An empty part shares its start with the next one, and the
    // later of the two is taken.
    const Part& part = *std::prev(std::ranges::upper_bound(parts_, index, {}, &Part::start));
    return part.measured.GetAdvances(index - part.start);
}

}  // namespace KIVO::QOR
