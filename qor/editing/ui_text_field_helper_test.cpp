// The editor of a text: what it reports to the input method, and how that edits through the
// channel.
#include <algorithm>
#include <climits>
#include <functional>
#include <utility>

#include "gmock/gmock.h"
#include "qor/editing/char_input_filter.h"
#include "qor/editing/length_filter.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/text/rich/rich_text.h"
#include "testing/capture_log.h"
#include "testing/field_fixture.h"

namespace KIVO::QOR {
namespace {

using Channel = UITextFieldHelper::TextFieldInputDataChannel;
using EditingText = InputMethodImplInterface::EditingText;
using std::pair;
using std::to_string;
using testing::HasSubstr;

/// An action that is not an EditorAction has the effect of Enter.
constexpr int ENTER_ACTION = 0;

TEST(InputMethodWrapper, WrapperWithoutHostFunctionsReturnsDefaults) {
    UIInputMethodWrapper& wrapper = *UIInputMethodWrapper::GetInstance();
    EXPECT_FALSE(wrapper.IsAvailable());
    EXPECT_EQ(wrapper.GetKeyboardWindowHeight(), 0);
    wrapper.NotifyEditingTextChanged({});
}

TEST(InputMethodWrapper, HostFunctionMayRemoveItself) {
    UIInputMethodWrapper& wrapper = *UIInputMethodWrapper::GetInstance();
    // The function clears the host functions while it runs, its own slot among them. Were it
    // called straight from that slot, the assignment would destroy `result` before the return
    // statement reads it.
    wrapper.GetCallback()->isFullScreenMode = [&, result = std::make_shared<int>(2)] {
        const auto lock = wrapper.LockCallback();
        *wrapper.GetCallback() = {};
        return *result;  // the running function still owns its captures
    };
    EXPECT_TRUE(wrapper.IsFullScreenMode());   // any result but 0 means true
    EXPECT_FALSE(wrapper.IsFullScreenMode());  // there is no function any more
}

/// A focused field with the text "abcdef" and the cursor at its end. The reports to the input
/// method are recorded as events: "text START-END NEW_TEXT" and "selection START-END".
class EditorTest : public FieldFixture {
protected:
    EditorTest() {
        field_->RequestFocus();
        field_->SetSelectText(6, 6);
        editor_.SetEditingCapability(/*token=*/7, UITextFieldHelper::CAPABILITY_REPORT_TEXT);
        host_.isAvailable = [] { return true; };
        // Takes the changes of the setup out of the editor while no function records them yet.
        // This needs the two settings above: without an available input method, the changes would
        // stay pending, and without the capability, `change_` would stay filled.
        Draw();
        host_.notifyEditingTextChanged = [](const EditingText& report) {
            // START and END are offsets in the old text. The units are narrowed to char, so
            // reported texts have to be ASCII.
            Note("text " + to_string(report.changedStart) + "-" + to_string(report.changedEnd) +
                 " " + std::string(report.text.begin(), report.text.end()));
        };
        host_.notifySelectionChanged = [](int start, int end) {
            Note("selection " + to_string(start) + "-" + to_string(end));
        };
        Window().SetStartInputMethodCallback(EventRecorder("start"));
        Window().SetStopInputMethodCallback(EventRecorder("stop"));
    }

    bool SendKey(int32_t code) {
        return channel_.SendKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, code));
    }

    // Runs `action` after changes of the text, including those that `action` makes itself. An
    // action that edits therefore needs a condition that ends the recursion.
    void CallOnTextChange(const std::function<void()>& action) {
        field_->AddTextObserver(std::make_shared<UIText::TextObserver>(
            UIText::TextObserver{[action](auto&&...) { action(); }}));
    }

    // The references below are initialized in this order, each from a member above it. Once a test
    // resets `field_` or replaces its editor, `editor_` and `channel_` may refer to destroyed
    // objects.
    HostOwned<UITextField>& field_ = AddField(u"abcdef");
    UITextFieldHelper& editor_ = *field_->GetEditor();
    Channel& channel_ = *editor_.GetInputDataChannel();
    UIInputMethodWrapper::InputMethodCallback& host_ = *editor_.GetIMWrapper();
};

