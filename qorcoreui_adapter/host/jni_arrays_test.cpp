#include "qorcoreui_adapter/host/jni_arrays.h"

#include <utility>

#include "gmock/gmock.h"
#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using JniArrays = HostFixture;

TEST_F(JniArrays, ReadArrayReturnsAllElements) {
    EXPECT_THAT(ReadArray(env_, NintArray2JintArray(env_, {1, 2, 3})), ElementsAre(1, 2, 3));
    EXPECT_THAT(ReadArray(env_, NintArray2JintArray(env_, {})), IsEmpty());
    EXPECT_THAT(ReadArray(env_, jfloatArray()), IsEmpty());
}

TEST_F(JniArrays, ReadFirstElementsFailsIfHostArrayIsShorter) {
    jintArray three = NintArray2JintArray(env_, {1, 2, 3});
    jint two[2] = {};
    EXPECT_TRUE(ReadFirstElements(env_, three, two));
    EXPECT_THAT(two, ElementsAre(1, 2));
    jint four[4] = {7, 7, 7, 7};
    EXPECT_FALSE(ReadFirstElements(env_, three, four));
    EXPECT_FALSE(ReadFirstElements(env_, jintArray(), four));
    EXPECT_THAT(four, ElementsAre(7, 7, 7, 7));
}

TEST_F(JniArrays, CopyRangeFailsBeyondEitherEndOfArray) {
    jintArray three = NintArray2JintArray(env_, {1, 2, 3});
    const std::unique_ptr<uint32_t[]> lastTwo =
        CopyRange<uint32_t>(env_, three, /*offset=*/1, /*count=*/2);
    EXPECT_THAT(std::vector(lastTwo.get(), lastTwo.get() + 2), ElementsAre(2, 3));
    const std::pair<int, int> invalidRanges[] = {{2, 2}, {-1, 2}, {2, -1}, {INT32_MAX, INT32_MAX}};
    for (const auto& [offset, count] : invalidRanges) {
        EXPECT_EQ(CopyRange<uint32_t>(env_, three, offset, count), nullptr) << offset;
    }
    EXPECT_FALSE(env_->ExceptionCheck());
}

TEST_F(JniArrays, WriteArrayFailsIfHostArrayIsShorter) {
    jlongArray array = NlongArray2JLongArray(env_, {1, ~0ul});
    EXPECT_THAT(ReadArray(env_, array), ElementsAre(1, -1));
    const jlong elements[] = {4, 5, 6};
    EXPECT_FALSE(WriteArray(env_, array, elements, 3));
    EXPECT_FALSE(WriteArray(env_, jlongArray(), elements, 1));
    EXPECT_TRUE(WriteArray(env_, array, elements, 1));
    EXPECT_THAT(ReadArray(env_, array), ElementsAre(4, -1));
}

}  // namespace
}  // namespace KIVO::QOR
