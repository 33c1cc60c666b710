#pragma once

#include <functional>

namespace KIVO::QOR {

class GestureRecognizer;
class UIComponent;

using RecognizerTest =
    std::function<bool(const GestureRecognizer& recognizer, const UIComponent& owner)>;

/// Whether the test holds for any recognizer of a component under a finger, if that component is
/// `within` or lies in it.
bool AnyUnderFinger(const UIComponent& within, const RecognizerTest& test);
/// Whether a finger, or a key that is held, is down on the item, or on something in it that can be
/// touched.
bool IsTouched(UIComponent& item);
/// Call it before an item shows other data: a click that has begun would act on those.
void CancelGestures(UIComponent& item);

}  // namespace KIVO::QOR
