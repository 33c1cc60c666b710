#include "qor/text/rich/rich_text.h"

#include <algorithm>

#include "base/logger.h"

namespace KIVO::QOR {
namespace {

bool HasAll(uint32_t mask, uint32_t capability) {
    return (mask & capability) == capability;
}

/// Returns null if the style was destroyed.
const RichStyle* GetStyle(const RangedRichStyle& range) {
    return range.style.Get();
}

bool Matches(const RangedRichStyle& range, uint32_t capability) {
    return HasAll(range.capability, capability);
}

bool Matches(const RangedRichStyle& range, RichStyle::TypeID type) {
    return range.type == type;
}

/// Returns whether the range overlaps [start, end). If one of them is empty, it is enough that they
/// meet at an edge.
bool Touches(const RangedRichStyle& range, uint32_t start, uint32_t end) {
    if (range.end < start || range.start > end) {
        return false;
    }
    return start == end || range.start == range.end || (range.end != start && range.start != end);
}

/// Adapts a range to the replacement of [start, end) by a text of the length `inserted`. Returns
/// false if the style must be removed.
bool ChangeRanged(RangedRichStyle& range, uint32_t start, uint32_t end, uint32_t inserted) {
    // A negative difference wraps around, and so do the sums with it.
    const uint32_t delta = inserted - (end - start);
    const bool isEmpty = range.start == range.end;
    const bool isInsertion = start == end;

    // The range lies before the change: it stays.
    if (range.end < start || (range.end == start && !isEmpty && !range.includeEnd)) {
        return true;
    }
    // The range lies behind the change: it moves along.
    const bool takesInsertion = isInsertion && range.includeStart;
    if (range.start > end || (range.start == end && !isEmpty && !takesInsertion)) {
        range.start += delta;
        range.end += delta;
        return true;
    }
    // All characters of the range are replaced: the style is removed, unless it covered exactly the
    // replaced characters and there are new ones.
    const bool isReplaced = range.start >= start && range.end <= end;
    const bool isExact = range.start == start && range.end == end;
    if (isReplaced && !(isExact && inserted > 0)) {
        return false;
    }
    if (range.start <= start && range.end >= end) {
        // The range contains the change: it grows or shrinks.
        range.end += delta;
    } else if (range.start >= start) {
        // The range loses its first characters.
        range.start = range.includeStart ? start : start + inserted;
        range.end += delta;
    } else if (range.end > start) {
        // The range loses its last characters.
        range.end = range.includeEnd ? start + inserted : start;
    }
    // In all other cases, the range ends where the change begins, and stays.
    return true;
}

}  // namespace

RichText& RichText::operator=(const RichText& other) {
    text_ = other.text_;
    styles_ = other.styles_;
    knownTypes_ = other.knownTypes_;
    return *this;
}

bool RichText::CheckRange(uint32_t totalLength, uint32_t start, uint32_t end) {
    if (end < start) {
        LogError("End is less than start .");
        return false;
    }
    if (end > totalLength) {
        LogError("Start or end is greater than total length.");
        return false;
    }
    return true;
}

template <typename Predicate>
void RichText::RemoveIf(Predicate predicate) {
    std::erase_if(styles_,
                  [&](const RangedRichStyle& range) { return !range.style || predicate(range); });
}

template <typename Key, typename Visit>
void RichText::ForEach(Key key, Visit visit) const {
    for (const RangedRichStyle& range : styles_) {
        if (Matches(range, key) && range.style) {
            visit(range);
        }
    }
}

// Editing. ----------------------------------------------------------------------------------------

bool RichText::ReplaceText(uint32_t start, uint32_t end, std::u16string_view source,
                           uint32_t sourceStart, uint32_t sourceEnd) {
    if (!CheckRange(Length(), start, end) ||
        !CheckRange(static_cast<uint32_t>(source.size()), sourceStart, sourceEnd)) {
        return false;
    }
    const uint32_t inserted = sourceEnd - sourceStart;
    if (inserted == 0 && start == end) {
        return false;
    }
    text_.replace(start, end - start, source.substr(sourceStart, inserted));
    for (RangedRichStyle& range : styles_) {
        if (!ChangeRanged(range, start, end, inserted)) {
            range.style = nullptr;
        }
    }
    std::erase_if(styles_, [](const RangedRichStyle& range) { return !range.style; });
    return true;
}

void RichText::Replace(uint32_t start, uint32_t end, std::u16string_view source,
                       uint32_t sourceStart, uint32_t sourceEnd) {
    ReplaceText(start, end, source, sourceStart, sourceEnd);
}

void RichText::Replace(uint32_t start, uint32_t end, const RichText& source, uint32_t sourceStart,
                       uint32_t sourceEnd) {
    if (&source == this) {
        // The replacement would change the source while it is read, so use a copy.
        Replace(start, end, RichText(source), sourceStart, sourceEnd);
        return;
    }
    if (!ReplaceText(start, end, source.text_, sourceStart, sourceEnd)) {
        return;
    }
    for (const RangedRichStyle& range : source.styles_) {
        if (range.style && Touches(range, sourceStart, sourceEnd)) {
            SetRichStyle(range.style.Get(),
                         start + std::max(range.start, sourceStart) - sourceStart,
                         start + std::min(range.end, sourceEnd) - sourceStart, range.GetFlag());
        }
    }
}

void RichText::Replace(uint32_t start, uint32_t end, std::u16string_view source) {
    Replace(start, end, source, 0, static_cast<uint32_t>(source.size()));
}

void RichText::Replace(uint32_t start, uint32_t end, const RichText& source) {
    Replace(start, end, source, 0, source.Length());
}

void RichText::Insert(uint32_t at, std::u16string_view source, uint32_t sourceStart,
                      uint32_t sourceEnd) {
    Replace(at, at, source, sourceStart, sourceEnd);
}

void RichText::Insert(uint32_t at, const RichText& source, uint32_t sourceStart,
                      uint32_t sourceEnd) {
    Replace(at, at, source, sourceStart, sourceEnd);
}

void RichText::Append(std::u16string_view source, uint32_t sourceStart, uint32_t sourceEnd) {
    Insert(Length(), source, sourceStart, sourceEnd);
}

void RichText::Append(const RichText& source, uint32_t sourceStart, uint32_t sourceEnd) {
    Insert(Length(), source, sourceStart, sourceEnd);
}

void RichText::Append(std::u16string_view source, RichStyle* style) {
    const uint32_t start = Length();
    Append(source);
    SetRichStyle(style, start, Length());
}

void RichText::SubRichText(uint32_t start, uint32_t end) {
    if (!CheckRange(Length(), start, end)) {
        return;
    }
    if (start == end) {
        DeleteAll();
        return;
    }
    Delete(end, Length());  // first, because the other call moves `end`
    Delete(0, start);
}

void RichText::DeleteAll() {
    DeleteRichStyles();
    text_.clear();
}

// Setting and removing styles. --------------------------------------------------------------------

bool RichText::SetRichStyle(RichStyle* style, uint32_t start, uint32_t end, uint8_t flag) {
    if (!CheckRange(Length(), start, end) || style == nullptr) {
        return false;
    }
    if (HasAll(style->GetCapability(), RichStyle::PARAGRAPH)) {
        SnapToParagraphs(start, end);
    }
    // A rich text holds a link to each of its styles.
    const bool isNew = !style->GetSelfReference().HasLinks();
    auto range = isNew ? styles_.end() : std::ranges::find(styles_, style, &GetStyle);
    if (range == styles_.end()) {
        range = styles_.emplace(styles_.end());
        range->style = style;
        range->type = style->GetRichStyleTypeID();
        range->capability = style->GetCapability();
        knownTypes_.insert(range->type);
    }
    range->start = start;
    range->end = end;
    range->SetFlag(flag);
    return true;
}

void RichText::SnapToParagraphs(uint32_t& start, uint32_t& end) const {
    const auto isWithin = [this](uint32_t at) { return at > 0 && text_[at - 1] != u'\n'; };
    if (isWithin(start)) {
        // This also finds a line break at `start` itself.
        start = static_cast<uint32_t>(text_.rfind(u'\n', start) + 1);
    }
    // An empty range at the start of the text gets the first paragraph. At the start of another, it
    // stays empty.
    if (end == 0 || isWithin(end)) {
        const size_t lineBreak = text_.find(u'\n', end);
        end = lineBreak != text_.npos ? static_cast<uint32_t>(lineBreak + 1) : Length();
    }
}

void RichText::RemoveRichStyle(const RichStyle* style) {
    RemoveIf([&](const RangedRichStyle& range) { return GetStyle(range) == style; });
}

void RichText::RemoveRichStyleByTypeID(RichStyle::TypeID type) {
    RemoveIf([&](const RangedRichStyle& range) { return Matches(range, type); });
}

void RichText::RemoveRichStyleByCapability(uint32_t capability) {
    RemoveIf([&](const RangedRichStyle& range) { return Matches(range, capability); });
}

void RichText::DeleteRichStyles() {
    styles_.clear();
    knownTypes_.clear();
}

// Lookups. ----------------------------------------------------------------------------------------

const RangedRichStyle* RichText::GetRangedRichStyle(const RichStyle* style) const {
    const auto range = std::ranges::find(styles_, style, &GetStyle);
    return style != nullptr && range != styles_.end() ? &*range : nullptr;
}

template <typename Key>
void RichText::CollectStyles(uint32_t start, uint32_t end, Key key, RangedStyles& out) const {
    ForEach(key, [&](const RangedRichStyle& range) {
        if (Touches(range, start, end)) {
            out.push_back(&range);
        }
    });
}

void RichText::GetRangedRichStylesByTypeID(uint32_t start, uint32_t end, RichStyle::TypeID type,
                                           RangedStyles& out) const {
    CollectStyles(start, end, type, out);
}

void RichText::GetRangedRichStylesByCapability(uint32_t start, uint32_t end, uint32_t capability,
                                               RangedStyles& out) const {
    CollectStyles(start, end, capability, out);
}

template <typename Key>
void RichText::CollectTransitions(uint32_t start, uint32_t end, Key key,
                                  std::vector<uint32_t>& out) const {
    const auto first = static_cast<ptrdiff_t>(out.size());
    ForEach(key, [&](const RangedRichStyle& range) {
        for (const uint32_t edge : {range.start, range.end}) {
            if (start < edge && edge < end) {
                out.push_back(edge);
            }
        }
    });
    std::sort(out.begin() + first, out.end());
    out.erase(std::unique(out.begin() + first, out.end()), out.end());
    out.push_back(end);
}

void RichText::FindAllTransitionPointsByTypeID(uint32_t start, uint32_t end, RichStyle::TypeID type,
                                               std::vector<uint32_t>& out) const {
    // If no style of this type was applied, `out` does not even get `end`. As a result, GetSegments
    // returns no segments for a text without a TextFormRichStyle.
    if (knownTypes_.contains(type)) {
        CollectTransitions(start, end, type, out);
    }
}

void RichText::FindAllTransitionPointsByCapability(uint32_t start, uint32_t end,
                                                   uint32_t capability,
                                                   std::vector<uint32_t>& out) const {
    CollectTransitions(start, end, capability, out);
}

template <typename Key>
uint32_t RichText::FindNextTransition(uint32_t start, uint32_t end, Key key) const {
    uint32_t next = end;
    ForEach(key, [&](const RangedRichStyle& range) {
        if (range.end > start) {
            next = std::min(next, range.start > start ? range.start : range.end);
        }
    });
    return next;
}

uint32_t RichText::FindNextTransitionPointByTypeID(uint32_t start, uint32_t end,
                                                   RichStyle::TypeID type) const {
    return FindNextTransition(start, end, type);
}

uint32_t RichText::FindNextTransitionPointByCapability(uint32_t start, uint32_t end,
                                                       uint32_t capability) const {
    return FindNextTransition(start, end, capability);
}

}  // namespace KIVO::QOR
