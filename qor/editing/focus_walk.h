#pragma once

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

/// The first editable component that follows `from` on that side; where the focus order wraps, that
/// may be `from` itself. Null when the order ends, or comes to a component for the second time.
UIComponent* FindNextEditable(UIComponent& from, UIComponent::FocusSide side);

/// Asks for the focus, where that can be had. Returns whether the component was without it.
bool TakeFocus(UIComponent& component);
/// Gives a component the focus, and starts the input method of its window.
void StartInputAt(UIComponent& component);
/// Stops that input method.
void StopInputAt(const UIComponent& component);

}  // namespace KIVO::QOR
