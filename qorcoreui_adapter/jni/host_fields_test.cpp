#include "qorcoreui_adapter/jni/host_fields.h"

#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

using InheritedFieldTest = HostFixture;

TEST_F(InheritedFieldTest, IsLookedUpOnceForAllSubclasses) {
    const auto make = [&](const char* name) { return env_->AllocObject(env_->FindClass(name)); };
    // Both lists inherit this field from AbstractList. Host classes would load the engine as for an
    // application, and so silence the log for the tests that follow.
    InheritedField field("modCount", "I");
    const jfieldID id = field.FindOf(env_, make("java/util/ArrayList"));
    ASSERT_NE(id, nullptr);

    // A class without the field does not disturb the cached id.
    EXPECT_EQ(field.FindOf(env_, make("java/lang/Object")), nullptr);
    EXPECT_TRUE(Threw("java/lang/NoSuchFieldError"));

    calls_.GetFieldID = Fail<jfieldID>;  // another lookup would fail
    EXPECT_EQ(field.FindOf(env_, make("java/util/Vector")), id);
}

}  // namespace
}  // namespace KIVO::QOR
