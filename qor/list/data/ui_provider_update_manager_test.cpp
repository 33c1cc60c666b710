#include "qor/list/data/ui_provider_update_manager.h"

#include <algorithm>
#include <climits>
#include <deque>
#include <random>
#include <set>
#include <utility>
#include <vector>

#include "gtest/gtest.h"
#include "qor/list/data/ui_update_reordering.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {

static void PrintTo(const UIUpdateAc& op, std::ostream* out) {
    *out << "{cmd " << op.cmd << ": " << op.positionStart << ", " << op.itemCount << ", "
         << op.payload << "}";
}

namespace {

using enum UIUpdateAc::Cmd;
using Ops = std::deque<UIUpdateAc>;

constexpr int NEW_ITEM = -1;

struct Item {
    int id;  // the position before all reports, or NEW_ITEM
    std::multiset<int64_t> payloads = {};

    bool operator==(const Item&) const = default;
};

using Items = std::vector<Item>;

/// Changes `items` as the operation says. Fails if there are no such items.
void Apply(const UIUpdateAc& op, Items& items) {
    const int end = op.cmd == MOVE ? std::max(op.positionStart, op.MoveTarget()) + 1
                                   : op.positionStart + (op.cmd == ADD ? 0 : op.itemCount);
    ASSERT_TRUE(op.positionStart >= 0 && end <= std::ssize(items)) << testing::PrintToString(op);
    const auto start = items.begin() + op.positionStart;
    if (op.cmd == ADD) {
        items.insert(start, op.itemCount, Item{NEW_ITEM});
    } else if (op.cmd == REMOVE) {
        items.erase(start, start + op.itemCount);
    } else if (op.cmd == UPDATE) {
        std::for_each_n(start, op.itemCount, [&](Item& item) { item.payloads.insert(op.payload); });
    } else {
        const Item item = *start;
        items.erase(start);
        items.insert(items.begin() + op.MoveTarget(), item);
    }
}

int PositionOf(int id, const Items& items) {
    const auto found = std::ranges::find(items, id, &Item::id);
    return found != items.end() ? static_cast<int>(found - items.begin()) : -1;
}

bool Report(UIProviderUpdateManager& manager, const UIUpdateAc& op) {
    switch (op.cmd) {
        case ADD:
            return manager.OnItemRangeInserted(op.positionStart, op.itemCount);
        case REMOVE:
            return manager.OnItemRangeRemoved(op.positionStart, op.itemCount);
        case UPDATE:
            return manager.OnItemRangeChanged(op.positionStart, op.itemCount, op.payload);
        case MOVE:
            return manager.OnItemRangeMoved(op.positionStart, op.MoveTarget(), 1);
    }
    return false;
}

UIUpdateAc RandomOp(std::mt19937& random, int size) {
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    // The four commands are the bits 1, 2, 4 and 8.
    const auto cmd = size == 0 ? ADD : static_cast<UIUpdateAc::Cmd>(1 << below(4));
    if (cmd == ADD) {
        return {ADD, below(size + 1), 1 + below(3)};
    }
    const int start = below(size);
    if (cmd == MOVE) {
        return {MOVE, start, below(size)};
    }
    // The payload of an UPDATE is NO_PAYLOAD (-1), 0 or 1.
    return {cmd, start, 1 + below(std::min(6, size - start)), cmd == UPDATE ? below(3) - 1 : -1};
}

/// An update manager in a model of its list. The model knows which items are laid out, and of which
/// operations the layout manager was notified.
class ModelList {
public:
    struct ShownItem {
        int id;
        int position;
        bool removed = false;
        std::multiset<int64_t> payloads = {};
    };

