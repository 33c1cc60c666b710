#pragma once

#include <string>
#include <string_view>

namespace KIVO::QOR {

/// Rewrites a date format between the pattern letters of applications ("yyyy", "HH:mm") and the
/// conversion specifiers of strftime. Mind that years become "%G" and "%g": the year that a day's
/// week belongs to, which differs from the calendar's for some days around New Year.
class DateFormatMapper {
public:
    struct Entry {
        std::u16string_view pattern;
        std::u16string_view specifier;
    };
    /// Where a specifier stands twice, the later entry gives its pattern.
    static const Entry DICTIONARY[24];

    /// To patterns, or to specifiers when `toPattern` is false. At each place the longest entry
    /// counts; what is in no entry stays as it is.
    static std::u16string Convert(std::u16string const& format, bool toPattern);
};

}  // namespace KIVO::QOR
