#include "qor/text/link/regex_utils.h"

#include <unicode/uregex.h>

#include "base/clock.h"
#include "base/logger.h"

namespace KIVO::QOR {
namespace {

// The time to find all matches in a text is 100 ms for each 100,000 UTF-16 units, rounded up.
constexpr int64_t UNITS_PER_ALLOWANCE = 100'000;
constexpr int64_t ALLOWANCE_NS = 100'000'000;

/// Logs an error if an ICU call has failed. Returns whether it has.
bool LogIfFailed(UErrorCode status, const char* function, const char* call) {
    if (U_FAILURE(status)) {
        LogError("LinkRecognizer::[%s]::%s:error[%d].", function, call, status);
    }
    return U_FAILURE(status);
}

/// Called by ICU during a search, which stops when this returns false. The type of the progress
/// differs between the two kinds of callbacks.
template <typename Progress>
UBool HasTimeLeft(const void* deadlineNs, Progress /*progress*/) {
    return SteadyClock::NowNs() < *static_cast<const int64_t*>(deadlineNs);
}

}  // namespace

RegexUtils::RegexUtils(const std::u16string& pattern) {
    UErrorCode status = U_ZERO_ERROR;
    regex_ = uregex_open(pattern.data(), static_cast<int32_t>(pattern.size()),
                         UREGEX_CASE_INSENSITIVE, nullptr, &status);
    LogIfFailed(status, "RegexUtils", "uregex_open");
}

RegexUtils::RegexUtils(const RegexUtils& compiled, const std::u16string& text) {
    if (compiled.regex_ == nullptr) {
        return;
    }
    UErrorCode status = U_ZERO_ERROR;
    regex_ = uregex_clone(compiled.regex_, &status);
    if (LogIfFailed(status, "RegexUtils", "uregex_clone")) {
        return;
    }
    SetDeadline(text.size());
    uregex_setText(regex_, text.data(), static_cast<int32_t>(text.size()), &status);
    LogIfFailed(status, "RegexUtils", "uregex_setText");
}

RegexUtils::~RegexUtils() {
    uregex_close(regex_);
}

void RegexUtils::SetDeadline(size_t textLength) {
    const int64_t allowances = (static_cast<int64_t>(textLength) - 1) / UNITS_PER_ALLOWANCE + 1;
    deadlineNs_ = SteadyClock::NowNs() + allowances * ALLOWANCE_NS;
    // ICU calls the match callback during a long attempt to match, and the progress callback
    // between many short ones.
    UErrorCode status = U_ZERO_ERROR;
    uregex_setMatchCallback(regex_, HasTimeLeft, &deadlineNs_, &status);
    uregex_setFindProgressCallback(regex_, HasTimeLeft, &deadlineNs_, &status);
}

bool RegexUtils::Find(int from) {
    if (regex_ == nullptr) {
        return false;
    }
    // If matches follow each other closely, ICU may call neither callback. So check the time here.
    // With the status of a failure, uregex_find does nothing.
    const bool hasTimeLeft = HasTimeLeft(&deadlineNs_, /*progress=*/0);
    UErrorCode status = hasTimeLeft ? U_ZERO_ERROR : U_REGEX_STOPPED_BY_CALLER;
    const bool found = uregex_find(regex_, from, &status) != 0;
    return !LogIfFailed(status, "Find", "uregex_find") && found;
}

bool RegexUtils::GetStartAndEnd(int& start, int& end) const {
    if (regex_ == nullptr) {
        return false;
    }
    UErrorCode status = U_ZERO_ERROR;
    start = uregex_start(regex_, /*groupNum=*/0, &status);
    if (LogIfFailed(status, "GetStartAndEnd", "uregex_start")) {
        return false;
    }
    end = uregex_end(regex_, /*groupNum=*/0, &status);
    return !LogIfFailed(status, "GetStartAndEnd", "uregex_end");
}

}  // namespace KIVO::QOR
