/*
 * Checks how the lists of an observer react to removal, to wrong indexes and to changes during a
 * dispatch. Each callback adds its letter to calls_, so one string shows which callbacks ran and
 * in what order.
 */
#include "qor/component/ui_component_tree_observer.h"

#include "gmock/gmock.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using testing::ContainsRegex;
using testing::HasSubstr;

class TreeObserverTest : public testing::Test {
protected:
    // The callback refers to the fixture, so it may run only while the test exists.
    std::function<void()> Recorder(char letter) {
        return [this, letter] { calls_ += letter; };
    }

    UIComponentTreeObserver observer_;
    std::string calls_;
};

TEST_F(TreeObserverTest, RemoveTakesIndexOfCallback) {
    for (const char letter : {'a', 'b', 'c'}) {
        observer_.AddOnGlobalLayoutCallback(Recorder(letter));
    }
    observer_.RemoveOnGlobalLayoutCallback(0);
    // The list is now b, c, so index 1 is c. If indexes stayed fixed, this would remove b instead.
    observer_.RemoveOnGlobalLayoutCallback(1);  // c, which has moved down
    observer_.DispatchOnGlobalLayout();
    EXPECT_EQ(calls_, "b");
}

TEST_F(TreeObserverTest, RemoveLogsAndIgnoresInvalidIndex) {
    observer_.AddOnGlobalLayoutCallback(Recorder('a'));
    // These are the nearest indexes on both sides of 0, the only valid one.
    for (const int index : {-1, 1}) {
        EXPECT_THAT(CaptureLog([&] { observer_.RemoveOnGlobalLayoutCallback(index); }),
                    HasSubstr("RemoveOnGlobalLayoutCallback fail index " + std::to_string(index)));
    }
    observer_.DispatchOnGlobalLayout();
    EXPECT_EQ(calls_, "a");
}

TEST_F(TreeObserverTest, CallbacksMayChangeTheirListDuringDispatch) {
    observer_.AddOnScrollChangedCallback([this] {
        // The lambda removes itself while it runs. It can still use its capture afterwards,
        // because Dispatch calls a copy.
        observer_.RemoveOnScrollChangedCallback(0);
        observer_.AddOnScrollChangedCallback(Recorder('c'));
        calls_ += 'a';
    });
    // Takes up a place in the list, but is skipped in both dispatches.
    observer_.AddOnScrollChangedCallback({});
    observer_.AddOnScrollChangedCallback(Recorder('b'));
    observer_.DispatchOnScrollChanged();  // a, b
    observer_.DispatchOnScrollChanged();  // b, c
    EXPECT_EQ(calls_, "abbc");
}

TEST_F(TreeObserverTest, AttachAndDetachCallbacksAreRemovedInPairs) {
    observer_.AddOnWindowAttachCallback(Recorder('A'), Recorder('a'));
    observer_.AddOnWindowAttachCallback(Recorder('B'), Recorder('b'));
    observer_.RemoveOnWindowAttachCallback(0);
    // Only the second pair is left, now at index 0, so index 1 no longer exists.
    EXPECT_THAT(CaptureLog([&] { observer_.RemoveOnWindowAttachCallback(1); }),
                ContainsRegex("OOB.*OOB"));  // once for each list
    observer_.DispatchOnWindowAttachChange(/*attached=*/true);
    observer_.DispatchOnWindowAttachChange(/*attached=*/false);
    EXPECT_EQ(calls_, "Bb");
}

}  // namespace
}  // namespace KIVO::QOR
