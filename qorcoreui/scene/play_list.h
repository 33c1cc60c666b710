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

    /// Whether nothing shows of what was drawn before.
    bool HidesAll() const { return sheets_.front().area.isEmpty(); }
    void Play(PlatformCanvas& canvas) const;

private:
    /// The steps up to the next sheet, of which no more than `area` is to be seen. Each sheet but
    /// the first begins with its ground, a node that hides most of what came before. The ground in
    /// turn has holes where other nodes hide it.
    struct Sheet {
        SkIRect area;
        size_t firstStep;
        size_t ground;
        std::vector<SkIRect> holes;
    };
    struct OpenClip {
        const SceneNode* node;  // null where a group begins
        InnerArea inside;       // of this clip and all before it
    };

    /// For the nodes from here on. They are drawn in the clips that are open.
    void BeginSheet();
    bool IsInScroller() const;
    /// Adds a node that only the clips of its own group and of groups around it cut, not those of
    /// the scrollers.
    void AddBesideScrollers(const SceneNode& node);
    /// Leaves out what the node hides.
    void Cover(const SceneNode& node);
    void PlaySheet(const Sheet& sheet, size_t end, PlatformCanvas& canvas) const;

    SkIRect dirty_;
    std::vector<Sheet> sheets_;
    std::vector<const SceneNode*> steps_;  // null ends the last clip
    std::vector<OpenClip> clips_;          // those that are open
};

}  // namespace KIVO::QOR
