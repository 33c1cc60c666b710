package kivo.qor.components;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.lang.reflect.Proxy;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import kivo.qor.components.InputMethodWrapper.CursorCoordinate;
import kivo.qor.components.InputMethodWrapper.EditingTextWrapper;
import kivo.qor.components.InputMethodWrapper.InputMethodListener;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Test;

public class TextFieldTest {
    // Key codes.
    private static final int LEFT = 2014;
    private static final int SHIFT = 2047;

    // Keys on the keyboard of an input method, for `nativeInputDataChannelSendKeyFunction`.
    private static final int ENTER = 0;
    private static final int DONE = 6;

    /** A mode for `nativeInputDataChannelGetAutoCapitalizeMode`. */
    private static final int CAPITALIZE_WORDS = 0x2000;

    // Menu items, for `nativeOnTextMenuItemClick`.
    private static final int MENU_CUT = 3;
    private static final int MENU_COPY = 4;
    private static final int MENU_PASTE = 5;

    private final List<String> events = new ArrayList<>();
    private EditingTextWrapper reportedText;
    private CursorCoordinate reportedCursor;
    private ComponentContainer root;
    private TextField field;
    private TextFieldHelper helper;
    /** The handle of the helper's input data channel, through which an input method edits the field. */
    private long channel;

    private interface Steps {
        void run() throws Exception;
    }

    /** Runs the steps with a focused field, which holds "abcdef" and has its cursor at the end. */
    private void withField(Steps steps) throws Exception {
        onUiThread(() -> {
            root = ComponentTest.root();
            field = new TextField();
            field.setText("abcdef");
            field.setTextSize(20);
            field.setPosition(10, 30);
            field.setSize(90, 40);
            root.addComponent(field);
            Events.traverse(root.getHandle());
            field.nativeRequestFocus(field.getHandle());
            helper = field.getHelper();
            channel = helper.nativeInputDataChannelGetHandle(helper.getHandle());
            helper.nativeInputDataChannelSelectText(channel, /*start=*/6, /*end=*/6);
            Events.traverse(root.getHandle());
            try {
                steps.run();
            } finally {
                helper.mInputMethodWrapperListener = null;
                root.removeComponent(field);
            }
        });
    }

    /**
     * Returns a listener whose methods return true. It stores the last text and cursor that an input method gets, and
     * adds all other calls to `events`, except those that only ask.
     */
    private <T> T recordingListener(Class<T> type) {
        return type.cast(Proxy.newProxyInstance(
                type.getClassLoader(), new Class<?>[] {type}, (self, method, arguments) -> {
                    if (arguments != null && arguments[0] instanceof EditingTextWrapper text) {
                        reportedText = text;
                    } else if (arguments != null && arguments[0] instanceof CursorCoordinate point) {
                        reportedCursor = point;
                    } else if (!method.getName().startsWith("is")) {
                        events.add(method.getName() + (arguments == null ? "" : Arrays.toString(arguments)));
                    }
                    return true;
                }));
    }

    /** Sets an input method that records its calls. It serves all texts, and not only that of the helper. */
    private void attachInputMethod(TextFieldHelper textHelper) {
        textHelper.mInputMethodWrapperListener = recordingListener(InputMethodListener.class);
        textHelper.nativeSetInputMethodWrapper(textHelper.getHandle());
    }

    /** Checks what `events` has, and empties it. */
    private void assertEvents(String... calls) {
        assertEquals(List.of(calls), events);
        events.clear();
    }

    /** Sends a key through the channel. Returns whether it was taken. */
    private boolean press(int code) {
        // The first two numbers are the action, which is a press, and the key.
        return helper.nativeInputDataChannelSendEventKey(
                channel, new int[] {0, code, 0, 0, 0, 0, 0, 0, 0}, new long[2], new String[] {"keys"});
    }

    /** Replaces the whole text of the field through the channel. */
    private void replaceText(String text) {
        helper.nativeInputDataChannelSelectText(channel, 0, 6);
        helper.nativeInputDataChannelInsertText(channel, text);
    }

    @Test
    public void enterMovesFocusDespiteNullListener() throws Exception {
        withField(() -> {
            TextField next = new TextField();
            ComponentTest.place(root, next, /*x=*/0, /*y=*/75, /*size=*/20);  // below the field
            Events.traverse(root.getHandle());
            field.setEditorActionListener(null);
            helper.nativeInputDataChannelSendKeyFunction(channel, ENTER);
            assertSame(next, root.findFocus());
            root.removeComponent(next);
        });
    }

