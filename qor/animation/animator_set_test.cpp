#include "qor/animation/animator_set.h"

#include "gmock/gmock.h"
#include "qor/animation/function_interpolator.h"
#include "qor/animation/view_property_animator.h"
#include "qoranimation/animator_manager.h"
#include "qoranimation/interpolator_factory.h"
#include "testing/animation_fixture.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;

/// Plays the animators a, b and c in a set. They last 100, 200 and 100 ms. Their events begin with
/// their names; those of the set have no prefix. "listener" is the call of its stop listener.
///
/// The set goes on when a member has called its stop callback. So the next member starts before the
/// end callback of the last one: "b.stop c.start b.end".
class AnimatorSetTest : public AnimationFixture {
protected:
    AnimatorSetTest() { RecordCallbacksAndListener(*set_); }

    std::unique_ptr<ValueAnimator> Member(const std::string& name, int duration = 100) {
        auto member = std::make_unique<ValueAnimator>();
        member->SetDuration(duration);
        RecordCallbacks(*member, name + ".");
        return member;
    }

    std::unique_ptr<ValueAnimator> a_ = Member("a");
    std::unique_ptr<ValueAnimator> b_ = Member("b", 200);
    std::unique_ptr<ValueAnimator> c_ = Member("c");
    std::unique_ptr<AnimatorSet> set_ = std::make_unique<AnimatorSet>();
};

TEST_F(AnimatorSetTest, GroupsPlayInTurnAndRepeatWithoutDelay) {
    set_->AddParallelAnimators({a_.get(), b_.get()});
    set_->AddParallelAnimators({c_.get()});
    set_->SetDelay(50);
    set_->SetRepeatCount(1);
    set_->Start();
    // For how many ms the set plays on, and the events of this time.
    const std::pair<int, const char*> steps[] = {
        {49, "start"},
        {1, "a.start b.start"},
        {100, "a.stop a.end"},
        {100, "b.stop c.start b.end"},
        {100, "c.stop repeat a.start b.start c.end"},
        {200, "a.stop a.end b.stop c.start b.end"},
        {100, "c.stop stop listener end c.end"},
    };
    for (const auto& [time, events] : steps) {
        AdvanceAnimators(time);
        EXPECT_EQ(TakeEvents(), events);
    }
}

TEST_F(AnimatorSetTest, StopCancelAndEndReachOnlyCurrentGroup) {
    set_->AddParallelAnimators({a_.get()});
    set_->AddParallelAnimators({c_.get()});
    const std::pair<void (Animator::*)(), const char*> cases[] = {
        {&Animator::Stop, "a.stop stop listener"},
        {&Animator::Cancel, "a.stop a.cancel stop listener cancel"},
        {&Animator::End, "a.stop a.end stop listener end"},
    };
    for (const auto& [halt, events] : cases) {
        set_->Start();
        set_->Pause();
        EXPECT_EQ(TakeEvents(), "start a.start a.pause pause");
        (set_.get()->*halt)();
        AdvanceAnimators(500);
        EXPECT_EQ(TakeEvents(), events);
    }
}

TEST_F(AnimatorSetTest, SetStopsBeforeRestartAndDestruction) {
    set_->AddParallelAnimators({a_.get()});
    set_->Start();
    set_->Pause();
    TakeEvents();
    set_->Start();
    set_.reset();
    EXPECT_EQ(TakeEvents(), "a.stop stop listener start a.start a.stop stop listener");
}

TEST_F(AnimatorSetTest, NestedSetsPlayAndEmptySetsCountAsFinished) {
    AnimatorSet empty;
    RecordCallbacks(empty, "empty.");
    EXPECT_THAT(CaptureLog([&] { empty.Start(); }), HasSubstr("No animators in this set."));

    AnimatorSet inner;
    inner.AddParallelAnimators({a_.get()});
    inner.SetRepeatCount(1);
    // The first two groups end at once.
    set_->AddParallelAnimators({});
    set_->AddParallelAnimators({nullptr, &empty});
    set_->AddParallelAnimators({&inner, &empty});

    const std::string log = CaptureLog([&] { set_->Start(); });
    EXPECT_THAT(log, HasSubstr("there is no animator in the current round"));
    EXPECT_THAT(log, HasSubstr("There is a null animator in set."));
    AdvanceAnimators(100);
    EXPECT_EQ(TakeEvents(), "start a.start a.stop a.start a.end");
    AdvanceAnimators(100);
    EXPECT_EQ(TakeEvents(), "a.stop stop listener end a.end");
}

