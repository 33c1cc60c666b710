// Makes random batches of changes in the data of a list. After each batch, compares the list with
// the data.
#include <algorithm>
#include <iterator>
#include <random>
#include <sstream>

#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/ui_state.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

constexpr int BATCHES = 300;
constexpr int64_t PAYLOAD = 7;  // any other would do

enum Trait : int {
    STABLE_IDS = 1,
    FIXED_SIZE = 2,
    ANIMATED = 4,
    PRE_LAYOUT = 8,     // has an effect only with ANIMATED
    LATE_REPORTS = 16,  // some changes are made while items are bound
    WRAPS = 32,         // the height follows from the items, which takes more than one layout
    ALL_TRAITS = 63,
};

/// Applies the reports that it gets to a copy of the items' ids. New items have the id -1 there.
struct MirroringManager : UIListLinearLayoutManager {
    bool SupportsPredictiveItemAnimations() const override {
        return preLayout && UIListLinearLayoutManager::SupportsPredictiveItemAnimations();
    }
    void OnItemsChanged(UIListComponent*) override { allDataChanged = true; }
    void OnItemsAdded(UIListComponent*, int start, int count) override {
        if (CanApplyReport(start)) {
            ids.insert(ids.begin() + start, count, -1);
        }
    }
    void OnItemsRemoved(UIListComponent*, int start, int count) override {
        if (CanApplyReport(start + count)) {
            ids.erase(ids.begin() + start, ids.begin() + start + count);
        }
    }
    void OnItemsMoved(UIListComponent*, int from, int to) override {
        if (CanApplyReport(std::max(from, to) + 1)) {
            const int64_t id = ids[from];
            ids.erase(ids.begin() + from);
            ids.insert(ids.begin() + to, id);
        }
    }
    bool CanApplyReport(int end) {
        EXPECT_TRUE(allDataChanged || end <= std::ssize(ids));
        return !allDataChanged && end <= std::ssize(ids);
    }

    bool preLayout = false;
    bool allDataChanged = false;  // then the ids are no longer valid
    std::vector<int64_t> ids;
};

