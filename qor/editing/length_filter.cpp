#include "qor/editing/length_filter.h"

#include <algorithm>

#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {

std::optional<StringIndex> LengthFilter::FindKept(const std::u16string& source,
                                                  const StringIndex& sourceRange,
                                                  const std::u16string& dest,
                                                  const StringIndex& destRange) const {
    if (!IsRangeOf(source, sourceRange) || !IsRangeOf(dest, destRange)) {
        return std::nullopt;
    }
    const int64_t room = int64_t{maxLength_} - (std::ssize(dest) - destRange.Length());
    if (room >= sourceRange.Length()) {
        return sourceRange;
    }
    int end = sourceRange.start + static_cast<int>(std::max<int64_t>(room, 0));
    if (end > sourceRange.start && IsHighSurrogate(source[end - 1])) {
        --end;
    }
    return StringIndex{sourceRange.start, end};
}

bool LengthFilter::Filter(std::u16string& source, const StringIndex& sourceRange,
                          const std::u16string& dest, const StringIndex& destRange) {
    const auto kept = FindKept(source, sourceRange, dest, destRange);
    if (kept) {
        source.erase(kept->end).erase(0, kept->start);
    }
    return kept.has_value();
}

bool LengthFilter::Filter(RichText& source, const StringIndex& sourceRange, const RichText& dest,
                          const StringIndex& destRange) {
    const auto kept = FindKept(source.GetText(), sourceRange, dest.GetText(), destRange);
    if (kept) {
        source.SubRichText(kept->start, kept->end);
    }
    return kept.has_value();
}

}  // namespace KIVO::QOR
