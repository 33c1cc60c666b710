#pragma once

#include <cstdint>

#include "base/node.h"
#include "include/core/SkMatrix.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class PlatformCanvas;
class SceneManager;
class UILayer;

/// The render thread's copy of one layer: how the layer is shown, and what it last drew.
class SceneNode : public Node {
public:
    bool IsCopyOf(const UILayer& layer) const;
    SceneNode* FirstChild() const { return static_cast<SceneNode*>(GetFirstChild()); }
    SceneNode* NextSibling() const { return static_cast<SceneNode*>(GetNext()); }

    /// Copies the layer, lets it draw when it has something new to show or this node is new, and
    /// reports what has to be repainted. The layer is clean after it.
    void Update(const UILayer& layer, const SceneManager& manager);
    /// Notes what this node and all below it cover. Called once they are up to date.
    void UpdateCoverage();

    /// Draws this node and all below it, as far as they touch `dirty`, in pixels of the output.
    void OnProcess(PlatformCanvas& canvas, const RectT<int>& dirty);

    void MergeDirtyWhenDelete(const SceneManager& manager) const;
    /// Forgets the layer.
    void Reset();

private:
    static constexpr uint64_t NO_LAYER = UINT64_MAX;

    struct Copy {
        uint64_t layerId = NO_LAYER;
        bool visible = true;
        bool needClip = true;
        bool sortChildren = false;
        bool saveAndRestore = true;
        int zOrder = 0;
        bool setsAlpha = false;
        bool alphaFromItems = false;  // `alpha` multiplies what was recorded, or replaces it
        float alpha = 1;
        SkMatrix matrix;
        RectT<int> dirtyRect;    // what the layer covers, in coordinates of the window
        RectT<int> coverage;     // the same for the layer and all below it
        bool isBracket = false;  // begins a clip for the nodes after it, or ends one
    };

    void Record(const UILayer& layer, bool isNew);
    void Draw(PlatformCanvas& canvas) const;
    void ProcessCanvas(PlatformCanvas& canvas) const;

    Copy copy_;
    DrawCmdList drawing_;
};

}  // namespace KIVO::QOR