TEST_F(EditorTest, BatchIsReportedAsOneChange) {
    field_->SetOnEditStartCallback(EventRecorder("begin"));
    field_->SetOnEditEndCallback(EventRecorder("end"));
    // Only the last Unlock ends a nested batch.
    channel_.Lock();
    channel_.Lock();
    field_->Insert(u"XY", 2);
    // The insertion recorded start 2, end 2 and growth 2. This deletes the "d", now at 5, whose
    // end in the old text is 5 + 1 - 2 = 4. The change becomes 2-4 with growth 1, so units 2 to 5
    // of the new text are reported.
    field_->DeleteText(5, 6);
    channel_.Unlock();
    // The frame ends with CheckEditingTextChange, which holds the report back while the lock depth
    // is above 0.
    Draw();
    EXPECT_EQ(TakeEvents(), "begin");

    channel_.Unlock();
    // "end" comes first because FinishLock calls OnUnlockEditingState before it reports text and
    // selection.
    EXPECT_EQ(TakeEvents(), "end, text 2-4 XYc, selection 5-5");  // "cd" has become "XYc"
}

TEST_F(EditorTest, TextChangeIsReportedWithNextFrame) {
    channel_.InsertText(u"g");
    channel_.SelectText(7, 7);
    EXPECT_EQ(TakeEvents(), "selection 7-7");

    Draw();
    EXPECT_EQ(TakeEvents(), "text 6-6 g");
}

TEST_F(EditorTest, ChangesWaitUntilInputMethodWantsThem) {
    host_.notifySelectionChanged = nullptr;
    editor_.SetEditingCapability(/*token=*/7, /*capability=*/0);
    field_->DeleteText(1, 2);
    // UpdateEditingText clears `textChanged_` in this frame although it reports nothing, but
    // `change_` keeps 1-2 with growth -1.
    Draw();

    // The input method wants reports again, but then is not available.
    editor_.SetEditingCapability(/*token=*/7, UITextFieldHelper::CAPABILITY_REPORT_TEXT);
    host_.isAvailable = nullptr;
    // Deletes the "e" of "acdef". Its end in the old text is 3 + 1 + 1 = 5, so the change becomes
    // 1-5 with growth -2, and units 1 to 3 will be reported.
    field_->DeleteText(3, 4);
    Draw();
    EXPECT_EQ(TakeEvents(), "");

    host_.isAvailable = [] { return true; };
    editor_.CheckEditingTextChange();
    EXPECT_EQ(TakeEvents(), "text 1-5 cd");  // "bcde" has become "cd"
}

TEST_F(EditorTest, BatchOmitsChangesFromBeforeReportsWereWanted) {
    host_.notifySelectionChanged = nullptr;
    editor_.SetEditingCapability(/*token=*/7, /*capability=*/0);
    field_->DeleteText(1, 2);
    // This frame is needed: it clears `textChanged_`, which Lock reads to choose between dropping
    // the old change and reporting the whole text.
    Draw();

    // An input method that asks for reports now has read the present text, "acdef".
    editor_.SetEditingCapability(/*token=*/7, UITextFieldHelper::CAPABILITY_REPORT_TEXT);
    channel_.Lock();
    field_->Insert(u"X", 3);
    channel_.Unlock();
    // Had Lock kept the old change, the report would be "text 1-4 cdX", with offsets in a text
    // that the input method has not read.
    EXPECT_EQ(TakeEvents(), "text 3-3 X");
}

TEST_F(EditorTest, BatchAfterUnreportedChangeReportsWholeText) {
    host_.notifySelectionChanged = nullptr;
    channel_.DeleteBackward(2);  // would be reported with the next frame
    // The deletion left growth -2 and 4 units, so Lock computes the reported length as 4 + 2 = 6
    // and starts from 0-6. The "X" then raises the growth to -1, and units 0 to 5 are reported.
    channel_.Lock();
    channel_.InsertText(u"X");
    channel_.Unlock();
    EXPECT_EQ(TakeEvents(), "text 0-6 abcdX");
}

TEST_F(EditorTest, ChangeAndObserverEditAreReportedAsOne) {
    host_.notifySelectionChanged = nullptr;
    CallOnTextChange([&] {
        if (field_->GetText() == u"xy") {
            field_->Append(u"z");
        }
    });
    field_->SetText(u"xy");
    Draw();
    // SetText records 0-6 with growth -4, and the "z" at 2 ends at 2 + 4 = 6 in the old text. The
    // editor has to hear of SetText before the observer edits: in the other order, the end would
    // come out as 0 + 6 - 1 = 5.
    EXPECT_EQ(TakeEvents(), "text 0-6 xyz");
}

