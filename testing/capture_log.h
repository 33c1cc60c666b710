#pragma once

#include <string>

#include "gtest/gtest.h"

namespace KIVO::QOR {

/// Returns what is logged during the call.
template <typename Call>
std::string CaptureLog(const Call& call) {
    testing::internal::CaptureStdout();
    call();
    return testing::internal::GetCapturedStdout();
}

}  // namespace KIVO::QOR
