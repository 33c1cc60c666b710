#pragma once

#include <functional>
#include <vector>

namespace KIVO::QOR {

class UIComponent;

/// Who wants to hear what one component reports of its tree. Global layouts are reported by the
/// root, a change of focus by the component that gained or cleared it.
///
/// A callback is removed by its place in its list, and the later ones move down; a place that does
/// not exist is logged. A dispatch calls the list as it was when it began.
class UIComponentTreeObserver {
public:
    /// Either component may be null.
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
