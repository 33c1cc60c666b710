/*
 * Passes each setting on to the layout's manager and keeps no copy here, so a value set while no
 * manager fits is lost. The first three setters request a layout when CallSetter reports success.
 * The gravity and baseline functions look the manager up first, and their getters fall back to a
 * default.
 */
#include "qor/layout/ui_directional_layout.h"

#include "base/logger.h"

namespace KIVO::QOR {

// Logs on each call, so even a getter writes an error every time; callers must still handle null.
UIDirectionalLayoutManager* UIDirectionalLayout::GetDirectionalLayoutManager() const {
    UIDirectionalLayoutManager* manager = FindManager();
    if (manager == nullptr) {
        LogError("UIDirectionalLayout::GetDirectionalLayoutManager Error: layoutManager_ is null");
    }
    return manager;
}

void UIDirectionalLayout::SetOrientation(int orientation) {
    if (CallSetter(&Manager::SetOrientation, orientation)) {  // false without such a manager
        RequestLayout();
    }
}

// With a sum of 4, a child of weight 1 gets 25 of 100 free pixels. At 0 or below, the manager
// divides by the children's total weight.
void UIDirectionalLayout::SetWeightSum(float sum) {
    if (CallSetter(&Manager::SetWeightSum, sum)) {
        RequestLayout();
    }
}

void UIDirectionalLayout::SetMeasureWithLargestChildEnabled(bool enabled) {
    if (CallSetter(&Manager::SetMeasureWithLargestChildEnabled, enabled)) {
        RequestLayout();
    }
}

// The functions above ignore a missing manager silently. Those below log it as an error, so they
// use GetDirectionalLayoutManager.

void UIDirectionalLayout::SetGravity(uint64_t gravity) {
    if (UIDirectionalLayoutManager* manager = GetDirectionalLayoutManager()) {
        manager->SetGravity(gravity);  // also requests a layout
    }
}

uint64_t UIDirectionalLayout::GetGravity() const {
    const UIDirectionalLayoutManager* manager = GetDirectionalLayoutManager();
    return manager != nullptr ? manager->GetGravity() : DEFAULT_GRAVITY;
}

void UIDirectionalLayout::SetLayoutBaselined(bool baselined) {
    UIDirectionalLayoutManager* manager = GetDirectionalLayoutManager();
    // An unchanged value skips the layout request.
    if (manager != nullptr && manager->IsLayoutBaselined() != baselined) {
        manager->SetLayoutBaselined(baselined);
        RequestLayout();
    }
}

bool UIDirectionalLayout::IsLayoutBaselined() const {
    const UIDirectionalLayoutManager* manager = GetDirectionalLayoutManager();
    // Without a manager this is true, even after SetLayoutBaselined(false).
    return manager == nullptr || manager->IsLayoutBaselined();
}

}  // namespace KIVO::QOR
