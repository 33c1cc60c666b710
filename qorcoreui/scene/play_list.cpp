#include "qorcoreui/scene/play_list.h"

#include <utility>

#include "base/prefetch.h"
#include "qorcoreui/scene/scene_node.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

namespace KIVO::QOR {

void PlayList::Add(const SceneNode& node) {
    next_.node = &node;
    steps_.push_back(std::exchange(next_, {}));
}

void PlayList::EndGroup() {
    if (next_.begunGroups > 0) {
        --next_.begunGroups;  // it draws nothing
    } else {
        ++next_.endedGroups;
    }
}

void PlayList::Play(PlatformCanvas& canvas) {
    std::vector<int> groups{canvas.GetSaveCount()};  // the count at which each open one began
    for (size_t i = 0; i < steps_.size(); ++i) {
        FetchAhead(i);
        const auto& [endedGroups, begunGroups, node] = steps_[i];
        for (size_t ended = 0; ended < endedGroups; ++ended) {
            canvas.RestoreToCount(groups.back());
            groups.pop_back();
        }
        if (begunGroups > 0) {
            groups.insert(groups.end(), begunGroups, canvas.GetSaveCount());
        }
        if (node->GetOpenedClips() >= 0 || canvas.GetSaveCount() > groups.back()) {
            node->Draw(canvas);
        }
    }
    steps_.clear();
    next_ = {};
}

// A node leads to its list, and the list to the items: each is asked for a step before the next.
void PlayList::FetchAhead(size_t index) const {
    if (index + 3 >= steps_.size()) {
        return;
    }
    Prefetch(steps_[index + 3].node, sizeof(SceneNode));
    steps_[index + 2].node->GetDrawing().PrefetchList();
    steps_[index + 1].node->GetDrawing().PrefetchFirstItems();
}

}  // namespace KIVO::QOR
