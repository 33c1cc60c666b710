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

// Starts each test with the listeners 1, 2 and 3. The list is held by pointer so that a test can
// destroy it during a visit.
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
            // Recorded before `onVisit` runs, and in a local vector, so the result stays complete
            // even if `onVisit` destroys the list.
            visited.push_back(listener);
            onVisit(listener);
        });
        return visited;
    }

    std::unique_ptr<ListenerList<int>> list_ = std::make_unique<ListenerList<int>>();
};

// Turns 1, 2, 3, 1 into 2, 3, 1. Removing the last 1 instead would leave 1, 2, 3, so the order
// tells the two apart.
TEST_F(ListenerListTest, RemoveTakesFirstEqualListener) {
    list_->Add(1);
    EXPECT_TRUE(list_->Remove(1));
    EXPECT_THAT(Visit(), ElementsAre(2, 3, 1));
}

TEST_F(ListenerListTest, RemoveReturnsFalseForUnknownListener) {
    EXPECT_TRUE(list_->Remove(3));
    EXPECT_FALSE(list_->Remove(3));
    EXPECT_THAT(Visit(), ElementsAre(1, 2));
}

TEST_F(ListenerListTest, RemoveAtTakesListenerAtIndex) {
    EXPECT_TRUE(list_->RemoveAt(1));
    EXPECT_THAT(Visit(), ElementsAre(1, 3));
}

// Three listeners have the indices 0 to 2, so 3 is the first one past the end.
TEST_F(ListenerListTest, RemoveAtReturnsFalseOutsideTheList) {
    EXPECT_FALSE(list_->RemoveAt(3));
    EXPECT_FALSE(list_->RemoveAt(-1));
    EXPECT_THAT(Visit(), ElementsAre(1, 2, 3));
}

TEST_F(ListenerListTest, ClearRemovesAllListeners) {
    list_->Clear();
    EXPECT_THAT(Visit(), IsEmpty());
}

// While 1 is called, the old entry of 3 is marked as unlisted, and the new one is missing from the
// copy that the visit works on. The list is then 2, 3, so the second visit does not meet 1 and
// changes nothing.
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

// When the outer visit reaches 2, the inner one copies the entries 1, 2, 3. Its call for 1 removes
// 2, so it skips 2 and goes on to 3, where Remove(2) finds nothing.
TEST_F(ListenerListTest, NestedVisitSkipsListenerRemovedMeanwhile) {
    std::vector<int> inner;
    Visit([&](int listener) {
        if (listener == 2) {
            inner = Visit([&](int) { list_->Remove(2); });
        }
    });
    EXPECT_THAT(inner, ElementsAre(1, 3));
}

// The list's destructor marks all entries as unlisted. The visit still holds its own copy of them,
// so it can go on reading, but it skips 2 and 3.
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
        // Once the iteration ends, the listener holds the last owner of the pointer, so the
        // deleter runs just when the listener is destroyed.
        list.Add([onDestroy] {});
    }
    // Destroys the listener in the middle. Its destructor removes the first of those that are left,
    // and so on.
    list.RemoveAt(1);
    // Each count is read after an entry has left the list: 2 after the middle one, then 1, then 0.
    // The last RemoveAt(0) finds the list empty and returns false, which ends the chain.
    EXPECT_THAT(counts, ElementsAre(2, 1, 0));
}

class UICallbackManagerTest : public testing::Test {
protected:
    /// Adds a listener that calls `action`, appends `letter` to the output, and returns true if
    /// `letter` is a capital.
    void Add(char letter, uint64_t key, std::function<void()> action = nullptr) {
        listeners_.AddCallBack(
            [letter, action](std::string& output) {
                // Runs before `letter` is read, so an action that removes this listener also tests
                // that its captures outlast the removal.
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

// B returns true, yet c is expected after it, so a true result must not end Call. The keys
// alternate because grouping the listeners by key would give "acB".
TEST_F(UICallbackManagerTest, CallsListenersInOrder) {
    Add('a', /*key=*/1);
    Add('B', /*key=*/2);
    Add('c', /*key=*/1);
    EXPECT_EQ(Call(), "aBc");
}

TEST_F(UICallbackManagerTest, IgnoresNullListener) {
    // Calling an empty std::function throws std::bad_function_call, so this listener must not be
    // among those that are called.
    listeners_.AddCallBack(nullptr, 3);
    Add('a', /*key=*/3);
    EXPECT_EQ(Call(), "a");
}

TEST_F(UICallbackManagerTest, RemovesAllListenersOfKey) {
    Add('a', /*key=*/1);
    Add('B', /*key=*/2);
    Add('c', /*key=*/1);
    EXPECT_EQ(Call(), "aBc");
    listeners_.RemoveCallBack(1);
    listeners_.RemoveCallBack(9);  // an unknown key
    EXPECT_EQ(Call(), "B");
}

TEST_F(UICallbackManagerTest, CallUntilTrueStopsAtFirstTrueResult) {
    // Returns false after the removal, so the call must go on to B, whose true result keeps x out
    // of the output.
    Add('a', /*key=*/1, [this] { listeners_.RemoveCallBack(1); });  // removes itself
    Add('B', /*key=*/2);
    Add('x', /*key=*/3);
    std::string output;
    EXPECT_TRUE(listeners_.CallUntilTrue(output));
    EXPECT_EQ(output, "aB");
}

TEST_F(UICallbackManagerTest, CallUntilTrueReturnsFalseAfterClear) {
    Add('B', /*key=*/2);
    std::string output;
    EXPECT_TRUE(listeners_.CallUntilTrue(output));
    listeners_.Clear();
    EXPECT_FALSE(listeners_.CallUntilTrue(output));
    EXPECT_EQ(output, "B");  // from the first call
}

class UIObservableTest : public testing::Test {
protected:
    struct Observer {
        void AppendLetter(std::string& output) { output += letter; }
        char letter;
    };

    UIObservableTest() {
        for (const Observer* observer : {&a_, &b_, &c_}) {
            observable_.RegisterObserver(*observer);
        }
    }

    std::string Notify() {
        std::string output;
        observable_.NotifyObservers(&Observer::AppendLetter, std::ref(output));
        return output;
    }

    std::string NotifyBackwards() {
        std::string output;
        observable_.NotifyObserversBackwards(&Observer::AppendLetter, std::ref(output));
        return output;
    }

    Observer a_{'a'}, b_{'b'}, c_{'c'};
    UIObservable<Observer> observable_;
};

TEST_F(UIObservableTest, NotifiesObserversInBothDirections) {
    EXPECT_EQ(Notify(), "abc");
    EXPECT_EQ(NotifyBackwards(), "cba");
}

// Expects the second registration to change neither the number nor the order of the calls, whereas
// a ListenerList calls a listener twice if it is added twice.
TEST_F(UIObservableTest, NotifiesObserverRegisteredTwiceOnlyOnce) {
    observable_.RegisterObserver(a_);
    EXPECT_EQ(Notify(), "abc");
}

TEST_F(UIObservableTest, SkipsUnregisteredObserver) {
    EXPECT_EQ(Notify(), "abc");
    observable_.UnregisterObserver(b_);
    observable_.UnregisterObserver(b_);  // ignored
    EXPECT_EQ(NotifyBackwards(), "ca");
}

}  // namespace
}  // namespace KIVO::QOR