TEST_F(EditorTest, BatchEndsWhenWindowLosesFocus) {
    channel_.Lock();
    channel_.InsertText(u"g");
    editor_.OnWindowFocusChanged(/*focused=*/true);
    EXPECT_EQ(TakeEvents(), "");
    editor_.OnWindowFocusChanged(/*focused=*/false);
    EXPECT_EQ(TakeEvents(), "text 6-6 g, selection 7-7");
}

TEST_F(EditorTest, BatchEndsWhenFieldLosesFocus) {
    channel_.Lock();
    channel_.InsertText(u"g");
    AddField(u"", {20, 140, 160, 25})->RequestFocus();
    EXPECT_THAT(TakeEvents(), HasSubstr("text 6-6 g, selection 7-7"));
}

TEST_F(EditorTest, UnlockAfterFocusLossDoesNotEndNextBatch) {
    channel_.Lock();
    channel_.InsertText(u"g");
    AddField(u"", {20, 140, 160, 25})->RequestFocus();  // ends the batch
    TakeEvents();
    // The depth is 0 already and must stay there. If it fell to -1, the next Lock would only bring
    // it back to 0, and the frame below would report in the middle of a batch.
    channel_.Unlock();

    channel_.Lock();
    channel_.DeleteBackward(1);
    Draw();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(EditorTest, CloseEndsNestedBatches) {
    channel_.Lock();
    channel_.Lock();
    channel_.Lock();
    channel_.DeleteBackward(1);
    Draw();
    EXPECT_EQ(TakeEvents(), "");
    channel_.Close();
    EXPECT_EQ(TakeEvents(), "text 5-6 , selection 5-5");
}

TEST_F(EditorTest, UnlockWithoutLockIsLogged) {
    EXPECT_THAT(CaptureLog([&] { EXPECT_TRUE(channel_.Unlock()); }),
                HasSubstr("[FW TEXTFIELDHELPER] ::Channel::Unlock is not in locking!"));
}

TEST_F(EditorTest, InputMethodMayBeginBatchDuringReport) {
    const auto recordReport = host_.notifyEditingTextChanged;
    host_.notifyEditingTextChanged = [&](const EditingText& report) {
        host_.notifyEditingTextChanged = recordReport;
        recordReport(report);
        channel_.Lock();
        channel_.InsertText(u"!");
    };
    channel_.Lock();
    channel_.InsertText(u"g");
    channel_.Unlock();
    // The new batch begins while FinishLock is still running. The depth is 1 by the time
    // NotifySelectionChanged is called, so 7-7 is not reported. `change_` was emptied before the
    // report, so the "!" is recorded as a change of its own.
    EXPECT_EQ(TakeEvents(), "text 6-6 g");

    channel_.Unlock();
    EXPECT_EQ(TakeEvents(), "text 7-7 !, selection 8-8");
}

TEST_F(EditorTest, InputMethodMayDestroyFieldDuringReport) {
    // The report is sent from within FinishLock, which then calls NotifySelectionChanged.
    // GetNativeText returns null by then. The editor's own members are still read, so the editor
    // has to outlive this call.
    host_.notifyEditingTextChanged = [&](const EditingText&) { field_.reset(); };
    channel_.Lock();
    channel_.InsertText(u"?");
    channel_.Unlock();
    EXPECT_EQ(field_, nullptr);
    Draw();
}

TEST_F(EditorTest, UnknownSubscriptionModeIsRefused) {
    EXPECT_FALSE(channel_.SubscribeCaretContext(4));  // no bit of CaretContextMode
    // -1 has every bit set, those of valid modes included, so the channel has to look for unknown
    // bits.
    EXPECT_FALSE(channel_.SubscribeCaretContext(-1));
}

TEST_F(EditorTest, MovedCursorIsReportedToSubscriber) {
    host_.notifyCursorChanged = [](const auto& cursor) {
        Note("cursor " + to_string(int(cursor.horizontal)) + " " + to_string(int(cursor.top)));
    };
    host_.setCursorNotifyMode = [&](int mode) {
        host_.isCursorSubscribed = [mode] { return mode != 0; };
    };
    field_->SetText(u"AAAA");
    // With three letters before it, the cursor is at x = 20 + 3 * 10 = 50.
    channel_.SetCursorPosition(3);
    Draw();
    EXPECT_THAT(TakeEvents(), testing::Not(HasSubstr("cursor")));  // nobody has subscribed yet

    // The field begins at (20, 80), and each letter is 10 wide. The second time, nothing has moved.
    for (const char* expected : {"cursor 50 80", ""}) {
        EXPECT_TRUE(channel_.SubscribeCaretContext(Channel::CARET_AT_ONCE));
        Draw();
        EXPECT_EQ(TakeEvents(), expected);
    }
}

TEST_F(EditorTest, ReportedCursorIsRightInScrolledText) {
    InputMethodImplInterface::CursorCoordinate cursor;
    host_.notifyCursorChanged = [&](const auto& report) { cursor = report; };
    host_.isCursorSubscribed = [] { return true; };
    for (const bool multiple : {false, true}) {
        field_->SetMultipleLine(multiple, /*updateConversion=*/true);
        field_->SetText(std::u16string(200, u'A'));
        field_->SetSelectText(200, 200);
        for (const int size : {20, 10}) {
            field_->SetTextSize(size);
            Draw();
            // Without any scrolling, the comparison below would hold even if the scroll offset
            // were ignored.
            ASSERT_GT(field_->GetScrollX() + field_->GetScrollY(), 0);
            const Vector2<int> corner = field_->GetAbsoluteCursorCoordsByPosition(200);
            EXPECT_EQ(Vector2<float>(cursor.horizontal, cursor.top),
                      Vector2<float>(corner.x, corner.y));
            EXPECT_EQ(cursor.bottom - cursor.top, size + 2);  // 2 vp higher than the line
        }
    }
}

TEST_F(EditorTest, LabelMadeEditableReportsSelectionWhenFocused) {
    for (const bool focusedBefore : {false, true}) {
        SCOPED_TRACE(focusedBefore);
        // The new label's editor begins with 0-0 as the last notified selection, so 3-3 counts as
        // a change.
        UIText& label = Make<UIText>();
        label.SetText(u"abc");
        Place(root_, label, {20, 140, 160, 25});
        label.SetTextSelectable(true);
        Draw();
        // In the second pass, the label is asked to take the focus before it is editable. The
        // later RequestFocus may then change no focus, yet the selection has to be reported.
        if (focusedBefore) {
            label.RequestFocus();
        }
        label.SetEditable(true);
        label.RequestFocus();
        EXPECT_THAT(TakeEvents(), HasSubstr("selection 3-3"));
        EXPECT_EQ(SelectionOf(label), pair(3, 3));
    }
}

TEST_F(EditorTest, RichTextIsReportedAsReplacingWholeText) {
    host_.notifySelectionChanged = nullptr;
    RichText& rich = Make<RichText>(u"xy");
    field_->SetRichText(&rich);
    Draw();
    EXPECT_EQ(TakeEvents(), "text 0-6 xy");

    rich.Insert(2, u"z");
    // Setting the same object again counts as replacing the whole text. The old length is the 2
    // units of the last report, although `rich` already has 3.
    field_->SetRichText(&rich);
    Draw();
    EXPECT_EQ(TakeEvents(), "text 0-2 xyz");
}

TEST_F(EditorTest, ChannelRespectsLengthLimit) {
    for (const bool byFilter : {false, true}) {
        SCOPED_TRACE(byFilter);
        field_->ClearInputFilters();
        byFilter ? field_->AddInputFilter(&Make<LengthFilter>(6)) : field_->SetMaxCharacters(6);
        field_->SetText(u"abcdef");
        channel_.SetCursorPosition(2);

        // The text has its full length, so no letter can be added.
        channel_.ReplaceMarkedText(u"xy");
        EXPECT_EQ(field_->GetText(), u"abcdef");
        channel_.InsertText(u"xy");
        EXPECT_EQ(field_->GetText(), u"abcdef");

        // Two letters are selected, so two can take their place.
        channel_.SelectText(1, 3);
        channel_.ReplaceMarkedText(u"xyz");
        EXPECT_EQ(field_->GetText(), u"axydef");

        // In place of the marked q, again only two of three letters fit.
        channel_.ReplaceMarkedText(u"q");
        // The "q" has replaced the marked "xy", which leaves "aqdef". Without the "q" there are 4
        // units, so 6 - 4 = 2 letters fit.
        channel_.InsertText(u"rst");
        EXPECT_EQ(field_->GetText(), u"arsdef");
        EXPECT_EQ(SelectionOf(*field_), pair(3, 3));
    }
}

TEST_F(EditorTest, MarkMovesWithItsText) {
    // Each case edits "abcdef" while "cd" is marked. Then X replaces what is still marked.
    // If nothing is, X is inserted at the cursor: behind the new text or, after SetText, before it.
    const struct {
        const char* name;
        // The mark covers 2-4 at first. An insertion at 2 moves it to 4-6, one at 4 leaves it, and
        // one at 3 widens it to 2-6. A replacement takes its overlap out of the mark: 1-3 leaves
        // just the "d", and 1-5 leaves nothing.
        std::function<void(UIText&)> edit;
        std::u16string committed;
    } cases[] = {
        {"inserted before the mark", [](UIText& t) { t.Insert(u"12", 0); }, u"12abXef"},
        {"inserted at its start", [](UIText& t) { t.Insert(u"12", 2); }, u"ab12Xef"},
        {"inserted inside", [](UIText& t) { t.Insert(u"12", 3); }, u"abXef"},
        {"inserted at its end", [](UIText& t) { t.Insert(u"12", 4); }, u"abX12ef"},
        {"start replaced", [](UIText& t) { t.Replace(u"12", 1, 3); }, u"a12Xef"},
        {"end replaced", [](UIText& t) { t.Replace(u"12", 3, 5); }, u"abX12f"},
        {"mark replaced", [](UIText& t) { t.Replace(u"12", 1, 5); }, u"a12Xf"},
        {"whole text replaced", [](UIText& t) { t.SetText(u"uvwxyz"); }, u"Xuvwxyz"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        channel_.Close();
        field_->SetText(u"abcdef");
        channel_.MarkText(2, 4);
        c.edit(*field_);
        channel_.InsertText(u"X");
        EXPECT_EQ(field_->GetText(), c.committed);
    }
}

TEST_F(EditorTest, ChannelEditsTextAndMovesCursor) {
    const struct {
        const char* name;
        pair<int, int> selection;
        std::function<void(Channel&)> edit;
        std::u16string text;
        int cursor;
    } cases[] = {
        {"selection replaced", {4, 1}, [](Channel& c) { c.InsertText(u"X"); }, u"aXef", 2},
        {"first U+0000 left out",
         {0, 0},
         [](Channel& c) {
             // The units are listed one by one, because a string made from a plain literal would
             // end at the first U+0000.
             c.InsertText({u'\0', u'\0'});
         },
         {u"\0abcdef", 7},
         1},
        {"negative count ignored", {3, 3}, [](Channel& c) { c.DeleteBackward(-3); }, u"abcdef", 3},
        {"deleted to the start", {3, 3}, [](Channel& c) { c.DeleteBackward(INT_MAX); }, u"def", 0},
        {"deleted to the end", {3, 3}, [](Channel& c) { c.DeleteForward(INT_MAX); }, u"abc", 3},
        {"edited twice before a frame",
         {6, 6},
         [](Channel& c) {
             c.InsertText(u"ghi");
             // No frame comes between the two edits, so the deletion has to work from the new
             // length of 9, not from the last layout.
             c.DeleteBackward(1);
         },
         u"abcdefgh",
         8},
        {"nothing deleted inside a mark",
         {3, 3},
         [](Channel& c) {
             c.MarkText(2, 5);
             // The cursor at 3 lies inside the mark 2-5. Neither the marked "d" nor the "f" behind
             // the mark is deleted.
             c.DeleteForward(1);
         },
         u"abcdef",
         3},
        {"selection over a mark deleted",
         {5, 5},
         [](Channel& c) {
             c.MarkText(2, 5);
             c.SelectText(1, 6);
             c.DeleteForward(1);
         },
         u"a",
         1},
        {"mark replaced far from the cursor",
         {6, 6},
         [](Channel& c) {
             // The ends may come in either order: this marks "bc". The "X" takes its place and
             // uses up the mark, so the "Y" goes to the cursor, which has moved from 6 to 2.
             c.MarkText(3, 1);
             c.InsertText(u"X");
             c.InsertText(u"Y");
         },
         u"aXYdef",
         3},
        {"mark clamped to the text",
         {0, 2},
         [](Channel& c) {
             c.MarkText(99, 4);
             c.InsertText(u"X");
         },
         u"abcdX",
         5},
        {"composed over a selection",
         {1, 4},
         [](Channel& c) {
             c.ReplaceMarkedText(u"XY");
             // The "XY" that replaced the selected "bcd" is now marked, so the "Z" replaces both
             // letters.
             c.ReplaceMarkedText(u"Z");
         },
         u"aZef",
         2},
        {"composed again after UnmarkText",
         {1, 1},
         [](Channel& c) {
             c.ReplaceMarkedText(u"X");
             c.UnmarkText();
             c.ReplaceMarkedText(u"Y");
         },
         u"aXYbcdef",
         3},
        {"cursor clamped", {1, 4}, [](Channel& c) { c.SetCursorPosition(99); }, u"abcdef", 6},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        channel_.Close();
        field_->SetText(u"abcdef");
        Draw();
        channel_.SelectText(c.selection.first, c.selection.second);

        c.edit(channel_);

        EXPECT_EQ(field_->GetText(), c.text);
        EXPECT_EQ(SelectionOf(*field_), pair(c.cursor, c.cursor));
    }
}

TEST_F(EditorTest, FilteredOutLettersAreNotMarked) {
    field_->AddInputFilter(&Make<CharInputFilter>(u"[a-z]"));
    channel_.SetCursorPosition(2);
    channel_.ReplaceMarkedText(u"x12");
    EXPECT_EQ(SelectionOf(*field_), pair(3, 3));

    // The text is "abxcdef" with the mark 2-3. A mark as long as the unfiltered "x12" would cover
    // 2-5 and give "abyef" here.
    channel_.InsertText(u"y");  // replaces the marked "x"
    EXPECT_EQ(field_->GetText(), u"abycdef");
}

TEST_F(EditorTest, MarkStaysWhenObserverMovesCursor) {
    channel_.SetCursorPosition(2);
    CallOnTextChange([&] { field_->SetSelectText(field_->Length(), field_->Length()); });
    channel_.MarkText(2, 2);
    channel_.ReplaceMarkedText(u"X");
    // Replaces the "X" at 2-3, although the observer has moved the cursor to the end. Afterwards
    // the cursor has to be at 2 + 2 = 4, not at the observer's 8.
    channel_.ReplaceMarkedText(u"YZ");
    EXPECT_EQ(field_->GetText(), u"abYZcdef");
    EXPECT_EQ(SelectionOf(*field_), pair(4, 4));
}

TEST_F(EditorTest, ChannelReadsTextAroundSelection) {
    channel_.SetCursorPosition(2);
    EXPECT_EQ(channel_.GetTextBeforeCursor(9), u"ab");
    EXPECT_EQ(channel_.GetTextAfterCursor(3), u"cde");
    EXPECT_THAT(CaptureLog([&] { channel_.GetSelectedText(/*flags=*/0); }),
                HasSubstr("content length is invalid"));

    EXPECT_TRUE(channel_.SelectText(99, 4));  // 99 counts as the end of the text
    EXPECT_EQ(channel_.GetSelectedText(/*flags=*/0), u"ef");

    // In a backward selection, the text before it still counts from the lower end, 2, and the text
    // after it from the higher, 4.
    channel_.SelectText(4, 2);
    EXPECT_EQ(channel_.GetTextBeforeCursor(1), u"b");
    EXPECT_EQ(channel_.GetTextAfterCursor(1), u"e");
}

TEST_F(EditorTest, ChannelSelectsNothingBeyondNewText) {
    channel_.SelectText(4, 6);
    field_->SetText(u"ab");
    EXPECT_EQ(channel_.GetSelectedText(/*flags=*/0), u"");

    field_->SetText(u"");
    EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(channel_.SelectText(0, 0)); }),
                HasSubstr("SelectText content is null"));
}

