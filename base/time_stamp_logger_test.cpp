#include "base/time_stamp_logger.h"

#include <unistd.h>

#include <cstdio>
#include <fstream>

#include "gmock/gmock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

const char STAMPED_TEXT[] = "[0-9]{4}-[0-9]{2}-[0-9]{2} [0-9]{2}:[0-9]{2}:[0-9]{2}:[0-9]{3} ready";

std::string LineOf(const std::string& path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    return line;
}

TEST(TimeStampLogger, AppendsToTheNamedFileOrTheGlobalOne) {
    const std::string folder = testing::TempDir() + "qor_time_stamp_" + std::to_string(getpid());
    const std::string named = folder + "_named";
    const std::string global = folder + "_global";
    SetGlobalTimeStampLog(global);

    const int length = TimeStampLogger::makeTimeStamp(named, "ready");
    EXPECT_THAT(LineOf(named), testing::MatchesRegex(STAMPED_TEXT));
    EXPECT_EQ(length, static_cast<int>(LineOf(named).size()));
    TimeStampLogger::makeTimeStamp("", "ready");
    EXPECT_THAT(LineOf(global), testing::MatchesRegex(STAMPED_TEXT));
    std::remove(named.c_str());
    std::remove(global.c_str());
}

TEST(TimeStampLogger, PrintsTheLineWhenThereIsNoFileToWriteTo) {
    SetGlobalTimeStampLog("");
    testing::internal::CaptureStdout();
    EXPECT_EQ(TimeStampLogger::makeTimeStamp("", "ready"), 0);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::MatchesRegex("ERROR: filePath empty. print to console and return\n" +
                                      std::string(STAMPED_TEXT) + "\n"));

    testing::internal::CaptureStdout();
    EXPECT_EQ(TimeStampLogger::makeTimeStamp("/no/such/folder/log", "ready"), 0);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::MatchesRegex(std::string(STAMPED_TEXT) + "\n"));
}

}  // namespace
}  // namespace KIVO::QOR
