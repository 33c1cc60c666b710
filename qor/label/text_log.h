#pragma once

#include "base/logger.h"
#include "qor/text/util/text_utils.h"

// These macros write the log lines of text components.

/// The first conversion in `format` is a %s for the name of the calling function.
#define TEXT_LOG(level, format, ...) \
    KIVO::QOR::Logger("QOR_TEXT")    \
        .Output(KIVO::QOR::Logger::level, format, __func__ __VA_OPT__(, ) __VA_ARGS__)

// The formats of these macros are literals without that %s: the lines begin with the name.

#define TEXT_WARN(...) TEXT_LOG(WARN, "%s " __VA_ARGS__)
#define TEXT_ERROR(...) TEXT_LOG(ERROR, "%s " __VA_ARGS__)

/// Does nothing while IS_DEBUG_LOG_ON is false: not even the arguments are evaluated.
#define TEXT_TRACE(...)                                        \
    do {                                                       \
        if constexpr (KIVO::QOR::TextUtils::IS_DEBUG_LOG_ON) { \
            TEXT_LOG(DEBUG, "%s " __VA_ARGS__);                \
        }                                                      \
    } while (false)