TEST_F(EditorTest, ReleasedKeyHasNoEffect) {
    EXPECT_FALSE(channel_.SendKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::DPAD_LEFT)));
    EXPECT_EQ(SelectionOf(*field_), pair(6, 6));
}

TEST_F(EditorTest, ShiftAndCtrlApplyToNextKey) {
    channel_.InsertText(u"g");  // the keys also work before the new text is laid out
    // The keys that are sent, and the selection after them.
    const pair<std::vector<int32_t>, pair<int, int>> steps[] = {
        {{KeyCode::DPAD_LEFT}, {6, 6}},
        {{KeyCode::SHIFT_LEFT, KeyCode::DPAD_LEFT}, {6, 5}},
        {{KeyCode::DPAD_RIGHT}, {6, 6}},
        {{KeyCode::SHIFT_RIGHT, KeyCode::DPAD_UP}, {6, 0}},
        {{KeyCode::CTRL_LEFT, KeyCode::MOVE_END}, {7, 7}},
        {{KeyCode::SHIFT_LEFT, KeyCode::CTRL_RIGHT, KeyCode::MOVE_HOME}, {7, 0}},
    };
    // Each step starts from the selection that the one before has left. The first number is the
    // end that stays, the second the one that Shift moves. A step without Shift joins the two
    // again.
    for (const auto& [keys, selection] : steps) {
        EXPECT_TRUE(std::ranges::all_of(keys, [&](int32_t key) { return SendKey(key); }));
        EXPECT_EQ(SelectionOf(*field_), selection);
    }
    EXPECT_FALSE(SendKey(KeyCode::MOVE_END));  // has no effect without Ctrl
}

