// Owners, their configurations and the pool, without a list.
#include "qor/list/recycle/ui_component_owner.h"

#include <array>
#include <tuple>

#include "gtest/gtest.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "testing/list_items.h"

namespace KIVO::QOR {
namespace {

using Payloads = std::vector<int64_t>;

std::tuple<int, int, int> OldLayoutAndPresentPosition(const UIComponentOwner& owner) {
    return {owner.GetOldPosition(), owner.GetLayoutPosition(), owner.GetPosition()};
}

TEST(ComponentOwner, OnlyFirstOffsetOfPassSavesOldPosition) {
    ItemOwner owner;
    owner.SetPosition(5);

    owner.SetPositionByOffset(3, /*applyToPreLayout=*/false);
    EXPECT_EQ(OldLayoutAndPresentPosition(owner), std::tuple(5, 5, 8));
    owner.SetPositionByOffset(-1, /*applyToPreLayout=*/true);
    EXPECT_EQ(OldLayoutAndPresentPosition(owner), std::tuple(5, 4, 7));

    owner.ClearOldPosition();
    EXPECT_EQ(OldLayoutAndPresentPosition(owner), std::tuple(-1, 7, 7));
}

TEST(ComponentOwner, OffsetMarksAdornmentInsetsDirty) {
    ItemOwner owner;
    UIListLayoutConfig config(1, 1);
    config.SetInsetsDirty(false);
    owner.view->SetLayoutConfig(&config);

    owner.SetPositionByOffset(3, /*applyToPreLayout=*/false);

    EXPECT_TRUE(UIListLayoutConfig::Of(owner.view.get())->GetInsetsDirty());
}

TEST(ComponentOwner, RemovedItemOffsetsOnlyLayoutPosition) {
    ItemOwner owner;
    owner.SetPosition(7);
    owner.view.reset();  // an owner may outlive its component

    owner.FlagRemovedAndOffsetPosition(/*newPosition=*/4, /*offset=*/-2, /*applyToPreLayout=*/true);

    EXPECT_EQ(OldLayoutAndPresentPosition(owner), std::tuple(7, 7 - 2, 4));
    EXPECT_TRUE(owner.IsRemoved());
}

TEST(ComponentOwner, RecyclingLocksNestAndUnmatchedUnlockIsIgnored) {
    ItemOwner owner;
    owner.SetIsRecyclable(true);  // unlocks an owner that is not locked

    owner.SetIsRecyclable(false);
    owner.SetIsRecyclable(false);
    owner.SetIsRecyclable(true);
    EXPECT_FALSE(owner.IsRecyclable());

    owner.SetIsRecyclable(true);
    EXPECT_TRUE(owner.IsRecyclable());
}

TEST(ComponentOwner, ChangeWithoutPayloadOverridesAllPayloads) {
    ItemOwner owner;
    owner.AddChangeCrabId(7);  // a crab id is a payload
    owner.AddChangeCrabId(8);
    EXPECT_EQ(owner.GetUnmodifiedExtraData(), (Payloads{7, 8}));

    owner.AddChangeCrabId(NO_PAYLOAD);
    owner.AddChangeCrabId(9);
    EXPECT_EQ(owner.GetUnmodifiedExtraData(), Payloads{});

    owner.ClearExtraData();
    owner.AddChangeCrabId(10);
    EXPECT_EQ(owner.GetUnmodifiedExtraData(), Payloads{10});
}

TEST(ComponentOwner, ResetForgetsItemAndLocksButKeepsViewType) {
    ItemOwner owner;
    ItemOwner other;
    owner.SetItemViewType(3);
    owner.SetItemId(9);
    owner.SetPositionByOffset(5, /*applyToPreLayout=*/true);
    owner.AddChangeCrabId(7);
    owner.SetShadowedOwner(other);
    owner.SetIsRecyclable(false);

    owner.Reset();

    EXPECT_EQ(OldLayoutAndPresentPosition(owner), std::tuple(-1, -1, -1));
    EXPECT_EQ(owner.GetItemId(), -1);
    EXPECT_EQ(owner.GetFlags(), 0u);
    EXPECT_EQ(owner.GetUnmodifiedExtraData(), Payloads{});
    EXPECT_EQ(owner.GetShadowedOwner(), nullptr);
    EXPECT_EQ(owner.GetItemViewType(), 3);
    // If the earlier lock still counted, this would be the second one. Only the first one makes an
    // owner not recyclable.
    owner.SetIsRecyclable(false);
    EXPECT_FALSE(owner.IsRecyclable());
}

TEST(ListLayoutConfig, CloneSharesInsetsAndOutlivesSource) {
    auto source = std::make_unique<UIListLayoutConfig>(100, 50);
    UIComponent child;
    child.SetLayoutConfig(source.get());  // stores a clone
    const UIListLayoutConfig& clone = *UIListLayoutConfig::Of(&child);

    *source->GetDecorInsets() = {1, 2, 3, 4};
    source.reset();

    EXPECT_EQ(*clone.GetDecorInsets(), (UIAround{1, 2, 3, 4}));
}

TEST(ListLayoutConfig, CloneReadsStateOfOwnerUntilDestroyed) {
    auto owner = std::make_unique<ItemOwner>();
    owner->SetPosition(4);
    owner->AddFlags(UIComponentOwner::REMOVED);
    auto source = std::make_unique<UIListLayoutConfig>(100, 50);
    source->SetComponentOwner(owner.get());
    UIComponent child;
    child.SetLayoutConfig(source.get());  // stores a clone
    const UIListLayoutConfig& clone = *UIListLayoutConfig::Of(&child);
    source.reset();
    EXPECT_EQ(clone.GetListViewLayoutPosition(), 4);
    EXPECT_TRUE(clone.IsListItemRemoved());

    owner.reset();
    EXPECT_EQ(clone.GetListViewLayoutPosition(), -1);
    EXPECT_FALSE(clone.IsListItemRemoved());
}

class ListComponentPoolTest : public testing::Test {
protected:
    static constexpr int TYPE = UIComponentOwner::NO_VIEW_TYPE;  // of a new owner

