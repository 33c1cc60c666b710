#pragma once

#include <string>

namespace KIVO::QOR {

/// Appends lines with the local date and time to a file.
class TimeStampLogger {
public:
    /// The file for lines whose `filePath` is empty. Relative to the working directory.
    static std::string LOG_FILE_PATH;

    /// Despite its name, appends the line "<date> <time>:<milliseconds> <text>" to the file.
    /// Returns the length of the line, or 0 if it was not written to the file. If the file cannot
    /// be opened, writes the line to standard output.
    static int makeTimeStamp(std::string filePath, std::string text);
};

/// Replaces TimeStampLogger::LOG_FILE_PATH.
void SetGlobalTimeStampLog(std::string path);

}  // namespace KIVO::QOR