TEST_F(EditorTest, SelectTextAfterShiftMovesOnlyEndOfSelection) {
    channel_.SelectText(4, 6);
    SendKey(KeyCode::SHIFT_LEFT);
    channel_.SelectText(2, 2);
    EXPECT_EQ(SelectionOf(*field_), pair(4, 2));
}

TEST_F(EditorTest, EnterAndDoneStopInputInOnlyField) {
    host_ = {};  // only the events of the window are recorded
    // The actions, and what the window is asked for.
    const pair<int, const char*> cases[] = {
        {Channel::ACTION_NEXT, ""}, {Channel::ACTION_DONE, "stop"}, {ENTER_ACTION, "stop"}};
    // ACTION_NEXT finds no other field and leaves the input as it is, but still returns true. The
    // enter action leads to OnEnterKeyAction, which stops the input when its search finds no other
    // component.
    for (const auto& [action, events] : cases) {
        EXPECT_TRUE(channel_.SendKeyFunction(action));
        EXPECT_EQ(TakeEvents(), events);
    }
}

TEST_F(EditorTest, ActionsMoveInputToOtherField) {
    host_ = {};  // only the events of the window are recorded
    Add(root_, {20, 110, 20, 20}).SetFocusableInTouchMode(true);  // not editable, so passed over
    UITextField& other = *AddField(u"", {20, 140, 160, 25});
    for (const int action :
         {int{Channel::ACTION_NEXT}, int{Channel::ACTION_PREVIOUS}, ENTER_ACTION}) {
        field_->RequestFocus();
        TakeEvents();
        channel_.SendKeyFunction(action);
        EXPECT_EQ(TakeEvents(), "start");
        EXPECT_TRUE(other.IsFocused());
    }
}

