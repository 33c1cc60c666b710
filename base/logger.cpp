/*
 * The log functions turn their arguments into a va_list and pass it to Write, which drops the line
 * or prints it to standard output. The level threshold and the switch for LogFalseError are
 * atomic, so one thread may change them while others log.
 */
#include "base/logger.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>

namespace KIVO::QOR {
namespace {

std::atomic<int> g_globalLevel{Logger::INFO};
std::atomic<bool> g_dropsFalseErrors{false};

// The names are indexed by the enum's values, so both must keep the same order. A level outside
// the enum, such as 5, gives an empty name instead of a read past the array.
const char* LevelName(int level) {
    static constexpr const char* NAMES[] = {"INFO", "DEBUG", "WARN", "ERROR", "FATAL"};
    return level >= Logger::INFO && level <= Logger::FATAL ? NAMES[level] : "";
}

void Write(Logger::Level level, const char* tag, const char* format, va_list arguments) {
    if (g_globalLevel > level) {
        return;
    }
    // A line takes several stdio calls. Holding the stream's lock across them keeps output of
    // other threads from landing in between.
    flockfile(stdout);
    // The last two fields are always the same. Programs that read the log rely on them.
    std::printf("[%s][%s](%s)(%d)", LevelName(level), tag, "Output", 60);
    std::vprintf(format, arguments);
    std::putchar('\n');
    std::fflush(stdout);
    funlockfile(stdout);
}

}  // namespace

void Logger::Output(Level level, const char* format, ...) const {
    va_list arguments;
    va_start(arguments, format);
    Write(level, tag_.c_str(), format, arguments);
    va_end(arguments);
}

void SetGlobalLogLevel(Logger::Level level) {
    g_globalLevel = level;
}

// A macro, because va_start works only inside the variadic function itself.
#define QOR_DEFINE_LOG(name, level)             \
    void name(const char* format, ...) {        \
        va_list arguments;                      \
        va_start(arguments, format);            \
        Write(level, "QOR", format, arguments); \
        va_end(arguments);                      \
    }

QOR_DEFINE_LOG(LogInfo, Logger::INFO)
QOR_DEFINE_LOG(LogDebug, Logger::DEBUG)
QOR_DEFINE_LOG(LogWarn, Logger::WARN)
QOR_DEFINE_LOG(LogError, Logger::ERROR)

void LogFalseError(const char* format, ...) {
    // Checked before Write, so these lines can be dropped while lines of LogError still pass.
    if (g_dropsFalseErrors) {
        return;
    }
    va_list arguments;
    va_start(arguments, format);
    Write(Logger::ERROR, "QOR", format, arguments);
    va_end(arguments);
}

void DropFalseErrors() {
    g_dropsFalseErrors = true;
}

}  // namespace KIVO::QOR
