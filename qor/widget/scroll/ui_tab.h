#pragma once

#include "qor/label/ui_text.h"

namespace KIVO::QOR {

class UITabList;

/// A text that a UITabList can hold.
class UITab : public UIText {
    QOR_TYPE(UITab, UIText)

public:
    UITab();

    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// Null when it is in none.
    UITabList* GetTabList() const;
    /// -1 without a list.
    int GetTabPosition() const;
    /// Does nothing without a list.
    void Select();
};

}  // namespace KIVO::QOR
