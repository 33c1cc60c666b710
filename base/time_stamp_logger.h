#pragma once

#include <string>

namespace KIVO::QOR {

/// Appends lines with the local date and time to a file.
class TimeStampLogger {
public:
    /// Where lines go that name no file. Relative to the working directory.
    static std::string LOG_FILE_PATH;

    /// Writes "<date> <time>:<milliseconds> <text>" and returns its length; 0 when there is no file
    /// to write to, the line then goes to standard output.
    static int makeTimeStamp(std::string filePath, std::string text);
};

/// Replaces TimeStampLogger::LOG_FILE_PATH.
void SetGlobalTimeStampLog(std::string path);

}  // namespace KIVO::QOR
