#include "qorcoreui/scene/scene_node.h"

#include <algorithm>
#include <vector>

#include "base/logger.h"
#include "qorcoreui/layer/ui_layer.h"
#include "qorcoreui/scene/scene_manager.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/op_item.h"
#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"

namespace KIVO::QOR {

namespace {

bool Touches(const RectT<int>& windowRect, const RectT<int>& dirty) {
    return !ScaleRenderBuffer::GetInstance().ToOutput(windowRect).IntersectRect(dirty).IsEmpty();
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

}  // namespace

bool SceneNode::IsCopyOf(const UILayer& layer) const {
    return copy_.layerId == layer.GetId();
}

void SceneNode::Update(const UILayer& layer, const SceneManager& manager) {
    const bool isNew = copy_.layerId == NO_LAYER;
    const RectT<int> covered = layer.NeedClip() ? layer.GetClipRect() : layer.GetDirtyRect();
    if (covered != copy_.dirtyRect) {
        manager.MergetDirtyRect(copy_.dirtyRect);
    }
    manager.MergetDirtyRect(covered);
    // What hangs out of a group comes and goes with it.
    if (layer.IsVisible() != copy_.visible || layer.sortChildren != copy_.sortChildren) {
        manager.MergetDirtyRect(copy_.coverage);
    }

    copy_.layerId = layer.GetId();
    copy_.dirtyRect = covered;
    copy_.visible = layer.IsVisible();
    copy_.needClip = layer.NeedClip();
    copy_.zOrder = layer.zOrder;
    copy_.sortChildren = layer.sortChildren;
    copy_.saveAndRestore = layer.saveAndRestore;
    Record(layer, isNew);
    layer.ResetDirty();
}

void SceneNode::Record(const UILayer& layer, bool isNew) {
    RenderTask* task = layer.GetRenderTask();
    if (task == nullptr) {
        return;
    }
    if (task->IsDirty() || isNew) {
        drawing_.ClearOpItems();
        CanvasHolder holder;
        holder.SetDrawCmdList(drawing_);
        task->Render(holder);
        task->ResetDirty();
        copy_.isBracket = holder.GetSaveCount() != 0;
    }
    copy_.alphaFromItems = task->IsAlphaFromItems();
    // Shared items may still carry the alpha of another place.
    copy_.setsAlpha = layer.HasCombinedAlpha() || copy_.alphaFromItems;
    copy_.alpha = layer.HasCombinedAlpha() ? layer.GetCombinedAlpha() : 1;
    copy_.matrix = layer.GetGeometory().absMatrix;
}

void SceneNode::Reset() {
    copy_ = Copy();
    drawing_.ClearOpItems();
}

void SceneNode::UpdateCoverage() {
    copy_.coverage = copy_.dirtyRect;
    for (const SceneNode* child = FirstChild(); child != nullptr; child = child->NextSibling()) {
        const RectT<int>& covered = child->copy_.coverage;
        if (copy_.coverage.IsEmpty()) {
            copy_.coverage = covered;
        } else if (!covered.IsEmpty()) {
            copy_.coverage = copy_.coverage.JoinRect(covered);
        }
    }
}

void SceneNode::MergeDirtyWhenDelete(const SceneManager& manager) const {
    manager.MergetDirtyRect(copy_.dirtyRect);
}

void SceneNode::OnProcess(PlatformCanvas& canvas, const RectT<int>& dirty) {
    // A clip that is begun has to be ended, whether or not anything shows of either layer.
    if (!copy_.isBracket && (!copy_.visible || !Touches(copy_.coverage, dirty))) {
        return;
    }
    const bool drawsAnything = !drawing_.PeekOpItems().empty();
    if (drawsAnything && (copy_.isBracket || Touches(copy_.dirtyRect, dirty))) {
        Draw(canvas);
    }
    if (!copy_.sortChildren) {
        for (SceneNode* child = FirstChild(); child != nullptr; child = child->NextSibling()) {
            child->OnProcess(canvas, dirty);
        }
        return;
    }
    std::vector<SceneNode*> children;
    for (SceneNode* child = FirstChild(); child != nullptr; child = child->NextSibling()) {
        children.push_back(child);
    }
    std::stable_sort(children.begin(), children.end(), [](const SceneNode* a, const SceneNode* b) {
        return a->copy_.zOrder < b->copy_.zOrder;
    });
    for (SceneNode* child : children) {
        child->OnProcess(canvas, dirty);
    }
}

void SceneNode::Draw(PlatformCanvas& canvas) const {
    const bool restores = copy_.saveAndRestore || copy_.needClip;
    SkMatrix matrix;
    if (restores) {
        canvas.Save();
    } else {
        canvas.GetMatrix(matrix);
    }
    canvas.SetMatrix(ToOutput(copy_.matrix));
    if (copy_.needClip) {
        const RectT<int> clip = ScaleRenderBuffer::GetInstance().ToOutput(copy_.dirtyRect);
        canvas.ClipRegion(clip.ToRect(), PlatformCanvas::INTERSECT);
    }
    ProcessCanvas(canvas);
    if (restores) {
        canvas.Restore();
    } else {
        canvas.SetMatrix(matrix);
    }
}

void SceneNode::ProcessCanvas(PlatformCanvas& canvas) const {
    drawing_.ForEachOpItem([&](OpItem& item) {
        if (item.GetType() < OpItem::DRAW_WITH_PAINT || item.GetType() > OpItem::SKEW) {
            LogError("Invalid canvas record type");
            return;
        }
        if (item.GetType() == OpItem::DRAW_WITH_PAINT && copy_.setsAlpha) {
            item.ApplyLayerAlpha(copy_.alpha, copy_.alphaFromItems);
        }
        item.Processing(canvas);
    });
}

}  // namespace KIVO::QOR
