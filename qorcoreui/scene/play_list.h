#pragma once

#include <cstddef>
#include <vector>

#include "qorcoreui/scene/inner_area.h"

namespace KIVO::QOR {

class PlatformCanvas;
class SceneNode;

/// Lists the nodes that a frame draws in one rectangle, and then draws them in that order. Leaves
/// out most of what later opaque nodes hide.
///
/// The course of events in a frame:
/// 1. Begin empties the list.
/// 2. The scene nodes add themselves and their clips, from back to front.
/// 3. Play draws them.
///
/// The list is divided into sections. A new one begins with each opaque node that hides at least
/// half of the frame: the cover of the section. Earlier sections are drawn only where the cover
/// does not hide them. Smaller opaque nodes after the cover cut holes into it, so that it is not
/// drawn below them.
class PlayList {
public:
    /// Begins a frame that draws the area `dirty`, in pixels of the output.
    void Begin(const SkIRect& dirty);
    /// Adds a node that draws, or that begins or ends a clip for the siblings after it.
    void Add(const SceneNode& node);

    // These functions enclose the children of a node. EndGroup ends the clips that the children
    // have left open.

    void BeginGroup();
    void EndGroup();

    // These functions enclose the group of a node that clips all its children.

    void BeginClip(const SceneNode& node);
    void EndClip();

    /// Returns whether opaque nodes cover the whole area that the frame draws, and so hide
    /// everything that was drawn there before.
    bool HidesAllBelow() const { return sections_.front().visible.isEmpty(); }
    void Play(PlatformCanvas& canvas) const;

private:
    struct Section {
        SkIRect visible;  // a rectangle around what the covers of later sections do not hide
        size_t firstStep;
        size_t cover;  // the step that draws the cover; unused in the first section, which has none
        std::vector<SkIRect> holes;
    };
    /// A step that closes the clip that was opened last. All other steps draw their node, or open
    /// its clip.
    static constexpr const SceneNode* END_CLIP = nullptr;

    struct OpenClip {
        const SceneNode* node;  // null for the frame itself, and for the beginning of a group
        InnerArea inside;       // an area inside this clip and all clips before it

        bool IsGroupBegin() const { return node == nullptr; }
    };

    /// Begins a section for the nodes that are added next. Its first steps open the present clips
    /// again.
    void BeginSection();
    /// Returns whether an open clip is a scroll clip: one that cuts off scrolled content.
    bool IsInScrollClip() const;
    /// Adds a node that scroll clips do not affect. Closes all open clips, opens those again that
    /// are not scroll clips, draws the node, and then restores all clips.
    void AddOutsideScrollClips(const SceneNode& node);
    /// Stops earlier nodes from being drawn where `node` hides them, if that saves time. Call this
    /// before `node` is added to the steps.
    void HideBelow(const SceneNode& node);
    /// Draws the steps of a section up to, but not including, the step `end`.
    void PlaySection(const Section& section, size_t end, PlatformCanvas& canvas) const;

    SkIRect dirty_;
    std::vector<Section> sections_;
    std::vector<const SceneNode*> steps_;  // nodes and END_CLIP
    std::vector<OpenClip> openClips_;
};

}  // namespace KIVO::QOR
