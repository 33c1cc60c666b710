#include "qor/layout/ui_flex_layout_manager.h"

#include <algorithm>
#include <optional>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/layout/layout_pass.h"
#include "qorcoreui_adapter/host/host_call.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

namespace {

struct Method {
    const char* name;
    const char* signature;
    const char* classPath = nullptr;  // only for a static method
};

constexpr Method GET_COMPONENT_AT{"getComponentAt", "(I)Lkivo/qor/components/Component;"};
constexpr Method CLEAR_FLEX_ITEMS{"clearFlexItems", "()V"};
constexpr Method ADD_FLEX_ITEM{"addFlexItem", "(Lkivo/qor/components/flex/FlexItem;)V"};
constexpr Method MEASURE{
    "measure",
    "(Lkivo/qor/components/flex/MeasureRequest;Lkivo/qor/components/flex/MeasureRequest;)"
    "Lkivo/qor/components/flex/MeasureResult;"};
constexpr Method GET_MEASURED_WIDTH{"getMeasuredWidth", "()I"};
constexpr Method GET_MEASURED_HEIGHT{"getMeasuredHeight", "()I"};
constexpr Method LAYOUT{"layout", "(Lkivo/qor/components/flex/LayoutRequest;)V"};
constexpr Method WRAP{
    "wrap", "(Lkivo/qor/components/Component;)Lkivo/qor/components/flex/core/FlexItemImpl;",
    "kivo/qor/components/flex/core/FlexItemImpl"};
constexpr Method OF{"of", "(I)Lkivo/qor/components/flex/core/MeasureRequestImpl;",
                    "kivo/qor/components/flex/core/MeasureRequestImpl"};
constexpr Method CREATE{"create", "(IIIII)Lkivo/qor/components/flex/core/LayoutRequestImpl;",
                        "kivo/qor/components/flex/core/LayoutRequestImpl"};

// The names of the steps in log messages. Two of them begin with a space there.
constexpr const char* CLEARING = "ClearFlexItems";
constexpr const char* ADDING = "AddFlexItem";
constexpr const char* MEASURING = " Measure";
constexpr const char* LAYING_OUT = " Layout";

void LogNoFlexContainer(const char* step) {
    LogDebug("UIFlexLayoutManager:: Warning::%s:: flex container is null", step);
}

void LogNoMethod(const Method& method) {
    LogDebug("UIFlexLayoutManager:: Warning:: method id of %s is null", method.name);
}

/// Lets the host objects measure or place the children once. Looks up the methods in each pass,
/// because the host objects may have other classes than before. The steps ClearFlexItems,
/// AddFlexItems and Measure tell whether the pass can go on.
class HostPass {
public:
    HostPass(const UILayoutManager& manager, jweak componentContainer, jweak flexContainer)
        : manager_(manager), pass_(manager) {
        if (host_) {
            componentContainer_ = host_->NewLocalRef(componentContainer);
            flexContainer_ = host_->NewLocalRef(flexContainer);
        }
    }

    explicit operator bool() const { return host_ && pass_; }

    bool ClearFlexItems() {
        if (const jmethodID clear = FindOnFlex(CLEAR_FLEX_ITEMS, CLEARING)) {
            host_->CallVoidMethod(flexContainer_, clear);
        }
        return CheckCanContinue();
    }

    bool AddFlexItems() {
        const jmethodID getComponentAt = Find(componentContainer_, GET_COMPONENT_AT);
        if (getComponentAt == nullptr) {
            return false;
        }
        // These are looked up for the first child, and then used for all.
        StaticMethod wrap;
        jmethodID add = nullptr;
        for (int i = 0; static_cast<size_t>(i) < manager_.GetVirtualChildCount(); ++i) {
            // 1. Get the child.
            const jobject child = host_->CallObjectMethod(componentContainer_, getComponentAt, i);
            const JobjHolder childHolder(host_.GetEnv(), child);
            if (!CheckCanContinue()) {
                return false;
            }
            if (child == nullptr) {
                LogDebug("UIFlexLayoutManager:: Warning:: child is null, i = %d", i);
                return false;
            }

            // 2. Wrap it in a flex item.
            if (wrap.id == nullptr && !FindStatic(WRAP, wrap)) {
                return false;
            }
            const jobject item = host_->CallStaticObjectMethod(wrap.type, wrap.id, child);
            const JobjHolder itemHolder(host_.GetEnv(), item);
            if (!CheckCanContinue()) {
                return false;
            }

            // 3. Add the item to the flex container.
            if (add == nullptr) {
                add = FindOnFlex(ADD_FLEX_ITEM, ADDING);
            }
            if (add != nullptr) {
                host_->CallVoidMethod(flexContainer_, add, item);
            }
            if (!CheckCanContinue()) {
                return false;
            }
        }
        return true;
    }

    /// Returns the size that the host has measured, with 0 for a value that it does not return.
    /// Returns nothing if the pass has to end.
    std::optional<Vector2<int>> Measure(jint widthSpec, jint heightSpec) {
        StaticMethod of;
        jobject widthRequest = nullptr;
        jobject heightRequest = nullptr;
        if (!FindStatic(OF, of) || !Make(widthRequest, of, widthSpec) ||
            !Make(heightRequest, of, heightSpec)) {
            return std::nullopt;
        }
        const jmethodID measure = FindOnFlex(MEASURE, MEASURING);
        if (measure == nullptr) {
            return Vector2<int>();
        }
        const jobject result =
            host_->CallObjectMethod(flexContainer_, measure, widthRequest, heightRequest);
        Vector2<int> size;
        if (host_.ClearException() || result == nullptr) {
            LogDebug("UIFlexLayoutManager:: Warning:: measure result is null");
        } else if (Read(result, GET_MEASURED_WIDTH, size.x)) {
            Read(result, GET_MEASURED_HEIGHT, size.y);
        }
        return CheckCanContinue() ? std::optional(size) : std::nullopt;
    }

