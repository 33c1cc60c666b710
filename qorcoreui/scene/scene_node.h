#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/node.h"
#include "base/rarely_set.h"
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

/// The render thread's copy of one layer: how the layer is shown, and a recording of its drawing.
///
/// - Coverage: the area on which a node and all nodes below it draw.
/// - Scroll clip: the node of a layer group with scrolled content, see UILayer::IsScrolledContent.
///   It draws nothing, but clips all nodes below it to the rectangle of the group's parent.
///
/// While the UI thread waits, SceneGraph calls Update for each changed layer, and then
/// UpdateCoverage from the leaves up. To draw a frame, SceneGraph calls OnProcess on the root,
/// which adds the nodes that are needed to a PlayList. The PlayList calls Draw.
class SceneNode : public Node {
public:
    bool IsCopyOf(const UILayer& layer) const;
    SceneNode* FirstChild() const { return static_cast<SceneNode*>(GetFirstChild()); }
    SceneNode* NextSibling() const { return static_cast<SceneNode*>(GetNext()); }

    /// Copies the layer and marks it as clean. If its render task is dirty or this node is new,
    /// `recorder` records the drawing of the task. Marks the old and the new area of the layer
    /// for repainting. The node must already have its place in the tree.
    void Update(const UILayer& layer, const SceneManager& manager, CanvasHolder& recorder);
    /// Computes the coverage from that of the children, which must be up to date.
    void UpdateCoverage();
    /// Returns the coverage, in coordinates of the window.
    const RectT<int>& GetCoverage() const { return copy_.coverage; }

    /// Adds this node and all below it to `list`, as far as they are needed to draw `dirty`, which
    /// is in pixels of the output.
    void OnProcess(PlayList& list, const RectT<int>& dirty) const;
    /// Draws this node, without those below it. A scroll clip begins its clip instead.
    void Draw(PlatformCanvas& canvas) const;
    /// Returns whether the node begins a clip for its later siblings (RenderTaskClipBeginLayer).
    bool BeginsClip() const { return copy_.openedClips > 0; }
    /// Returns whether the node ends such a clip (RenderTaskRestoreLayer).
    bool EndsClip() const { return copy_.openedClips < 0; }
    bool IsScrollClip() const { return copy_.isScrollClip; }
    /// Returns true if the scroll clips above do not clip this node.
    bool IsNeverClipped() const { return copy_.neverClipped; }
    /// Returns an area that the node surely fills with opaque pixels. For a node that begins a
    /// clip, returns an area that the clip surely lets through. In pixels of the output.
    InnerArea GetSolidArea() const;

    /// Marks the area of this node for repainting. Call it before the node leaves the tree.
    void MergeDirtyWhenDelete(const SceneManager& manager) const;
    /// Forgets the layer and its drawing, so that another layer can use the node.
    void Reset();

private:
    static constexpr uint64_t NO_LAYER = UINT64_MAX;

    struct Copy {
        uint64_t layerId = NO_LAYER;
        bool visible = true;
        bool needClip = true;
        bool neverClipped = false;
        bool sortChildren = false;
        bool saves = true;          // Draw saves the canvas, clips it if needed, and restores it
        bool isScrollClip = false;  // see the class comment
        bool setsAlpha = false;     // each playback sets `alpha` on the recorded items
        float alpha = 1;
        int zOrder = 0;
        int openedClips = 0;
        SkMatrix matrix;
        SkRRect solidShape;                // see GetSolidArea; `matrix` maps it to the window
        RarelySet<std::string> traceName;  // see UILayerGroup; set only while a trace is written
        /// The area on which the layer draws, or that a scroll clip lets through, in coordinates of
        /// the window.
        RectT<int> drawnRect;
        RectT<int> coverage;
    };

    /// Records the drawing if it has changed, and sets the fields of the copy that depend on it.
    /// Needs `needClip`, `openedClips` and `drawnRect`, and may extend `drawnRect`.
    void Record(const UILayer& layer, bool isNew, CanvasHolder& recorder);
    /// Extends `drawnRect` to all pixels that the drawing touches. Only for a layer that does not
    /// clip.
    void ExtendDrawnRectToDrawing();
    /// Saves the canvas and begins the clip of a scroll clip. PlayList restores the canvas.
    void BeginScrollClip(PlatformCanvas& canvas) const;
    /// If the node begins or ends a clip, marks the area of all its siblings for repainting: a
    /// change of the clip may hide or show any of them.
    void MarkClippedSiblings(const SceneManager& manager) const;

    /// Returns whether the node or one below it may show in `dirty`.
    bool NeedDraw(const RectT<int>& dirty) const;
    std::vector<const SceneNode*> GetChildrenByZOrder() const;
    void ProcessChildren(PlayList& list, const RectT<int>& dirty) const;
    /// Plays the recording on the canvas.
    void ProcessCanvas(PlatformCanvas& canvas) const;

    Copy copy_;
    DrawCmdList drawing_;
};

}  // namespace KIVO::QOR
