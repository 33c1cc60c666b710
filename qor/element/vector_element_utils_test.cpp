/*
 * Checks the way from a path string to parsed commands, and from those to a Skia path or to log
 * lines. Parsed data are compared as parallel lists: the letters, all numbers in one row, and for
 * each letter how many of these numbers belong to it. The tests that build paths from strings
 * parse them first, so a fault in the parser can show up there too. One test changes the locale of
 * the whole process and sets it to "C" afterwards.
 */
#include "qor/element/vector_element_utils.h"

#include <clocale>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <utility>
#include <vector>

#include "gtest/gtest.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

namespace KIVO::QOR::VectorElementUtils {
namespace {

using Data = VectorElement::Path::Data;

// The default length exceeds the texts used here, and the parser limits it to the size of the
// text. A failed expectation does not end the function, so the caller then gets the commands
// before the faulty one.
Data Parse(const std::string& text, size_t length = 1000) {
    Data data;
    EXPECT_EQ(GetPathDataFromString(data, text, length), std::tuple(false, std::string())) << text;
    return data;
}

SkPath Build(const std::string& text) {
    QORPathSkia path;
    path.LineTo({99, 99});  // the conversion replaces this
    VectorPathDataToEnginePath(path, Parse(text));
    return path.GetSkiaPath();
}

// The minus after an E belongs to the exponent, so "1e-3" is one number, while "0.5.5" splits at
// the second point. A letter without numbers is valid and gets a count of 0, like the M in "ML1
// 2h".
TEST(PathString, IsSplitIntoCommandsAndNumbers) {
    // The commands, all numbers, and how many of them belong to each command.
    const std::pair<const char*, Data> cases[] = {
        {" \nM10,10L20-5", {{'M', 'L'}, {10, 10, 20, -5}, {2, 2}}},
        {"M1e-3 2E2", {{'M'}, {0.001f, 200}, {2}}},
        {"m0.5.5", {{'m'}, {0.5f, 0.5f}, {2}}},
        {"L 1 ,, 2 +3 -4 ", {{'L'}, {1, 2, 3, -4}, {4}}},
        {"M0 0 L1 1 Z 5 5", {{'M', 'L', 'Z'}, {0, 0, 1, 1}, {2, 2, 0}}},
        {"ML1 2h", {{'M', 'L', 'h'}, {1, 2}, {0, 2, 0}}},
    };
    for (const auto& [text, data] : cases) {
        EXPECT_EQ(Parse(text), data) << text;
    }
}

TEST(PathString, IsReadUpToTheGivenLength) {
    // Only "M1 23" is read, so 234 is cut to 23, and the X, which would be an error, is not
    // reached.
    EXPECT_EQ(Parse("M1 234X", /*length=*/5), (Data{{'M'}, {1, 23}, {2}}));
}

// The position is that of the command letter, not of the faulty number. "M1 #2" gives two reasons,
// because the 1 before the fault is kept and then fails the count. "H1e99 2" gives one, because no
// number is kept and a count of 0 passes.
TEST(PathString, ErrorsTellTheReasonAndThePosition) {
    const std::pair<const char*, const char*> cases[] = {
        {"", "Path string is NULL."},
        {"   ", "Path string is empty."},
        {"M1 2 3",
         "M needs to be followed by a multiple of 2 floats. However, 3 float(s) are found. "
         "path: M1 2 3Failed at position 0"},
        {"M1\t2",
         "M needs to be followed by a multiple of 2 floats. However, 1 float(s) are found. "
         "path: M1\t2Failed at position 0"},
        {"M1 2 X", "X is not a valid command. Failure occurred at position 5 of path: M1 2 X"},
        {" 10 20", "1 is not a valid command. path:  10 20Failed at position 1"},
        {"M0 0H1e99 2Z",
         "Float number out of range:  1e99 2path: M0 0H1e99 2ZFailed at position 4"},
        {"M1 #2",
         "Float number format error: #2M needs to be followed by a multiple of 2 floats. However, "
         "1 float(s) are found. path: M1 #2Failed at position 0"},
    };
    for (const auto& [text, message] : cases) {
        Data data;
        EXPECT_EQ(GetPathDataFromString(data, text, 100), std::tuple(true, std::string(message)));
    }
}

TEST(PathString, CommandsBeforeAnErrorAreAppended) {
    Data data = Parse("M1 2");
    GetPathDataFromString(data, "H3L4", 4);  // L needs two numbers
    EXPECT_EQ(data, (Data{{'M', 'H'}, {1, 2, 3}, {2, 1}}));
}

/// While it exists, the process has a locale with a decimal comma. Compiles that locale, since the
/// machine may have none.
class CommaLocale {
public:
    CommaLocale() {
        // Replaces the six X in `folder_` by the final name, so this must come before any use of
        // the folder.
        EXPECT_NE(mkdtemp(folder_.data()), nullptr);
        // Each stream is a temporary that closes at the end of its statement, so both files are
        // complete when localedef reads them.
        std::ofstream(folder_ + "/map") << "CHARMAP\n<U002C> \\x2c\nEND CHARMAP\n";
        std::ofstream(folder_ + "/source") << "LC_NUMERIC\ndecimal_point \"<U002C>\"\n"
                                              "thousands_sep \"\"\ngrouping -1\nEND LC_NUMERIC\n";
        const std::string compile =
            "cd " + folder_ + " && localedef -c -f ./map -i ./source ./comma 2>&-";
        EXPECT_NE(std::system(compile.c_str()), -1);  // it warns that other categories are missing
        setenv("LOCPATH", folder_.c_str(), 1);
        std::setlocale(LC_NUMERIC, "comma");
        unsetenv("LOCPATH");
        // stof follows the process locale, so with a decimal comma it stops at the point and
        // returns 10.
        EXPECT_EQ(std::stof("10.5"), 10) << "the locale is not in effect";
    }
    ~CommaLocale() {
        std::setlocale(LC_NUMERIC, "C");
        std::filesystem::remove_all(folder_);
    }

private:
    std::string folder_ = testing::TempDir() + "localeXXXXXX";
};

TEST(PathString, DecimalPointsAreReadInEveryLocale) {
    const CommaLocale locale;
    // Read with the process locale, the first number would be 10, and ".5" would be skipped up to
    // the comma.
    EXPECT_EQ(Parse("M10.5,2").arguments, std::vector<float>({10.5f, 2}));
}

// A smooth curve mirrors the last control point at the current point: after C with control (20,
// 25) and end (30, 20), S starts with (40, 15).
TEST(PathCommands, AbsoluteAndRelativeCommandsBuildTheSamePath) {
    const auto from = [] { return SkPath().moveTo(10, 10); };
    const struct {
        const char* absolute;
        const char* relative;
        SkPath path;
    } cases[] = {
        {"M10 10 20 10 20 30", "m10 10 10 0 0 20", from().lineTo(20, 10).lineTo(20, 30)},
        {"M10 10H15 20V30", "m10 10h5 5v20", from().lineTo(15, 10).lineTo(20, 10).lineTo(20, 30)},
        {"M10 10 20 10ZL11 12", "m10 10 10 0zl1 2",
         from().lineTo(20, 10).close().moveTo(10, 10).lineTo(11, 12)},
        {"M10 10C10 20 20 25 30 20S50 0 60 10", "m10 10c0 10 10 15 20 10s20-20 30-10",
         from().cubicTo(10, 20, 20, 25, 30, 20).cubicTo(40, 15, 50, 0, 60, 10)},
        {"M10 10Q20 0 30 10T50 10 70 10", "m10 10q10-10 20 0t20 0 20 0",
         from().quadTo(20, 0, 30, 10).quadTo(40, 20, 50, 10).quadTo(60, 0, 70, 10)},
        // S continues only cubic curves smoothly, and T only quadratic ones.
        {"M10 10Q20 0 30 10S40 0 50 10T60 20", "m10 10q10-10 20 0s10-10 20 0t10 10",
         from().quadTo(20, 0, 30, 10).cubicTo(30, 10, 40, 0, 50, 10).quadTo(50, 10, 60, 20)},
        {"M10 10A20 30 45 1 0 20 20", "m10 10a20 30 45 1 0 10 10",
         from().arcTo(20, 30, 45, SkPath::kLarge_ArcSize, SkPathDirection::kCCW, 20, 20)},
        {"M10 10A20 20 0 0 1 20 20", "m10 10a20 20 0 0 1 10 10",
         from().arcTo(20, 20, 0, SkPath::kSmall_ArcSize, SkPathDirection::kCW, 20, 20)},
    };
    for (const auto& [absolute, relative, path] : cases) {
        EXPECT_TRUE(Build(absolute) == path) << absolute;
        EXPECT_TRUE(Build(relative) == path) << relative;
    }
}

TEST(PathCommands, UnknownCommandIsSkippedWithItsArguments) {
    // Built by hand, since the parser rejects X. Its count of 1 makes the conversion pass over
    // 7.5, so L still gets 3 and 4.
    const Data data{{'M', 'X', 'L'}, {1, 2, 7.5f, 3, 4}, {2, 1, 2}};
    QORPathSkia path;
    testing::internal::CaptureStdout();
    VectorPathDataToEnginePath(path, data);
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_NE(log.find("Command: X is not supported\n"), std::string::npos) << log;
    EXPECT_TRUE(path.GetSkiaPath() == SkPath().moveTo(1, 2).lineTo(3, 4));
}

TEST(PathCommands, DumpLogsEachCommandAndAllNumbers) {
    testing::internal::CaptureStdout();
    DumpPathData({{'M', 'X', 'L'}, {1, 2, 7.5f, 3, 4}, {2, 1, 2}});
    const std::string log = testing::internal::GetCapturedStdout();
    // The first 2 is the number of arguments, and 3 and 4 are the arguments.
    EXPECT_NE(log.find("VectorElement CMD:L, arg size: 2 3 4\n"), std::string::npos) << log;
    EXPECT_NE(log.find("VectorElement points are : 1, 2, 7.5, 3, 4, \n"), std::string::npos) << log;
}

}  // namespace
}  // namespace KIVO::QOR::VectorElementUtils
