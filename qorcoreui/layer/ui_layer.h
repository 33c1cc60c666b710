#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "base/id.h"
#include "base/rarely_set.h"
#include "qorcoreui_adapter/geometry/obj_abs_geometry.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class CanvasHolder;
class IElement;
class RenderTask;
class UILayerGroup;

/// One node of the retained tree that components describe themselves with: where something is
/// drawn, how, and, through its render task, what.
///
/// Layers belong to the UI thread. The scene graph reads them while that thread waits.
class UILayer {
public:
    enum State : int {
        CLEAN = 0,
        CHILD_DIRTY = 1,  // something below it changed
        DIRTY = 2,
        ADDED = 3,
        REMOVED = 4,  // counts as absent until it is added again
    };
    enum ClipMode : int {
        CLIP_NEVER = 0,
        CLIP_ALWAYS = 1,
        CLIP_LIKE_PARENT = 2,
        CLIP_BY_SCROLLERS = 3,  // cut by what scrolls around the layer, unless its parent never is
    };

    UILayer();
    /// Takes the layer out of its group.
    virtual ~UILayer();
    UILayer(const UILayer&) = delete;
    UILayer& operator=(const UILayer&) = delete;

    uint64_t GetId() const { return id_.Get(); }
    virtual bool IsGroup() const { return false; }
    UILayerGroup* GetParent() const { return parent_; }
    /// Null for a layer that shows nothing of its own.
    RenderTask* GetRenderTask() const { return renderTask_.get(); }
    /// 1 for a layer that begins a clip of the siblings after it, -1 for one that ends it, else 0.
    int GetOpenedClips() const;
    /// Null for a layer that shows no element.
    virtual IElement* GetElement() const { return nullptr; }
    /// The last child of a group, or a plain layer itself.
    virtual UILayer* GetLastChild() { return this; }

    // Changes. A layer has three marks for the next frame:
    // - InvalidatePosition: compute the position again;
    // - SetDirty: copy the layer into the scene graph again;
    // - SetRenderDirty, together with SetDirty: draw it again.
    // Invalidate is SetDirty and a request for a frame. -------------------------------------------

    /// Also marks its ancestors as holding a change.
    void SetDirty();
    /// SetDirty for the layer and all below it.
    virtual void SetChildrenDirty() { SetDirty(); }
    /// Marks the ancestors alone.
    void RequestParentDirty();
    /// A thread without a frame director requests no frame.
    virtual void Invalidate();
    void SetRenderDirty();
    /// For a group: marks all that is below it, and not the group's own drawing.
    virtual void SetRenderDirtyRecursive() { SetRenderDirty(); }

    bool IsClean() const { return state_ == CLEAN; }
    bool IsChildDirty() const { return state_ == CHILD_DIRTY; }
    bool IsDirty() const { return state_ == DIRTY || state_ == ADDED; }
    bool IsAdded() const { return state_ == ADDED; }
    bool IsRemoved() const { return state_ == REMOVED; }
    /// For the scene graph, once it has taken the changes over.
    void ResetDirty() const { state_ = CLEAN; }

    // Joining and leaving the scene. --------------------------------------------------------------

    /// Makes the layer, and all below it, drawable: render tasks are made here.
    void AddToScene();
    /// Deletes the render tasks of the layer and all below it. The layers stay in their groups.
    virtual void RemoveFromSceneGraph();
    /// Changes the state to ADDED, and leaves the render tasks as they are.
    void SetDirtyAdded();
    /// Changes the state to REMOVED, and leaves the render tasks as they are.
    void SetDirtyRemoved();

    // Geometry, relative to the parent. -----------------------------------------------------------

    void SetPosition(int x, int y);
    void SetPosition(const Vector2<int>& position) { SetPosition(position.x, position.y); }
    void SetWidth(int width);
    void SetHeight(int height);
    void SetRect(const RectT<int>& rect);
    virtual void SetPivotX(float x);
    virtual void SetPivotY(float y);
    virtual void SetScaleX(float scale);
    virtual void SetScaleY(float scale);
    /// Degrees.
    virtual void SetRotation(float degrees);