TEST_F(EditorTest, EnterActionInsertsLineBreakIfMultiline) {
    // OnEnterKeyAction then finds CanReplaceOnEnter false and hands an Enter key with a line break
    // to the key listener, instead of looking for the next field.
    field_->SetMultipleLine(true, /*updateConversion=*/true);
    channel_.SendKeyFunction(ENTER_ACTION);
    EXPECT_EQ(field_->GetText(), u"abcdef\n");
}

TEST_F(EditorTest, ActionListenerReplacesUsualEffect) {
    // The listener answers false, yet no "stop" follows: its mere presence replaces the effect of
    // the action.
    editor_.SetOnEditorActionListener(EventRecorder("action", /*answer=*/false));
    channel_.SendKeyFunction(Channel::ACTION_DONE);
    EXPECT_EQ(TakeEvents(), "action");
}

TEST_F(EditorTest, EnterStopsInputIfFocusOrderHasNoField) {
    // From the field, the focus order leads to component 1. Then 1 and 2 lead to each other.
    for (const int id : {1, 2}) {
        UIComponent& stop = Add(root_, {20 * id, 140, 20, 20});
        stop.SetFocusableInTouchMode(true);
        stop.SetId(id);
        // 3 - id gives 2 for 1, and 1 for 2. This circle does not lead back to the field, so a
        // search that ended only at its starting point would run forever.
        stop.SetUserNextFocus(UIComponent::FOCUS_NEXT, 3 - id);
    }
    field_->SetUserNextFocus(UIComponent::FOCUS_NEXT, 1);
    Draw();
    channel_.SendKeyFunction(ENTER_ACTION);
    EXPECT_EQ(TakeEvents(), "stop");
}

