#pragma once

#include <memory>
#include <string>

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

class Element;
class UIComponent;
class UIElementLayer;
class UITextLayer;

/// A short text on a background, in an upper corner of a component: on the left, or on the right if
/// the layout runs from right to left. UIComponent::SetCornerMark shows it. Only one component can
/// show a mark at a time. Mark and component may be destroyed in any order.
class UICornerMark {
public:
    static constexpr int DEFAULT_TEXT_SIZE = 14;

    UICornerMark();
    /// A component that shows the mark goes on showing it, and owns its layers from then on.
    virtual ~UICornerMark();
    UICornerMark(const UICornerMark&) = delete;
    UICornerMark& operator=(const UICornerMark&) = delete;

    // Properties. ---------------------------------------------------------------------------------

    // Each change refreshes the component that shows the mark.

    void SetText(const std::u16string& text);
    const std::u16string& GetText() const;
    void SetTextSize(int pixels);
    int GetTextSize() const;
    void SetTextColor(const Colors::RgbColor& color);
    Colors::RgbColor GetTextColor() const;
    /// Width and height are 0 at first.
    void SetWidth(int width);
    void SetHeight(int height);
    int GetWidth() const;
    int GetHeight() const;
    /// Sets the background, which may be null. The caller owns it, and may destroy it at any time.
    void SetElement(Element* element);
    Element* GetElement() const { return element_.Get(); }
    /// Refreshes the component that shows the mark.
    void UpdateUI();

    // For the component that shows the mark. ------------------------------------------------------

    /// Returns null if no component shows the mark.
    UIComponent* GetComponent() const;
    // Neither layer is ever null.
    UIElementLayer* GetMarkBackgroundLayer() const { return backgroundLayer_.get(); }
    UITextLayer* GetMarkTextLayer() const { return textLayer_.get(); }
    /// Lays out the text in the width of the mark. Does nothing if `component` is null; otherwise,
    /// `component` has no effect.
    void ReLayoutText(UIComponent* component);
    /// Like ReLayoutText, but lays out the text in `width`.
    void MakeLayout(float width, UIComponent* component);

private:
    friend class UIComponent;

    std::unique_ptr<UIElementLayer> backgroundLayer_;
    std::unique_ptr<UITextLayer> textLayer_;
    SharedDataPointer<Element> element_;
    /// The last component that was given the mark. It may have removed the mark since.
    SharedDataPointer<UIComponent> shownOn_;
};

}  // namespace KIVO::QOR
