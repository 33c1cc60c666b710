// Random batches of updates through a whole list, held against the provider's plain vector.
#include <random>
#include <sstream>

#include "base/logger.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/ui_state.h"
#include "testing/capture_log.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

constexpr int BATCHES = 300;

enum Trait : int {
    STABLE_IDS = 1,
    FIXED_SIZE = 2,
    ANIMATED = 4,
    PRE_LAYOUT = 8,     // counts only when animated
    LATE_REPORTS = 16,  // some come from binds
    WRAPS = 32,         // its items, which takes more than one layout
    ALL_TRAITS = 63,
};

/// Keeps the ids of the data up to date from the operations that it is given; -1 for a new item.
struct MirroringManager : UIListLinearLayoutManager {
    bool SupportsPredictiveItemAnimations() const override {
        return preLayout && UIListLinearLayoutManager::SupportsPredictiveItemAnimations();
    }
    void OnItemsChanged(UIListComponent*) override { lost = true; }
    void OnItemsAdded(UIListComponent*, int start, int count) override {
        if (CheckIdCount(start)) {
            ids.insert(ids.begin() + start, count, -1);
        }
    }
    void OnItemsRemoved(UIListComponent*, int start, int count) override {
        if (CheckIdCount(start + count)) {
            ids.erase(ids.begin() + start, ids.begin() + start + count);
        }
    }
    void OnItemsMoved(UIListComponent*, int from, int to) override {
        if (CheckIdCount(std::max(from, to) + 1)) {
            const int64_t id = ids[from];
            ids.erase(ids.begin() + from);
            ids.insert(ids.begin() + to, id);
        }
    }
    bool CheckIdCount(int count) {
        EXPECT_TRUE(lost || count <= std::ssize(ids));
        return !lost && count <= std::ssize(ids);
    }

    bool preLayout = false;
    bool lost = false;  // all has changed
    std::vector<int64_t> ids;
};

