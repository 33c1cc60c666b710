#pragma once

#include <string>

namespace KIVO::QOR {

/// Appends lines with the local date and time to a file.
class TimeStampLogger {
public:
    /// Where lines go that name no file. Relative to the working directory.
    static std::string LOG_FILE_PATH;

    /// Despite its name, appends the line "<date> <time>:<milliseconds> <text>" to the file and
    /// returns its length. If the file cannot be opened, writes the line to standard output and
    /// returns 0.
    static int makeTimeStamp(std::string filePath, std::string text);
};

/// Replaces TimeStampLogger::LOG_FILE_PATH.
void SetGlobalTimeStampLog(std::string path);

}  // namespace KIVO::QOR
