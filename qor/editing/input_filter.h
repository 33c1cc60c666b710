#pragma once

#include <cstdint>
#include <string>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class RichText;

/// Despite its name, a range of UTF-16 units. The unit at `end` is not part of it. Only input
/// filters use it, and everything else uses TextRange.
struct StringIndex {
    int32_t start = 0;
    int32_t end = 0;

    int32_t Length() const { return end - start; }
};

/// Restricts or changes a text before it is shown. The texts that use a filter do not own it.
class InputFilter {
public:
    using HandleType = InputFilter;  // the host's handles point to this base class

    virtual ~InputFilter() = default;
    const SelfReference<InputFilter>& GetSelfReference() const { return self_; }

    /// Filters `sourceRange` of `source`, and removes the rest of `source`. The result is meant to
    /// replace `destRange` of `dest`, which stays as it is. Returns false, and changes nothing, if
    /// it refuses the arguments.
    virtual bool Filter(std::u16string& source, const StringIndex& sourceRange,
                        const std::u16string& dest, const StringIndex& destRange) = 0;
    /// Filters a rich text in the same way. The styles stay on their characters.
    virtual bool Filter(RichText& source, const StringIndex& sourceRange, const RichText& dest,
                        const StringIndex& destRange) = 0;

    static bool VerifyStringIndex(int start, int end, int length) {
        return start >= 0 && start <= end && end <= length;
    }

protected:
    static bool IsRangeOf(const std::u16string& text, const StringIndex& range) {
        return VerifyStringIndex(range.start, range.end, static_cast<int>(text.size()));
    }

private:
    SelfReference<InputFilter> self_{this};
};

}  // namespace KIVO::QOR
