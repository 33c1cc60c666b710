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
class PicturePlace;
class RenderTask;
class UILayerGroup;

/// A rectangle in which a component draws, with its position, transform, clip and alpha. The layers
/// of a window form a tree. The render task of a layer draws its content.
///
/// A scroller is a layer that clips and has scrolled content: a child group with `scrollsInParent`.
///
/// The course of events:
/// 1. AddToScene creates the render tasks of a layer and of all layers below it.
/// 2. The owner changes the layer. The layer marks itself for the next frame, and most setters
///    request that frame.
/// 3. Update, called on the root once per frame, reaches the marked layers. It computes what also
///    depends on the ancestors: the position in the window, the clip and the combined alpha.
/// 4. The scene graph copies the dirty layers, records again what has changed in their drawings,
///    and removes their marks.
///
/// Layers belong to the UI thread. The scene graph reads them on the render thread, while the UI
/// thread waits.
///
/// RenderToCanvas of a group draws its layers without a scene graph, see PicturePlace.
class UILayer {
public:
    enum State : int {
        CLEAN = 0,
        CHILD_DIRTY = 1,  // only layers below it have changed
        DIRTY = 2,
        ADDED = 3,
        REMOVED = 4,  // not shown until it is added again
    };
    /// Tells what cuts the drawing of the layer off. With CLIP_NEVER and CLIP_BY_SCROLLERS, the
    /// drawing may reach beyond the layer's rectangle, as a shadow does. IsClippedAway tells when
    /// such a layer disappears.
    enum ClipMode : int {
        CLIP_NEVER = 0,         // nothing
        CLIP_ALWAYS = 1,        // its own rectangle, and those of all ancestors that clip
        CLIP_LIKE_PARENT = 2,   // what its parent's mode says; a root has CLIP_ALWAYS
        CLIP_BY_SCROLLERS = 3,  // only scrollers; nothing if its parent has CLIP_NEVER
    };

    UILayer();
    virtual ~UILayer();
    UILayer(const UILayer&) = delete;
    UILayer& operator=(const UILayer&) = delete;

    uint64_t GetId() const { return id_.Get(); }
    virtual bool IsGroup() const { return false; }
    UILayerGroup* GetParent() const { return parent_; }
    /// Removes the layer from its group, if it is in one.
    void LeaveParent();
    /// Returns null if the layer has no content of its own, or no render task has been created yet.
    RenderTask* GetRenderTask() const { return renderTask_.get(); }
    /// Returns 1 if the layer begins a clip for the siblings after it, -1 if it ends such a clip,
    /// else 0.
    int GetOpenedClips() const;
    /// Returns null if the layer shows no element.
    virtual IElement* GetElement() const { return nullptr; }
    /// Returns the last child of a group. A layer that is no group returns itself.
    virtual UILayer* GetLastChild() { return this; }

    // Marks for the next frame. -------------------------------------------------------------------

    // A layer can have three marks:
    // - The position has changed: Update computes it again. InvalidatePosition sets this mark.
    // - The layer is dirty: the scene graph copies it again. SetDirty sets this mark.
    // - The drawing has changed: the scene graph records it again when it copies the layer.
    //   SetRenderDirty sets this mark.

    /// Makes the next Update visit the layer, and the scene graph copy it.
    void SetDirty();
    /// Calls SetDirty on the layer and on all layers below it.
    virtual void SetChildrenDirty() { SetDirty(); }
    /// Marks only the ancestors, as having a dirty child.
    void RequestParentDirty();
    /// Calls SetDirty and requests a frame. Without a QORUIDirector, logs an error instead of the
    /// request.
    virtual void Invalidate();
    void SetRenderDirty();
    /// Calls SetRenderDirty on the layer. A group has no drawing of its own, and calls it on all
    /// layers below.
    virtual void SetRenderDirtyRecursive() { SetRenderDirty(); }

    bool IsClean() const { return state_ == CLEAN; }
    bool IsChildDirty() const { return state_ == CHILD_DIRTY; }
    bool IsDirty() const { return state_ == DIRTY || state_ == ADDED; }
    bool IsAdded() const { return state_ == ADDED; }
    bool IsRemoved() const { return state_ == REMOVED; }
    /// Called by the scene graph when it has copied the layer. CHILD_DIRTY stays until then, even
    /// if the layers below are clean again.
    void ResetDirty() const { state_ = CLEAN; }

