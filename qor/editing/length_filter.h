#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "qor/editing/input_filter.h"

namespace KIVO::QOR {

/// Cuts the source so that the destination, with the source in it, has at most so many UTF-16
/// units. A surrogate pair is left out whole.
class LengthFilter : public InputFilter {
public:
    explicit LengthFilter(uint32_t maxLength) : maxLength_(maxLength) {}

    bool Filter(std::u16string& source, const StringIndex& sourceRange, const std::u16string& dest,
                const StringIndex& destRange) override;
    bool Filter(RichText& source, const StringIndex& sourceRange, const RichText& dest,
                const StringIndex& destRange) override;

    uint32_t GetMaxLength() const { return maxLength_; }
    static bool IsHighSurrogate(char16_t unit) { return (unit & 0xFC00) == 0xD800; }
    /// At most so many units from the start, and never half of a surrogate pair.
    static std::u16string_view Head(std::u16string_view text, size_t count);

private:
    /// What stays of the source; nothing for a bad range.
    std::optional<StringIndex> FindKept(const std::u16string& source,
                                        const StringIndex& sourceRange, const std::u16string& dest,
                                        const StringIndex& destRange) const;

    uint32_t maxLength_;
};

}  // namespace KIVO::QOR
