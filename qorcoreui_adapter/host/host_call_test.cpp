#include "qorcoreui_adapter/host/host_call.h"

#include <optional>
#include <thread>

#include "qorcoreui_adapter/host/cur_java_vm.h"
#include "qorcoreui_adapter/host/global_wrapper.h"
#include "qorcoreui_adapter/host/jni_strings.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

class HostCallTest : public HostFixture {
protected:
    /// Registers `object` as the host object of `native`, which may be any address.
    void Register(const void* native, jobject object) {
        jmethodID add =
            env_->GetStaticMethodID(JobjHolder::sJavaHelperClass_, "add", "(JLjava/lang/Object;)V");
        HostCall()->CallStaticVoidMethod(JobjHolder::sJavaHelperClass_, add,
                                         reinterpret_cast<jlong>(native), object);
    }

    void Throw(const HostCall& host, const char* className) {
        host->ThrowNew(host->FindClass(className), "thrown by a test");
    }

    bool IsCollected(jweak object) {
        const HostCall host;
        jclass system = host->FindClass("java/lang/System");
        host->CallStaticVoidMethod(system, host->GetStaticMethodID(system, "gc", "()V"));
        return !host.ClearException() && host->IsSameObject(object, nullptr);
    }

    static bool IsAttached() {
        void* env = nullptr;
        return CurJavaVM::GetInstance()->GetJavaVM()->GetEnv(&env, JNI_VERSION_1_6) == JNI_OK;
    }
};

TEST_F(HostCallTest, FindsRegisteredHostObjectFromAnyThread) {
    const int native = 0;
    const GlobalWrapper object(U16StringToJString(env_, u"host"));
    Register(&native, object.Get());
    std::u16string found;
    std::thread([&] {
        const HostCall host;
        found = JStringToU16String(host.GetEnv(), static_cast<jstring>(host.Find(&native)));
        EXPECT_EQ(host.Find(&found), nullptr) << "nothing is registered for this address";
    }).join();
    EXPECT_EQ(found, u"host");
}

TEST_F(HostCallTest, AttachesNewThreadUntilCallEnds) {
    std::thread([&] {
        {
            const HostCall host;
            EXPECT_TRUE(IsAttached());
            Throw(host, "java/lang/ArithmeticException");  // does not keep the thread attached
        }
        EXPECT_FALSE(IsAttached());
    }).join();
}

TEST_F(HostCallTest, KeepsThreadAttachedThatWasAttachedBefore) {
    ASSERT_TRUE(IsAttached());
    { const HostCall host; }
    EXPECT_TRUE(IsAttached());
}

TEST_F(HostCallTest, CopyingGlobalWrapperLeavesNewThreadDetached) {
    const GlobalWrapper object(U16StringToJString(env_, u"host"));
    std::thread([&] {
        const GlobalWrapper copy(object);  // attaches the thread and detaches it
        EXPECT_FALSE(IsAttached());
    }).join();
}

TEST_F(HostCallTest, ClearsHostExceptions) {
    {
        const HostCall host;
        Throw(host, "java/lang/ArithmeticException");
        EXPECT_TRUE(host.ClearException());
        EXPECT_FALSE(host.ClearException());
        Throw(host, "java/lang/ArithmeticException");  // for the destructor
    }
    EXPECT_FALSE(env_->ExceptionCheck());
}

TEST_F(HostCallTest, KeepsExceptionThatWasPendingBefore) {
    env_->ThrowNew(env_->FindClass("java/lang/IllegalStateException"), "earlier");
    {
        const HostCall host;
        EXPECT_FALSE(host.ClearException());
        Throw(host, "java/lang/ArithmeticException");
    }
    EXPECT_TRUE(Threw("java/lang/IllegalStateException"));
}

TEST_F(HostCallTest, OnlyGlobalWrapperKeepsHostObjectAlive) {
    std::optional<GlobalWrapper> kept;
    jweak object;
    {
        const HostCall host;
        const GlobalWrapper first(host->NewIntArray(1));
        object = host->NewWeakGlobalRef(first.Get());
        kept.emplace(GlobalWrapper(first));  // a copy, which is then moved
    }
    EXPECT_FALSE(IsCollected(object));
    std::thread([&] { kept.reset(); }).join();
    EXPECT_TRUE(IsCollected(object));
}

TEST_F(HostCallTest, ReleasesLinksAlsoAfterException) {
    // At its end, a HostCall clears the exception, and then calls CallbackHelper.releaseLink. The
    // test replaces the JNI function that makes this call.
    static int releases;  // static, because a JNI function can't have captures
    releases = 0;
    calls_.CallStaticVoidMethodV = [](JNIEnv* env, jclass, jmethodID method, va_list) {
        EXPECT_FALSE(env->ExceptionCheck());
        releases += method == JobjHolder::sReleaseLinkMethod_;
    };
    Throw(HostCall(), "java/lang/ArithmeticException");
    EXPECT_EQ(releases, 1);
}

TEST(HostCall, LogsAndIsFalseWithoutHost) {
    testing::internal::CaptureStdout();
    JavaVM* vm = CurJavaVM::GetInstance()->GetJavaVM();
    CurJavaVM::GetInstance()->SetJavaVM(nullptr);
    EXPECT_FALSE(HostCall());
    CurJavaVM::GetInstance()->SetJavaVM(vm);
    // The fields (Output)(60) are in every line.
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "[ERROR][QOR](Output)(60)JavaVM is null.\n");
}

}  // namespace
}  // namespace KIVO::QOR
