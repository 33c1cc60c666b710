/*
 * Cuts a new text down to the given range and converts that part to upper case for the stored
 * locale. Both overloads change the source in place, or return false and leave it alone if the
 * range does not fit.
 */
#include "qor/editing/upper_case_filter.h"

#include "qor/text/rich/rich_text.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

UpperCaseFilter::UpperCaseFilter(const std::u16string& locale)
    : locale_(TextUtils::U16ToString(locale, TextUtils::U16_CONVERSION_ERROR)) {}

bool UpperCaseFilter::Filter(std::u16string& source, const StringIndex& sourceRange,
                             const std::u16string&, const StringIndex&) {
    if (!IsRangeOf(source, sourceRange)) {
        return false;
    }
    // With start 1 and length 2, abcd becomes BC.
    source = TextUtils::UpperCase(source.substr(sourceRange.start, sourceRange.Length()), locale_);
    return true;
}

bool UpperCaseFilter::Filter(RichText& source, const StringIndex& sourceRange, const RichText&,
                             const StringIndex&) {
    if (!IsRangeOf(source.GetText(), sourceRange)) {
        return false;
    }
    // Cutting comes first: the conversion can change the length, and the range would no longer
    // fit.
    source.SubRichText(sourceRange.start, sourceRange.end);
    TextUtils::UpperCase(source, locale_);
    return true;
}

}  // namespace KIVO::QOR
