#include "qorcoreui/scene/scene_node.h"

#include <algorithm>
#include <optional>

#include "base/logger.h"
#include "base/trace.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui/scene/play_list.h"
#include "qorcoreui/scene/scene_manager.h"
#include "qorcoreui_adapter/canvas/bounds_canvas.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/op_item.h"
#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/canvas/skia_canvas.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"

namespace KIVO::QOR {

namespace {

bool Touches(const RectT<int>& windowRect, const RectT<int>& dirty) {
    return ScaleRenderBuffer::GetInstance().ToOutput(windowRect).Overlaps(dirty);
}

SkMatrix ToOutput(const SkMatrix& matrix) {
    const ScaleRenderBuffer& scale = ScaleRenderBuffer::GetInstance();
    if (!scale.IsScaled()) {
        return matrix;
    }
    SkMatrix scaled(matrix);
    scaled.postScale(scale.scaleX, scale.scaleY);
    return scaled;
}

/// Returns whether the drawing surely stays within the layer's rectangle in the window, and leaves
/// the matrix and the clip of the canvas as they are. False if the geometry has changed since
/// UILayer::Update, because that rectangle is out of date then.
bool Fits(const UILayer& layer, const DrawCmdList& drawing) {
    return !layer.GetGeometory().changed &&
           drawing.KeepsWithin(SkRect::MakeIWH(layer.GetWidth(), layer.GetHeight()));
}

/// Returns whether the canvas has to be saved before the layer's drawing and restored after it:
/// the drawing has to be clipped, or it may change the canvas itself.
bool NeedsSave(const UILayer& layer, const DrawCmdList& drawing) {
    const ObjAbsGeometry& geometry = layer.GetGeometory();
    const bool isCutOrTurned =
        layer.GetClipRect() != geometry.absRect || !geometry.absMatrix.isScaleTranslate();
    return (layer.NeedClip() && isCutOrTurned) || !Fits(layer, drawing);
}

/// Returns the name of the nearest group around the layer that has one.
std::string FindTraceName(const UILayer& layer) {
    const UILayerGroup* group = layer.GetParent();
    while (group != nullptr && group->traceName->empty()) {
        group = group->GetParent();
    }
    return group != nullptr ? *group->traceName : "";
}

}  // namespace

bool SceneNode::IsCopyOf(const UILayer& layer) const {
    return copy_.layerId == layer.GetId();
}

void SceneNode::Update(const UILayer& layer, const SceneManager& manager, CanvasHolder& recorder) {
    const bool isNew = copy_.layerId == NO_LAYER;

    // 1. Mark the old area for repainting. Some changes also affect the nodes below, which may draw
    // outside this layer's rectangle.
    const bool changesSubtree = layer.IsVisible() != copy_.visible ||
                                layer.zOrder != copy_.zOrder ||
                                layer.sortChildren != copy_.sortChildren;
    if (!isNew) {
        manager.MergetDirtyRect(changesSubtree ? copy_.coverage : copy_.drawnRect);
    }
    MarkClippedSiblings(manager);

    // 2. Copy the layer.
    copy_.layerId = layer.GetId();
    copy_.visible = layer.IsVisible();
    copy_.needClip = layer.NeedClip();
    copy_.neverClipped = layer.GetClipMode() == UILayer::CLIP_NEVER;
    copy_.zOrder = layer.zOrder;
    copy_.sortChildren = layer.sortChildren;
    copy_.openedClips = layer.GetOpenedClips();
    if (g_isTracing) {
        copy_.traceName.Edit() = FindTraceName(layer);
    }
    // A layer that begins or ends a clip draws nothing itself. MarkClippedSiblings marks its
    // siblings for repainting, because the clip affects them.
    copy_.drawnRect = copy_.openedClips == 0 ? layer.GetCoveredRect() : RectT<int>();
    Record(layer, isNew, recorder);
    const UILayer* scroller = layer.IsScrolledContent() ? layer.GetParent() : nullptr;
    copy_.isScrollClip = scroller != nullptr;
    if (scroller != nullptr) {  // the clip has the rectangle of the scroller
        copy_.matrix = scroller->GetGeometory().absMatrix;
        copy_.solidShape.setRect(SkRect::MakeIWH(scroller->GetWidth(), scroller->GetHeight()));
    }
    layer.ResetDirty();

    // 3. Mark the new area for repainting.
    manager.MergetDirtyRect(copy_.drawnRect);
    MarkClippedSiblings(manager);
}

void SceneNode::Record(const UILayer& layer, bool isNew, CanvasHolder& recorder) {
    RenderTask* task = layer.GetRenderTask();
    if (task == nullptr) {
        drawing_.ClearOpItems();
        return;
    }

    // 1. Record the drawing, if it has changed.
    if (task->IsDirty() || isNew) {
        const FunctionTrace trace(copy_.traceName->c_str());
        // Keep the old recording until the new one is made. A VectorElement renders its picture
        // again if no recording holds the picture any longer.
        DrawCmdList former;
        former.SwapOpItems(drawing_);
        recorder.StartRecording(drawing_);
        task->Render(recorder);
        task->ResetDirty();
    }

    // 2. Find out how Draw has to play the recording.
    // A task that begins or ends a clip changes the canvas for its siblings, so Draw must not
    // restore it.
    copy_.saves = copy_.openedClips == 0 && NeedsSave(layer, drawing_);
    // Another layer may have left its alpha in shared items.
    copy_.setsAlpha = layer.HasCombinedAlpha() || task->HasSharedItems();
    copy_.alpha = layer.HasCombinedAlpha() ? layer.GetCombinedAlpha() : 1;
    copy_.matrix = layer.GetGeometory().absMatrix;

    // 3. Find out what the drawing hides.
    const bool isOpaque = !copy_.setsAlpha || copy_.alpha >= 1;
    if (!isOpaque) {
        copy_.solidShape = SkRRect();
    } else if (copy_.openedClips > 0) {
        copy_.solidShape = drawing_.GetClipShape();
    } else {
        copy_.solidShape = drawing_.GetFilledShape();
    }

    // 4. The drawing of a layer that does not clip may reach beyond the layer.
    const bool keepsToRect = copy_.matrix.isScaleTranslate() && Fits(layer, drawing_);
    if (!copy_.needClip && !copy_.drawnRect.IsEmpty() && !keepsToRect) {
        ExtendDrawnRectToDrawing();
        copy_.drawnRect = layer.ClipByScrollers(copy_.drawnRect);
    }
}

void SceneNode::ExtendDrawnRectToDrawing() {
    // Measure in pixels of the output, as Draw does: a hairline is one pixel wide there, and a
    // matrix that the drawing itself sets maps to these pixels.
    BoundsCanvas measure;
    SkiaCanvas canvas(&measure);
    canvas.SetMatrix(ToOutput(copy_.matrix));
    ProcessCanvas(canvas);

    const ScaleRenderBuffer& scale = ScaleRenderBuffer::GetInstance();
    const SkIRect& pixels = measure.GetDrawnBounds();
    if (pixels.isEmpty() ||
        scale.ToOutput(copy_.drawnRect)
            .Contains({pixels.x(), pixels.y(), pixels.width(), pixels.height()})) {
        return;
    }
    const SkIRect drawn = SkMatrix::Scale(1 / scale.scaleX, 1 / scale.scaleY)
                              .mapRect(SkRect::Make(pixels))
                              .roundOut();
    copy_.drawnRect =
        copy_.drawnRect.JoinRect({drawn.x(), drawn.y(), drawn.width(), drawn.height()});
}

InnerArea SceneNode::GetSolidArea() const {
    if (copy_.solidShape.isEmpty()) {
        return InnerArea();
    }
    const InnerArea area = InnerArea::Of(copy_.solidShape, ToOutput(copy_.matrix));
    const bool isClippedToDrawnRect =
        copy_.isScrollClip || (copy_.needClip && copy_.openedClips == 0);
    if (!isClippedToDrawnRect) {
        return area;
    }
    const RectT<int> clip = ScaleRenderBuffer::GetInstance().ToOutput(copy_.drawnRect);
    const SkIRect pixels = SkIRect::MakeXYWH(clip.x, clip.y, clip.width, clip.height);
    return area.Within({.wide = pixels, .high = pixels});
}

void SceneNode::MarkClippedSiblings(const SceneManager& manager) const {
    if (copy_.openedClips != 0 && GetParent() != nullptr) {
        manager.MergetDirtyRect(static_cast<const SceneNode*>(GetParent())->GetCoverage());
    }
}

void SceneNode::Reset() {
    copy_ = Copy();
    drawing_.ClearOpItems();
}

void SceneNode::UpdateCoverage() {
    copy_.coverage = copy_.drawnRect;
    for (const SceneNode* child = FirstChild(); child != nullptr; child = child->NextSibling()) {
        const RectT<int>& covered = child->copy_.coverage;
        if (copy_.coverage.IsEmpty()) {
            copy_.coverage = covered;
        } else if (!copy_.coverage.Contains(covered) && !covered.IsEmpty()) {
            copy_.coverage = copy_.coverage.JoinRect(covered);
        }
    }
}

void SceneNode::MergeDirtyWhenDelete(const SceneManager& manager) const {
    manager.MergetDirtyRect(copy_.drawnRect);
    MarkClippedSiblings(manager);
}

bool SceneNode::NeedDraw(const RectT<int>& dirty) const {
    return copy_.visible && Touches(copy_.coverage, dirty);
}

void SceneNode::OnProcess(PlayList& list, const RectT<int>& dirty) const {
    if (!NeedDraw(dirty)) {
        return;
    }
    // The coverage of a leaf is its `drawnRect`, which NeedDraw has checked already.
    const bool isLeaf = FirstChild() == nullptr;
    if (!drawing_.IsEmpty() && (isLeaf || Touches(copy_.drawnRect, dirty))) {
        list.Add(*this);
    }
    if (!isLeaf) {
        ProcessChildren(list, dirty);
    }
}

std::vector<const SceneNode*> SceneNode::GetChildrenByZOrder() const {
    std::vector<const SceneNode*> children;
    for (const SceneNode* child = FirstChild(); child != nullptr; child = child->NextSibling()) {
        children.push_back(child);
    }
    std::ranges::stable_sort(children, {},
                             [](const SceneNode* child) { return child->copy_.zOrder; });
    return children;
}

void SceneNode::ProcessChildren(PlayList& list, const RectT<int>& dirty) const {
    // Nodes that begin or end a clip are always added. Otherwise a layer would look different when
    // only a part of the window is repainted.
    const auto process = [&](const SceneNode* child) {
        if (child->copy_.openedClips == 0) {
            child->OnProcess(list, dirty);
        } else {
            list.Add(*child);
        }
    };
    if (copy_.isScrollClip) {
        list.BeginClip(*this);
    }
    list.BeginGroup();
    if (copy_.sortChildren) {
        std::ranges::for_each(GetChildrenByZOrder(), process);
    } else {
        for (const SceneNode* child = FirstChild(); child != nullptr;
             child = child->NextSibling()) {
            process(child);
        }
    }
    list.EndGroup();
    if (copy_.isScrollClip) {
        list.EndClip();
    }
}

void SceneNode::Draw(PlatformCanvas& canvas) const {
    if (copy_.isScrollClip) {
        BeginScrollClip(canvas);  // the node only clips those below it, and draws nothing itself
        return;
    }
    std::optional<FunctionTrace> trace;
    if (g_isTracing) {
        trace.emplace(copy_.traceName->c_str());
    }
    // The matrix need not be restored: each node sets its own.
    if (!copy_.saves) {
        canvas.SetMatrix(ToOutput(copy_.matrix));
        ProcessCanvas(canvas);
        return;
    }
    const int saves = canvas.Save();
    canvas.SetMatrix(ToOutput(copy_.matrix));
    if (copy_.needClip) {
        const RectT<int> clip = ScaleRenderBuffer::GetInstance().ToOutput(copy_.drawnRect);
        canvas.ClipRegion(clip.ToRect(), PlatformCanvas::INTERSECT);
    }
    ProcessCanvas(canvas);
    canvas.RestoreToCount(saves);  // the drawing itself may have left saves open
}

void SceneNode::BeginScrollClip(PlatformCanvas& canvas) const {
    canvas.Save();
    const RectT<int> pixels = ScaleRenderBuffer::GetInstance().ToOutput(copy_.drawnRect);
    canvas.ClipRegion(pixels.ToRect(), PlatformCanvas::INTERSECT);
    if (!copy_.matrix.isScaleTranslate()) {
        // The region is only the upright rectangle around a turned scroller. This clips to its
        // own edges.
        canvas.SetMatrix(ToOutput(copy_.matrix));
        canvas.ClipRRect(Rect::FromSkRect(copy_.solidShape.rect()), Border());
    }
}

void SceneNode::ProcessCanvas(PlatformCanvas& canvas) const {
    drawing_.ForEachOpItem([&](OpItem& item) {
        const bool isKnown =
            item.GetType() >= OpItem::DRAW_WITH_PAINT && item.GetType() <= OpItem::SKEW;
        if (!isKnown) {
            LogError("Invalid canvas record type");
            return;
        }
        const bool takesAlpha =
            item.GetType() == OpItem::DRAW_WITH_PAINT || item.GetType() == OpItem::DRAW;
        if (takesAlpha && copy_.setsAlpha) {
            item.ApplyLayerAlpha(copy_.alpha);
        }
        item.Processing(canvas);
    });
}

}  // namespace KIVO::QOR
