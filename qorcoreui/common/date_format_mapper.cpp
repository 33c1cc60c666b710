#include "qorcoreui/common/date_format_mapper.h"

#include <algorithm>

namespace KIVO::QOR {

const DateFormatMapper::Entry DateFormatMapper::DICTIONARY[24] = {
    {u"EEE", u"%a"},
    {u"EEEE", u"%A"},
    {u"MMM", u"%b"},
    {u"MMMM", u"%B"},
    {u"EEE MMM d HH:mm:ss yyyy", u"%c"},
    {u"dd", u"%d"},
    {u"yyyy - MM - dd", u"%F"},
    // %g and %G are the year of the week. Around New Year, the calendar year may be another.
    {u"yy", u"%g"},
    {u"yyyy", u"%G"},
    {u"HH", u"%H"},
    {u"hh", u"%I"},
    {u"DDD", u"%j"},
    {u"MM", u"%m"},
    {u"mm", u"%M"},
    {u"a", u"%p"},
    {u"hh:mm:ss a", u"%r"},
    {u"HH:mm", u"%R"},
    {u"SS", u"%S"},
    {u"ss", u"%S"},
    {u"HH:mm:ss", u"%T"},
    {u"ww", u"%V"},
    {u"MM/dd/yy", u"%x"},
    {u"z", u"%z"},
    {u"%", u"%%"},
};

std::u16string DateFormatMapper::Convert(std::u16string const& format, bool toPattern) {
    std::u16string result;
    std::u16string_view rest = format;
    while (!rest.empty()) {
        std::u16string_view replacement = rest.substr(0, 1);
        size_t matchLength = 0;
        for (const Entry& entry : DICTIONARY) {
            const std::u16string_view key = toPattern ? entry.specifier : entry.pattern;
            // `>=`, so that of two entries with the same key the later one wins.
            if (key.size() >= matchLength && rest.starts_with(key)) {
                matchLength = key.size();
                replacement = toPattern ? entry.pattern : entry.specifier;
            }
        }
        result += replacement;
        rest.remove_prefix(std::max<size_t>(matchLength, 1));
    }
    return result;
}

}  // namespace KIVO::QOR
