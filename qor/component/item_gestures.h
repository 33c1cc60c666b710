#pragma once

namespace KIVO::QOR {

class UIComponent;

/// Whether a finger, or a key that is held, is down on the item, or on something in it that can be
/// touched.
bool IsTouched(UIComponent& item);
/// For an item that is to show other data: a click would mean them.
void CancelGestures(UIComponent& item);

}  // namespace KIVO::QOR
