#include "base/logger.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(Logger, DropsLinesBelowTheGlobalLevel) {
    struct Case {
        int globalLevel;
        const char* output;
    };
    // Each case writes a line of each level from 0 (INFO) to 5, which has no name. All lines have
    // the fields (Output)(60), on which programs that read the log rely.
    const Case cases[] = {
        {0,
         "[INFO][T](Output)(60)n 1\n[DEBUG][T](Output)(60)n 1\n[WARN][T](Output)(60)n 1\n"
         "[ERROR][T](Output)(60)n 1\n[FATAL][T](Output)(60)n 1\n[][T](Output)(60)n 1\n"},
        {3, "[ERROR][T](Output)(60)n 1\n[FATAL][T](Output)(60)n 1\n[][T](Output)(60)n 1\n"},
        {6, ""},
    };
    for (const Case& c : cases) {
        SetGlobalLogLevel(static_cast<Logger::Level>(c.globalLevel));
        testing::internal::CaptureStdout();
        for (int level = 0; level <= 5; ++level) {
            Logger("T").Output(static_cast<Logger::Level>(level), "n %d", 1);
        }
        EXPECT_EQ(testing::internal::GetCapturedStdout(), c.output) << c.globalLevel;
    }
    SetGlobalLogLevel(Logger::INFO);
}

}  // namespace
}  // namespace KIVO::QOR
