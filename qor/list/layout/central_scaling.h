#pragma once

namespace KIVO::QOR {

class UIComponent;
class UIListComponent;
class UIListLayoutManager;

/// On a watch, makes the items of a list smaller and fainter with their distance from the middle.
struct CentralScaling {
    /// Despite its name, only scales the shown children of the manager. Does nothing on other
    /// devices than a watch.
    void UpdateLayout(const UIListLayoutManager& manager) const;

    /// The scale and the alpha of an item in the middle. An alpha above 1 counts as 1.
    float maxScale = 1.12f;
    float minScale = 1.0f / 3;  // the least scale and alpha; ignored if it is above the maximum
    /// The change of scale and alpha at 76 vp from the middle. The change grows with the square of
    /// the distance.
    float curvature = -0.34f;

private:
    /// If the list has no height yet, only requests a layout with the next frame, which then scales
    /// all children.
    void ScaleChild(UIComponent& child, UIListComponent& list) const;
};

}  // namespace KIVO::QOR
