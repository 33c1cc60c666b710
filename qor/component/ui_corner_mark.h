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

/// A short text on a background, in the upper corner at which a component begins. It is shown by
/// UIComponent::SetCornerMark, on one component at a time; either may end first.
class UICornerMark {
public:
    static constexpr int DEFAULT_TEXT_SIZE = 14;

    UICornerMark();
    /// Layers that a component still shows stay there, and end with it.
    virtual ~UICornerMark();
    UICornerMark(const UICornerMark&) = delete;
    UICornerMark& operator=(const UICornerMark&) = delete;

    // Each change refreshes the component that the mark is set on. --------------------------------

    void SetText(const std::u16string& text);
    const std::u16string& GetText() const;
    void SetTextSize(int pixels);
    int GetTextSize() const;
    void SetTextColor(const Colors::RgbColor& color);
    Colors::RgbColor GetTextColor() const;
    /// 0 by 0 at first.
    void SetWidth(int width);
    void SetHeight(int height);
    int GetWidth() const;
    int GetHeight() const;
    /// The background. It stays with the caller, and may end first.
    void SetElement(Element* element);
    Element* GetElement() const { return element_.Get(); }
    void UpdateUI();

    // For the component. --------------------------------------------------------------------------

    /// Null while the mark is not set.
    UIComponent* GetComponent() const;
    /// Never null.
    UIElementLayer* GetMarkBackgroundLayer() const { return backgroundLayer_.get(); }
    UITextLayer* GetMarkTextLayer() const { return textLayer_.get(); }
    /// Lay out the text, in the mark's width or in another. Nothing happens for null.
    void ReLayoutText(UIComponent* component);
    void MakeLayout(float width, UIComponent* component);

private:
    friend class UIComponent;

    std::unique_ptr<UIElementLayer> backgroundLayer_;
    std::unique_ptr<UITextLayer> textLayer_;
    SharedDataPointer<Element> element_;
    SharedDataPointer<UIComponent> shownOn_;  // the last one, which may have forgotten the mark
};

}  // namespace KIVO::QOR
