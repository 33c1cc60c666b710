#pragma once

#include <cstddef>
#include <vector>

#include "qorcoreui/scene/inner_area.h"

namespace KIVO::QOR {

class PlatformCanvas;
class SceneNode;

/// The nodes that a frame draws, in their order, each only where no later one hides it.
class PlayList {
public:
    /// Begins a frame that draws `dirty`, in pixels of the output.
    void Begin(const SkIRect& dirty);
    void Add(const SceneNode& node);
    /// A clip that a node begins ends with its group at the latest, and no node ends a clip that
    /// began outside its group.
    void BeginGroup();
    void EndGroup();
    /// For a node that clips all below it, around its group.
    void BeginClip(const SceneNode& node);
    void EndClip();

    /// Returns whether the nodes hide all that was drawn before them.
    bool HidesAllBelow() const { return sections_.front().visible.isEmpty(); }
    void Play(PlatformCanvas& canvas) const;

private:
    /// A section starts with its cover, an opaque node that hides at least half of the frame; the
    /// first one has none. Earlier sections are drawn only where the cover leaves them visible.
    /// Opaque nodes after the cover cut holes into it.
    struct Section {
        SkIRect visible;
        size_t firstStep;
        size_t cover;  // its step
        std::vector<SkIRect> holes;
    };
    struct OpenClip {
        const SceneNode* node;  // null where a group begins
        InnerArea inside;       // of this clip and all before it
    };

    /// The nodes after this call are drawn in the clips that are open.
    void BeginSection();
    bool IsInScroller() const;
    /// Adds a node that only the clips of its own group and of groups around it cut, not those of
    /// the scrollers.
    void AddBesideScrollers(const SceneNode& node);
    /// Has earlier nodes drawn only where `node` leaves them visible, if that saves time.
    void HideBelow(const SceneNode& node);
    void PlaySection(const Section& section, size_t end, PlatformCanvas& canvas) const;

    SkIRect dirty_;
    std::vector<Section> sections_;
    std::vector<const SceneNode*> steps_;  // null ends the last clip
    std::vector<OpenClip> clips_;          // those that are open
};

}  // namespace KIVO::QOR
