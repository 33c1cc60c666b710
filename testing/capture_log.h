#pragma once

#include <string>

#include "base/logger.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {

/// Returns what is logged during the call, on all levels. Afterwards the level is that of
/// EngineFixture.
template <typename Call>
std::string CaptureLog(const Call& call) {
    testing::internal::CaptureStdout();
    SetGlobalLogLevel(Logger::INFO);
    call();
    SetGlobalLogLevel(Logger::WARN);
    return testing::internal::GetCapturedStdout();
}

}  // namespace KIVO::QOR
