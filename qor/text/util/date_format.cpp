#include "qor/text/util/date_format.h"

#include <unicode/udat.h>
#include <unicode/uloc.h>

#include <algorithm>
#include <optional>
#include <string_view>

#include "base/logger.h"
#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {
namespace {

constexpr char16_t QUOTE = u'\'';

std::optional<UDateFormatField> GetField(char16_t letter) {
    constexpr std::u16string_view IN_ORDER_OF_FIELDS = u"GyMdkHmsSEDFwWahKzYeugAZvcLQqVUOXx";
    if (letter == u'b') {
        return UDAT_AM_PM_MIDNIGHT_NOON_FIELD;
    }
    const size_t field = IN_ORDER_OF_FIELDS.find(letter);
    if (field == std::u16string_view::npos) {
        return std::nullopt;
    }
    return static_cast<UDateFormatField>(field);
}

void LogFailure(const char* function, const char* call, UErrorCode status) {
    LogError("DateFormat::[%s]::%s:error[%d].", function, call, status);
}

/// Resolves the quotes of the literal that begins at `index`, and answers its length.
uint32_t AppendQuotation(RichText& text, uint32_t index) {
    const auto isQuoteAt = [&](uint32_t at) {
        return at < text.Length() && text.GetText()[at] == QUOTE;
    };
    text.Delete(index, index + 1);
    if (isQuoteAt(index)) {
        return 1;
    }
    uint32_t at = index;
    for (; at < text.Length(); ++at) {
        if (!isQuoteAt(at)) {
            continue;
        }
        text.Delete(at, at + 1);
        if (!isQuoteAt(at)) {
            break;
        }
    }
    return at - index;
}

/// An open formatter of ICU.
class Formatter {
public:
    explicit Formatter(const std::string& locale) {
        UErrorCode status = U_ZERO_ERROR;
        format_.adoptInstead(udat_open(UDAT_FULL, UDAT_FULL,
                                       locale.empty() ? uloc_getDefault() : locale.c_str(), nullptr,
                                       0, nullptr, 0, &status));
        if (U_FAILURE(status)) {
            LogFailure("Format", "udat_open", status);
            format_.adoptInstead(nullptr);
        }
    }

    bool IsOpen() const { return format_.isValid() != 0; }

    std::optional<UDate> ParseDate(const std::u16string& date, const std::u16string& pattern) {
        Apply(pattern);
        UErrorCode status = U_ZERO_ERROR;
        const UDate time = udat_parse(format_.getAlias(), date.c_str(), -1, nullptr, &status);
        if (U_FAILURE(status)) {
            LogFailure("ParseDate", "udat_parse", status);
            return std::nullopt;
        }
        return time;
    }

    std::u16string FormatDate(UDate time, const std::u16string& pattern) {
        Apply(pattern);
        return Write(time, nullptr, "FormatDate").value_or(u"");
    }

    void FormatDate(UDate time, RichText& text) {
        Apply(text.GetText());
        for (uint32_t at = 0; at < text.Length();) {
            const char16_t letter = text.GetText()[at];
            if (letter == QUOTE) {
                at += AppendQuotation(text, at);
                continue;
            }
            const auto runEnd = static_cast<uint32_t>(
                std::min<size_t>(text.GetText().find_first_not_of(letter, at), text.Length()));
            const std::optional<std::u16string> field = GetDateReplacement(time, letter);
            if (!field) {
                return;
            }
            if (field->empty()) {
                at = runEnd;
                continue;
            }
            text.Replace(at, runEnd, *field);
            at += static_cast<uint32_t>(field->size());
        }
    }

private:
    /// An empty pattern leaves the one there is.
    void Apply(const std::u16string& pattern) {
        if (!pattern.empty()) {
            udat_applyPattern(format_.getAlias(), /*localized=*/true, pattern.c_str(), -1);
        }
    }

    /// The text of the letter's field; empty for one that has none, nothing on failure.
    std::optional<std::u16string> GetDateReplacement(UDate time, char16_t letter) const {
        const std::optional<UDateFormatField> field = GetField(letter);
        if (!field) {
            return u"";
        }
        UFieldPosition place = {*field, 0, 0};
        const std::optional<std::u16string> whole = Write(time, &place, "GetDateReplacement");
        if (!whole) {
            return std::nullopt;
        }
        return whole->substr(place.beginIndex, place.endIndex - place.beginIndex);
    }

    /// A result without any text counts as a failure.
    std::optional<std::u16string> Write(UDate time, UFieldPosition* place,
                                        const char* function) const {
        UErrorCode status = U_ZERO_ERROR;
        const int32_t length = udat_format(format_.getAlias(), time, nullptr, 0, place, &status);
        if (status == U_BUFFER_OVERFLOW_ERROR) {
            std::u16string result(length, 0);
            status = U_ZERO_ERROR;
            udat_format(format_.getAlias(), time, result.data(), length, place, &status);
            if (U_SUCCESS(status)) {
                return result;
            }
        }
        LogFailure(function, "udat_format", status);
        return std::nullopt;
    }

    icu::LocalUDateFormatPointer format_;
};

}  // namespace

std::u16string DateFormat::Format(double time, const std::u16string& pattern,
                                  const std::string& locale) {
    Formatter formatter(locale);
    return formatter.IsOpen() ? formatter.FormatDate(time, pattern) : u"";
}

void DateFormat::Format(double time, RichText& text, const std::string& locale) {
    if (Formatter formatter(locale); formatter.IsOpen()) {
        formatter.FormatDate(time, text);
    }
}

std::u16string DateFormat::Format(const std::u16string& date, const std::u16string& toPattern,
                                  const std::u16string& fromPattern, const std::string& locale) {
    Formatter formatter(locale);
    const auto time = formatter.IsOpen() ? formatter.ParseDate(date, fromPattern) : std::nullopt;
    return time ? formatter.FormatDate(*time, toPattern) : u"";
}

void DateFormat::Format(const std::u16string& date, RichText& text,
                        const std::u16string& fromPattern, const std::string& locale) {
    Formatter formatter(locale);
    const auto time = formatter.IsOpen() ? formatter.ParseDate(date, fromPattern) : std::nullopt;
    if (time) {
        formatter.FormatDate(*time, text);
    }
}

}  // namespace KIVO::QOR