    explicit ModelList(int firstShown = 0, int shownCount = 0) {
        for (int id = firstShown; id < firstShown + shownCount; ++id) {
            shown.push_back({id, id});
        }
        // Marks the items as removed, and renumbers those behind them.
        const auto remove = [this](int start, int count) {
            ForEachPresentItem([=](ShownItem& item) {
                item.removed = item.position >= start && item.position - start < count;
                item.position -= item.position >= start ? count : 0;
            });
        };
        manager.RegisterCallback({
            .findComponentOwner = [this](int position) { return Find(position); },
            .onReported = {},
            .findNextOwnerPosition =
                [this](int position) {
                    int next = INT_MAX;
                    for (const ShownItem& item : shown) {
                        if (!item.removed && item.position > position) {
                            next = std::min(next, item.position);
                        }
                    }
                    return next;
                },
            .removeInvisibleOffsetPositions = remove,
            .removeLaidOutOrNewViewPositions = remove,
            .markComponentOwnersUpdated =
                [this](int start, int count, int64_t payload) {
                    ForEachPresentItem([=](ShownItem& item) {
                        if (item.position >= start && item.position - start < count) {
                            item.payloads.insert(payload);
                        }
                    });
                },
            .onForwarded =
                [this](const UIUpdateAc& op, UIProviderUpdateManager::Notifier by) {
                    const bool isEarly = by == UIProviderUpdateManager::PRE_PROCESS;
                    (isEarly ? notifiedEarly : notifiedLater).push_back(op);
                },
            .offsetPositionsForAdd =
                [this](int start, int count) {
                    ForEachPresentItem([=](ShownItem& item) {
                        item.position += item.position >= start ? count : 0;
                    });
                },
            .offsetPositionsForMove =
                [this](int from, int to) {
                    ForEachPresentItem([=](ShownItem& item) {
                        const int rest = item.position - (item.position > from);
                        item.position = item.position == from ? to : rest + (rest >= to);
                    });
                },
        });
    }

    void ReportAll(const Ops& ops) {
        for (const UIUpdateAc& op : ops) {
            Report(manager, op);
        }
    }

    UIProviderUpdateManager manager;
    std::vector<ShownItem> shown;
    // The operations of which the layout manager was notified: by PreProcess, or later.
    Ops notifiedEarly;
    Ops notifiedLater;

private:
    void ForEachPresentItem(const std::function<void(ShownItem&)>& change) {
        for (ShownItem& item : shown) {
            if (!item.removed) {
                change(item);
            }
        }
    }

