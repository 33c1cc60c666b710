#pragma once

#include <cstdint>
#include <string>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class RichText;

/// A range of UTF-16 units, without its end.
struct StringIndex {
    int32_t start = 0;
    int32_t end = 0;

    int32_t Length() const { return end - start; }
};

/// Restricts or transforms a text before it is shown. Whoever made a filter owns it.
class InputFilter {
public:
    using HandleType = InputFilter;

    virtual ~InputFilter() = default;
    const SelfReference<InputFilter>& GetSelfReference() const { return self_; }

    /// Makes `source` the filtered form of its range: what lies outside is dropped. That is meant
    /// to replace `destRange` of `dest`. False, with the source as it was, for refused arguments.
    virtual bool Filter(std::u16string& source, const StringIndex& sourceRange,
                        const std::u16string& dest, const StringIndex& destRange) = 0;
    /// The styles stay on their characters.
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
