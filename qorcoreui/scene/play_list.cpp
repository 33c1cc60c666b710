#include "qorcoreui/scene/play_list.h"

#include "qorcoreui/scene/scene_node.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

namespace KIVO::QOR {

void PlayList::Begin(const SkIRect& dirty) {
    dirty_ = dirty;
    sheets_.clear();
    steps_.clear();
    clips_.assign(1, {nullptr, {dirty, dirty}});
    BeginSheet();
}

void PlayList::BeginSheet() {
    sheets_.push_back({dirty_, steps_.size()});
    for (const Clip& clip : clips_) {
        if (clip.node != nullptr) {
            steps_.push_back(clip.node);
        }
    }
}

void PlayList::Add(const SceneNode& node) {
    if (node.GetOpenedClips() > 0) {
        BeginClip(node);
    } else if (node.GetOpenedClips() < 0) {
        EndClip();
    } else {
        Cover(node);
        steps_.push_back(&node);
    }
}

void PlayList::BeginClip(const SceneNode& node) {
    clips_.push_back({&node, node.GetSolidArea().Within(clips_.back().inside)});
    steps_.push_back(&node);
}

void PlayList::EndClip() {
    if (clips_.back().node == nullptr) {
        return;
    }
    if (steps_.back() == clips_.back().node) {
        steps_.pop_back();  // nothing was drawn in it
    } else {
        steps_.push_back(nullptr);
    }
    clips_.pop_back();
}

void PlayList::BeginGroup() {
    clips_.push_back({nullptr, clips_.back().inside});
}

void PlayList::EndGroup() {
    while (clips_.back().node != nullptr) {
        EndClip();
    }
    clips_.pop_back();
}

void PlayList::Cover(const SceneNode& node) {
    const InnerArea cover = node.GetSolidArea().Within(clips_.back().inside);
    // Playing the open clips again has to pay.
    const SkIRect left = cover.CutFrom(dirty_);
    if (2 * left.width64() * left.height64() > dirty_.width64() * dirty_.height64()) {
        return;
    }
    for (Sheet& sheet : sheets_) {
        sheet.area = cover.CutFrom(sheet.area);
    }
    BeginSheet();
}

void PlayList::Play(PlatformCanvas& canvas) const {
    for (size_t i = 0; i < sheets_.size(); ++i) {
        const SkIRect& area = sheets_[i].area;
        const size_t end = i + 1 < sheets_.size() ? sheets_[i + 1].firstStep : steps_.size();
        if (area.isEmpty()) {
            continue;
        }
        const int saves = canvas.Save();
        canvas.ClipRegion(Rect::FromSkRect(SkRect::Make(area)), PlatformCanvas::INTERSECT);
        for (size_t step = sheets_[i].firstStep; step < end; ++step) {
            if (steps_[step] != nullptr) {
                steps_[step]->Draw(canvas);
            } else {
                canvas.Restore();
            }
        }
        canvas.RestoreToCount(saves);
    }
}

}  // namespace KIVO::QOR