    int GetX() const { return geometry_.x; }
    int GetY() const { return geometry_.y; }
    int GetWidth() const { return geometry_.width; }
    int GetHeight() const { return geometry_.height; }
    Vector2<int> GetPosition() const { return {GetX(), GetY()}; }
    RectT<int> GetRect() const { return {GetX(), GetY(), GetWidth(), GetHeight()}; }
    float GetPivotX() const { return geometry_.pivotX; }
    float GetPivotY() const { return geometry_.pivotY; }
    float GetScaleX() const { return geometry_.scaleX; }
    float GetScaleY() const { return geometry_.scaleY; }
    float GetRotation() const { return geometry_.rotation; }

    // In the window, as of the last Update. -------------------------------------------------------

    int GetAbsX() const { return geometry_.absRect.x; }
    int GetAbsY() const { return geometry_.absRect.y; }
    Vector2<int> GetAbsPosition() const { return {GetAbsX(), GetAbsY()}; }
    /// The four corners, in place of what `points` held.
    void GetAbsPoints(std::vector<Vector2<int>>& points) const { geometry_.GetAbsPoints(points); }
    /// What the clips of the ancestors leave of the layer.
    const RectT<int>& GetClipRect() const { return clipRect_; }
    /// All that the layer's drawing can touch while it is not clipped.
    virtual RectT<int> GetDirtyRect() const { return geometry_.absRect; }
    /// All that the layer draws on. One that does not clip itself goes out of sight once the clips
    /// of its ancestors leave nothing of it.
    RectT<int> GetCoveredRect() const;
    /// Whether any of it may show in the next frame: it is not hidden, nor out of view, and its
    /// tree has an output. One that has moved since the last Update counts as in view.
    bool CanBeSeen() const;
    /// Returns what the scrollers above the layer leave of an area of the window: all of it for a
    /// layer with CLIP_NEVER.
    RectT<int> ClipByScrollers(const RectT<int>& area) const;
    const ObjAbsGeometry& GetGeometory() const { return geometry_; }
    /// Has the next Update compute the position of the layer again, and of those below it.
    void InvalidatePosition();
    /// Called from Update whenever the layer's place was computed anew.
    void SetComponentPositionChangeCallBack(const std::function<void()>& callback) {
        positionChanged_.Edit() = callback;
    }

    // Appearance. ---------------------------------------------------------------------------------

    /// Clamped to 0..1, NaN to 0; multiplied with the alphas of the ancestors.
    virtual void SetAlpha(float alpha);
    float GetAlpha() const { return alpha_; }
    /// Whether the layer or an ancestor has an alpha. Without one the drawing keeps its own.
    bool HasCombinedAlpha() const { return hasCombinedAlpha_; }
    float GetCombinedAlpha() const { return combinedAlpha_; }
    /// Two switches: the layer and all below it show while both are on.
    virtual void SetRenderFlag(bool enabled);
    bool GetRenderFlag() const { return renderFlag_; }
    virtual void SetDrawEnable(bool enabled);
    bool GetDrawEnable() const { return drawEnable_; }
    bool IsVisible() const { return renderFlag_ && drawEnable_; }
    /// Sets whether the layer, and those below it that clip, are cut to its rectangle. If not, only
    /// the scrollers around the layer cut it, like a shadow. Until the first call, a layer clips if
    /// its parent does; a root clips.
    void SetClipEnable(bool clip) { SetClipMode(clip ? CLIP_ALWAYS : CLIP_BY_SCROLLERS); }
    bool NeedClip() const { return GetClipMode() == CLIP_ALWAYS; }
    /// An application that switches the clip off means CLIP_NEVER.
    void SetClipMode(ClipMode mode);
    /// A layer with CLIP_LIKE_PARENT returns its parent's mode.
    ClipMode GetClipMode() const { return presentClip_; }

