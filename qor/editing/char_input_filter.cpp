#include "qor/editing/char_input_filter.h"

#include <unicode/utf16.h>

#include <regex>

#include "qor/text/rich/rich_text.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

namespace {

constexpr wchar_t REPLACEMENT_CHARACTER = L'\uFFFD';

}  // namespace

struct CharInputFilter::Expression : std::wregex {
    using std::wregex::wregex;
};

CharInputFilter::CharInputFilter() = default;

CharInputFilter::CharInputFilter(const std::u16string& pattern) {
    try {
        expression_ = std::make_unique<Expression>(TextUtils::U16ToWstring(pattern));
    } catch (const std::regex_error&) {
        // Without an expression nothing is valid.
    }
}

CharInputFilter::~CharInputFilter() = default;

bool CharInputFilter::IsValidChar(char16_t unit) const {
    const wchar_t character = U16_IS_SURROGATE(unit) ? REPLACEMENT_CHARACTER : unit;
    return expression_ != nullptr && std::regex_match(&character, &character + 1, *expression_);
}

bool CharInputFilter::Keeps(char16_t unit) {
    const bool valid = IsValidChar(unit);
    if (!valid) {
        HandleInvalidChar(unit);
    }
    return valid;
}

bool CharInputFilter::Filter(std::u16string& source, const StringIndex& sourceRange,
                             const std::u16string&, const StringIndex&) {
    if (source.empty() || !IsRangeOf(source, sourceRange)) {
        return false;
    }
    source = source.substr(sourceRange.start, sourceRange.Length());
    std::erase_if(source, [this](char16_t unit) { return !Keeps(unit); });
    return true;
}

bool CharInputFilter::Filter(RichText& source, const StringIndex& sourceRange, const RichText&,
                             const StringIndex&) {
    if (source.Length() == 0 || !IsRangeOf(source.GetText(), sourceRange)) {
        return false;
    }
    source.SubRichText(sourceRange.start, sourceRange.end);
    for (uint32_t kept = 0; kept < source.Length();) {
        if (Keeps(source.GetText()[kept])) {
            ++kept;
        } else {
            source.Delete(kept, kept + 1);
        }
    }
    return true;
}

}  // namespace KIVO::QOR
