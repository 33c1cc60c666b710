#include "qor/text/rich/rich_text.h"

#include <algorithm>

#include "base/logger.h"
#include "base/small_vector.h"

namespace KIVO::QOR {
namespace {

bool HasAll(uint32_t mask, uint32_t capability) {
    return (mask & capability) == capability;
}

bool Touches(const RangedRichStyle& range, uint32_t start, uint32_t end) {
    if (range.end < start || range.start > end) {
        return false;
    }
    return start == end || range.start == range.end || (range.end != start && range.start != end);
}

/// Makes a range follow the replacement of [start, end) by `inserted` units. False when nothing is
/// left of it.
bool ChangeRanged(RangedRichStyle& range, uint32_t start, uint32_t end, uint32_t inserted) {
    const uint32_t delta = inserted - (end - start);  // wraps, as the sums with it do
    const bool isEmpty = range.start == range.end;
    const bool isInsertion = start == end;

    const bool isBefore =
        range.end < start || (range.end == start && !isEmpty && !range.includeEnd);
    if (isBefore) {
        return true;
    }
    const bool takesInsertion = isInsertion && range.includeStart;
    if (range.start > end || (range.start == end && !isEmpty && !takesInsertion)) {
        range.start += delta;
        range.end += delta;
        return true;
    }
    const bool isExact = range.start == start && range.end == end;
    if (isExact ? inserted == 0 : range.start >= start && range.end <= end) {
        return false;
    }
    if (range.start <= start && range.end >= end) {
        range.end += delta;
    } else if (range.start >= start) {
        range.start = range.includeStart ? start : start + inserted;
        range.end += delta;
    } else if (range.end > start) {
        range.end = range.includeEnd ? start + inserted : start;
    }
    return true;
}

}  // namespace

RichText& RichText::operator=(const RichText& other) {
    if (this != &other) {
        DeleteAll();
        Append(other);
    }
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

// The records and their maps. ---------------------------------------------------------------------

void RichText::AddToMaps(uint32_t index) {
    const Record& record = records_[index];
    indexByStyle_[record.address] = index;
    orderByType_[record.type].push_back(index);
    orderByCapability_[record.capability].push_back(index);
}

template <typename Predicate>
void RichText::RemoveIf(Predicate predicate) {
    const size_t removed = std::erase_if(
        records_, [&](const Record& record) { return !record.range->style || predicate(record); });
    if (removed == 0) {
        return;
    }
    indexByStyle_.clear();
    orderByCapability_.clear();
    for (auto& [type, indices] : orderByType_) {
        indices.clear();  // the key tells that the type was applied once
    }
    for (uint32_t index = 0; index < records_.size(); ++index) {
        AddToMaps(index);
    }
}

template <typename Visit>
void RichText::ForEach(RichStyle::TypeID type, Visit visit) const {
    const auto found = orderByType_.find(type);
    if (found == orderByType_.end()) {
        return;
    }
    for (const uint32_t index : found->second) {
        if (const RangedRichStyle& range = *records_[index].range; range.style) {
            visit(index, range);
        }
    }
}

template <typename Visit>
void RichText::ForEach(uint32_t capability, Visit visit) const {
    for (const auto& [mask, indices] : orderByCapability_) {
        if (!HasAll(mask, capability)) {
            continue;
        }
        for (const uint32_t index : indices) {
            if (const RangedRichStyle& range = *records_[index].range; range.style) {
                visit(index, range);
            }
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
    RemoveIf(
        [&](const Record& record) { return !ChangeRanged(*record.range, start, end, inserted); });
    return true;
}

void RichText::Replace(uint32_t start, uint32_t end, std::u16string_view source,
                       uint32_t sourceStart, uint32_t sourceEnd) {
    ReplaceText(start, end, source, sourceStart, sourceEnd);
}

void RichText::Replace(uint32_t start, uint32_t end, const RichText& source, uint32_t sourceStart,
                       uint32_t sourceEnd) {
    if (&source == this) {
        Replace(start, end, RichText(source), sourceStart, sourceEnd);
        return;
    }
    if (!ReplaceText(start, end, source.text_, sourceStart, sourceEnd)) {
        return;
    }
    for (const Record& record : source.records_) {
        const RangedRichStyle& range = *record.range;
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
    Delete(end, Length());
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
    std::shared_ptr<RangedRichStyle> range = GetRangedRichStyle(style);
    if (range == nullptr) {
        range = std::make_shared<RangedRichStyle>();
        range->style = style;
        records_.push_back({range, style, style->GetRichStyleTypeID(), style->GetCapability()});
        AddToMaps(static_cast<uint32_t>(records_.size() - 1));
    }
    range->start = start;
    range->end = end;
    range->SetFlag(flag);
    return true;
}

void RichText::SnapToParagraphs(uint32_t& start, uint32_t& end) const {
    while (start > 0 && text_[start - 1] != u'\n') {
        --start;
    }
    while (end > 0 && end < Length() && text_[end - 1] != u'\n') {
        ++end;
    }
}

void RichText::RemoveRichStyle(const RichStyle* style) {
    RemoveIf([&](const Record& record) { return record.address == style; });
}

void RichText::RemoveRichStyleByTypeID(RichStyle::TypeID type) {
    RemoveIf([&](const Record& record) { return record.type == type; });
}

void RichText::RemoveRichStyleByCapability(uint32_t capability) {
    RemoveIf([&](const Record& record) { return HasAll(record.capability, capability); });
}

void RichText::DeleteRichStyles() {
    records_.clear();
    indexByStyle_.clear();
    orderByType_.clear();
    orderByCapability_.clear();
}

// Lookups. ----------------------------------------------------------------------------------------

std::shared_ptr<RangedRichStyle> RichText::GetRangedRichStyle(const RichStyle* style) const {
    const auto found = indexByStyle_.find(style);
    if (found == indexByStyle_.end()) {
        return nullptr;
    }
    // The record may be that of an earlier style at the same address.
    const std::shared_ptr<RangedRichStyle>& range = records_[found->second].range;
    return range->style ? range : nullptr;
}

template <typename Key>
void RichText::CollectStyles(uint32_t start, uint32_t end, Key key, RangedStyles& out) const {
    SmallVector<uint32_t, 16> found;
    ForEach(key, [&](uint32_t index, const RangedRichStyle& range) {
        if (Touches(range, start, end)) {
            found.push_back(index);
        }
    });
    std::sort(&found[0], &found[0] + found.size());
    for (const uint32_t index : found) {
        out.push_back(records_[index].range);
    }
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
    ForEach(key, [&](uint32_t, const RangedRichStyle& range) {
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
    if (orderByType_.contains(type)) {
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
    ForEach(key, [&](uint32_t, const RangedRichStyle& range) {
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
