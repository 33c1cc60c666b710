#pragma once

#include <cstdint>
#include <vector>

#include "base/node.h"
#include "include/core/SkMatrix.h"
#include "qorcoreui/scene/inner_area.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class CanvasHolder;
class PlatformCanvas;
class PlayList;
class SceneManager;
class UILayer;

/// The render thread's copy of one layer: how the layer is shown, and what it last drew.
class SceneNode : public Node {
public:
    bool IsCopyOf(const UILayer& layer) const;
    SceneNode* FirstChild() const { return static_cast<SceneNode*>(GetFirstChild()); }
    SceneNode* NextSibling() const { return static_cast<SceneNode*>(GetNext()); }

    /// Copies the layer, lets it draw into `recorder` when it has something new to show or this
    /// node is new, and reports what has to be repainted. The node is in its place by then; the
    /// layer is clean afterwards.
    void Update(const UILayer& layer, const SceneManager& manager, CanvasHolder& recorder);
    /// Notes what this node and all below it cover. Called once they are up to date.
    void UpdateCoverage();
    /// In coordinates of the window.
    const RectT<int>& GetCoverage() const { return copy_.coverage; }

    /// Lists this node and all below it, as far as they touch `dirty`, in pixels of the output.
    void OnProcess(PlayList& list, const RectT<int>& dirty) const;
    /// This node alone. One that scrolls begins a clip instead.
    void Draw(PlatformCanvas& canvas) const;
    /// As RenderTask::GetOpenedClips.
    int GetOpenedClips() const { return copy_.openedClips; }
    bool Scrolls() const { return copy_.scrolls; }
    /// Whether it is drawn outside the clips of the nodes that scroll.
    bool IsNeverClipped() const { return copy_.neverClipped; }
    /// Where nothing is to be seen of what was drawn before this node; for one that begins a clip,
    /// where all is to be seen of what comes after. In pixels of the output.
    InnerArea GetSolidArea() const;

    /// Reports what has to be repainted without the node. It is still in its place.
    void MergeDirtyWhenDelete(const SceneManager& manager) const;
    /// Forgets the layer.
    void Reset();

private:
    static constexpr uint64_t NO_LAYER = UINT64_MAX;

    struct Copy {
        uint64_t layerId = NO_LAYER;
        bool visible = true;
        bool needClip = true;
        bool neverClipped = false;
        bool sortChildren = false;
        bool saves = true;     // the canvas, around its own drawing; only then can it clip
        bool scrolls = false;  // what is below is cut to `solidShape`, and to `dirtyRect`
        bool setsAlpha = false;
        float alpha = 1;
        int zOrder = 0;
        int openedClips = 0;  // for the siblings after it; negative when it ends theirs
        SkMatrix matrix;
        SkRRect solidShape;    // in coordinates of the layer
        RectT<int> dirtyRect;  // what the layer covers, in coordinates of the window
        RectT<int> coverage;   // the same for the layer and all below it
    };

    void Record(const UILayer& layer, bool isNew, CanvasHolder& recorder);
    /// Extends the dirty rectangle to all that the layer draws. For a layer that does not clip.
    void ExtendDirtyRectToDrawing();
    /// Clips the canvas to the scroller for all below this node, until it is restored.
    void BeginScroller(PlatformCanvas& canvas) const;
    /// All that the node's clip may hide or bare, if it begins or ends one.
    void MergeClippedSiblings(const SceneManager& manager) const;

    /// Whether the node or one below it shows in `dirty`.
    bool NeedDraw(const RectT<int>& dirty) const;
    /// Despite its name, fills an empty list with all children, by their z order.
    void GetChildSceneNode(std::vector<const SceneNode*>& children) const;
    void ProcessChildren(PlayList& list, const RectT<int>& dirty) const;
    void ProcessCanvas(PlatformCanvas& canvas) const;

    Copy copy_;
    DrawCmdList drawing_;
};

}  // namespace KIVO::QOR