    // Joining and leaving the scene. --------------------------------------------------------------

    /// Creates the render tasks of the layer and of all layers below it, and marks them as ADDED.
    void AddToScene();
    /// Deletes the render tasks of the layer and of all layers below it, and marks them as REMOVED.
    /// The layers stay in their groups.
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

    // Position in the window. ---------------------------------------------------------------------

    // The getters return what the last Update has computed.

    int GetAbsX() const { return geometry_.absRect.x; }
    int GetAbsY() const { return geometry_.absRect.y; }
    Vector2<int> GetAbsPosition() const { return {GetAbsX(), GetAbsY()}; }
    /// Replaces the content of `points` by the four corners.
    void GetAbsPoints(std::vector<Vector2<int>>& points) const { geometry_.GetAbsPoints(points); }
    /// Returns the part of the layer's rectangle that is left by the clips of its ancestors. If no
    /// ancestor clips, the rectangles of all ancestors count as clips: the handling of touches
    /// relies on this.
    const RectT<int>& GetClipRect() const { return clipRect_; }
    /// Returns the layer's rectangle, or a larger one if its drawing reaches further, like a
    /// shadow.
    virtual RectT<int> GetDirtyRect() const { return geometry_.absRect; }
    /// Returns the visible part of the area that the layer draws on. This is empty for a layer
    /// outside the clips of its ancestors, even if the layer itself does not clip.
    RectT<int> GetCoveredRect() const;
    /// Returns whether a part of the layer may be visible in the next frame: the layer is not
    /// hidden, it is in view, and its tree has an output. If the layer or an ancestor has moved
    /// since the last Update, the layer counts as in view.
    bool CanBeSeen() const;
    /// Returns the part of `area` that is left by the scrollers around the layer. With CLIP_NEVER,
    /// that is the whole area.
    RectT<int> ClipByScrollers(const RectT<int>& area) const;
    const ObjAbsGeometry& GetGeometory() const { return geometry_; }
    /// Makes the next Update compute the position of this layer and of all layers below it again.
    void InvalidatePosition();
    /// Sets the callback that Update calls after it has computed the layer's position again.
    void SetComponentPositionChangeCallBack(const std::function<void()>& callback) {
        positionChanged_.Edit() = callback;
    }

    // Appearance. ---------------------------------------------------------------------------------

    /// Limits `alpha` to 0..1; NaN becomes 0. The layer is drawn with its alpha multiplied by those
    /// of its ancestors.
    virtual void SetAlpha(float alpha);
    float GetAlpha() const { return alpha_; }
    /// Returns whether an alpha was set for the layer or an ancestor. If not, the layer is drawn
    /// without a change of its alpha.
    bool HasCombinedAlpha() const { return hasCombinedAlpha_; }
    /// Returns the product of the alphas of the layer and its ancestors, as of the last Update.
    float GetCombinedAlpha() const { return combinedAlpha_; }

    // The layer and all layers below it are visible only while the render flag and the draw flag
    // are both set. There are two, so that a layer can be hidden for two independent reasons.

    virtual void SetRenderFlag(bool enabled);
    bool GetRenderFlag() const { return renderFlag_; }
    virtual void SetDrawEnable(bool enabled);
    bool GetDrawEnable() const { return drawEnable_; }
    /// Returns whether both flags of this layer are set.
    bool IsVisible() const { return renderFlag_ && drawEnable_; }

    /// Sets the clip mode to CLIP_ALWAYS or, for false, to CLIP_BY_SCROLLERS, as for a shadow. With
    /// CLIP_ALWAYS, the rectangle of the layer also clips the layers below it, except those that do
    /// not clip. Before the first call, the mode is CLIP_LIKE_PARENT.
    void SetClipEnable(bool clip) { SetClipMode(clip ? CLIP_ALWAYS : CLIP_BY_SCROLLERS); }
    bool NeedClip() const { return GetClipMode() == CLIP_ALWAYS; }
    /// Sets the clip mode, and requests no frame. If an application switches the clip of a
    /// component off, use CLIP_NEVER rather than SetClipEnable(false), so that scrollers do not
    /// clip the component either.
    void SetClipMode(ClipMode mode);
    /// Returns the clip mode in effect: Update replaces CLIP_LIKE_PARENT by the mode of the parent.
    ClipMode GetClipMode() const { return clipMode_; }
    /// Returns the mode that the layer has below a parent with `parentMode`.
    ClipMode ResolveClipMode(ClipMode parentMode) const;

