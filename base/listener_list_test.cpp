// Tests of ListenerList, and of the two classes that are built on it: UICallbackManager and
// UIObservable.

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

    /// Visits the list, calls `onVisit` with each listener, and returns the visited listeners.
    std::vector<int> Visit(const std::function<void(int)>& onVisit = [](int) {}) {
        std::vector<int> visited;
        list_->ForEach([&](int listener) {
            visited.push_back(listener);
            onVisit(listener);
        });
        return visited;
    }

    std::unique_ptr<ListenerList<int>> list_ = std::make_unique<ListenerList<int>>();
};

TEST_F(ListenerListTest, RemovesFirstEqualListenerOrListenerAtIndex) {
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

TEST_F(ListenerListTest, VisitSkipsListenersRemovedOrAddedMeanwhile) {
    const auto change = [&](int listener) {
        if (listener == 1) {
            list_->Remove(1);
            list_->Remove(3);
            list_->Add(3);
        }
    };
    EXPECT_THAT(Visit(change), ElementsAre(1, 2));
    EXPECT_THAT(Visit(change), ElementsAre(2, 3));  // 3 is the listener added by the first visit
}

TEST_F(ListenerListTest, NestedVisitSkipsListenerRemovedMeanwhile) {
    std::vector<int> inner;
    Visit([&](int listener) {
        if (listener == 2) {
            inner = Visit([&](int) { list_->Remove(2); });
        }
    });
    EXPECT_THAT(inner, ElementsAre(1, 3));
}

TEST_F(ListenerListTest, DestroyingTheListEndsTheVisit) {
    EXPECT_THAT(Visit([&](int) { list_.reset(); }), ElementsAre(1));
}

TEST(ListenerListOfFunctions, ListenerDestructorCanUseTheList) {
    ListenerList<std::function<void()>> list;
    std::vector<int> counts;
    for (int i = 0; i < 3; ++i) {
        // Points to nothing. Its deleter runs when the listener that captures it is destroyed.
        const std::shared_ptr<void> onDestroy(nullptr, [&](void*) {
            counts.push_back(list.GetCount());
            list.RemoveAt(0);
        });
        list.Add([onDestroy] {});
    }
    // Destroys the listener in the middle. Its destructor removes the first of those that are left,
    // and so on.
    list.RemoveAt(1);
    EXPECT_THAT(counts, ElementsAre(2, 1, 0));
}

class UICallbackManagerTest : public testing::Test {
protected:
    /// Adds a listener that calls `action`, appends `letter` to the output, and returns true if
    /// `letter` is a capital.
    void Add(char letter, uint64_t key, std::function<void()> action = nullptr) {
        listeners_.AddCallBack(
            [letter, action](std::string& output) {
                if (action) {
                    action();
                }
                output += letter;
                return letter < 'a';
            },
            key);
    }

    std::string Call() {
        std::string output;
        listeners_.Call(output);
        return output;
    }

    UICallbackManager<std::function<bool(std::string&)>> listeners_;
};

TEST_F(UICallbackManagerTest, CallsInOrderAndRemovesAllOfKey) {
    Add('a', 1);
    Add('B', 2);
    Add('c', 1);
    listeners_.AddCallBack(nullptr, 3);  // ignored
    Add('d', 3);
    EXPECT_EQ(Call(), "aBcd");
    listeners_.RemoveCallBack(1);
    listeners_.RemoveCallBack(9);  // an unknown key
    EXPECT_EQ(Call(), "Bd");
}

TEST_F(UICallbackManagerTest, CallUntilTrueStopsAtFirstTrueResult) {
    Add('a', 1, [this] { listeners_.RemoveCallBack(1); });  // removes itself
    Add('B', 2);
    Add('x', 3);
    std::string output;
    EXPECT_TRUE(listeners_.CallUntilTrue(output));
    listeners_.Clear();
    EXPECT_FALSE(listeners_.CallUntilTrue(output));
    EXPECT_EQ(output, "aB");
}

TEST(UIObservable, NotifiesEachObserverOnceInBothDirections) {
    struct Observer {
        void AppendLetter(std::string& output) { output += letter; }
        char letter;
    };
    UIObservable<Observer> observable;
    Observer a{'a'}, b{'b'}, c{'c'};
    for (const Observer* each : {&a, &b, &a, &c}) {  // the second `a` is ignored
        observable.RegisterObserver(*each);
    }
    std::string output;
    observable.NotifyObservers(&Observer::AppendLetter, std::ref(output));
    observable.UnregisterObserver(b);
    observable.UnregisterObserver(b);  // ignored
    observable.NotifyObserversBackwards(&Observer::AppendLetter, std::ref(output));
    EXPECT_EQ(output, "abcca");  // "abc" forwards, and "ca" backwards
}

}  // namespace
}  // namespace KIVO::QOR
