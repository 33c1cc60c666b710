#pragma once

#include <cstdint>
#include <memory>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class CanvasHolder;
class IElement;

/// Draws elements of one kind.
class IElementRenderPlugin {
public:
    virtual void DrawElement(CanvasHolder& holder, const IElement* element, int width,
                             int height) = 0;
    virtual ~IElementRenderPlugin() = default;

    bool adjustElementToContainer = false;
    int32_t scaleMode = -1;  // none
};

/// What the canvas and the layers need of a drawable. It is the first base of every element, so
/// that a host's handle of an element can be read as either.
class IElement {
public:
    virtual ~IElement() = default;

    virtual RectT<int> GetBounds() const = 0;
    /// Null for an element that draws nothing.
    virtual std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() = 0;
    /// The element that is shown at the moment; itself for one that does not choose among others.
    virtual const IElement* GetCurrent() const = 0;
    virtual void UpdateState(uint32_t state) = 0;
    /// 0 left to right, 1 right to left. Returns whether the element was invalidated.
    virtual bool SetLayoutDirection(int direction) = 0;
    virtual int GetOptimalWidth() const = 0;
    virtual int GetOptimalHeight() const = 0;
};

}  // namespace KIVO::QOR
