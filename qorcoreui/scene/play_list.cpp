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
    sections_.clear();
    steps_.clear();
    // The outermost clip is the frame itself, which has no node.
    openClips_.assign(1, {nullptr, {dirty, dirty}});
    BeginSection();
}

void PlayList::BeginSection() {
    const size_t firstStep = steps_.size();
    for (const OpenClip& clip : openClips_) {
        if (clip.node != nullptr) {
            steps_.push_back(clip.node);
        }
    }
    // The next step draws the cover: the opaque node for which HideBelow has begun the section. The
    // first section has no cover.
    sections_.push_back({dirty_, firstStep, /*cover=*/steps_.size(), {}});
}

void PlayList::Add(const SceneNode& node) {
    if (node.GetOpenedClips() > 0) {
        BeginClip(node);
    } else if (node.GetOpenedClips() < 0) {
        EndClip();
    } else if (node.IsNeverClipped() && IsInScrollClip()) {
        AddOutsideScrollClips(node);
    } else {
        HideBelow(node);
        steps_.push_back(&node);
    }
}

bool PlayList::IsInScrollClip() const {
    return std::ranges::any_of(openClips_, [](const OpenClip& clip) {
        return clip.node != nullptr && clip.node->IsScrollClip();
    });
}

void PlayList::AddOutsideScrollClips(const SceneNode& node) {
    std::vector<const SceneNode*> openNodes;
    for (const OpenClip& clip : openClips_) {
        if (clip.node != nullptr) {
            openNodes.push_back(clip.node);
        }
    }
    std::vector<const SceneNode*> withoutScrollClips = openNodes;
    std::erase_if(withoutScrollClips, [](const SceneNode* clip) { return clip->IsScrollClip(); });

    // Ends all clips, begins those again that belong to no scroller, and draws the node. Then
    // restores the former clips. A null step ends a clip.
    steps_.insert(steps_.end(), openNodes.size(), nullptr);
    steps_.insert(steps_.end(), withoutScrollClips.begin(), withoutScrollClips.end());
    steps_.push_back(&node);
    steps_.insert(steps_.end(), withoutScrollClips.size(), nullptr);
    steps_.insert(steps_.end(), openNodes.begin(), openNodes.end());
}

void PlayList::BeginClip(const SceneNode& node) {
    openClips_.push_back({&node, node.GetSolidArea().Within(openClips_.back().inside)});
    steps_.push_back(&node);
}

void PlayList::EndClip() {
    if (openClips_.back().node == nullptr) {
        return;  // no clip has begun in this group
    }
    if (steps_.back() == openClips_.back().node) {
        steps_.pop_back();  // nothing was drawn in the clip
    } else {
        steps_.push_back(nullptr);
    }
    openClips_.pop_back();
}

void PlayList::BeginGroup() {
    // A clip without a node marks the beginning of the group for EndClip and EndGroup.
    openClips_.push_back({nullptr, openClips_.back().inside});
}

void PlayList::EndGroup() {
    while (openClips_.back().node != nullptr) {
        EndClip();
    }
    openClips_.pop_back();
}

void PlayList::HideBelow(const SceneNode& node) {
    const InnerArea hidden = node.GetSolidArea().Within(openClips_.back().inside);
    if (hidden.IsEmpty()) {
        return;
    }
    // A node that hides at least half of the frame begins a new section, as its cover. Earlier
    // sections are then drawn only beside it. That is not worth while for smaller nodes, since each
    // section opens all clips again. They only cut a hole into the present cover. This costs one
    // more clip, and is worth that from a 64th of the frame on.
    constexpr int COVER_DIVISOR = 2;
    constexpr int HOLE_DIVISOR = 64;
    const int64_t frameArea = AreaOf(dirty_);
    const int64_t hiddenArea = frameArea - AreaOf(hidden.SubtractFrom(dirty_));
    const bool hasCover = sections_.size() > 1;  // only the first section has none
    if (hiddenArea >= frameArea / COVER_DIVISOR) {
        for (Section& section : sections_) {
            section.visible = hidden.SubtractFrom(section.visible);
        }
        BeginSection();
    } else if (hasCover && AreaOf(hidden.wide) >= frameArea / HOLE_DIVISOR) {
        sections_.back().holes.push_back(hidden.wide);
    }
}

void PlayList::Play(PlatformCanvas& canvas) const {
    for (size_t i = 0; i < sections_.size(); ++i) {
        if (!sections_[i].visible.isEmpty()) {
            const bool isLast = i + 1 == sections_.size();
            PlaySection(sections_[i], isLast ? steps_.size() : sections_[i + 1].firstStep, canvas);
        }
    }
}

void PlayList::PlaySection(const Section& section, size_t end, PlatformCanvas& canvas) const {
    const int saves = canvas.Save();
    Clip(canvas, section.visible, PlatformCanvas::INTERSECT);
    for (size_t step = section.firstStep; step < end; ++step) {
        // A null step ends a clip.
        if (steps_[step] == nullptr) {
            canvas.Restore();
            continue;
        }
        // The holes are the parts of the cover that later drawings hide.
        const bool hasHoles = step == section.cover && !section.holes.empty();
        if (hasHoles) {
            canvas.Save();
            for (const SkIRect& hole : section.holes) {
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
