#pragma once

#include <string>

namespace KIVO::QOR {

class RichText;

/// Writes points in time by ICU's date patterns, in the default time zone. Any thread.
///
/// Times are milliseconds since 1970 UTC. An empty locale stands for the default one, an empty
/// pattern for the locale's full date and time. A failure is logged; the result is then empty, or
/// the rich text unchanged.
class DateFormat {
public:
    static std::u16string Format(double time, const std::u16string& pattern,
                                 const std::string& locale);
    /// The rich text is the pattern. Each field is replaced in place, so that the styles of its
    /// letters end up on its text. A field that occurs twice gets the text of the first.
    static void Format(double time, RichText& text, const std::string& locale);

    /// Formats a date that is read by `fromPattern`, which also stands in for an empty
    /// `toPattern`.
    static std::u16string Format(const std::u16string& date, const std::u16string& toPattern,
                                 const std::u16string& fromPattern, const std::string& locale);
    static void Format(const std::u16string& date, RichText& text,
                       const std::u16string& fromPattern, const std::string& locale);
};

}  // namespace KIVO::QOR
