#include "qorcoreui/scene/play_list.h"

#include <algorithm>

#include "qorcoreui/scene/scene_node.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

namespace KIVO::QOR {

namespace {

int64_t AreaOf(const SkIRect& rect) {
    return rect.width64() * rect.height64();
}

void Clip(PlatformCanvas& canvas, const SkIRect& rect, PlatformCanvas::ClipOp op) {
    canvas.ClipRegion(Rect::FromSkRect(SkRect::Make(rect)), op);
}

}  // namespace

void PlayList::Begin(const SkIRect& dirty) {
    dirty_ = dirty;
    sheets_.clear();
    steps_.clear();
    clips_.assign(1, {nullptr, {dirty, dirty}});
    BeginSheet();
}

void PlayList::BeginSheet() {
    const size_t firstStep = steps_.size();
    for (const OpenClip& clip : clips_) {
        if (clip.node != nullptr) {
            steps_.push_back(clip.node);
        }
    }
    sheets_.push_back({dirty_, firstStep, steps_.size(), {}});
}

void PlayList::Add(const SceneNode& node) {
    if (node.GetOpenedClips() > 0) {
        BeginClip(node);
    } else if (node.GetOpenedClips() < 0) {
        EndClip();
    } else if (node.IsNeverCut() && IsInScroller()) {
        AddBesideScrollers(node);
    } else {
        Cover(node);
        steps_.push_back(&node);
    }
}

bool PlayList::IsInScroller() const {
    return std::ranges::any_of(
        clips_, [](const OpenClip& clip) { return clip.node != nullptr && clip.node->Scrolls(); });
}

void PlayList::AddBesideScrollers(const SceneNode& node) {
    std::vector<const SceneNode*> open;
    for (const OpenClip& clip : clips_) {
        if (clip.node != nullptr) {
            open.push_back(clip.node);
        }
    }
    std::vector<const SceneNode*> kept = open;
    std::erase_if(kept, [](const SceneNode* clip) { return clip->Scrolls(); });

    steps_.insert(steps_.end(), open.size(), nullptr);
    steps_.insert(steps_.end(), kept.begin(), kept.end());
    steps_.push_back(&node);
    steps_.insert(steps_.end(), kept.size(), nullptr);
    steps_.insert(steps_.end(), open.begin(), open.end());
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
    if (cover.IsEmpty()) {
        return;
    }
    // Playing the open clips again has to pay, and so has a hole in the ground.
    constexpr int LEAST_SHEET = 2;
    constexpr int LEAST_HOLE = 64;
    const int64_t all = AreaOf(dirty_);
    if (AreaOf(cover.CutFrom(dirty_)) <= all - all / LEAST_SHEET) {
        for (Sheet& sheet : sheets_) {
            sheet.area = cover.CutFrom(sheet.area);
        }
        BeginSheet();
    } else if (sheets_.size() > 1 && AreaOf(cover.wide) >= all / LEAST_HOLE) {
        sheets_.back().holes.push_back(cover.wide);
    }
}

void PlayList::Play(PlatformCanvas& canvas) const {
    for (size_t i = 0; i < sheets_.size(); ++i) {
        if (!sheets_[i].area.isEmpty()) {
            const bool isLast = i + 1 == sheets_.size();
            PlaySheet(sheets_[i], isLast ? steps_.size() : sheets_[i + 1].firstStep, canvas);
        }
    }
}

void PlayList::PlaySheet(const Sheet& sheet, size_t end, PlatformCanvas& canvas) const {
    const int saves = canvas.Save();
    Clip(canvas, sheet.area, PlatformCanvas::INTERSECT);
    for (size_t step = sheet.firstStep; step < end; ++step) {
        if (steps_[step] == nullptr) {
            canvas.Restore();
            continue;
        }
        const bool hasHoles = step == sheet.ground && !sheet.holes.empty();
        if (hasHoles) {
            canvas.Save();
            for (const SkIRect& hole : sheet.holes) {
                Clip(canvas, hole, PlatformCanvas::DIFFERENCE);
            }
        }
        steps_[step]->Draw(canvas);
        if (hasHoles) {
            canvas.Restore();
        }
    }
    canvas.RestoreToCount(saves);
}

}  // namespace KIVO::QOR
