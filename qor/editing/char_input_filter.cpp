#include "qor/editing/char_input_filter.h"

#include <unicode/utf16.h>

// The standard library compiles and matches an expression recursively. With this limit, it refuses
// an expression with too many states for the stack of a UI thread, which has 1 MB. A letter takes 1
// state, an alternative takes 4, and a set in brackets 1, however long it is.
#define _GLIBCXX_REGEX_STATE_LIMIT 5000
#include <algorithm>
#include <regex>

#include "qor/text/rich/rich_text.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

namespace {

constexpr wchar_t REPLACEMENT_CHARACTER = L'\uFFFD';

/// Nested groups have a limit of their own, since each takes more of the stack than a state.
constexpr int MAX_GROUPS = 500;

/// A type of its own, so that the linker does not mix this code with that of other expressions in
/// the program, which have another limit.
struct LimitedTraits : std::regex_traits<wchar_t> {};
using LimitedExpression = std::basic_regex<wchar_t, LimitedTraits>;

}  // namespace

struct CharInputFilter::Expression : LimitedExpression {
    using LimitedExpression::LimitedExpression;
};

CharInputFilter::CharInputFilter() = default;

CharInputFilter::CharInputFilter(const std::u16string& pattern) {
    if (std::ranges::count(pattern, u'(') > MAX_GROUPS) {
        return;
    }
    try {
        expression_ = std::make_unique<Expression>(TextUtils::U16ToWstring(pattern));
    } catch (const std::regex_error&) {
        // Without an expression, no unit is valid.
    }
}

CharInputFilter::~CharInputFilter() = default;

bool CharInputFilter::IsValidChar(char16_t unit) const {
    const wchar_t character = U16_IS_SURROGATE(unit) ? REPLACEMENT_CHARACTER : unit;
    return expression_ != nullptr && std::regex_match(&character, &character + 1, *expression_);
}

bool CharInputFilter::CheckUnit(char16_t unit) {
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
    std::erase_if(source, [this](char16_t unit) { return !CheckUnit(unit); });
    return true;
}

bool CharInputFilter::Filter(RichText& source, const StringIndex& sourceRange, const RichText&,
                             const StringIndex&) {
    if (source.Length() == 0 || !IsRangeOf(source.GetText(), sourceRange)) {
        return false;
    }
    source.SubRichText(sourceRange.start, sourceRange.end);
    for (uint32_t index = 0; index < source.Length();) {
        if (CheckUnit(source.GetText()[index])) {
            ++index;
        } else {
            source.Delete(index, index + 1);
        }
    }
    return true;
}

}  // namespace KIVO::QOR
