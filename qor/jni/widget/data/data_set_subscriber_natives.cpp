#include "kivo_qor_database_DataSetSubscriberProxy.h"
#include "qor/jni/widget/data/host_subscriptions.h"
#include "qor/widget/data/ui_data_set_observer.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

/// Like Receiver, but treats the handle of an observer that is no longer subscribed like 0.
struct SubscribedReceiver {
    template <typename Result, typename... Arguments>
    Result Call(JNIEnv* env, jlong handle, Arguments... arguments) const {
        return Receiver<UIDataSetObserver>().Call<Result>(
            env, ToHandle(HostSubscriptions::Find(handle)), arguments...);
    }
};

constexpr SubscribedReceiver SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_database_DataSetSubscriberProxy

CALL(void, nativeOnChangedNotify, OnChanged)
CALL(void, nativeOnInvalidatedNotify, OnInvalidated)
CALL(void, nativeOnItemChangedNotify, OnItemChanged, jint)
CALL(void, nativeOnItemInsertedNotify, OnItemInserted, jint)
CALL(void, nativeOnItemRemovedNotify, OnItemRemoved, jint)
CALL(void, nativeOnItemRangeChangedNotify, OnItemRangeChanged, jint, jint)
CALL(void, nativeOnItemRangeInsertedNotify, OnItemRangeInserted, jint, jint)
CALL(void, nativeOnItemRangeRemovedNotify, OnItemRangeRemoved, jint, jint)