    // Drawing. ------------------------------------------------------------------------------------

    /// Computes what the layer shows in the window: place, clip and alpha. Returns whether it
    /// moved. `force` is set when the parent did; `clip` is the nearest clip above, or null.
    virtual bool Update(bool force, const RectT<int>* clip);
    /// Where a layer stands in a picture of a tree that is drawn without a scene.
    struct PicturePlace {
        static constexpr int MAX_DRAWING_SIZE = 1 << 30;  // pixels

        bool Clips() const { return clipMode == CLIP_ALWAYS; }

        ObjAbsGeometry geometry;
        ClipMode clipMode = CLIP_ALWAYS;
        /// What the layers below may draw on, and the layer itself where it clips.
        RectT<int> clip{-MAX_DRAWING_SIZE / 2, -MAX_DRAWING_SIZE / 2, MAX_DRAWING_SIZE,
                        MAX_DRAWING_SIZE};
        /// Multiplied with the alphas of the ancestors in the picture.
        float alpha = 1;
        /// The nearest ancestor in which the layer scrolls, or null.
        const PicturePlace* scroller = nullptr;
    };
    /// Draws the layer, if it is visible, into the picture in which its parent stands there.
    virtual void Process(CanvasHolder& holder, const PicturePlace& parent);

    // For the owner, who marks the layer dirty after a change. ------------------------------------

    /// The drawing order among siblings, where their group sorts them.
    int zOrder = 0;
    bool sortChildren = false;
    /// For the group that holds what scrolls in its parent, and draws nothing itself: a parent that
    /// clips also clips all that is in the group, except CLIP_NEVER. Set before it is first shown.
    bool scrollsInParent = false;
    /// Returns whether the layer is such a group in a parent that clips.
    bool IsClippedByScroller() const;
    /// Whether the group's destructor deletes this layer.
    bool deletedWithParent = true;
    /// What the layer is among its siblings, where their group keeps them apart; else -1.
    int8_t slot = -1;

protected:
    /// Makes the render task, where there is none yet.
    virtual void BeforeAddToScene() {}
    virtual void AfterAddToScene() {}

    PicturePlace GetPlaceInPicture(const PicturePlace& parent) const;

    std::unique_ptr<RenderTask> renderTask_;

private:
    friend class UILayerGroup;

    /// Whether anything shows the tree of which this is the root.
    virtual bool HasOutput() const { return true; }
    void SetParent(UILayerGroup* parent);
    /// Has the next Update visit this layer. It skips groups in which no layer has requested it.
    void RequestUpdate();
    void MarkDirty();
    bool IsScaledOrTurned() const;
    /// Whether the value is a new one.
    bool SetTransform(float ObjAbsGeometry::*field, float value);
    ClipMode GetClipBelow(ClipMode parent) const {
        const bool isParents = clipMode_ == CLIP_LIKE_PARENT ||
                               (clipMode_ == CLIP_BY_SCROLLERS && parent == CLIP_NEVER);
        return isParents ? parent : clipMode_;
    }
    /// Whether the clips of its ancestors leave nothing of the layer. Those above the nearest
    /// scroller count only where that doesn't cut it.
    bool IsClippedAway() const;
    /// The alpha in the window. Whether it changed.
    bool CalcAlpha();

    ID id_;
    UILayerGroup* parent_ = nullptr;
    mutable int state_ = CLEAN;  // the scene graph, to which layers are const, resets it
    ClipMode clipMode_ = CLIP_LIKE_PARENT;
    ClipMode presentClip_ = CLIP_ALWAYS;
    bool updateChildren_ = true;  // of a group
    bool drawEnable_ = true;
    bool renderFlag_ = true;
    bool hasAlpha_ = false;
    bool hasCombinedAlpha_ = false;
    float alpha_ = 1;
    float combinedAlpha_ = 1;
    RectT<int> clipRect_;
    ObjAbsGeometry geometry_;
    RarelySet<std::function<void()>> positionChanged_;
};

}  // namespace KIVO::QOR