    // Frames and pictures. ------------------------------------------------------------------------

    /// Computes the clip mode, position, clip and alpha of the layer in the window. Computes the
    /// position only if it has changed or `force` is true, and returns whether it did so. `clip` is
    /// the clip of the nearest ancestor that clips. If none does, `clip` is null, and the clip
    /// rectangle of the parent counts.
    virtual bool Update(bool force, const RectT<int>* clip);
    /// Draws the layer into a picture, if it is visible. `parent` is the place of its parent there.
    virtual void Process(CanvasHolder& holder, const PicturePlace& parent);

    // Fields for the owner. -----------------------------------------------------------------------

    // After a change of `zOrder` or `sortChildren`, the owner calls SetDirty.

    /// The drawing order among siblings, from low to high. Used if their group has `sortChildren`.
    int zOrder = 0;
    bool sortChildren = false;
    /// Set for a group that holds the scrolled content of its parent and draws nothing itself. If
    /// the parent clips, it clips all layers in the group, except those with CLIP_NEVER. Set this
    /// before the group is shown for the first time.
    bool scrollsInParent = false;
    /// Returns whether the layer is a group with `scrollsInParent` in a parent that clips.
    bool IsScrolledContent() const;
    /// Set if the destructor of the parent deletes this layer.
    bool deletedWithParent = true;
    /// Tells which part of a component the layer shows, such as the background. -1 if the owner
    /// does not need this.
    int8_t slot = -1;

protected:
    /// A layer that draws overrides this, and creates its render task unless there is one already.
    virtual void BeforeAddToScene() {}
    virtual void AfterAddToScene() {}

    std::unique_ptr<RenderTask> renderTask_;

private:
    friend class UILayerGroup;

    /// Called on the root. Returns whether the tree is shown anywhere.
    virtual bool HasOutput() const { return true; }
    void SetParent(UILayerGroup* parent);

    /// Makes the next Update visit this layer. Update skips the children of a group if none of the
    /// layers below the group has requested it.
    void RequestUpdate();
    /// Makes the scene graph copy this layer in the next frame.
    void RequestCopy();

    /// Sets a field of `geometry_`. Returns false if the field had that value already.
    bool SetTransform(float ObjAbsGeometry::*field, float value);
    bool IsScaledOrTurned() const;

    /// Computes the combined alpha. Returns whether it has changed.
    bool CalcAlpha();

    /// Returns the nearest group of scrolled content in which the layer lies. Its parent is the
    /// scroller. Returns null if there is none, or if the layer has CLIP_NEVER.
    const UILayer* FindScrollContent() const;
    /// Returns whether a layer that does not clip disappears, because the clips of its ancestors
    /// leave nothing of its rectangle.
    bool IsClippedAway() const;

    ID id_;
    UILayerGroup* parent_ = nullptr;
    mutable int state_ = CLEAN;  // the scene graph resets the state of const layers
    ClipMode requestedClipMode_ = CLIP_LIKE_PARENT;
    ClipMode clipMode_ = CLIP_ALWAYS;  // in effect; Update replaces CLIP_LIKE_PARENT
    bool updateChildren_ = true;  // set if the next Update has to visit the children of a group
    bool drawEnable_ = true;
    bool renderFlag_ = true;
    bool hasAlpha_ = false;  // set by SetAlpha
    bool hasCombinedAlpha_ = false;
    float alpha_ = 1;
    float combinedAlpha_ = 1;
    RectT<int> clipRect_;
    ObjAbsGeometry geometry_;
    RarelySet<std::function<void()>> positionChanged_;  // most layers have none
};

}  // namespace KIVO::QOR
