#pragma once

#include "base/logger.h"
#include "qor/text/util/text_utils.h"

// The log lines of text components. Each format begins with a %s, which is given the name of the
// calling function.

#define TEXT_LOG(level, format, ...) \
    KIVO::QOR::Logger("QOR_TEXT")    \
        .Output(KIVO::QOR::Logger::level, format, __func__ __VA_OPT__(, ) __VA_ARGS__)

#define TEXT_WARN(...) TEXT_LOG(WARN, __VA_ARGS__)
#define TEXT_ERROR(...) TEXT_LOG(ERROR, __VA_ARGS__)

/// Costs nothing, not even its arguments, while the switch is off.
#define TEXT_TRACE(...)                                        \
    do {                                                       \
        if constexpr (KIVO::QOR::TextUtils::IS_DEBUG_LOG_ON) { \
            TEXT_LOG(DEBUG, __VA_ARGS__);                      \
        }                                                      \
    } while (false)
