// What clock and tick timer share.
#pragma once

#include <cstdint>
#include <ctime>
#include <string>

namespace KIVO::QOR {

/// By a pattern of strftime. Empty when the text would have 100 characters or more.
std::wstring FormatTime(const std::u16string& pattern, const std::tm& time);

// The results stop at the limits of 64 bits.
int64_t AddTimes(int64_t a, int64_t b);
int64_t SubtractTimes(int64_t a, int64_t b);
int64_t MillisecondsToMicroseconds(int64_t milliseconds);

}  // namespace KIVO::QOR
