#include "base/time_stamp_logger.h"

#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <vector>

#include "gmock/gmock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

const char LINE_PATTERN[] = "[0-9]{4}-[0-9]{2}-[0-9]{2} [0-9]{2}:[0-9]{2}:[0-9]{2}:[0-9]{3} ready";

std::vector<std::string> LinesOf(const std::string& path) {
    std::ifstream file(path);
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) {
        lines.push_back(line);
    }
    return lines;
}

TEST(TimeStampLogger, AppendsToGivenFileOrGlobalFile) {
    const std::string pathPrefix =
        testing::TempDir() + "qor_time_stamp_" + std::to_string(getpid());
    const std::string named = pathPrefix + "_named";
    const std::string global = pathPrefix + "_global";
    SetGlobalTimeStampLog(global);

    const int length = TimeStampLogger::makeTimeStamp(named, "ready");
    TimeStampLogger::makeTimeStamp("", "ready");
    TimeStampLogger::makeTimeStamp("", "ready");
    const auto isReadyLine =
        testing::AllOf(testing::MatchesRegex(LINE_PATTERN), testing::SizeIs(length));
    EXPECT_THAT(LinesOf(named), testing::ElementsAre(isReadyLine));
    EXPECT_THAT(LinesOf(global), testing::ElementsAre(isReadyLine, isReadyLine));
    std::remove(named.c_str());
    std::remove(global.c_str());
}

TEST(TimeStampLogger, PrintsErrorAndLineWithoutAnyPath) {
    SetGlobalTimeStampLog("");
    testing::internal::CaptureStdout();
    EXPECT_EQ(TimeStampLogger::makeTimeStamp("", "ready"), 0);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::MatchesRegex("ERROR: filePath empty. print to console and return\n" +
                                      std::string(LINE_PATTERN) + "\n"));
}

TEST(TimeStampLogger, PrintsLineIfFileCannotBeOpened) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(TimeStampLogger::makeTimeStamp("/no/such/folder/log", "ready"), 0);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::MatchesRegex(std::string(LINE_PATTERN) + "\n"));
}

}  // namespace
}  // namespace KIVO::QOR
