/*
 * Keeps a list of callbacks for each kind of event and calls them in the order in which they were
 * added. The public functions only choose the list: Remove checks the index and erases, and
 * Dispatch walks over a copy. Attaching and detaching have a list each, and these two are always
 * changed together, so that one index stands for a pair.
 */
#include "qor/component/ui_component_tree_observer.h"

#include <utility>

#include "base/logger.h"

namespace KIVO::QOR {

namespace {

// The operation is the name of the calling function, taken from __func__, so the log tells which
// list was meant.
template <typename Callback>
void Remove(std::vector<Callback>& callbacks, int index, const char* operation) {
    // The sign is tested first, so the cast to size_t never sees a negative number.
    if (index < 0 || static_cast<size_t>(index) >= callbacks.size()) {
        LogWarn("%s fail index %d OOB", operation, index);
        return;
    }
    callbacks.erase(callbacks.begin() + index);
}

/// Takes a copy of the list, because a callback may change the list.
template <typename Callback, typename... Arguments>
void Dispatch(const std::vector<Callback> callbacks, Arguments... arguments) {
    for (const Callback& callback : callbacks) {
        // Calling an empty std::function would throw. Empty callbacks still keep their place in
        // the list, so the indexes of the others do not depend on them.
        if (callback) {
            callback(arguments...);
        }
    }
}

}  // namespace

void UIComponentTreeObserver::AddOnWindowFocusChangedCallback(std::function<void(bool)> callback) {
    windowFocusChanged_.push_back(std::move(callback));
}

void UIComponentTreeObserver::RemoveOnWindowFocusChangedCallback(int index) {
    Remove(windowFocusChanged_, index, __func__);
}

void UIComponentTreeObserver::DispatchOnWindowFocusChange(bool hasFocus) const {
    Dispatch(windowFocusChanged_, hasFocus);
}

void UIComponentTreeObserver::AddOnWindowAttachCallback(std::function<void()> onAttach,
                                                        std::function<void()> onDetach) {
    // Both are stored even if one of them is empty. Otherwise the lists would differ in length,
    // and an index would no longer name the same pair in both.
    windowAttached_.push_back(std::move(onAttach));
    windowDetached_.push_back(std::move(onDetach));
}

void UIComponentTreeObserver::RemoveOnWindowAttachCallback(int index) {
    Remove(windowAttached_, index, __func__);
    // An index that does not exist is logged twice, once for each list.
    Remove(windowDetached_, index, __func__);
}

void UIComponentTreeObserver::DispatchOnWindowAttachChange(bool attached) const {
    Dispatch(attached ? windowAttached_ : windowDetached_);
}

void UIComponentTreeObserver::AddOnScrollChangedCallback(std::function<void()> callback) {
    scrollChanged_.push_back(std::move(callback));
}

void UIComponentTreeObserver::RemoveOnScrollChangedCallback(int index) {
    Remove(scrollChanged_, index, __func__);
}

void UIComponentTreeObserver::DispatchOnScrollChanged() const {
    Dispatch(scrollChanged_);
}

void UIComponentTreeObserver::AddOnGlobalFocusChangeCallback(GlobalFocusCallback callback) {
    globalFocusChanged_.push_back(std::move(callback));
}

void UIComponentTreeObserver::RemoveOnGlobalFocusChangeCallback(int index) {
    Remove(globalFocusChanged_, index, __func__);
}

void UIComponentTreeObserver::DispatchOnGlobalFocusChange(const UIComponent* oldFocus,
                                                          const UIComponent* newFocus) const {
    // The pointers are passed on unchecked, so a callback has to expect a null oldFocus.
    Dispatch(globalFocusChanged_, oldFocus, newFocus);
}

void UIComponentTreeObserver::AddOnGlobalLayoutCallback(std::function<void()> callback) {
    globalLayout_.push_back(std::move(callback));
}

void UIComponentTreeObserver::RemoveOnGlobalLayoutCallback(int index) {
    Remove(globalLayout_, index, __func__);
}

void UIComponentTreeObserver::DispatchOnGlobalLayout() const {
    Dispatch(globalLayout_);
}

}  // namespace KIVO::QOR
