/*
 * Checks which parcel calls a SaveStateValue makes, and that UnMarshallingMap leaves its map
 * alone. RecordingParcel turns each write into a text, which the tests compare with the expected
 * ones. Errors are looked for in the log, because the marshalling methods return nothing.
 */
#include "qor/component/save_state_value.h"

#include <vector>

#include "gmock/gmock.h"
#include "qor/device/parcel.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

struct RecordingParcel : Parcel {
    void WriteInt32(int32_t value) override { written.push_back("int " + std::to_string(value)); }
    void WriteInt64(int64_t value) override { written.push_back("long " + std::to_string(value)); }
    void WriteFloat(float) override { written.push_back("float"); }
    void WriteDouble(double) override { written.push_back("double"); }
    void WriteBool(bool) override { written.push_back("bool"); }
    void WriteString(const std::string& value) override { written.push_back("string " + value); }
    void WriteChar(char) override { written.push_back("char"); }
    // Lets UnMarshallingMap find its flag, whatever has been written to this parcel.
    std::string ReadString() override { return SaveStateValue::MASHALLING_MAP_START_FLAG; }

    std::vector<std::string> written;
};

TEST(SaveStateValue, ValueIsWrittenWithItsOwnType) {
    // 4294967296 is 2 to the power of 32, so it would not survive being narrowed to a 32-bit int.
    const std::pair<SaveStateValue, const char*> cases[] = {
        {SaveStateValue(1), "int 1"},   {SaveStateValue(4294967296LL), "long 4294967296"},
        {SaveStateValue(1.f), "float"}, {SaveStateValue(1.0), "double"},
        {SaveStateValue(true), "bool"}, {SaveStateValue("a"), "string a"},
        {SaveStateValue('a'), "char"},
    };
    for (const auto& [value, expected] : cases) {
        // A new parcel for each case, so that ElementsAre sees the writes of one value only.
        RecordingParcel parcel;
        value.Marshalling(parcel);
        EXPECT_THAT(parcel.written, ElementsAre(expected));
        EXPECT_FALSE(value.IsValueMap());
    }
}

TEST(SaveStateValue, MapIsWrittenWithoutKeysAndLogsUnsupportedValues) {
    const auto nested = std::make_shared<SaveStateMap>(
        SaveStateMap{{"x", SaveStateValue(1)}, {"y", SaveStateValue(2)}});
    // Holds a map pointer that is null, unlike SaveStateValue(), which holds nothing. Both have to
    // end in the error branch.
    const SaveStateValue nullMap{std::shared_ptr<SaveStateMap>()};
    for (const SaveStateValue& bad : {SaveStateValue(), nullMap}) {
        const SaveStateMap map{{"nested", SaveStateValue(nested)}, {"bad", bad}};
        RecordingParcel parcel;
        EXPECT_THAT(CaptureLog([&] { SaveStateValue::MarshallingMap(parcel, map); }),
                    HasSubstr("the data is not support to marshalling"));
        // The order in an unordered_map is unspecified, so it is not checked. The nested values
        // must arrive whether the bad one comes before or after them.
        EXPECT_THAT(parcel.written, UnorderedElementsAre("int 1", "int 2"));
    }
}

TEST(SaveStateValue, UnMarshallingChecksStartFlagAndKeepsMap) {
    // Despite its name, UnMarshallingMap only checks the flag, and restores nothing.
    SaveStateMap map{{"x", SaveStateValue(1)}};
    Parcel emptyParcel;
    RecordingParcel parcelWithFlag;
    EXPECT_THAT(CaptureLog([&] { SaveStateValue::UnMarshallingMap(emptyParcel, map); }),
                HasSubstr("the data of parcel is wrong"));
    EXPECT_THAT(CaptureLog([&] { SaveStateValue::UnMarshallingMap(parcelWithFlag, map); }),
                IsEmpty());
    // The entry must still be there with its type: at() throws for a missing key.
    EXPECT_EQ(*map.at("x").Get<int>(), 1);
}

}  // namespace
}  // namespace KIVO::QOR