    /// Puts the first `count` owners into the pool. The pool ignores those that it already has.
    void Put(size_t count) {
        for (size_t i = 0; i < count; ++i) {
            EXPECT_TRUE(pool_.PutCachedView(owners_[i]));
        }
    }

    std::array<ItemOwner, 6> owners_;
    UIListComponentPool pool_;
};

TEST_F(ListComponentPoolTest, PoolHoldsFiveOwnersOfEachViewType) {
    Put(2);
    Put(5);  // the first two again, and three others
    ItemOwner& sixth = owners_[5];
    EXPECT_FALSE(pool_.PutCachedView(sixth));

    sixth.SetItemViewType(1);
    EXPECT_TRUE(pool_.PutCachedView(sixth));

    EXPECT_EQ(pool_.GetCachedViewCount(TYPE), 5);
    EXPECT_EQ(pool_.Size(), 6);
    EXPECT_EQ(pool_.GetCachedView(2), nullptr);  // no owner has this view type
}

TEST_F(ListComponentPoolTest, NewestLivingOwnerIsReturnedFirst) {
    Put(2);
    pool_.PutCachedView(*std::make_unique<ItemOwner>());  // destroyed at the end of this line

    EXPECT_EQ(pool_.GetCachedView(TYPE), &owners_[1]);
    EXPECT_EQ(pool_.GetCachedView(TYPE), &owners_[0]);
    EXPECT_EQ(pool_.GetCachedView(TYPE), nullptr);
}

TEST_F(ListComponentPoolTest, LowerMaximumDropsNewestOwners) {
    Put(4);

    pool_.SetMaxCachedSize(TYPE, 2);
    EXPECT_EQ(pool_.GetCachedView(TYPE), &owners_[1]);

    // With a negative maximum, the pool holds no owners of this view type.
    pool_.SetMaxCachedSize(TYPE, -1);
    EXPECT_EQ(pool_.Size(), 0);
    EXPECT_FALSE(pool_.PutCachedView(owners_[0]));
}

TEST_F(ListComponentPoolTest, WorkFitsIfAverageTimeEndsBeforeDeadline) {
    constexpr int64_t NOW = 1000;
    // Nothing has been measured yet, so even a deadline in the past is accepted.
    EXPECT_TRUE(pool_.WillCreateComponentOwnerInTime(TYPE, NOW, /*deadlineNs=*/0));

    // A sample of 0 counts as none. The last sample counts for a quarter.
    for (const int64_t sample : {0, 1000, 2000}) {
        pool_.CalcWeightAverageAboutCreateTime(TYPE, sample);
    }
    constexpr int64_t CREATE_AVERAGE = (3 * 1000 + 2000) / 4;
    constexpr int64_t BIND_AVERAGE = 500;
    pool_.CalcWeightAverageAboutBindTime(TYPE, BIND_AVERAGE);
    pool_.Clear();  // keeps the averages

    EXPECT_FALSE(pool_.WillCreateComponentOwnerInTime(TYPE, NOW, NOW + CREATE_AVERAGE));
    EXPECT_TRUE(pool_.WillCreateComponentOwnerInTime(TYPE, NOW, NOW + CREATE_AVERAGE + 1));
    EXPECT_FALSE(pool_.WillBindComponentOwnerIntime(TYPE, NOW, NOW + BIND_AVERAGE));
    EXPECT_TRUE(pool_.WillBindComponentOwnerIntime(TYPE, NOW, NOW + BIND_AVERAGE + 1));
}

}  // namespace
}  // namespace KIVO::QOR