    UIComponentOwner* Find(int position) {
        const auto isAtPosition = [=](const ShownItem& item) {
            return !item.removed && item.position == position;
        };
        // The manager only compares the result with null.
        return reinterpret_cast<UIComponentOwner*>(
            std::ranges::any_of(shown, isAtPosition) ? this : nullptr);
    }
};

/// A slow model of HasInPreLayout. Follows each item that an operation covers to its last position.
bool IsCovered(int position, const Ops& ops) {
    for (auto op = ops.begin(); op != ops.end(); ++op) {
        UIProviderUpdateManager later;
        std::for_each(op + 1, ops.end(), [&](const UIUpdateAc& next) { Report(later, next); });
        const int start = op->cmd == MOVE ? op->MoveTarget() : op->positionStart;
        for (int i = 0; i < (op->cmd == MOVE ? 1 : op->itemCount); ++i) {
            if (later.GetPositionByPendingUpdates(start + i) == position) {
                return true;
            }
        }
    }
    return false;
}

/// The parameter is the number of pre-layouts. Before each, there are new reports and PreProcess
/// runs. ConsumePendingUpdates follows at the end.
using RandomBatches = testing::TestWithParam<int>;

TEST_P(RandomBatches, BringLayoutManagerAndOwnersToNewData) {
    constexpr int SIZE = 16;
    const int preLayouts = GetParam();
    for (int seed = 0; seed < 1500 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        Items data;
        for (int id = 0; id < SIZE; ++id) {
            data.push_back({id});
        }
        Items layoutManagerData = data;
        ModelList list(/*firstShown=*/seed % 9, /*shownCount=*/seed % 7);

        for (int round = 0; round < std::max(1, preLayouts); ++round) {
            // Report some operations. The manager can tell where each item will be after them.
            const Items before = data;
            for (int i = 0; i <= seed % 8; ++i) {
                const UIUpdateAc op = RandomOp(random, static_cast<int>(data.size()));
                Apply(op, data);
                Report(list.manager, op);
            }
            for (int i = 0; i < std::ssize(before); ++i) {
                if (before[i].id != NEW_ITEM) {
                    EXPECT_EQ(list.manager.GetPositionByPendingUpdates(i),
                              PositionOf(before[i].id, data));
                }
            }
            if (preLayouts > 0) {
                list.manager.PreProcess();
            }
        }

        // The pre-layout still has all items that were shown, and can convert its positions.
        for (const UIUpdateAc& op : list.notifiedEarly) {
            Apply(op, layoutManagerData);
        }
        for (const ModelList::ShownItem& item : list.shown) {
            ASSERT_GE(PositionOf(item.id, layoutManagerData), 0);
        }
        for (int i = 0; preLayouts > 0 && i < std::ssize(layoutManagerData); ++i) {
            EXPECT_EQ(list.manager.GetPositionOffsetByPostponed(i),
                      PositionOf(layoutManagerData[i].id, data));
        }
        const UIProviderUpdateManager inPreLayout = list.manager;

        // In the end, the layout manager and the owners have followed all operations.
        list.manager.ConsumePendingUpdates();
        for (const UIUpdateAc& op : list.notifiedLater) {
            Apply(op, layoutManagerData);
        }
        EXPECT_TRUE(layoutManagerData == data);
        for (const ModelList::ShownItem& item : list.shown) {
            ASSERT_EQ(item.removed ? -1 : item.position, PositionOf(item.id, data));
            EXPECT_TRUE(item.removed || item.payloads == data[item.position].payloads);
        }
        // IsCovered is slow, so only every tenth seed compares with it.
        const Ops& postponed = list.notifiedLater;
        for (int i = 0; preLayouts > 0 && seed % 10 == 7 && i < 2 * SIZE; ++i) {
            EXPECT_EQ(inPreLayout.HasInPreLayout(i), IsCovered(i, postponed)) << i;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(UpdateManager, RandomBatches, testing::Values(0, 1, 2));

TEST(UpdateManager, ReorderingPutsMovesBehindOtherOperations) {
    // An operation has its first position, and then the number of items, or for MOVE the target.
    // The 7 is a payload.
    const std::pair<Ops, Ops> cases[] = {
        {{{MOVE, 5, 1}, {REMOVE, 0, 1}}, {{REMOVE, 0, 1}, {MOVE, 4, 0}}},
        {{{MOVE, 5, 1}, {ADD, 0, 2}}, {{ADD, 0, 2}, {MOVE, 7, 3}}},
        {{{MOVE, 5, 2}, {UPDATE, 0, 1}}, {{UPDATE, 0, 1}, {MOVE, 5, 2}}},
        // The moved item is among the removed ones.
        {{{MOVE, 7, 1}, {REMOVE, 0, 3}}, {{REMOVE, 7, 1}, {REMOVE, 0, 2}}},
        // All items that the move has passed are removed. The move has no effect any more.
        {{{MOVE, 2, 5}, {REMOVE, 2, 3}}, {{REMOVE, 3, 3}}},
        // The moved item was in the middle of the range.
        {{{MOVE, 3, 9}, {REMOVE, 1, 5}}, {{REMOVE, 4, 3}, {REMOVE, 1, 2}, {MOVE, 1, 4}}},
        {{{MOVE, 3, 1}, {UPDATE, 0, 6, 7}},
         {{UPDATE, 4, 2, 7}, {UPDATE, 3, 1, 7}, {UPDATE, 0, 3, 7}, {MOVE, 3, 1}}},
        // Each of two equal moves is rewritten.
        {{{MOVE, 5, 1}, {MOVE, 5, 1}, {ADD, 0, 2}}, {{ADD, 0, 2}, {MOVE, 7, 3}, {MOVE, 7, 3}}},
    };
    for (auto [ops, expected] : cases) {
        ReorderAcs(ops);
        EXPECT_EQ(ops, expected);
    }
}

TEST(UpdateManager, PreProcessPostponesOperationsOnShownItems) {
    constexpr int64_t WIDE_ID = int64_t{7} << 40;
    const struct {
        Ops reports;
        Ops notifiedEarly;
        Ops notifiedLater;
    } cases[] = {
        // The items 4 to 6 are laid out.
        {{{REMOVE, 0, 2}}, {{REMOVE, 0, 2}}, {}},
        {{{REMOVE, 4, 2}}, {}, {{REMOVE, 4, 2}}},
        {{{REMOVE, 2, 3}}, {{REMOVE, 2, 2}}, {{REMOVE, 2, 1}}},
        {{{REMOVE, 5, 1000}}, {{REMOVE, 7, 998}}, {{REMOVE, 5, 2}}},
        {{{ADD, 10, 2}, {REMOVE, 11, 3}}, {{REMOVE, 10, 2}}, {{ADD, 10, 2}, {REMOVE, 11, 1}}},
        {{{UPDATE, 6, 4, WIDE_ID}}, {{UPDATE, 7, 3, WIDE_ID}}, {{UPDATE, 6, 1, WIDE_ID}}},
    };
    for (const auto& test : cases) {
        ModelList list(/*firstShown=*/4, /*shownCount=*/3);
        list.ReportAll(test.reports);

        list.manager.PreProcess();
        list.manager.ConsumePostponedUpdates();
        EXPECT_EQ(list.notifiedEarly, test.notifiedEarly);
        EXPECT_EQ(list.notifiedLater, test.notifiedLater);
    }
}

// If the manager looked at each item, this test would run for days.
TEST(UpdateManager, ProcessingTimeDoesNotGrowWithRangeSize) {
    constexpr int MANY = 1'000'000'000;
    ModelList list(/*firstShown=*/0, /*shownCount=*/3);
    list.ReportAll({{UPDATE, 0, MANY, 7}, {ADD, MANY, MANY}, {REMOVE, 10, MANY / 2}});

    list.manager.PreProcess();
    EXPECT_EQ(list.notifiedEarly, (Ops{{UPDATE, 3, MANY - 3, 7}, {REMOVE, 10, MANY / 2}}));
    // After the removal, the inserted items begin at MANY / 2.
    EXPECT_FALSE(list.manager.HasInPreLayout(MANY / 2 - 1));
    EXPECT_TRUE(list.manager.HasInPreLayout(MANY / 2));
}

TEST(UpdateManager, OnlyReportInEmptyQueueReturnsTrue) {
    UIProviderUpdateManager manager;
    EXPECT_TRUE(manager.OnItemRangeInserted(3, /*count=*/2));
    EXPECT_FALSE(manager.OnItemRangeMoved(0, 1, /*count=*/1));
    manager.PreProcess();  // empties the queue
    EXPECT_TRUE(manager.OnItemRangeRemoved(0, /*count=*/1));
}

TEST(UpdateManager, HasUpdatesNeedsPostponedAndPendingOperations) {
    UIProviderUpdateManager manager;
    manager.OnItemRangeInserted(3, /*count=*/2);
    EXPECT_FALSE(manager.HasUpdates());  // the operation is pending
    manager.PreProcess();
    EXPECT_FALSE(manager.HasUpdates());  // it is postponed
    manager.OnItemRangeRemoved(0, /*count=*/1);
    EXPECT_TRUE(manager.HasUpdates());
}

TEST(UpdateManager, TypesOfUpdatesAreKnownUntilConsumption) {
    UIProviderUpdateManager manager;
    manager.OnItemRangeInserted(3, /*count=*/2);
    manager.OnItemRangeMoved(0, 1, /*count=*/1);
    EXPECT_FALSE(manager.HasAnyUpdatesForTypes(REMOVE | UPDATE));
    manager.PreProcess();  // postpones the operations
    EXPECT_TRUE(manager.HasAnyUpdatesForTypes(MOVE));
    manager.ConsumePendingUpdates();
    EXPECT_FALSE(manager.HasAnyUpdatesForTypes(ADD | REMOVE | UPDATE | MOVE));
}

TEST(UpdateManager, ResetDropsPostponedAndPendingOperations) {
    ModelList list;
    list.ReportAll({{ADD, 3, 2}});
    list.manager.PreProcess();
    list.ReportAll({{REMOVE, 0, 1}});

    list.manager.Reset();
    EXPECT_FALSE(list.manager.HasAnyUpdatesForTypes(ADD | REMOVE | UPDATE | MOVE));
    list.manager.ConsumePendingUpdates();
    EXPECT_EQ(list.notifiedLater, Ops());
    EXPECT_TRUE(list.manager.OnItemRangeChanged(0, /*count=*/1, /*payload=*/5));
}

TEST(UpdateManager, InvalidReportsAreIgnored) {
    ModelList list;
    const Ops bad = {
        {ADD, 0, 0},       {REMOVE, 3, -1},       {UPDATE, 3, 0},       {MOVE, 4, 4},
        {ADD, -1, 3},      {REMOVE, -1, 3},       {MOVE, -1, 3},        {MOVE, 3, -1},
        {ADD, 1, INT_MAX}, {REMOVE, INT_MAX, 1},  {UPDATE, 2, INT_MAX}, {MOVE, 0, INT_MAX},
        {UPDATE, -3, 3},   {UPDATE, INT_MIN, -1},
    };
    for (const UIUpdateAc& op : bad) {
        EXPECT_FALSE(Report(list.manager, op)) << testing::PrintToString(op);
    }
    const std::string log =
        CaptureLog([&] { EXPECT_FALSE(list.manager.OnItemRangeMoved(1, 5, /*count=*/2)); });
    EXPECT_NE(log.find("Moving more than 1 item is not supported yet"), std::string::npos);
    EXPECT_FALSE(list.manager.HasPendingUpdates());
}

TEST(UpdateManager, ChangeThatBeginsBelowZeroIsCutToValidItems) {
    ModelList list;
    EXPECT_TRUE(list.manager.OnItemRangeChanged(-3, /*count=*/5, /*payload=*/9));
    list.manager.ConsumePendingUpdates();
    EXPECT_EQ(list.notifiedLater, (Ops{{UPDATE, 0, 2, 9}}));
}

TEST(UpdateManager, PositionsSaturateWhenInsertionsExceedInt) {
    UIProviderUpdateManager manager;  // has no callbacks, which is allowed
    manager.OnItemRangeMoved(5, 1, /*count=*/1);
    manager.OnItemRangeInserted(0, /*count=*/INT_MAX);
    manager.OnItemRangeInserted(0, /*count=*/INT_MAX);
    manager.OnItemRangeRemoved(INT_MAX - 2, /*count=*/2);

    // Item 3 would lie beyond INT_MAX. The removal may take off 2.
    EXPECT_GE(manager.GetPositionByPendingUpdates(3), INT_MAX - 2);
    manager.PreProcess();
    EXPECT_GE(manager.GetPositionOffsetByPostponed(3), INT_MAX - 2);
}

TEST(UpdateManager, ReportFromCallbackIsConsumedAfterQueuedReports) {
    UIProviderUpdateManager manager;
    Ops forwarded;
    UIProviderUpdateManager::Callback callback;
    callback.onForwarded = [&](const UIUpdateAc& op, int) { forwarded.push_back(op); };
    callback.offsetPositionsForAdd = [&](int, int) {
        EXPECT_EQ(manager.GetPositionByPendingUpdates(9), 8);  // only the removal is still pending
        manager.OnItemRangeChanged(1, /*count=*/1, /*payload=*/4);
    };
    manager.RegisterCallback(callback);

    manager.OnItemRangeInserted(0, /*count=*/5);
    manager.OnItemRangeRemoved(2, /*count=*/1);
    manager.ConsumePendingUpdates();
    EXPECT_EQ(forwarded, (Ops{{ADD, 0, 5}, {REMOVE, 2, 1}, {UPDATE, 1, 1, 4}}));
}

}  // namespace
}  // namespace KIVO::QOR