    @Test
    public void inputDataChannelEditsTheText() throws Exception {
        withField(() -> {
            assertTrue(helper.nativeInputDataChannelInsertText(channel, " é😀"));
            assertTrue(helper.nativeInputDataChannelInsertText(channel, null));  // changes nothing
            assertTrue(helper.nativeInputDataChannelDeleteBackward(channel, 1));  // "abcdef é"
            helper.nativeInputDataChannelSelectText(channel, 1, 1);
            helper.nativeInputDataChannelDeleteForward(channel, 2);  // "adef é"
            helper.nativeInputDataChannelMarkText(channel, 1, 3);
            helper.nativeInputDataChannelReplaceMarkedText(channel, "X");  // "aXf é"
            helper.nativeInputDataChannelUnmarkText(channel);
            helper.nativeInputDataChannelInsertText(channel, "Y");
            assertTrue(helper.nativeInputDataChannelReviseText(channel, 0, "a", "b"));  // does nothing
            assertEquals("aXYf é", field.getText());
        });
    }

    @Test
    public void inputDataChannelReadsTheTextAroundTheCursor() throws Exception {
        withField(() -> {
            replaceText("aXYf é");
            helper.nativeInputDataChannelSelectText(channel, 3, 3);  // behind the Y
            assertEquals("XY", helper.nativeInputDataChannelGetTextBeforeCursor(channel, /*length=*/2));
            assertEquals("f é", helper.nativeInputDataChannelGetTextAfterCursor(channel, /*length=*/9));
        });
    }

    @Test
    public void inputDataChannelCapitalizesOnlyAtTheStartOfAWord() throws Exception {
        withField(() -> {
            replaceText("aXYf é");
            helper.nativeInputDataChannelSelectText(channel, /*start=*/4, /*end=*/6);
            assertEquals(" é", helper.nativeInputDataChannelGetSelectedText(channel, /*flags=*/0));
            assertEquals(0, helper.nativeInputDataChannelGetAutoCapitalizeMode(channel, CAPITALIZE_WORDS));

            helper.nativeInputDataChannelSelectText(channel, /*start=*/5, /*end=*/6);
            assertEquals("é", helper.nativeInputDataChannelGetSelectedText(channel, /*flags=*/0));
            assertEquals(CAPITALIZE_WORDS,
                    helper.nativeInputDataChannelGetAutoCapitalizeMode(channel, CAPITALIZE_WORDS));
        });
    }

    @Test
    public void emptyTextBeginsWithACapital() throws Exception {
        withField(() -> {
            replaceText("");
            assertTrue(helper.needsCapital(TextFieldHelper.CAPITALIZE_SENTENCES));
        });
    }

    @Test
    public void clearedShiftDoesNotSelect() throws Exception {
        withField(() -> {
            // A Shift lasts until the next arrow key. This one is cleared before, so Left only moves the cursor.
            assertTrue(press(SHIFT)
                    && helper.nativeInputDataChannelClearNoncharacterKeyState(channel, /*states=*/0));
            assertTrue(press(LEFT));
            // This one is not cleared, so Left selects a character.
            assertTrue(press(SHIFT) && press(LEFT));
            assertEquals("e", helper.nativeInputDataChannelGetSelectedText(channel, /*flags=*/0));
        });
    }

    @Test
    public void keyEventNeedsAllItsValues() throws Exception {
        withField(() -> {
            // A key event needs nine ints, two longs and the id of the device: a String or null.
            int[] ints = {0, SHIFT, 0, 0, 0, 0, 0, 0, 0};
            Object[] device = {null};
            assertTrue(helper.nativeInputDataChannelSendEventKey(channel, ints, new long[2], device));
            assertFalse(helper.nativeInputDataChannelSendEventKey(
                    channel, Arrays.copyOf(ints, 8), new long[2], device));
            assertFalse(helper.nativeInputDataChannelSendEventKey(channel, ints, new long[1], device));
            assertFalse(helper.nativeInputDataChannelSendEventKey(channel, ints, new long[2], null));
            assertFalse(helper.nativeInputDataChannelSendEventKey(
                    channel, ints, new long[2], new Object[] {1}));
        });
    }

    @Test
    public void inputMethodGetsGroupedEditsAsOneChange() throws Exception {
        withField(() -> {
            field.setHint("hint", /*color=*/0);
            attachInputMethod(helper);
            Events.traverse(root.getHandle());
            // The flag 1 asks for reports of the text.
            helper.nativeSetEditingCapability(helper.getHandle(), /*token=*/77, /*flags=*/1);

            // Lock begins a group of edits, and Unlock ends it. The text becomes "abXYdef".
            helper.nativeInputDataChannelLock(channel);
            helper.nativeInputDataChannelSelectText(channel, /*start=*/2, /*end=*/3);
            helper.nativeInputDataChannelInsertText(channel, "XY");
            helper.nativeInputDataChannelSelectText(channel, /*start=*/5, /*end=*/4);
            assertEvents();
            helper.nativeInputDataChannelUnlock(channel);

            assertEvents("notifySelectionChanged[5, 4]");
            assertEquals(77, reportedText.token);
            assertEquals("XY", reportedText.text);
            assertEquals(2, reportedText.changedStart);
            assertEquals(3, reportedText.changedEnd);
            assertEquals(5, reportedText.selectionStart);
            assertEquals(4, reportedText.selectionEnd);
            assertEquals("it has a single line", 1, reportedText.flags);
            assertEquals("hint", reportedText.hint);
        });
    }

