#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace KIVO {

/// Describes the source of an event to the accessibility service. Fields that do not apply to the
/// component keep their defaults.
struct BarrierfreeEventRecord {
    void AddText(const std::wstring& added) { text.push_back(added); }

    int32_t componentId = -1;
    std::wstring description;
    std::string className;
    std::vector<std::wstring> text;
    bool checked = false;
    bool enabled = false;
    bool password = false;
    // For a list: the positions of the first and the last visible item, and the number of items.
    int32_t fromIndex = -1;
    int32_t toIndex = -1;
    int32_t itemCount = -1;
    // For a progress bar: its maximum minus its minimum, and its progress.
    int32_t rangeSize = -1;
    int32_t rangeValue = -1;
    // For a changed text: the start of the change, the whole text before it, and the numbers of
    // removed and added UTF-16 units.
    int32_t index = -1;
    std::wstring beforeText;
    int32_t removedCount = 0;
    int32_t addedCount = 0;
    // For a component that scrolls: whether it can scroll now, its scroll position, and the largest
    // one. Positions are in pixels.
    bool scrollable = false;
    int32_t scrollX = 0;
    int32_t scrollY = 0;
    int32_t maxScrollX = 0;
    int32_t maxScrollY = 0;
};

struct BarrierfreeEvent : BarrierfreeEventRecord {
    /// Each type has a bit of its own, so that types can be combined to a mask.
    enum Type : int32_t {
        CLICKED = 0x1,
        LONG_CLICKED = 0x2,
        VALUE_CHANGED = 0x4,
        FOCUSED = 0x8,
        TEXT_CHANGED = 0x10,
        TOAST = 0x40,
        CONTENT_CHANGED = 0x800,
        SCROLLED = 0x1000,
        ANNOUNCEMENT = 0x4000,
        BARRIERFREE_FOCUSED = 0x8000,
        BARRIERFREE_FOCUS_CLEARED = 0x10000,
        SCROLL_STARTED = 0x1000000,
        HOST_TOAST = 0x2000000,  // the host sends this type, and the service gets TOAST
    };

    /// The class name of a toast's event, which any component can send.
    static constexpr const char* TOAST_CLASS_NAME = "Toast";

    bool IsToast() const { return className == TOAST_CLASS_NAME; }

    int32_t type = 0;
};

/// A component as the accessibility service sees it.
struct BarrierfreeNodeInfo {
    struct Range {
        int32_t current = 0;
        int32_t max = 0;
        int32_t min = 0;
    };
    struct Collection {
        int32_t rowCount = 0;
        int32_t columnCount = 1;
        bool multiSelectable = false;
    };
    struct CollectionItem {
        int32_t row = 0;
        int32_t rowSpan = 1;
        int32_t column = 0;
    };

    int32_t componentId = -1;
    int32_t virtualId = -1;  // id of a part that is no component; -1 is the component itself
    int32_t parentId = -1;
    std::wstring description;
    std::wstring name;
    std::string className;
    std::vector<int32_t> childIds;
    std::vector<int32_t> actions;  // the possible scroll actions, of BarrierfreeAction::Type
    std::optional<Range> range;    // for a progress bar
    double width = 0;
    double height = 0;
    double x = 0;  // x and y are the position in the window
    double y = 0;
    bool enabled = false;
    bool focused = false;
    bool selected = false;
    bool checkable = false;
    bool checked = false;
    bool clickable = false;
    bool focusable = false;
    bool longClickable = false;
    bool visibleToUser = false;
    bool scrollable = false;
    // For a text component.
    std::wstring text;
    std::wstring hint;
    uint32_t inputType = 0;
    uint32_t maxTextLength = UINT32_MAX;  // no limit
    bool password = false;
    bool editable = false;
    std::optional<Collection> collection;          // for a list
    std::optional<CollectionItem> collectionItem;  // for an item of a list
};

/// A request of the accessibility service to a component.
struct BarrierfreeAction {
    enum Type : int32_t {
        SET_FOCUS = 64,
        CLEAR_FOCUS = 128,
        SCROLL_FORWARD = 4096,
        SCROLL_BACKWARD = 8192,
    };

    int32_t componentId = -1;
    int32_t type = 0;
};

}  // namespace KIVO
