#pragma once

#include <memory>

namespace KIVO::QOR {

class Element;
class UIComponent;
class UIElementLayer;
class UIPicker;

/// The two lines that a component draws along the selected row of a wheel.
class SelectionLines {
public:
    /// For an element without bounds, which is as wide as the owner's content.
    static constexpr int DEFAULT_HEIGHT = 5;

    /// The lines are a member of their owner.
    explicit SelectionLines(UIComponent& owner);
    ~SelectionLines();

    /// A new line goes on top of the content; null removes one. The elements stay with the caller,
    /// and may end first. Place follows.
    void SetElements(Element* top, Element* bottom);
    Element* GetTopElement() const;
    Element* GetBottomElement() const;
    /// Puts them on top of the content again, where that has grown.
    void Raise();
    /// Centres them on the upper and the lower edge of that wheel's selected row.
    void Place(const UIPicker& wheel);

private:
    void SetElement(std::unique_ptr<UIElementLayer>& line, Element* element);

    UIComponent& owner_;
    std::unique_ptr<UIElementLayer> top_;
    std::unique_ptr<UIElementLayer> bottom_;
};

}  // namespace KIVO::QOR
