#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "qor/editing/input_filter.h"

namespace KIVO::QOR {

/// Shortens the source so that the destination will have at most `maxLength` UTF-16 units. Drops a
/// surrogate pair that does not fit completely.
class LengthFilter : public InputFilter {
public:
    explicit LengthFilter(uint32_t maxLength) : maxLength_(maxLength) {}

    bool Filter(std::u16string& source, const StringIndex& sourceRange, const std::u16string& dest,
                const StringIndex& destRange) override;
    bool Filter(RichText& source, const StringIndex& sourceRange, const RichText& dest,
                const StringIndex& destRange) override;

    uint32_t GetMaxLength() const { return maxLength_; }
    static bool IsHighSurrogate(char16_t unit) { return (unit & 0xFC00) == 0xD800; }
    /// Returns the first `count` units, or one less if a surrogate pair would be split.
    static std::u16string_view Head(std::u16string_view text, size_t count);

private:
    /// Returns the part of the source that fits, or nullopt if one of the ranges is invalid.
    std::optional<StringIndex> FindKept(const std::u16string& source,
                                        const StringIndex& sourceRange, const std::u16string& dest,
                                        const StringIndex& destRange) const;

    uint32_t maxLength_;
};

}  // namespace KIVO::QOR
