/*
 * Cuts inserted text to the room that a length limit leaves in the destination. Both filters get
 * the part to keep from one shared calculation and then trim their source in place; with an
 * invalid range they return false and leave it alone.
 */
#include "qor/editing/length_filter.h"

#include <algorithm>

#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {

std::u16string_view LengthFilter::Head(std::u16string_view text, size_t count) {
    if (count > 0 && count <= text.size() && IsHighSurrogate(text[count - 1])) {
        --count;
    }
    return text.substr(0, count);
}

std::optional<StringIndex> LengthFilter::FindKept(const std::u16string& source,
                                                  const StringIndex& sourceRange,
                                                  const std::u16string& dest,
                                                  const StringIndex& destRange) const {
    if (!IsRangeOf(source, sourceRange) || !IsRangeOf(dest, destRange)) {
        return std::nullopt;
    }
    // Units in `destRange` are about to be replaced, so they don't count. With a limit of 10, 9
    // units and 2 of them replaced, room is 10 - (9 - 2) = 3. It is negative if the destination is
    // already too long, hence the clamp below.
    const int64_t room = int64_t{maxLength_} - (std::ssize(dest) - destRange.Length());
    const std::u16string_view kept =
        Head(std::u16string_view(source).substr(sourceRange.start, sourceRange.Length()),
             std::max<int64_t>(room, 0));
    return StringIndex{sourceRange.start, sourceRange.start + static_cast<int>(kept.size())};
}

bool LengthFilter::Filter(std::u16string& source, const StringIndex& sourceRange,
                          const std::u16string& dest, const StringIndex& destRange) {
    const auto kept = FindKept(source, sourceRange, dest, destRange);
    if (kept) {
        // The tail goes first, because erasing the front would shift `kept->end`.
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