TEST_F(EditorTest, ChannelWorksOnceEditorHasText) {
    auto* editor = new UITextFieldHelper;
    Channel& channel = *editor->GetInputDataChannel();
    // Each call has to return false, or the || would skip those behind it and the expectation
    // would fail.
    EXPECT_FALSE(channel.InsertText(u"a") || channel.Lock() ||
                 channel.SendKeyFunction(ENTER_ACTION));
    EXPECT_EQ(channel.GetTextBeforeCursor(1), u"");
    EXPECT_THAT(CaptureLog([&] { editor->MakeBlink(); }), HasSubstr("::MakeBlink text is null"));

    UITextField field(/*paint=*/nullptr, editor);
    EXPECT_TRUE(channel.InsertText(u"a"));
    EXPECT_EQ(field.GetText(), u"a");
}

TEST_F(EditorTest, ReplacedDefaultEditorIsDestroyedWithItsText) {
    const auto ownedByListener = std::make_shared<int>();
    // The listener holds a second reference to the counter, and the editor holds the listener. The
    // count can fall back to 1 only when no copy of the listener is left.
    editor_.SetOnEditorActionListener([ownedByListener](int) { return true; });
    field_->SetEditor(new UITextFieldHelper);
    field_->SetEditable(true);
    EXPECT_NE(field_->GetEditor(), &editor_);

    field_.reset();
    RunTasks();
    EXPECT_EQ(ownedByListener.use_count(), 1);  // the editor and its listener are gone
}

