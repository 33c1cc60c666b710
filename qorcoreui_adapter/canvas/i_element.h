#pragma once

#include <cstdint>
#include <memory>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class CanvasHolder;
class IElement;

/// Draws the element that has created it in CreateElementRenderPlugin.
class IElementRenderPlugin {
public:
    virtual void DrawElement(CanvasHolder& holder, const IElement* element, int width,
                             int height) = 0;
    virtual ~IElementRenderPlugin() = default;

    bool adjustElementToContainer = false;  // has no effect: no plugin reads it
    int32_t scaleMode = -1;                 // a mode of ScaleModeCalculater; -1 does not scale
};

/// The functions of an element that the canvas and the layers call. IElement is the first base
/// class of every element, so an element has the same address as its IElement, and one handle
/// serves for both.
class IElement {
public:
    virtual ~IElement() = default;

    virtual RectT<int> GetBounds() const = 0;
    /// Returns null if the element draws nothing.
    virtual std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() = 0;
    /// Returns the child that is shown now, or null if none is. An element that does not switch
    /// between children returns itself.
    virtual const IElement* GetCurrent() const = 0;
    /// Shows the element as it looks in this state of its component, a UIComponentState.
    virtual void UpdateState(uint32_t state) = 0;
    /// Sets the direction: 0 is left to right, 1 is right to left. Returns whether the element was
    /// invalidated.
    virtual bool SetLayoutDirection(int direction) = 0;
    virtual int GetOptimalWidth() const = 0;
    virtual int GetOptimalHeight() const = 0;
};

}  // namespace KIVO::QOR
