#pragma once

#include <functional>
#include <vector>

namespace KIVO::QOR {

class UIComponent;

/// The callbacks for the events of one component.
/// - Only a root reports a global layout: that of its whole tree.
/// - A change of the focus is reported by the component that has gained or cleared it, or by the
///   container from which the focused component was removed.
///
/// A Remove function takes the index of a callback in its list, and logs an index that does not
/// exist. The later callbacks move down by one. A Dispatch function calls the callbacks that there
/// were when it began.
class UIComponentTreeObserver {
public:
    /// `oldFocus` may be null. `newFocus` is the component that reports the change, even if no
    /// component has the focus now.
    using GlobalFocusCallback =
        std::function<void(const UIComponent* oldFocus, const UIComponent* newFocus)>;

    virtual ~UIComponentTreeObserver() = default;

    void AddOnWindowFocusChangedCallback(std::function<void(bool)> callback);
    void RemoveOnWindowFocusChangedCallback(int index);
    void DispatchOnWindowFocusChange(bool hasFocus) const;

    void AddOnWindowAttachCallback(std::function<void()> onAttach, std::function<void()> onDetach);
    void RemoveOnWindowAttachCallback(int index);
    void DispatchOnWindowAttachChange(bool attached) const;

    void AddOnScrollChangedCallback(std::function<void()> callback);
    void RemoveOnScrollChangedCallback(int index);
    void DispatchOnScrollChanged() const;

    void AddOnGlobalFocusChangeCallback(GlobalFocusCallback callback);
    void RemoveOnGlobalFocusChangeCallback(int index);
    void DispatchOnGlobalFocusChange(const UIComponent* oldFocus,
                                     const UIComponent* newFocus) const;

    void AddOnGlobalLayoutCallback(std::function<void()> callback);
    void RemoveOnGlobalLayoutCallback(int index);
    void DispatchOnGlobalLayout() const;

private:
    std::vector<std::function<void(bool)>> windowFocusChanged_;
    std::vector<std::function<void()>> windowAttached_;
    std::vector<std::function<void()>> windowDetached_;
    std::vector<std::function<void()>> scrollChanged_;
    std::vector<GlobalFocusCallback> globalFocusChanged_;
    std::vector<std::function<void()>> globalLayout_;
};

}  // namespace KIVO::QOR
