#pragma once

#include <cstddef>
#include <vector>

namespace KIVO::QOR {

class PlatformCanvas;
class SceneNode;

/// The nodes that a frame draws, in their order. Drawing pushes the scene out of the processor's
/// cache; knowing what comes, the list fetches the next nodes while Skia is busy with this one.
class PlayList {
public:
    void Add(const SceneNode& node);
    /// A clip that a node begins ends with its group at the latest, and no node ends a clip that
    /// began outside its group.
    void BeginGroup() { ++next_.begunGroups; }
    void EndGroup();

    /// Draws the nodes and forgets them. The last groups stay open: the caller restores the canvas.
    void Play(PlatformCanvas& canvas);

private:
    struct Step {
        // Since the step before, in this order.
        size_t endedGroups = 0;
        size_t begunGroups = 0;
        const SceneNode* node = nullptr;
    };

    void FetchAhead(size_t index) const;

    std::vector<Step> steps_;
    Step next_;
};

}  // namespace KIVO::QOR
