#pragma once

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

/// Returns the first editable component that follows `from` on that side. If the focus order wraps
/// around, that may be `from` itself. Returns null if there is none.
UIComponent* FindNextEditable(UIComponent& from, UIComponent::FocusSide side);

/// Requests the focus for a focusable component that does not have it. Returns false for others.
bool TakeFocus(UIComponent& component);
/// Gives a component the focus, and starts the input method of its window.
void StartInputAt(UIComponent& component);
/// Stops the input method of the component's window.
void StopInputAt(const UIComponent& component);

}  // namespace KIVO::QOR
