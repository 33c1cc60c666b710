/*
 * Passes the settings of the layout on to the manager that it owns, which keeps them and acts on
 * them. Setters for lengths check the value first, and a refused one neither reaches the manager
 * nor requests a layout. The size setters instead ask the manager whether the axis is stretched
 * and then hand the size to the base class.
 */
#include "qor/layout/tresk/ui_tresk_layout.h"

#include "base/logger.h"

namespace KIVO::QOR {

namespace {

/// Returns whether the value can be a length. If it is negative, logs `refusal`.
bool RequireLength(int value, const char* refusal) {
    // 0 is a valid length; -1 is the first value that is refused.
    if (value < 0) {
        LogWarn("%s", refusal);
        return false;
    }
    return true;
}

}  // namespace

UITreskLayout::UITreskLayout() {
    SetClassName("UITreskLayout");
    UIComponentContainer::SetLayoutManager(&manager_);
    // Set directly on the manager, so that the strip has a length before any setter is called and
    // no layout is requested from here.
    manager_.SetLayoutExtendRevealLength(manager_.GetStandardExtendLength());
}

// The manager requests a layout when most of its settings change. Some functions here request one
// themselves, even if the setting stays the same.

void UITreskLayout::SetAndRequestLayout(UITreskLayoutManager::Option option, bool enabled) {
    manager_.SetOption(option, enabled);
    RequestLayout();
}

void UITreskLayout::SetWidth(int width) {
    // While the axis is stretched, the given width is dropped and not remembered. It must be set
    // again after stretching is switched off.
    UIComponentContainer::SetWidth(manager_.IsStretching(X_AXIS) ? MATCH_PARENT : width);
}

void UITreskLayout::SetHeight(int height) {
    UIComponentContainer::SetHeight(manager_.IsStretching(Y_AXIS) ? MATCH_PARENT : height);
}

void UITreskLayout::SetFoldDirection(int direction) {
    manager_.SetFoldDirection(direction);
    RequestLayout();
}

void UITreskLayout::SetFoldAlignment(uint64_t gravity) {
    manager_.SetFoldAlignment(gravity);
    RequestLayout();
}

void UITreskLayout::SetMaxWidth(int width) {
    if (RequireLength(width, "maxWidth is invalided")) {
        manager_.SetMaxSize(X_AXIS, width);
    }
}

void UITreskLayout::SetMaxHeight(int height) {
    if (RequireLength(height, "maxHeight is invalided")) {
        manager_.SetMaxSize(Y_AXIS, height);
    }
}

void UITreskLayout::SetMinEqualizeMargin(int margin) {
    if (RequireLength(margin, "minEqualizeMargin is invalided")) {
        manager_.SetMinEqualizeMargin(margin);
    }
}

void UITreskLayout::SetMaxEqualizeMargin(int margin) {
    if (RequireLength(margin, "maxEqualizeMargin is invalided")) {
        manager_.SetMaxEqualizeMargin(margin);
    }
}

void UITreskLayout::SetLayoutExtendRevealLength(int length) {
    if (RequireLength(length, "revealLength is invalided")) {
        manager_.SetLayoutExtendRevealLength(length);
        // Stands inside the condition, so only an accepted length leads to a new layout.
        RequestLayout();
    }
}

void UITreskLayout::SetLayoutDefaultExtendMargin(int margin) {
    if (RequireLength(margin, "defaultMargin is invalided")) {
        manager_.SetLayoutDefaultExtendMargin(margin);
        RequestLayout();
    }
}

void UITreskLayout::SetLayoutMinExtendMargin(int margin) {
    if (RequireLength(margin, "minMargin is invalided")) {
        manager_.SetLayoutMinExtendMargin(margin);
        RequestLayout();
    }
}

}  // namespace KIVO::QOR