TEST_F(EditorTest, DefaultEditorMayBeReplacedDuringItsBatch) {
    // Called by FinishLock before it reports. The replaced editor then goes on to
    // UpdateEditingText and NotifySelectionChanged, so SetEditor must not destroy it at once.
    field_->SetOnEditEndCallback([&] {
        field_->SetEditor(new UITextFieldHelper);
        field_->SetEditable(true);
    });
    channel_.Lock();
    channel_.InsertText(u"g");
    channel_.Unlock();  // the replaced editor still reports the end of its batch
    EXPECT_EQ(TakeEvents(), "text 6-6 g, selection 7-7");
}

using TextFieldTest = FieldFixture;

TEST_F(TextFieldTest, FieldIsEditableAndNeverEllipsized) {
    UITextField& field = *AddField(u"A");
    EXPECT_TRUE(field.IsEditable() && field.IsTextSelectable() && field.IsFocusableInTouchMode());
    field.SetEllipsize(QORPaint::TRUNCATE_START);
    EXPECT_EQ(field.GetEllipsize(), int(QORPaint::TRUNCATE_NONE));
}

TEST_F(TextFieldTest, BasementIsBelowTextWithAnyPadding) {
    UITextField& field = *AddField(u"A", {20, 80, 160, MATCH_CONTENT});
    ShapeElement& line = Make<ShapeElement>();
    line.SetColor(Colors::RgbColor::FromArgbInt(SK_ColorRED));
    field.SetBasement(&Make<ShapeElement>());
    field.SetBasement(&line);  // replaces the first element
    EXPECT_EQ(field.GetBasement(), &line);

    for (const int padding : {0, 10}) {
        field.SetPadding(padding, padding, padding, padding);
        Draw();
        // The text is 20 high, and the basement 5: rows 20 to 24 are red, up to the last column.
        for (int y = 19; y <= 25; ++y) {
            // The column is the last one of the content: 20 + 160 - 1 = 179, less the padding.
            // With padding 10, the red rows are 80 + 10 + 20 = 110 to 114.
            EXPECT_EQ(received.At(179 - padding, 80 + padding + y),
                      y == 19 || y == 25 ? SK_ColorWHITE : SK_ColorRED)
                << padding << " " << y;
        }
    }

    field.SetBasement(nullptr);
    Draw();
    // The padding is still 10, so the basement had covered rows 110 to 114.
    EXPECT_EQ(received.At(160, 112), SK_ColorWHITE);  // in the middle of the removed basement
}

}  // namespace
}  // namespace KIVO::QOR