    @Test
    public void closedChannelReportsItsLastEdits() throws Exception {
        withField(() -> {
            attachInputMethod(helper);
            Events.traverse(root.getHandle());

            helper.nativeInputDataChannelLock(channel);
            helper.nativeInputDataChannelSelectText(channel, /*start=*/0, /*end=*/0);
            assertEvents();
            helper.nativeInputDataChannelClose(channel);  // ends the group of edits, as Unlock does
            assertEvents("notifySelectionChanged[0, 0]");
        });
    }

    @Test
    public void inputMethodGetsPlaceOfTheCursor() throws Exception {
        withField(() -> {
            attachInputMethod(helper);
            Events.traverse(root.getHandle());
            helper.nativeInputDataChannelSelectText(channel, /*start=*/0, /*end=*/0);
            events.clear();

            // The mode 3 asks for a report with the next frame (1), and whenever the cursor moves (2).
            assertTrue(helper.nativeInputDataChannelSubscribeCaretContext(channel, /*mode=*/3));
            Events.traverse(root.getHandle());

            assertEvents("setCursorCoordinateNotifyMode[3]");
            // The field lies at (10, 30), and its text is 20 pixels high.
            assertEquals(10, reportedCursor.x, 0);
            assertTrue(reportedCursor.top >= 30 && reportedCursor.bottom >= reportedCursor.top + 20);
            assertArrayEquals(new float[] {1, 0, 0, 0, 1, 0, 0, 0, 1}, reportedCursor.matrix, 0);
        });
    }

    @Test
    public void disabledFieldStopsTheInputMethod() throws Exception {
        withField(() -> {
            attachInputMethod(helper);
            Events.traverse(root.getHandle());
            field.setEnabled(false);
            Events.traverse(root.getHandle());
            assertTrue(events.contains("stopInput[0]"));
        });
    }

    @Test
    public void inputMethodIsInactiveWithoutAListener() throws Exception {
        withField(() -> {
            helper.nativeSetInputMethodWrapper(helper.getHandle());
            assertFalse(field.nativeIsInputMethodActive(field.getHandle()));
        });
    }

    @Test
    public void lastInputMethodServesAllTexts() throws Exception {
        withField(() -> {
            helper.nativeSetInputMethodWrapper(helper.getHandle());  // the next one replaces it
            Text other = new Text();
            other.setEditable(true);
            attachInputMethod(other.getHelper());
            helper.nativeSetInputMethodWrapper(0);  // changes nothing
            helper.nativeInputDataChannelSelectText(channel, 1, 2);
            assertEvents("notifySelectionChanged[1, 2]");
        });
    }

    @Test
    public void inputMethodIsInactiveIfItsHostObjectIsNoHelper() throws Exception {
        withField(() -> {
            Text other = new Text();
            other.setEditable(true);
            attachInputMethod(other.getHelper());
            assertTrue(field.nativeIsInputMethodActive(field.getHandle()));
            CallbackHelper.add(other.getHelper().getHandle(), "no helper");  // replaces the helper as host object
            assertFalse(field.nativeIsInputMethodActive(field.getHandle()));
        });
    }

    @Test
    public void cursorAndActionListenersAreCalled() throws Exception {
        withField(() -> {
            field.setCursorChangedListener((self, start, end) -> events.add((self == field) + " " + start + " " + end));
            helper.mEditorActionListener = recordingListener(Text.EditorActionListener.class);
            helper.nativeSetEditorActionListener(helper.getHandle());
            helper.nativeInputDataChannelSelectText(channel, 2, 2);
            helper.nativeInputDataChannelSendKeyFunction(channel, DONE);
            assertEvents("true 2 2", "onTextEditorAction[6]");
        });
    }

