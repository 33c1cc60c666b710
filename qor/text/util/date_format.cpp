#include "qor/text/util/date_format.h"

#include <unicode/locid.h>
#include <unicode/udat.h>
#include <unicode/uloc.h>

#include <algorithm>
#include <map>
#include <optional>
#include <string_view>

#include "base/logger.h"
#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {
namespace {

constexpr char16_t QUOTE = u'\'';

/// The text of each field in a formatted date, by ICU's number of the field. If a field occurs
/// twice, the first text counts.
using Fields = std::map<int32_t, std::u16string>;

/// Returns ICU's number of the field that the letter stands for, or -1 if there is none. ICU also
/// has fields for the letters B and r, but these stay as they are in a rich text.
int32_t GetField(char16_t letter) {
    // The index of each letter is the number of its field.
    constexpr std::u16string_view LETTERS = u"GyMdkHmsSEDFwWahKzYeugAZvcLQqVUOXx";
    if (letter == u'b') {
        return UDAT_AM_PM_MIDNIGHT_NOON_FIELD;
    }
    return static_cast<int32_t>(LETTERS.find(letter));  // npos becomes -1
}

void LogFailure(const char* function, const char* call, UErrorCode status) {
    LogError("DateFormat::[%s]::%s:error[%d].", function, call, status);
}

/// Despite its name, removes the quotes around the text that begins at `index`. Returns the length
/// of that text. Two quotes in a row stand for one, which stays.
uint32_t AppendQuotation(RichText& text, uint32_t index) {
    const auto isQuoteAt = [&](uint32_t at) {
        return at < text.Length() && text.GetText()[at] == QUOTE;
    };
    text.Delete(index, index + 1);
    if (isQuoteAt(index)) {
        return 1;
    }
    uint32_t end = index;
    for (; end < text.Length(); ++end) {
        if (isQuoteAt(end)) {
            text.Delete(end, end + 1);
            if (!isQuoteAt(end)) {
                break;  // that was the closing quote
            }
        }
    }
    return end - index;
}

/// Replaces the run of equal letters at `index` by the text of its field, or leaves it if there is
/// none. Returns the length of the text that is there now.
uint32_t ReplaceRun(RichText& text, uint32_t index, const Fields& fields) {
    const char16_t letter = text.GetText()[index];
    const auto end = static_cast<uint32_t>(
        std::min<size_t>(text.GetText().find_first_not_of(letter, index), text.Length()));
    const auto field = fields.find(GetField(letter));
    if (field == fields.end() || field->second.empty()) {
        return end - index;
    }
    text.Replace(index, end, field->second);
    return static_cast<uint32_t>(field->second.size());
}

/// Holds a date formatter of ICU.
class Formatter {
public:
    explicit Formatter(const std::string& locale) {
        const char* name = locale.empty() ? uloc_getDefault() : locale.c_str();
        UErrorCode status = U_ZERO_ERROR;
        if (icu::Locale(name).isBogus()) {  // udat_open crashes on a malformed name
            status = U_ILLEGAL_ARGUMENT_ERROR;
        } else {
            format_.adoptInstead(udat_open(UDAT_FULL, UDAT_FULL, name, /*tzID=*/nullptr,
                                           /*tzIDLength=*/0, /*pattern=*/nullptr,
                                           /*patternLength=*/0, &status));
        }
        if (U_FAILURE(status)) {
            LogFailure("Format", "udat_open", status);
            format_.adoptInstead(nullptr);
        }
    }

    bool IsOpen() const { return format_.isValid() != 0; }

    std::optional<UDate> ParseDate(const std::u16string& date, const std::u16string& pattern) {
        Apply(pattern);
        UErrorCode status = U_ZERO_ERROR;
        const UDate time = udat_parse(format_.getAlias(), date.c_str(), /*textLength=*/-1,
                                      /*parsePos=*/nullptr, &status);
        if (U_FAILURE(status)) {
            LogFailure("ParseDate", "udat_parse", status);
            return std::nullopt;
        }
        return time;
    }

    std::u16string FormatDate(UDate time, const std::u16string& pattern) {
        Apply(pattern);
        return Write(time, /*positions=*/nullptr, "FormatDate").value_or(u"");
    }

    void FormatDate(UDate time, RichText& text) {
        Apply(text.GetText());
        // Do not insert the formatted date as a whole: each value has to take the styles of its
        // letters.
        const std::optional<Fields> fields = WriteFields(time);
        if (!fields) {
            return;
        }
        for (uint32_t at = 0; at < text.Length();) {
            at += text.GetText()[at] == QUOTE ? AppendQuotation(text, at)
                                              : ReplaceRun(text, at, *fields);
        }
    }

private:
    /// Sets the pattern. Keeps the present one if `pattern` is empty.
    void Apply(const std::u16string& pattern) {
        if (!pattern.empty()) {
            udat_applyPattern(format_.getAlias(), /*localized=*/true, pattern.c_str(),
                              /*patternLength=*/-1);
        }
    }

    std::optional<Fields> WriteFields(UDate time) const {
        UErrorCode status = U_ZERO_ERROR;
        const icu::LocalUFieldPositionIteratorPointer positions(ufieldpositer_open(&status));
        // No function has the name in this log message. It stays, because tools may search for it.
        const auto formatted = Write(time, positions.getAlias(), "GetDateReplacement");
        if (!formatted || U_FAILURE(status)) {
            return std::nullopt;
        }
        Fields fields;
        int32_t field = 0;
        int32_t start = 0;
        int32_t end = 0;
        while ((field = ufieldpositer_next(positions.getAlias(), &start, &end)) >= 0) {
            fields.try_emplace(field, formatted->substr(start, end - start));
        }
        return fields;
    }

    /// Formats `time` with the present pattern. An empty result counts as a failure. `positions`
    /// receives the positions of the fields, if it is not null. A failure is logged as one of
    /// `function`.
    std::optional<std::u16string> Write(UDate time, UFieldPositionIterator* positions,
                                        const char* function) const {
        UErrorCode status = U_ZERO_ERROR;
        // Without a buffer, the first call only returns the length of the result. It reports an
        // overflow, unless the result is empty.
        const int32_t length = udat_format(format_.getAlias(), time, /*result=*/nullptr,
                                           /*resultLength=*/0, /*position=*/nullptr, &status);
        if (status == U_BUFFER_OVERFLOW_ERROR) {
            std::u16string result(length, 0);
            status = U_ZERO_ERROR;
            udat_formatForFields(format_.getAlias(), time, result.data(), length, positions,
                                 &status);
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
