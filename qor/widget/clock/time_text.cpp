/*
 * Turns broken-down times into text and does 64-bit arithmetic that stops at the ends of the range
 * instead of wrapping around.
 */
#include "qor/widget/clock/time_text.h"

#include <cwchar>
#include <iterator>

#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {
namespace {

int64_t Limit(bool negative) {
    return negative ? INT64_MIN : INT64_MAX;
}

}  // namespace

std::wstring FormatTime(const std::u16string& pattern, const std::tm& time) {
    wchar_t text[100];
    const std::wstring wide = TextUtils::U16ToWstring(pattern);
    return std::wstring(text, std::wcsftime(text, std::size(text), wide.c_str(), &time));
}

// A sum only overflows if both operands have the same sign, so the sign of `a` tells which end was
// passed.
int64_t AddTimes(int64_t a, int64_t b) {
    int64_t sum;
    return __builtin_add_overflow(a, b, &sum) ? Limit(a < 0) : sum;
}

// This also holds for `a` = 0, where subtracting INT64_MIN gives INT64_MAX.
int64_t SubtractTimes(int64_t a, int64_t b) {
    int64_t difference;
    return __builtin_sub_overflow(a, b, &difference) ? Limit(a < 0) : difference;
}

int64_t MillisecondsToMicroseconds(int64_t milliseconds) {
    int64_t product;
    return __builtin_mul_overflow(milliseconds, 1000, &product) ? Limit(milliseconds < 0) : product;
}

}  // namespace KIVO::QOR
