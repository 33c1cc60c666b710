#pragma once

namespace KIVO::QOR {

class UIComponent;

/// Whether a finger, or a key that is held, is down on the item, or on something in it that can be
/// touched.
bool IsTouched(UIComponent& item);
/// Call it before an item shows other data: a click that has begun would act on those.
void CancelGestures(UIComponent& item);

}  // namespace KIVO::QOR