class ListBatches : public ListFixtureWith<MirroringManager>,
                    public testing::WithParamInterface<int> {
protected:
    static bool Has(Trait trait) { return (GetParam() & trait) != 0; }
    int RandomBelow(int end) { return static_cast<int>(random_() % static_cast<unsigned>(end)); }
    int Count() { return provider_.GetItemCount(); }

    /// Returns a position before `end`, mostly near the first item in view.
    int RandomPosition(int end) {
        const int near =
            std::max(list_.GetChildManager()->GetFirtShowPosition(), 0) - 3 + RandomBelow(11);
        return near >= 0 && near < end && RandomBelow(4) != 0 ? near : RandomBelow(end);
    }

    void MakeRandomChange() {
        enum Kind { INSERT, MOVE, CHANGE, REMOVE };
        int kind = INSERT;
        if (Count() > 0) {
            // A long list removes items more often, so that it becomes shorter.
            kind = std::min<int>(RandomBelow(Count() < 25 ? 4 : 5), REMOVE);
        }
        const int position = RandomPosition(kind == INSERT ? Count() + 1 : Count());
        const int count = 1 + RandomBelow(kind == INSERT ? 4 : std::min(Count() - position, 3));
        // The log has the first letter of the kind, the position and the count: " I3+2".
        actionLog_ << " "
                   << "IMCR"[kind] << position << "+" << count;
        if (kind == INSERT) {
            provider_.itemSize = 10 + RandomBelow(25);
            provider_.Insert(position, count);
        } else if (kind == MOVE) {
            const int to = RandomPosition(Count());
            actionLog_ << ">" << to;
            provider_.Move(position, to);
        } else if (kind == CHANGE) {
            ListItem& item = provider_.items[position];
            item.size = 10 + RandomBelow(25);
            item.type = RandomBelow(4) == 0 ? 1 - item.type : item.type;
            provider_.Change(position, count, RandomBelow(2) == 0 ? PAYLOAD : NO_PAYLOAD);
        } else {
            provider_.Remove(position, count);
        }
    }

    /// Expects that the items follow each other without gaps, and fill the list if there are
    /// enough.
    void ExpectWellPlaced() {
        const std::vector<ItemOwner*> shown = OwnersIn(list_);
        ASSERT_EQ(shown.empty(), Count() == 0);
        for (size_t i = 0; i < shown.size(); ++i) {
            const ItemOwner& owner = *shown[i];
            EXPECT_EQ(owner.view->GetHeight(), owner.item.size);
            EXPECT_EQ(owner.GetItemViewType(), owner.item.type);
            EXPECT_EQ(owner.GetLayoutPosition(), shown[0]->GetPosition() + static_cast<int>(i));
            EXPECT_EQ(list_.GetChildProviderPosition(owner.view.get()), owner.GetPosition());
            EXPECT_TRUE(i == 0 || owner.view->GetTop() == shown[i - 1]->view->GetBottom());
        }
        if (!shown.empty()) {
            const int top = shown.front()->view->GetTop();
            EXPECT_LE(top, 0);
            EXPECT_TRUE(shown.back()->view->GetBottom() >= list_.GetHeight() ||
                        (top == 0 && std::ssize(shown) == Count()));
        }
    }

    /// Expects that each owner is in exactly one place: among the children, in the puddle, in the
    /// pool, in an animation that has not ended, or released.
    void ExpectEachOwnerInOnePlace() {
        EXPECT_EQ(list_.GetCachePolicy()->GetDripViewCount(), 0);
        for (const auto& owner : provider_.owners) {
            const bool child = owner->view->GetParent() == &list_;
            const bool puddle = list_.GetCachePolicy()->GetIndexCachedPuddle(*owner) >= 0;
            const bool released = !owner->heldByProvider && !owner->heldByPool;
            const bool animated = !child && !owner->IsRecyclable();
            EXPECT_EQ(child + puddle + owner->heldByPool + released + animated, 1)
                << owner->Name() << ": child " << child << ", puddle " << puddle << ", pool "
                << owner->heldByPool << ", flags " << std::hex << owner->GetFlags();
            EXPECT_EQ(owner->view->IsAddedToScene(), child) << owner->Name();
        }
    }

    /// Expects that owners in the puddle have the present data of their items. The list shows them
    /// again without binding them.
    void ExpectRightDataInPuddle() {
        for (const auto& owner : provider_.owners) {
            if (list_.GetCachePolicy()->GetIndexCachedPuddle(*owner) >= 0 && !owner->IsInvalid()) {
                EXPECT_EQ(owner->GetLayoutPosition(), owner->GetPosition()) << owner->Name();
                EXPECT_TRUE(provider_.items.at(owner->GetPosition()) == owner->item)
                    << owner->Name() << " waits at " << owner->GetPosition();
            }
        }
    }

    /// Expects that the reports have turned the ids of the items `before` into the present ones.
    void ExpectManagerKnowsTheData(const std::vector<ListItem>& before) {
        std::vector<int64_t> expected;
        for (const ListItem& item : provider_.items) {
            const bool old = std::ranges::count(before, item.id, &ListItem::id) != 0;
            expected.push_back(old ? item.id : -1);
        }
        if (!manager_.allDataChanged) {
            EXPECT_EQ(manager_.ids, expected);
        }
    }

    void RunBatch() {
        // 1. Give the manager the ids of the present items.
        const std::vector<ListItem> before = provider_.items;
        manager_.allDataChanged = false;
        manager_.ids.clear();
        std::ranges::transform(before, std::back_inserter(manager_.ids), &ListItem::id);
        actionLog_.str("");
        actionLog_ << Count() << " items, " << ShownItems() << " / " << HiddenItems() << ":";

        // 2. Change the data.
        for (int changes = RandomBelow(6); changes > 0; --changes) {
            MakeRandomChange();
        }
        if (RandomBelow(15) == 0) {
            actionLog_ << " all";
            std::shuffle(provider_.items.begin(), provider_.items.end(), random_);
            std::ranges::for_each(provider_.items, [](ListItem& item) { ++item.fullChanges; });
            provider_.NotifyDataChanged();
        }

        // 3. Let the list show them. Binding an item may make more changes.
        lateReports_ = Has(LATE_REPORTS) ? RandomBelow(3) : 0;
        testing::internal::CaptureStdout();  // unlike CaptureLog, only warnings and errors
        if (RandomBelow(3) == 0) {
            const int distance = RandomBelow(161) - 80;
            actionLog_ << " scroll " << distance;
            list_.ScrollBy(0, distance);
        }
        RunUntilIdle();
        const std::string log = testing::internal::GetCapturedStdout();
        lateReports_ = 0;

        // 4. Compare the list with the data, and sometimes again after the animations.
        SCOPED_TRACE(actionLog_.str() + " gave " + ShownItems() + " / " + HiddenItems() + "\n" +
                     animation_.TakeEvents());
        EXPECT_EQ(log, "");
        ExpectRightData();
        ExpectRightDataInPuddle();
        ExpectWellPlaced();
        ExpectEachOwnerInOnePlace();
        ExpectManagerKnowsTheData(before);
        if (RandomBelow(3) == 0) {
            animation_.EndAnimations();
            ExpectAtRest();
            ExpectEachOwnerInOnePlace();
        }
        provider_.CollectGarbage();
    }

    // Any other seeds would do.
    std::mt19937 random_{static_cast<unsigned>(GetParam() + 3136)};
    std::ostringstream actionLog_;  // for the messages of failures
    int lateReports_ = 0;           // how many changes may still be made while items are bound
};

TEST_P(ListBatches, ItemsMatchDataAfterEachBatch) {
    provider_.recordsCalls = false;
    provider_.SetHasUniqueIdentifier(Has(STABLE_IDS));
    list_.SetIsFixedSize(Has(FIXED_SIZE));
    list_.SetItemAnimation(Has(ANIMATED) ? &animation_ : nullptr);
    list_.SetHeight(Has(WRAPS) ? MATCH_CONTENT : 100);
    manager_.preLayout = Has(PRE_LAYOUT);
    provider_.onBind = [this](ItemOwner&, int) {
        if (lateReports_ > 0 && RandomBelow(2) == 0) {
            --lateReports_;
            actionLog_ << " late";
            MakeRandomChange();
        }
    };
    Show(12);
    RunUntilIdle();
    for (int batch = 0; batch < BATCHES && !HasFailure(); ++batch) {
        RunBatch();
    }
}

std::vector<int> GetTraitCombinations() {
    std::vector<int> combinations;
    for (int traits = 0; traits <= ALL_TRAITS; ++traits) {
        // A pre-layout needs animations, and a fixed size does not follow from the items.
        if ((traits & (ANIMATED | PRE_LAYOUT)) != PRE_LAYOUT &&
            (traits & (WRAPS | FIXED_SIZE)) != (WRAPS | FIXED_SIZE)) {
            combinations.push_back(traits);
        }
    }
    return combinations;
}

INSTANTIATE_TEST_SUITE_P(Traits, ListBatches, testing::ValuesIn(GetTraitCombinations()),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace KIVO::QOR
