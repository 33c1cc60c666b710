// Functions for UIClock and UITickTimer.
#pragma once

#include <cstdint>
#include <ctime>
#include <string>

namespace KIVO::QOR {

/// Formats `time` with a strftime pattern. Returns an empty text if the result would have 100
/// characters or more.
std::wstring FormatTime(const std::u16string& pattern, const std::tm& time);

// If a result does not fit 64 bits, these functions return the largest or smallest number.
int64_t AddTimes(int64_t a, int64_t b);
int64_t SubtractTimes(int64_t a, int64_t b);
int64_t MillisecondsToMicroseconds(int64_t milliseconds);

}  // namespace KIVO::QOR
