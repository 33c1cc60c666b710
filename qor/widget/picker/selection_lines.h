#pragma once

#include <memory>

namespace KIVO::QOR {

class Element;
class UIComponent;
class UIElementLayer;
class UIPicker;

/// The lines above and below the selected row of a wheel. They are layers of the owner, which is
/// that wheel or a picker with several wheels.
class SelectionLines {
public:
    /// The height of a line whose element has no bounds. Such a line is as wide as the owner's
    /// content.
    static constexpr int DEFAULT_HEIGHT = 5;

    /// `owner` must outlive this object, which is a member of it.
    explicit SelectionLines(UIComponent& owner);
    ~SelectionLines();

    /// Sets the elements that the lines show. Null removes a line. Call Place afterwards. The
    /// caller owns the elements, and may destroy them before the lines.
    void SetElements(Element* top, Element* bottom);
    Element* GetTopElement() const;
    Element* GetBottomElement() const;
    /// Moves the lines above layers that the owner has added after them.
    void Raise();
    /// Centres the lines on the upper and the lower edge of the wheel's selected row.
    void Place(const UIPicker& wheel);

private:
    void SetElement(std::unique_ptr<UIElementLayer>& line, Element* element);

    UIComponent& owner_;
    std::unique_ptr<UIElementLayer> top_;
    std::unique_ptr<UIElementLayer> bottom_;
};

}  // namespace KIVO::QOR
