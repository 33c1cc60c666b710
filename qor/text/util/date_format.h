#pragma once

#include <string>

namespace KIVO::QOR {

class RichText;

/// Formats points in time with ICU's date patterns, in the default time zone. Can be used on any
/// thread.
///
/// Times are milliseconds since 1970 UTC. An empty locale means the default one. An empty pattern
/// means the locale's full date and time. On failure, the functions log an error, and return an
/// empty text or leave the rich text unchanged.
class DateFormat {
public:
    static std::u16string Format(double time, const std::u16string& pattern,
                                 const std::string& locale);
    /// Takes the characters of `text` as the pattern, and replaces each field by its value. The
    /// value has the styles of the letters that stood for the field. If a field occurs twice, both
    /// places get the value of the first: "MMMM M" gives "January January".
    static void Format(double time, RichText& text, const std::string& locale);

    // These functions read `date` with `fromPattern`. They format it with `toPattern`, or with the
    // characters of `text` as above. An empty `toPattern` means `fromPattern`.

    static std::u16string Format(const std::u16string& date, const std::u16string& toPattern,
                                 const std::u16string& fromPattern, const std::string& locale);
    static void Format(const std::u16string& date, RichText& text,
                       const std::u16string& fromPattern, const std::string& locale);
};

}  // namespace KIVO::QOR