    @Test
    public void editingFunctionListenerReplacesTheClipboard() throws Exception {
        withField(() -> {
            field.setEditingFunctionListener(recordingListener(Text.EditingFunctionListener.class));
            field.nativeSetOnEditingFunctionCallback(field.getHandle(), /*listener=*/null);  // changes nothing
            field.nativeLockEditingState(field.getHandle());
            field.nativeSetSelection(field.getHandle(), 1, 3);
            field.nativeOnTextMenuItemClick(field.getHandle(), MENU_CUT);  // "adef"
            field.nativeOnTextMenuItemClick(field.getHandle(), MENU_PASTE);  // the listener would insert the text
            field.nativeUnlockEditingState(field.getHandle());
            assertEvents("onEditStart", "onCopy[bc]", "onPaste", "onEditEnd");

            // The field can still be edited where it was cut.
            field.insert("-");  // "a-def"
            field.nativeAppend(field.getHandle(), "gh");  // also moves the cursor to the end
            // The position -1 stands for the cursor.
            field.nativeDeleteText(field.getHandle(), /*count=*/1, /*backward=*/true, /*position=*/-1);
            assertEquals("a-defg", field.getText());
        });
    }

    @Test
    public void cutDeletesNothingWithoutEditingFunctionListener() throws Exception {
        withField(() -> {
            field.setEditingFunctionListener(recordingListener(Text.EditingFunctionListener.class));
            field.setEditingFunctionListener(null);
            field.nativeSetSelection(field.getHandle(), 1, 3);
            field.nativeOnTextMenuItemClick(field.getHandle(), MENU_CUT);  // nobody would keep what it deletes
            assertEquals("abcdef", field.getText());
        });
    }

    @Test
    public void copyingStaysOffWhenTextBecomesEditable() throws Exception {
        shareClipboard("");
        withField(() -> {
            field.setEditingFunctionListener(null);  // switches copying off, and so cutting
            field.setEditable(true);  // must not bring the shared clipboard back
            field.nativeSetSelection(field.getHandle(), 1, 3);
            field.nativeOnTextMenuItemClick(field.getHandle(), MENU_CUT);
            assertEquals("abcdef", field.getText());
        });
        Text.setClipboard(null);
    }

    @Test
    public void sharedClipboardLeavesListenerThatWasSetThroughNative() throws Exception {
        withField(() -> {
            field.mOnEditingFunctionListener = recordingListener(Text.EditingFunctionListener.class);
            field.nativeSetOnEditingFunctionCallback(field.getHandle(), field.mOnEditingFunctionListener);
            shareClipboard("");
            field.setTextSelectable(true);  // a text without a listener would now use the shared clipboard
            field.nativeSetSelection(field.getHandle(), 1, 3);
            field.nativeOnTextMenuItemClick(field.getHandle(), MENU_COPY);
            assertEvents("onCopy[bc]");
        });
        Text.setClipboard(null);
    }

    @Test
    public void keyboardRequestNeedsVisibleSoftInput() throws Exception {
        withField(() -> {
            assertTrue(field.nativeRequestInputMethodShowKeyboard(field.getHandle()));
            helper.nativeSetSoftInputVisible(helper.getHandle(), false);
            assertFalse(helper.nativeIsSoftInputVisible(helper.getHandle()));
            assertFalse(field.nativeRequestInputMethodShowKeyboard(field.getHandle()));
        });
    }

    @Test
    public void pastingNoTextDeletesNothing() throws Exception {
        assertPasted("abcdef", "", /*multipleLine=*/false);
        assertPasted("abcdef", "\n", /*multipleLine=*/false);
    }

    @Test
    public void pastingReplacesLineBreaksInSingleLine() throws Exception {
        assertPasted("one two three", "one\r\ntwo\nthree\r\n", /*multipleLine=*/false);
        assertPasted("one\ntwo\n", "one\ntwo\n", /*multipleLine=*/true);
    }

    /** Gives all later fields a clipboard that always holds this text. */
    private static void shareClipboard(String copied) {
        Text.setClipboard(new Text.Clipboard() {
            @Override
            public void write(String text) {}

            @Override
            public String read() {
                return copied;
            }
        });
    }

    /** Pastes the copied text over the whole text of the field, and checks what the field holds then. */
    private void assertPasted(String expected, String copied, boolean multipleLine) throws Exception {
        shareClipboard(copied);
        withField(() -> {
            field.setMultipleLine(multipleLine);
            field.setTextSelectable(true);
            field.setSelection(0, 6);
            field.nativeOnTextMenuItemClick(field.getHandle(), MENU_PASTE);
            assertEquals(expected, field.getText());
        });
        Text.setClipboard(null);
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        withField(() -> {
            ZeroHandles.of(TextField.class).on(field).except("nativeGetTextFieldHandle")
                    .assertAllAreSilent();
            ZeroHandles helpers = ZeroHandles.of(TextFieldHelper.class).on(helper);
            for (String name : List.of("nativeSetInputMethodWrapper", "nativeSetEditorActionListener")) {
                helpers.expectLog("native Editor is null in Java_kivo_qor_components_TextFieldHelper_" + name, name);
            }
            helpers.assertAllAreSilent();
        });
    }
}
