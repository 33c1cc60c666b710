#include "base/time_stamp_logger.h"

#include <chrono>
#include <cstdio>
#include <ctime>
#include <fstream>

namespace KIVO::QOR {
namespace {

std::string FormatLocalTime() {
    const auto now = std::chrono::system_clock::now();
    const std::time_t seconds = std::chrono::system_clock::to_time_t(now);
    const auto sinceEpoch =
        std::chrono::duration_cast<std::chrono::milliseconds>(now.time_since_epoch());
    std::tm local{};
    localtime_r(&seconds, &local);

    char date[200];
    std::strftime(date, sizeof(date), "%F %T:", &local);
    char milliseconds[8];
    std::snprintf(milliseconds, sizeof(milliseconds), "%03d",
                  static_cast<int>(sinceEpoch.count() % 1000));
    return std::string(date) + milliseconds;
}

}  // namespace

std::string TimeStampLogger::LOG_FILE_PATH = "qor_time_stamp.log";

int TimeStampLogger::makeTimeStamp(std::string filePath, std::string text) {
    const std::string line = FormatLocalTime() + " " + text;
    if (filePath.empty()) {
        filePath = LOG_FILE_PATH;
    }
    if (filePath.empty()) {
        std::puts("ERROR: filePath empty. print to console and return");
        std::puts(line.c_str());
        return 0;
    }
    std::ofstream file(filePath, std::ios::app);
    if (!file) {
        std::puts(line.c_str());
        return 0;
    }
    file << line << std::endl;
    return file ? static_cast<int>(line.size()) : 0;
}

void SetGlobalTimeStampLog(std::string path) {
    TimeStampLogger::LOG_FILE_PATH = std::move(path);
}

}  // namespace KIVO::QOR
