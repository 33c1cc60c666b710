#pragma once

namespace KIVO::QOR {

class UIComponent;

/// Whether a finger is down on the item, or on something in it that can be touched.
bool IsTouched(const UIComponent& item);
/// For an item that is to show other data: a click would mean them.
void CancelGestures(const UIComponent& item);

}  // namespace KIVO::QOR
