#pragma once

#include <functional>

namespace KIVO::QOR {

class GestureRecognizer;
class UIComponent;

using RecognizerTest =
    std::function<bool(const GestureRecognizer& recognizer, const UIComponent& owner)>;

/// Calls `test` for each recognizer that watches a finger on `within`, or on a component in it,
/// until `test` returns true. Returns whether it has.
bool AnyUnderFinger(const UIComponent& within, const RecognizerTest& test);
/// Returns whether a finger or a held key is down on the item, or on a component in it. A finger
/// counts only if a recognizer there watches it.
bool IsTouchedOrPressed(UIComponent& item);
/// Cancels all gestures and key presses on the item, and on the components in it. Call it before an
/// item shows other data. Otherwise a click that has begun would act on the new data.
void CancelGestures(UIComponent& item);

}  // namespace KIVO::QOR
