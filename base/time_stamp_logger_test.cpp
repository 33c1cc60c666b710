#include "base/time_stamp_logger.h"

#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <vector>

#include "gmock/gmock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

const char STAMPED_TEXT[] = "[0-9]{4}-[0-9]{2}-[0-9]{2} [0-9]{2}:[0-9]{2}:[0-9]{2}:[0-9]{3} ready";

std::vector<std::string> LinesOf(const std::string& path) {
    std::ifstream file(path);
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) {
        lines.push_back(line);
    }
    return lines;
}

TEST(TimeStampLogger, AppendsToTheNamedFileOrTheGlobalOne) {
    const std::string folder = testing::TempDir() + "qor_time_stamp_" + std::to_string(getpid());
    const std::string named = folder + "_named";
    const std::string global = folder + "_global";
    SetGlobalTimeStampLog(global);

    const int length = TimeStampLogger::makeTimeStamp(named, "ready");
    TimeStampLogger::makeTimeStamp("", "ready");
    TimeStampLogger::makeTimeStamp("", "ready");
    const auto stamped =
        testing::AllOf(testing::MatchesRegex(STAMPED_TEXT), testing::SizeIs(length));
    EXPECT_THAT(LinesOf(named), testing::ElementsAre(stamped));
    EXPECT_THAT(LinesOf(global), testing::ElementsAre(stamped, stamped));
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
