#include "qor/editing/char_input_filter.h"

#include <unicode/utf16.h>

// The standard library compiles and matches an expression recursively. With this limit, it refuses
// an expression with too many states for the stack of a UI thread, which has 1 MB. A letter takes 1
// state, an alternative takes 4, and a set in brackets 1, however long it is.
#define _GLIBCXX_REGEX_STATE_LIMIT 5000
#include <algorithm>
#include <regex>
#include <vector>

#include "qor/text/rich/rich_text.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

namespace {

/// Checked in place of each half of a surrogate pair, so that no pair is split.
constexpr wchar_t REPLACEMENT_CHARACTER = L'\uFFFD';

/// Groups have a limit of their own: if they are nested, each takes more of the stack than a state.
constexpr int MAX_GROUPS = 500;

/// A type of its own, so that the linker does not mix this code with that of other expressions in
/// the program, which have another limit.
struct LimitedTraits : std::regex_traits<wchar_t> {};
using LimitedExpression = std::basic_regex<wchar_t, LimitedTraits>;

/// Returns the offset of a `|` outside groups and sets, close to the middle of the pattern. Returns
/// npos if there is none.
size_t FindMiddleBar(const std::wstring& pattern) {
    size_t bar = std::wstring::npos;
    int depth = 0;
    bool isInSet = false;
    for (size_t i = 0; i < pattern.size(); ++i) {
        const wchar_t character = pattern[i];
        if (character == L'\\') {
            ++i;
        } else if (isInSet || character == L'[') {
            isInSet = character != L']';  // the first `]` ends the set
        } else if (character == L'(') {
            ++depth;
        } else if (character == L')') {
            --depth;
        } else if (character == L'|' && depth == 0) {
            bar = i;
            if (i >= pattern.size() / 2) {
                break;
            }
        }
    }
    return bar;
}

}  // namespace

/// The expressions for a pattern. A UTF-16 unit is valid if one of them matches it.
struct CharInputFilter::Expressions : std::vector<LimitedExpression> {
    /// Adds an expression for the pattern. If the pattern is too large for one, first splits it
    /// between two of its alternatives. Throws std::regex_error if the pattern is invalid, or if
    /// one alternative alone is too large.
    void Add(const std::wstring& pattern) {
        try {
            if (std::ranges::count(pattern, L'(') > MAX_GROUPS) {
                throw std::regex_error(std::regex_constants::error_space);
            }
            emplace_back(pattern);
        } catch (const std::regex_error& error) {
            const size_t bar = FindMiddleBar(pattern);
            if (error.code() != std::regex_constants::error_space || bar == std::wstring::npos) {
                throw;
            }
            Add(pattern.substr(0, bar));
            Add(pattern.substr(bar + 1));
        }
    }
};

CharInputFilter::CharInputFilter() = default;

CharInputFilter::CharInputFilter(const std::u16string& pattern) {
    auto expressions = std::make_unique<Expressions>();
    try {
        expressions->Add(TextUtils::U16ToWstring(pattern));
        expressions_ = std::move(expressions);
    } catch (const std::regex_error&) {
        // Without expressions, no unit is valid.
    }
}

CharInputFilter::~CharInputFilter() = default;

bool CharInputFilter::IsValidChar(char16_t unit) const {
    const wchar_t character = U16_IS_SURROGATE(unit) ? REPLACEMENT_CHARACTER : unit;
    return expressions_ != nullptr &&
           std::ranges::any_of(*expressions_, [&](const LimitedExpression& expression) {
               return std::regex_match(&character, &character + 1, expression);
           });
}

bool CharInputFilter::AcceptUnit(char16_t unit) {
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
    std::erase_if(source, [this](char16_t unit) { return !AcceptUnit(unit); });
    return true;
}

bool CharInputFilter::Filter(RichText& source, const StringIndex& sourceRange, const RichText&,
                             const StringIndex&) {
    if (source.Length() == 0 || !IsRangeOf(source.GetText(), sourceRange)) {
        return false;
    }
    source.SubRichText(sourceRange.start, sourceRange.end);
    for (uint32_t index = 0; index < source.Length();) {
        if (AcceptUnit(source.GetText()[index])) {
            ++index;
        } else {
            source.Delete(index, index + 1);
        }
    }
    return true;
}

}  // namespace KIVO::QOR