TEST_F(AnimatorSetTest, SetCannotContainItself) {
    AnimatorSet middle;
    AnimatorSet outer;
    middle.AddParallelAnimators({set_.get()});
    outer.AddParallelAnimators({&middle});
    // Neither `set_` itself nor `outer`, which already contains it, can be added to `set_`.
    for (AnimatorSet* member : {set_.get(), &outer}) {
        EXPECT_THAT(CaptureLog([&] {
                        set_->AddParallelAnimators({member, a_.get()});
                    }),
                    HasSubstr("[ERROR]"));
    }
    outer.SetDuration(10);  // would never return if a set contained itself
    outer.Start();
    // The two groups of set_ still contain a, but not the refused sets.
    AdvanceAnimators(10);
    AdvanceAnimators(10);
    EXPECT_FALSE(outer.IsRunning());
    EXPECT_EQ(TakeEvents(), "start a.start a.stop a.start a.end a.stop stop listener end a.end");
}

TEST_F(AnimatorSetTest, InvalidSettingsAreIgnored) {
    set_->AddParallelAnimators({a_.get(), nullptr});
    set_->SetDuration(-1);
    set_->SetInterpolatorType(99);
    set_->SetInterpolator(nullptr);
    // The set still has the values of a new one.
    EXPECT_EQ(set_->GetDuration(), -1);
    EXPECT_EQ(set_->GetInterpolatorType(), -1);
    EXPECT_EQ(set_->GetInterpolator(), nullptr);
}

TEST_F(AnimatorSetTest, SettingsReachPresentMembers) {
    set_->AddParallelAnimators({a_.get(), nullptr});
    set_->SetDuration(300);
    set_->SetInterpolatorType(InterpolatorFactory::BOUNCE);
    const auto curve = std::make_shared<FunctionInterpolator>(/*curve=*/nullptr);
    set_->SetInterpolator(curve);
    set_->AddParallelAnimators({c_.get()});
    EXPECT_EQ(a_->GetDuration(), 300);
    EXPECT_EQ(a_->GetInterpolatorType(), InterpolatorFactory::BOUNCE);
    EXPECT_EQ(a_->GetInterpolator(), curve);
    EXPECT_EQ(c_->GetDuration(), 100);
}

TEST_F(AnimatorSetTest, RunningSetIgnoresChanges) {
    set_->AddParallelAnimators({a_.get()});
    set_->AddParallelAnimators({c_.get()});
    set_->Start();
    set_->SetDuration(5);
    set_->Clear();
    set_->AddParallelAnimators({b_.get()});

    // Both groups still last 100 ms, and none follows them.
    AdvanceAnimators(100);
    TakeEvents();
    AdvanceAnimators(99);
    EXPECT_EQ(TakeEvents(), "");
    AdvanceAnimators(1);
    EXPECT_EQ(TakeEvents(), "c.stop stop listener end c.end");
}

