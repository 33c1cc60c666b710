// The native side of ListBench.
#include <jni.h>

#include <cstdint>
#include <vector>

#include "qor/list/data/ui_provider.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qorcoreui_adapter/host/handle.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

using namespace KIVO::QOR;

extern "C" {

// Binds the owner to each position from `times - 1` down to 0.
JNIEXPORT void JNICALL Java_ListBench_bind(JNIEnv*, jclass, jlong provider, jlong owner,
                                           jint times) {
    // Stays empty and serves all rounds. The baseline passes an empty `ArrayList` in its place.
    const std::vector<int64_t> payloads;
    // The test lowers `times` before the body reads it: with `times` = 3 the positions are 2, 1
    // and 0.
    while (times-- > 0) {
        FromHandle<UIProvider>(provider)->OnBindComponentOwner(*FromHandle<UIComponentOwner>(owner),
                                                               /*position=*/times, payloads);
    }
}

// The baseline: makes the same calls to the host as Java_ListBench_bind, directly with JNI.
JNIEXPORT void JNICALL Java_ListBench_bindWithPlainJni(JNIEnv* env, jclass, jlong provider,
                                                       jlong owner, jint times) {
    // Turns a handle into its host object through a static Java method. The loop calls it for the
    // owner and the provider in each round, since these lookups belong to the work being compared.
    const auto find = [env](jlong handle) {
        return env->CallStaticObjectMethod(JobjHolder::sJavaHelperClass_,
                                           JobjHolder::sFindObjectMethod_, handle);
    };
    const jclass arrayList = env->FindClass("java/util/ArrayList");
    const jmethodID constructor = env->GetMethodID(arrayList, "<init>", "()V");
    // Looked up once, through the class of the provider object itself. The signature takes the
    // owner, the position as an int and the list of payloads.
    const jmethodID bind =
        env->GetMethodID(env->GetObjectClass(find(provider)), "callOnBindComponentOwner",
                         "(Lkivo/qor/components/listcomponent/ComponentOwner;ILjava/util/List;)V");
    while (times-- > 0) {
        const JobjHolder hostOwner(env, find(owner));
        const JobjHolder hostProvider(env, find(provider));
        // A new list for each round, so its creation is part of the time of the baseline.
        const JobjHolder payloads(env, env->NewObject(arrayList, constructor));
        env->CallVoidMethod(hostProvider.Get(), bind, hostOwner.Get(), /*position=*/times,
                            payloads.Get());
    }
}

}  // extern "C"
