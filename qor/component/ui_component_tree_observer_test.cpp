#include "qor/component/ui_component_tree_observer.h"

#include "gmock/gmock.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using testing::ContainsRegex;
using testing::HasSubstr;

class TreeObserverTest : public testing::Test {
protected:
    std::function<void()> Note(char letter) {
        return [this, letter] { heard_ += letter; };
    }

    UIComponentTreeObserver observer_;
    std::string heard_;
};

TEST_F(TreeObserverTest, CallbacksAreRemovedByTheirPlace) {
    for (const char letter : {'a', 'b', 'c'}) {
        observer_.AddOnGlobalLayoutCallback(Note(letter));
    }
    for (const int index : {-1, 3}) {
        EXPECT_THAT(CaptureLog([&] { observer_.RemoveOnGlobalLayoutCallback(index); }),
                    HasSubstr("RemoveOnGlobalLayoutCallback fail index " + std::to_string(index)));
    }
    observer_.RemoveOnGlobalLayoutCallback(0);
    observer_.RemoveOnGlobalLayoutCallback(1);
    observer_.DispatchOnGlobalLayout();
    EXPECT_EQ(heard_, "b");
}

TEST_F(TreeObserverTest, ADispatchCallsTheListAsItWas) {
    observer_.AddOnScrollChangedCallback([this] {
        observer_.RemoveOnScrollChangedCallback(0);
        observer_.AddOnScrollChangedCallback(Note('c'));
        heard_ += 'a';
    });
    observer_.AddOnScrollChangedCallback({});
    observer_.AddOnScrollChangedCallback(Note('b'));
    observer_.DispatchOnScrollChanged();
    observer_.DispatchOnScrollChanged();
    EXPECT_EQ(heard_, "abbc");
}

TEST_F(TreeObserverTest, AttachAndDetachCallbacksComeAndGoInPairs) {
    observer_.AddOnWindowAttachCallback(Note('A'), Note('a'));
    observer_.AddOnWindowAttachCallback(Note('B'), Note('b'));
    observer_.RemoveOnWindowAttachCallback(0);
    EXPECT_THAT(CaptureLog([&] { observer_.RemoveOnWindowAttachCallback(1); }),
                ContainsRegex("OOB.*OOB"));
    observer_.DispatchOnWindowAttachChange(true);
    observer_.DispatchOnWindowAttachChange(false);
    EXPECT_EQ(heard_, "Bb");
}

}  // namespace
}  // namespace KIVO::QOR
