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
    openClips_.assign(1, {/*node=*/nullptr, {dirty, dirty}});
    BeginSection();
}

void PlayList::BeginSection() {
    const size_t firstStep = steps_.size();
    // Each section is played by itself, so it opens the present clips again.
    for (const OpenClip& clip : openClips_) {
        if (!clip.IsGroupBegin()) {
            steps_.push_back(clip.node);
        }
    }
    // The next step draws the cover: the opaque node for which HideBelow has begun the section. The
    // first section has no cover.
    sections_.push_back({dirty_, firstStep, /*cover=*/steps_.size(), {}});
}

void PlayList::Add(const SceneNode& node) {
    if (node.BeginsClip()) {
        BeginClip(node);
    } else if (node.EndsClip()) {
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
        return !clip.IsGroupBegin() && clip.node->IsScrollClip();
    });
}

void PlayList::AddOutsideScrollClips(const SceneNode& node) {
    std::vector<const SceneNode*> openNodes;
    for (const OpenClip& clip : openClips_) {
        if (!clip.IsGroupBegin()) {
            openNodes.push_back(clip.node);
        }
    }
    std::vector<const SceneNode*> withoutScrollClips = openNodes;
    std::erase_if(withoutScrollClips, [](const SceneNode* clip) { return clip->IsScrollClip(); });

    // Draw the node in only those clips that belong to no scroller. Without HideBelow, which could
    // begin a section: that would open all clips again.
    steps_.insert(steps_.end(), openNodes.size(), END_CLIP);
    steps_.insert(steps_.end(), withoutScrollClips.begin(), withoutScrollClips.end());
    steps_.push_back(&node);

    // Restore the former clips.
    steps_.insert(steps_.end(), withoutScrollClips.size(), END_CLIP);
    steps_.insert(steps_.end(), openNodes.begin(), openNodes.end());
}

void PlayList::BeginClip(const SceneNode& node) {
    openClips_.push_back({&node, node.GetSolidArea().Within(openClips_.back().inside)});
    steps_.push_back(&node);
}

void PlayList::EndClip() {
    if (openClips_.back().IsGroupBegin()) {
        return;  // no clip has begun in this group
    }
    if (steps_.back() == openClips_.back().node) {
        steps_.pop_back();  // nothing was drawn in the clip
    } else {
        steps_.push_back(END_CLIP);
    }
    openClips_.pop_back();
}

void PlayList::BeginGroup() {
    openClips_.push_back({/*node=*/nullptr, openClips_.back().inside});
}

void PlayList::EndGroup() {
    while (!openClips_.back().IsGroupBegin()) {
        EndClip();
    }
    openClips_.pop_back();
}

void PlayList::HideBelow(const SceneNode& node) {
    const InnerArea hidden = node.GetSolidArea().Within(openClips_.back().inside);
    if (hidden.IsEmpty()) {
        return;
    }
    const int64_t frameArea = AreaOf(dirty_);
    const int64_t hiddenArea = frameArea - AreaOf(hidden.SubtractFrom(dirty_));

    // A large node begins a new section, as its cover. Earlier sections are then drawn only beside
    // it. A new section costs time too: it opens all clips again.
    const bool isWorthSection = hiddenArea >= frameArea / 2;
    if (isWorthSection) {
        for (Section& section : sections_) {
            section.visible = hidden.SubtractFrom(section.visible);
        }
        BeginSection();
        return;
    }

    // A smaller node cuts a hole into the present cover, which costs one more clip.
    const bool isWorthHole = AreaOf(hidden.wide) >= frameArea / 64;
    const bool hasCover = sections_.size() > 1;  // only the first section has none
    if (isWorthHole && hasCover) {
        sections_.back().holes.push_back(hidden.wide);  // `high` would cost a further clip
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
        if (steps_[step] == END_CLIP) {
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
