#include "qorwindow/accessibility_context.h"

#include <list>
#include <utility>

#include "qor/accessibility/accessibility_client.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"

namespace KIVO::QOR {
namespace {

jobject ObjectOf(const std::optional<GlobalWrapper>& reference) {
    return reference ? reference->Get() : nullptr;
}

/// Stores the object, unless there is one already. Ignores a call without `env`: hosts may rely on
/// this.
void KeepFirst(std::optional<GlobalWrapper>& reference, jobject object, JNIEnv* env) {
    if (env != nullptr && ObjectOf(reference) == nullptr) {
        reference.emplace(object);
    }
}

/// Keeps the object alive until the process ends.
void KeepForGood(std::optional<GlobalWrapper>& reference) {
    static auto& kept = *new std::list<GlobalWrapper>();
    if (reference) {
        kept.push_back(std::move(*reference));
    }
}

}  // namespace

// The ability is an object of the host: the context of the window.
void AccessibilityContext::SetAbility(jobject ability, JNIEnv* env) {
    KeepFirst(ability_, ability, env);
}

void AccessibilityContext::SetContentView(jobject contentView, JNIEnv* env) {
    KeepFirst(contentView_, contentView, env);
}

jobject AccessibilityContext::GetAbility() const {
    return ObjectOf(ability_);
}

void AccessibilityContext::ShowContent(WindowSceneManager& scene,
                                       UIComponentContainer& content) const {
    scene.UpdateRootView(GetAbility(), ObjectOf(contentView_), content, enabled_, windowKind_);
}

void AccessibilityContext::Release() {
    if (!ReportsToClient()) {
        // The client may have got the objects when accessibility was switched on. It does not learn
        // of the window's end, and so may still use them.
        KeepForGood(ability_);
        KeepForGood(contentView_);
        return;
    }
    AccessibilityClient::GetInstance()->ReleaseAbilityContext(GetAbility());
    AccessibilityClient::GetInstance()->ReleaseContentComponent(ObjectOf(contentView_));
}

}  // namespace KIVO::QOR
