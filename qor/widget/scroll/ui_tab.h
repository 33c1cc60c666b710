#pragma once

#include "qor/label/ui_text.h"

namespace KIVO::QOR {

class UITabList;

/// A text that can be a tab of a UITabList.
class UITab : public UIText {
    QOR_TYPE(UITab, UIText)

public:
    UITab();

    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// Returns null if the tab is in no list.
    UITabList* GetTabList() const;
    /// Returns UITabList::NO_TAB if the tab is in no list.
    int GetTabPosition() const;
    /// Does nothing if the tab is in no list.
    void Select();
};

}  // namespace KIVO::QOR
