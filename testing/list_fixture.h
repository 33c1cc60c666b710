#pragma once

#include <chrono>
#include <cstdlib>
#include <string>
#include <vector>

#include "qor/component/ui_layout_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/ui_list_component.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"
#include "testing/list_items.h"

namespace KIVO::QOR {

/// A list of 100 x 100 pixels in the top left corner of the window, with items of 20 pixels. The
/// test first sets up what the list must know before it has items (stable ids, orientation,
/// `list_.SetItemAnimation(&animation_)`). Then it calls Show.
///
///     Show(50);
///     provider_.Remove(1);
///     Draw();
///     EXPECT_EQ(ShownItems(), "0@0 2@20 3@40 4@60 5@80");
///     EXPECT_EQ(provider_.TakeEvents("bind"), "bind 5");
template <typename Manager>
class ListFixtureWith : public InputFixture {
protected:
    ListFixtureWith() {
        Place(root_, list_, {0, 0, 100, 100});
        list_.SetListCachedPool(&pool_);
        list_.SetListLayoutManager(&manager_);
    }

    /// Makes `count` items, and then does the same as Show().
    void Show(int count) {
        provider_.Fill(count);
        Show();
    }
    /// Gives the provider to the list, draws a frame, and drops the events that the provider has
    /// recorded so far.
    void Show() {
        list_.SetProvider(&provider_);
        Draw();
        provider_.TakeEvents();
    }

    void MakeHorizontal() {
        manager_.SetLayoutOrientation(UILayoutManager::HORIZONTAL);
        provider_.axis = X_AXIS;
    }

    // Time. ---------------------------------------------------------------------------------------

    /// Advances the animators by `ms`. Ticks twice, since the first frame after they have started
    /// does not advance them.
    void AdvanceAnimators(int ms) {
        Tick(std::chrono::milliseconds(0));
        Tick(std::chrono::milliseconds(ms));
    }

    // What the list shows. ------------------------------------------------------------------------

    static ItemOwner& OwnerOf(const UIComponent& child) {
        return ItemOwner::Of(*UIListComponent::GetChildComponentOwnerIn(&child));
    }
    /// Returns the owners of the shown or of the hidden children, in the order of the children. A
    /// hidden child stays only until the animation of its item ends.
    static std::vector<ItemOwner*> OwnersIn(const UIListComponent& list, bool hidden = false) {
        std::vector<ItemOwner*> owners;
        for (size_t i = 0; i < list.GetChildCount(); ++i) {
            if (list.GetChildManager()->IsHidden(*list.GetChildAt(i)) == hidden) {
                owners.push_back(&OwnerOf(*list.GetChildAt(i)));
            }
        }
        return owners;
    }

    /// Returns the owner that is bound to the item with this id, or null. Searches the shown
    /// children first, and then the hidden ones.
    ItemOwner* FindOwner(int64_t id) const {
        for (const bool hidden : {false, true}) {
            for (ItemOwner* owner : OwnersIn(list_, hidden)) {
                if (owner->item.id == id) {
                    return owner;
                }
            }
        }
        return nullptr;
    }
    /// Like FindOwner, but aborts the test program if there is none.
    ItemOwner& Owner(int64_t id) const {
        ItemOwner* owner = FindOwner(id);
        if (owner == nullptr) {
            ADD_FAILURE() << "no item " << id << " among " << ShownItems();
            std::abort();
        }
        return *owner;
    }
    UIComponent& View(int64_t id) const { return *Owner(id).view; }

    /// Returns the names of the items, and where their frames begin along the axis: "0@0 2'@20". A
    /// name is the id, with a ' for each change of the item.
    static std::string Describe(const std::vector<ItemOwner*>& owners, LayoutAxis axis = Y_AXIS) {
        std::string text;
        for (const ItemOwner* owner : owners) {
            text.append(text.empty() ? "" : " ").append(owner->Name()).append("@");
            text.append(std::to_string(axis.Of(owner->view->GetLeft(), owner->view->GetTop())));
        }
        return text;
    }
    std::string ShownItems() const { return Describe(OwnersIn(list_), provider_.axis); }
    /// Describes the children that stay only until the animations of their items end.
    std::string HiddenItems() const {
        return Describe(OwnersIn(list_, /*hidden=*/true), provider_.axis);
    }

    /// Expects that each shown child was bound to the item that is now at its position.
    void ExpectRightData() const {
        for (const ItemOwner* owner : OwnersIn(list_)) {
            const auto position = static_cast<size_t>(owner->GetPosition());
            EXPECT_TRUE(position < provider_.items.size() &&
                        provider_.items[position] == owner->item)
                << owner->Name() << " at position " << owner->GetPosition() << " of "
                << ShownItems();
        }
    }
    /// Expects that no child is hidden, that all owners can be recycled, and that no component is
    /// faded or displaced.
    void ExpectAtRest() const {
        EXPECT_EQ(HiddenItems(), "");
        for (const auto& owner : provider_.owners) {
            SCOPED_TRACE(owner->Name());
            EXPECT_TRUE(owner->IsRecyclable());
            if (const UIComponent* view = owner->GetItemView()) {
                EXPECT_EQ(view->GetLayerGroup().GetAlpha(), 1);
                EXPECT_EQ(view->GetContentPosition(), Vector2(view->GetLeft(), view->GetTop()));
            }
        }
    }

    VectorProvider provider_;
    HoldingPool pool_;
    RecordingAnimation animation_;  // used only by tests that give it to the list
    Manager manager_;
    UIListComponent list_;
};

using ListFixture = ListFixtureWith<UIListLinearLayoutManager>;

}  // namespace KIVO::QOR