    void Layout(const RectT<int>& rect, bool rtl) {
        StaticMethod create;
        jobject request = nullptr;
        if (!FindStatic(CREATE, create) ||
            !Make(request, create, rect.x, rect.y, SaturatingAdd(rect.x, rect.width),
                  SaturatingAdd(rect.y, rect.height), rtl ? 1 : 0)) {
            return;
        }
        if (const jmethodID layout = FindOnFlex(LAYOUT, LAYING_OUT)) {
            host_->CallVoidMethod(flexContainer_, layout, request);
        }
    }

private:
    struct StaticMethod {
        jclass type = nullptr;
        jmethodID id = nullptr;
    };

    /// Call it after each call of the host. Returns false if the host has thrown an exception,
    /// which it clears, or has taken the container away from the manager.
    bool CheckCanContinue() const { return !host_.ClearException() && pass_; }

    // Find, FindOnFlex and FindStatic write to the log if they find no method.

    jmethodID Find(jobject object, const Method& method) const {
        jmethodID id = nullptr;
        if (object != nullptr) {
            const jclass type = host_->GetObjectClass(object);
            const JobjHolder holder(host_.GetEnv(), type);
            id = host_->GetMethodID(type, method.name, method.signature);
        }
        if (id == nullptr) {
            host_->ExceptionClear();  // not printed: it says no more than the log message
            LogNoMethod(method);
        }
        return id;
    }

    jmethodID FindOnFlex(const Method& method, const char* step) const {
        if (flexContainer_ == nullptr) {
            LogNoFlexContainer(step);
            return nullptr;
        }
        return Find(flexContainer_, method);
    }

    bool FindStatic(const Method& method, StaticMethod& found) const {
        found.type = host_->FindClass(method.classPath);
        if (found.type != nullptr) {
            found.id = host_->GetStaticMethodID(found.type, method.name, method.signature);
        }
        if (found.id == nullptr) {
            host_.ClearException();
            LogNoMethod(method);
        }
        return found.id != nullptr;
    }

    bool Make(jobject& made, const StaticMethod& factory, auto... arguments) const {
        made = host_->CallStaticObjectMethod(factory.type, factory.id, arguments...);
        return CheckCanContinue();
    }

    /// Returns false if there is no such getter, or if it throws. CheckCanContinue clears that
    /// exception.
    bool Read(jobject result, const Method& getter, int& value) const {
        const jmethodID id = Find(result, getter);
        if (id == nullptr) {
            return false;
        }
        value = host_->CallIntMethod(result, id);
        return !host_->ExceptionCheck();
    }

    const UILayoutManager& manager_;
    const LayoutPass pass_;
    const HostCall host_{HostCall::KEEP_FOUND_OBJECTS};
    jobject componentContainer_ = nullptr;
    jobject flexContainer_ = nullptr;
};

}  // namespace

UIFlexLayoutManager::~UIFlexLayoutManager() {
    if (!HasHostObjects()) {
        return;
    }
    if (const HostCall host(HostCall::KEEP_FOUND_OBJECTS); host) {
        ReleaseHostObjects(host.GetEnv());
    }
}

void UIFlexLayoutManager::SetFlexContainer(JNIEnv* env, jobject componentContainer,
                                           jobject flexContainer) {
    ReleaseHostObjects(env);
    componentContainer_ = env->NewWeakGlobalRef(componentContainer);
    flexContainer_ = env->NewWeakGlobalRef(flexContainer);
}

void UIFlexLayoutManager::ReleaseHostObjects(JNIEnv* env) {
    for (const jweak object : {componentContainer_, flexContainer_}) {
        if (object != nullptr) {
            env->DeleteWeakGlobalRef(object);
        }
    }
}

int UIFlexLayoutManager::ResolveSize(int size, uint32_t spec) {
    switch (MeasureSpec::GetMode(spec)) {
        case MeasureSpec::EXACTLY:
            return MeasureSpec::GetSize(spec);
        case MeasureSpec::AT_MOST:
            return std::min(size, MeasureSpec::GetSize(spec));
        default:
            return size;
    }
}

void UIFlexLayoutManager::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    if (container_ == nullptr) {
        return;
    }
    if (!HasHostObjects()) {
        // There is nothing to call. These are the messages of a pass that finds neither object.
        LogNoFlexContainer(CLEARING);
        LogNoMethod(GET_COMPONENT_AT);
        return;
    }
    HostPass host(*this, componentContainer_, flexContainer_);
    if (!host || !host.ClearFlexItems() || !host.AddFlexItems()) {
        return;
    }
    if (const std::optional<Vector2<int>> size = host.Measure(widthSpec, heightSpec)) {
        SetMeasuredDimension(ResolveSize(size->x, widthSpec), ResolveSize(size->y, heightSpec));
    }
}

void UIFlexLayoutManager::OnLayout(const RectT<int>& rect, size_t /*first*/, size_t /*last*/) {
    if (flexContainer_ == nullptr) {
        LogNoFlexContainer(LAYING_OUT);
        return;
    }
    if (HostPass host(*this, componentContainer_, flexContainer_); host) {
        host.Layout(rect, container_->IsLayoutRtl());
    }
}

}  // namespace KIVO::QOR
