#include "qorcoreui_adapter/jni/host_fields.h"

#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

using InheritedFieldTest = HostFixture;

TEST_F(InheritedFieldTest, IsLookedUpOnceForAllSubclasses) {
    const auto make = [&](const char* name) { return env_->AllocObject(env_->FindClass(name)); };
    // Region and RadialShader inherit this field from NativeObject.
    InheritedField field("handle", "J");
    const jfieldID id = field.FindOf(env_, make("kivo/qor/render/RadialShader"));
    ASSERT_NE(id, nullptr);

    // A class without the field does not disturb the cached id.
    EXPECT_EQ(field.FindOf(env_, make("java/lang/Object")), nullptr);
    EXPECT_TRUE(Threw("java/lang/NoSuchFieldError"));

    calls_.GetFieldID = Fail<jfieldID>;  // another lookup would fail
    EXPECT_EQ(field.FindOf(env_, make("kivo/qor/render/Region")), id);
}

}  // namespace
}  // namespace KIVO::QOR
