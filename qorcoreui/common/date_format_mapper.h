#pragma once

#include <string>
#include <string_view>

namespace KIVO::QOR {

/// Converts date formats between the patterns of applications ("yyyy", "HH:mm") and the specifiers
/// of strftime ("%G", "%R"). Note that "yyyy" and "yy" become "%G" and "%g". These stand for the
/// year to which the week of a day belongs. On some days around New Year, that is not the calendar
/// year.
class DateFormatMapper {
public:
    struct Entry {
        std::u16string_view pattern;
        std::u16string_view specifier;
    };
    /// If two entries have the same specifier, Convert turns it into the pattern of the later one.
    static const Entry DICTIONARY[24];

    /// Converts specifiers to patterns if `toPattern` is true, or else patterns to specifiers.
    /// Where several entries match, the longest is used. Text that matches no entry stays as it is.
    static std::u16string Convert(std::u16string const& format, bool toPattern);
};

}  // namespace KIVO::QOR
