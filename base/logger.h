#pragma once

#include <string>

namespace KIVO::QOR {

/// Writes level-tagged lines to standard output.
class Logger {
public:
    /// In order of importance. INFO ranks below DEBUG.
    enum Level : int { INFO = 0, DEBUG = 1, WARN = 2, ERROR = 3, FATAL = 4 };

    explicit Logger(std::string tag) : tag_(std::move(tag)) {}
    virtual ~Logger() = default;

    /// Writes one line, formatted as by printf, unless the global level is above `level`. Lines of
    /// several threads do not mix.
    virtual void Output(Level level, const char* format, ...) const
        __attribute__((format(printf, 3, 4)));

private:
    std::string tag_;
};

/// Drops lines below this level from now on. INFO, the initial level, lets everything pass.
void SetGlobalLogLevel(Logger::Level level);

// Each of these writes one line with the engine's tag "QOR".
void LogInfo(const char* format, ...) __attribute__((format(printf, 1, 2)));
void LogDebug(const char* format, ...) __attribute__((format(printf, 1, 2)));
void LogWarn(const char* format, ...) __attribute__((format(printf, 1, 2)));
void LogError(const char* format, ...) __attribute__((format(printf, 1, 2)));

/// Writes the same line as LogError, but for an event that is no error. Tools rely on these lines
/// and on their level.
void LogFalseError(const char* format, ...) __attribute__((format(printf, 1, 2)));
/// Drops the lines of LogFalseError from now on. For a host whose users read the log.
void DropFalseErrors();

}  // namespace KIVO::QOR
