// The list of listeners, and the two kinds that know theirs by a key and by their address.

#include "base/listener_list.h"

#include <functional>
#include <string>

#include "base/ui_callback_manager.h"
#include "base/ui_observable.h"
#include "gmock/gmock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ListenerListTest : public testing::Test {
protected:
    ListenerListTest() {
        for (const int listener : {1, 2, 3}) {
            list_->Add(listener);
        }
    }

    /// Those that were visited, each of which did `act`.
    std::vector<int> Visit(const std::function<void(int)>& act = [](int) {}) {
        std::vector<int> visited;
        list_->ForEach([&](int listener) {
            visited.push_back(listener);
            act(listener);
        });
        return visited;
    }

    std::unique_ptr<ListenerList<int>> list_ = std::make_unique<ListenerList<int>>();
};

TEST_F(ListenerListTest, RemovesTheFirstThatIsEqualOrTheOneAtAPlace) {
    list_->Add(1);
    EXPECT_TRUE(list_->Remove(1));
    EXPECT_THAT(Visit(), ElementsAre(2, 3, 1));
    EXPECT_TRUE(list_->RemoveAt(1));
    EXPECT_THAT(Visit(), ElementsAre(2, 1));
    EXPECT_FALSE(list_->Remove(3));
    EXPECT_FALSE(list_->RemoveAt(2));
    EXPECT_FALSE(list_->RemoveAt(-1));
    list_->Clear();
    EXPECT_THAT(Visit(), IsEmpty());
}

TEST_F(ListenerListTest, DuringAVisitTheRemovedAreSkippedAndTheAddedWait) {
    const auto change = [&](int listener) {
        if (listener == 1) {
            list_->Remove(1);
            list_->Remove(3);
            list_->Add(3);
        }
    };
    EXPECT_THAT(Visit(change), ElementsAre(1, 2));
    EXPECT_THAT(Visit(change), ElementsAre(2, 3));
}

TEST_F(ListenerListTest, AnInnerVisitSkipsAListenerRemovedDuringIt) {
    std::vector<int> inner;
    Visit([&](int listener) {
        if (listener == 2) {
            inner = Visit([&](int) { list_->Remove(2); });
        }
    });
    EXPECT_THAT(inner, ElementsAre(1, 3));
}

TEST_F(ListenerListTest, AListenerThatDestroysTheListIsTheLastToRun) {
    EXPECT_THAT(Visit([&](int) { list_.reset(); }), ElementsAre(1));
}

TEST(ListenerListOfFunctions, AListenersDestructorMayCallTheList) {
    ListenerList<std::function<void()>> list;
    std::vector<int> counts;
    for (int i = 0; i < 3; ++i) {
        const std::shared_ptr<void> captured(nullptr, [&](void*) {
            counts.push_back(list.GetCount());
            list.RemoveAt(0);
        });
        list.Add([captured] {});
    }
    list.RemoveAt(1);
    EXPECT_THAT(counts, ElementsAre(2, 1, 0));
}

class UICallbackManagerTest : public testing::Test {
protected:
    /// The listener does `first`, writes its letter, and returns whether that is a capital.
    void Add(char letter, uint64_t key, std::function<void()> first = nullptr) {
        listeners_.AddCallBack(
            [text = std::string(1, letter), first](std::string& written) {
                if (first) {
                    first();
                }
                written += text;
                return text[0] < 'a';
            },
            key);
    }

    std::string Call() {
        std::string written;
        listeners_.Call(written);
        return written;
    }

    UICallbackManager<std::function<bool(std::string&)>> listeners_;
};

TEST_F(UICallbackManagerTest, CallsAllInOrderAndRemovesAWholeKey) {
    Add('a', 1);
    Add('B', 2);
    Add('c', 1);
    listeners_.AddCallBack(nullptr, 3);
    Add('d', 3);
    EXPECT_EQ(Call(), "aBcd");
    listeners_.RemoveCallBack(1);
    listeners_.RemoveCallBack(9);
    EXPECT_EQ(Call(), "Bd");
}

TEST_F(UICallbackManagerTest, TheFirstTrueAnswerEndsAskingEvenIfAListenerHasLeft) {
    Add('a', 1, [this] { listeners_.RemoveCallBack(1); });
    Add('B', 2);
    Add('x', 3);
    std::string written;
    EXPECT_TRUE(listeners_.CallUntilTrue(written));
    listeners_.Clear();
    EXPECT_FALSE(listeners_.CallUntilTrue(written));
    EXPECT_EQ(written, "aB");
}

TEST(UIObservable, CallsEachObserverOnceInEitherDirection) {
    struct Observer {
        void Hear(std::string& written) { written += letter; }
        char letter;
    };
    UIObservable<Observer> observable;
    Observer a{'a'}, b{'b'}, c{'c'};
    for (const Observer* each : {&a, &b, &a, &c}) {
        observable.RegisterObserver(*each);
    }
    std::string written;
    observable.NotifyObservers(&Observer::Hear, std::ref(written));
    observable.UnregisterObserver(b);
    observable.UnregisterObserver(b);
    observable.NotifyObserversBackwards(&Observer::Hear, std::ref(written));
    EXPECT_EQ(written, "abcca");
}

}  // namespace
}  // namespace KIVO::QOR