class ListBatches : public ListFixtureWith<MirroringManager>,
                    public testing::WithParamInterface<int> {
protected:
    ListBatches() { SetGlobalLogLevel(Logger::WARN); }
    ~ListBatches() override { SetGlobalLogLevel(Logger::INFO); }

    static bool Has(Trait trait) { return (GetParam() & trait) != 0; }
    int Below(int end) { return static_cast<int>(random_() % static_cast<unsigned>(end)); }
    int Count() { return provider_.GetItemCount(); }

    /// Mostly near what is shown.
    int SomePosition(int end) {
        const int near =
            std::max(list_.GetChildManager()->GetFirtShowPosition(), 0) - 3 + Below(11);
        return near >= 0 && near < end && Below(4) != 0 ? near : Below(end);
    }

    void Update() {
        const int kind = Count() == 0 ? 0 : Below(Count() < 25 ? 4 : 5);
        const int position = SomePosition(kind == 0 ? Count() + 1 : Count());
        const int count = 1 + Below(kind == 0 ? 4 : std::min(Count() - position, 3));
        story_ << " "
               << "IMCRR"[kind] << position << "+" << count;
        if (kind == 0) {
            provider_.itemSize = 10 + Below(25);
            provider_.Insert(position, count);
        } else if (kind == 1) {
            const int to = SomePosition(Count());
            story_ << ">" << to;
            provider_.Move(position, to);
        } else if (kind == 2) {
            ListItem& item = provider_.items[position];
            item.size = 10 + Below(25);
            item.type = Below(4) == 0 ? 1 - item.type : item.type;
            provider_.Change(position, count, Below(2) == 0 ? 7 : NO_CRAB_ID);
        } else {
            provider_.Remove(position, count);
        }
    }

    /// The items lie one after the other, and leave no gap that others could fill.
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

    /// An owner is a child, in the puddle, in the pool, given up, or waits for its animation.
    void ExpectEachOwnerInOnePlace() {
        EXPECT_EQ(list_.GetCachePolicy()->GetDripViewCount(), 0);
        for (const auto& owner : provider_.owners) {
            const bool child = owner->view->GetParent() == &list_;
            const bool puddle = list_.GetCachePolicy()->GetIndexCachedPuddle(*owner) >= 0;
            const bool givenUp = !owner->heldByProvider && !owner->heldByPool;
            const bool waiting = !child && !owner->IsRecyclable();
            EXPECT_EQ(child + puddle + owner->heldByPool + givenUp + waiting, 1)
                << owner->Name() << ": child " << child << ", puddle " << puddle << ", pool "
                << owner->heldByPool << ", flags " << std::hex << owner->GetFlags();
            EXPECT_EQ(owner->view->IsAddedToScene(), child) << owner->Name();
        }
    }

    /// What waits in the puddle is shown again without a bind.
    void ExpectRightDataInPuddle() {
        for (const auto& owner : provider_.owners) {
            if (list_.GetCachePolicy()->GetIndexCachedPuddle(*owner) >= 0 && !owner->IsInvalid()) {
                EXPECT_EQ(owner->GetLayoutPosition(), owner->GetPosition()) << owner->Name();
                EXPECT_TRUE(provider_.items.at(owner->GetPosition()) == owner->item)
                    << owner->Name() << " waits at " << owner->GetPosition();
            }
        }
    }

    void ExpectManagerKnowsTheData(const std::vector<ListItem>& before) {
        std::vector<int64_t> known;
        for (const ListItem& item : provider_.items) {
            const bool old = std::ranges::count(before, item.id, &ListItem::id) != 0;
            known.push_back(old ? item.id : -1);
        }
        if (!manager_.lost) {
            EXPECT_EQ(manager_.ids, known);
        }
    }

    void RunBatch() {
        const std::vector<ListItem> before = provider_.items;
        manager_.lost = false;
        manager_.ids.clear();
        std::ranges::transform(before, std::back_inserter(manager_.ids), &ListItem::id);
        story_.str("");
        story_ << Count() << " items, " << ShownItems() << " / " << HiddenItems() << ":";

        for (int updates = Below(6); updates > 0; --updates) {
            Update();
        }
        if (Below(15) == 0) {
            story_ << " all";
            std::shuffle(provider_.items.begin(), provider_.items.end(), random_);
            provider_.NotifyDataChanged();
        }
        lateReports_ = Has(LATE_REPORTS) ? Below(3) : 0;
        const std::string complaints = CaptureLog([this] {
            if (Below(3) == 0) {
                const int distance = Below(161) - 80;
                story_ << " scroll " << distance;
                list_.ScrollBy(0, distance);
            }
            RunUntilIdle();
        });
        lateReports_ = 0;

        SCOPED_TRACE(story_.str() + " gave " + ShownItems() + " / " + HiddenItems() + "\n" +
                     animation_.TakeEvents());
        EXPECT_EQ(complaints, "");
        ExpectRightData();
        ExpectRightDataInPuddle();
        ExpectWellPlaced();
        ExpectEachOwnerInOnePlace();
        ExpectManagerKnowsTheData(before);
        if (Below(3) == 0) {
            animation_.EndAnimations();
            ExpectAtRest();
            ExpectEachOwnerInOnePlace();
        }
        provider_.CollectGarbage();
    }

    std::mt19937 random_{static_cast<unsigned>(GetParam() + 3136)};
    std::ostringstream story_;
    int lateReports_ = 0;
};

TEST_P(ListBatches, LeaveEveryItemWithItsDataInItsPlace) {
    provider_.takesNotes = false;
    provider_.SetHasUniqueIdentifier(Has(STABLE_IDS));
    list_.SetIsFixedSize(Has(FIXED_SIZE));
    list_.SetItemAnimation(Has(ANIMATED) ? &animation_ : nullptr);
    list_.SetHeight(Has(WRAPS) ? MATCH_CONTENT : 100);
    manager_.preLayout = Has(PRE_LAYOUT);
    provider_.onBind = [this](ItemOwner&, int) {
        if (lateReports_ > 0 && Below(2) == 0) {
            --lateReports_;
            story_ << " late";
            Update();
        }
    };
    Show(12);
    RunUntilIdle();
    for (int batch = 0; batch < BATCHES && !HasFailure(); ++batch) {
        RunBatch();
    }
}

std::vector<int> AllKindsOfList() {
    std::vector<int> kinds;
    for (int traits = 0; traits <= ALL_TRAITS; ++traits) {
        if ((traits & (ANIMATED | PRE_LAYOUT)) != PRE_LAYOUT &&
            (traits & (WRAPS | FIXED_SIZE)) != (WRAPS | FIXED_SIZE)) {
            kinds.push_back(traits);
        }
    }
    return kinds;
}

INSTANTIATE_TEST_SUITE_P(Traits, ListBatches, testing::ValuesIn(AllKindsOfList()),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace KIVO::QOR