TEST_F(AnimatorSetTest, IterationsThatEndAtOnceDoNotRecurse) {
    ViewPropertyAnimator animatorWithoutTarget;  // refuses to start
    set_->AddParallelAnimators({&animatorWithoutTarget});
    int repeats = 0;
    set_->SetRepeatCallback([&] { ++repeats; });
    set_->SetRepeatCount(50'000);  // nested calls would overflow the stack
    CaptureLog([&] { set_->Start(); });
    EXPECT_EQ(repeats, 50'000);
    EXPECT_EQ(TakeEvents(), "start stop listener end");
}

TEST_F(AnimatorSetTest, EndlessIterationsThatEndAtOnceTakeOneFrameEach) {
    ViewPropertyAnimator animatorWithoutTarget;  // refuses to start
    set_->AddParallelAnimators({&animatorWithoutTarget});
    int repeats = 0;
    set_->SetRepeatCallback([&] { ++repeats; });
    set_->SetRepeatCount(Animator::FOREVER);
    set_->Start();  // would never return if it waited for the end
    EXPECT_EQ(repeats, 0);
    AdvanceAnimators(16);  // repeats once
    AdvanceAnimators(16);
    EXPECT_EQ(repeats, 2);
    set_->Stop();
    EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 0u);
}

TEST_F(AnimatorSetTest, SetStoppedByItsRepeatCallbackDoesNotRepeat) {
    set_->AddParallelAnimators({a_.get(), c_.get()});
    set_->SetRepeatCount(1);
    set_->SetRepeatCallback([&] { set_->Stop(); });
    set_->Start();
    AdvanceAnimators(100);
    EXPECT_EQ(TakeEvents(), "start a.start c.start a.stop a.end c.stop stop listener c.end");
    set_->Start();
    EXPECT_EQ(TakeEvents(), "start a.start c.start");  // it can start again
}

TEST_F(AnimatorSetTest, SetStoppedByItsFirstMemberDoesNotStartTheNext) {
    set_->AddParallelAnimators({a_.get(), c_.get()});
    a_->SetStartCallback([&] { set_->Stop(); });
    set_->Start();
    EXPECT_EQ(TakeEvents(), "start a.stop stop listener");
}

TEST_F(AnimatorSetTest, SetStoppedByItsStartCallbackStartsNoMember) {
    set_->AddParallelAnimators({a_.get(), c_.get()});
    set_->SetStartCallback([&] { set_->Stop(); });
    set_->Start();
    EXPECT_EQ(TakeEvents(), "stop listener");
}

TEST_F(AnimatorSetTest, DelayStopsAndPausesWithSet) {
    set_->AddParallelAnimators({a_.get()});
    set_->SetDelay(100);
    set_->Start();
    AdvanceAnimators(60);
    set_->Stop();
    // After a new start, the delay is whole again. The pause does not count.
    set_->Start();
    AdvanceAnimators(60);
    set_->Pause();
    AdvanceAnimators(500);
    set_->Resume();
    AdvanceAnimators(39);
    EXPECT_EQ(TakeEvents(), "start stop listener start pause resume");
    AdvanceAnimators(1);
    EXPECT_EQ(TakeEvents(), "a.start");
}

TEST_F(AnimatorSetTest, PauseInCallbackAlsoPausesNextMembers) {
    set_->AddParallelAnimators({a_.get(), c_.get()});
    set_->SetStartCallback([&] { set_->Pause(); });
    a_->SetStartCallback([&] { set_->Pause(); });
    set_->Start();
    EXPECT_EQ(TakeEvents(), "pause");
    set_->Resume();
    AdvanceAnimators(500);
    EXPECT_EQ(TakeEvents(), "resume a.pause pause c.start c.pause");
}

TEST_F(AnimatorSetTest, MemberCountsAsStoppedOnlyOnce) {
    set_->AddParallelAnimators({a_.get(), b_.get()});
    a_->Start();
    set_->Start();
    EXPECT_EQ(TakeEvents(), "a.start start a.stop a.cancel a.start b.start");
    AdvanceAnimators(100);  // a stops, b plays on
    // That a stops once more must not count as the stop of b.
    a_->Start();
    a_->End();
    EXPECT_TRUE(set_->IsRunning());
}

TEST_F(AnimatorSetTest, SetRestartedDuringStopOfMemberPlaysOn) {
    set_->AddParallelAnimators({c_.get()});
    bool restarts = true;
    c_->SetStopCallback([&] {
        if (std::exchange(restarts, false)) {
            set_->Start();
        }
    });
    set_->Start();
    set_->Stop();
    EXPECT_TRUE(set_->IsRunning());
    AdvanceAnimators(100);
    EXPECT_FALSE(set_->IsRunning());
}

TEST_F(AnimatorSetTest, StoppedSetNoLongerListensToMember) {
    set_->AddParallelAnimators({c_.get()});
    set_->Start();
    set_->Stop();
    TakeEvents();
    c_->Start();
    AdvanceAnimators(100);
    EXPECT_EQ(TakeEvents(), "c.start c.stop c.end");
}

TEST_F(AnimatorSetTest, DestroyedSetLeavesMemberPlayingInOtherSet) {
    auto other = std::make_unique<AnimatorSet>();
    other->AddParallelAnimators({a_.get()});
    // `set_` contains a twice. Its second entry cancels a and starts it again, and `set_` has to
    // wait for that run.
    set_->AddParallelAnimators({a_.get(), a_.get()});
    set_->Start();
    other.reset();
    EXPECT_TRUE(set_->IsRunning());
    AdvanceAnimators(100);
    EXPECT_FALSE(set_->IsRunning());
}

TEST_F(AnimatorSetTest, MemberKeepsItsOtherStopListeners) {
    const Animator::StopListener before = a_->AddStopListener(Note("before"));
    set_->AddParallelAnimators({a_.get()});
    set_->Start();
    const Animator::StopListener after = a_->AddStopListener(Note("after"));
    AdvanceAnimators(100);
    set_->Clear();
    a_->Start();
    a_->End();
    EXPECT_EQ(TakeEvents(),
              "start a.start a.stop before stop listener end after a.end "
              "a.start a.stop before after a.end");
}

TEST_F(AnimatorSetTest, RepeatingSetGoesOnWhenOtherSetStartsItsMember) {
    AnimatorSet other;
    other.AddParallelAnimators({a_.get()});
    set_->AddParallelAnimators({a_.get()});
    set_->SetRepeatCount(2);
    set_->Start();
    AdvanceAnimators(50);
    // Cancels the member, which ends the first iteration of `set_`. The second begins at once, and
    // both sets wait for the same run of the member.
    other.Start();
    AdvanceAnimators(99);
    EXPECT_TRUE(other.IsRunning());
    AdvanceAnimators(1);
    EXPECT_FALSE(other.IsRunning());
    EXPECT_TRUE(a_->IsRunning());
    AdvanceAnimators(100);
    EXPECT_FALSE(set_->IsRunning());
}

TEST_F(AnimatorSetTest, EndlessSetsKeepTheirCommonMemberPlaying) {
    AnimatorSet other;
    other.AddParallelAnimators({a_.get()});
    set_->AddParallelAnimators({a_.get()});
    for (AnimatorSet* set : {set_.get(), &other}) {
        set->SetRepeatCount(Animator::FOREVER);
        set->Start();
    }
    for (int i = 0; i < 3; ++i) {
        AdvanceAnimators(100);
        EXPECT_TRUE(a_->IsRunning());
    }
}

TEST_F(AnimatorSetTest, GroupEndsWhenItsLastPlayingMemberIsDestroyed) {
    set_->AddParallelAnimators({a_.get(), b_.get()});
    set_->AddParallelAnimators({b_.get(), c_.get()});
    set_->Start();
    AdvanceAnimators(100);
    TakeEvents();
    a_.reset();
    EXPECT_EQ(TakeEvents(), "");
    b_.reset();
    EXPECT_EQ(TakeEvents(), "c.start");
    AdvanceAnimators(100);
    EXPECT_FALSE(set_->IsRunning());
}

TEST_F(AnimatorSetTest, CallbacksMayReleaseSetOrMember) {
    // Plays a set with two members. A callback of one of these three animators releases one of
    // them, which can be the same. `caller` and `released` are their indexes.
    const auto play = [this](Setter setter, int caller, int released) {
        HostOwned<Animator> all[] = {MakeHostOwned<AnimatorSet>(),
                                     HostOwned<Animator>(Member("x").release()),
                                     HostOwned<Animator>(Member("y").release())};
        auto& set = static_cast<AnimatorSet&>(*all[0]);
        set.AddParallelAnimators({all[1].get(), all[2].get()});
        set.SetRepeatCount(1);
        all[1]->SetRepeatCount(1);
        (all[caller].get()->*setter)([&] { all[released].reset(); });
        for (const auto operation : {&Animator::Start, &Animator::Pause, &Animator::Resume,
                                     &Animator::Cancel, &Animator::Start}) {
            if (all[0]) {
                (all[0].get()->*operation)();
            }
        }
        for (int i = 0; i < 4; ++i) {
            AdvanceAnimators(100);
        }
        EXPECT_EQ(AnimatorManager::GetInstance().GetActivatedAnimatorCount(), 0u);
        EXPECT_FALSE(all[0] && all[0]->IsRunning());
    };
    for (const Setter setter : CALLBACK_SETTERS) {
        for (int caller = 0; caller < 3; ++caller) {
            for (int released = 0; released < 3; ++released) {
                play(setter, caller, released);
            }
        }
    }
}

TEST(FunctionInterpolatorTest, EmptyFunctionIsLinear) {
    EXPECT_EQ(FunctionInterpolator(/*curve=*/nullptr).Interpolate(0.25f), 0.25f);
}

}  // namespace
}  // namespace KIVO::QOR
