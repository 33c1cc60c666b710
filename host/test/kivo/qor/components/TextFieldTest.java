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
    private static final int LEFT = 2014;
    private static final int SHIFT = 2047;
    private static final int ENTER = 0;  // of an input method
    private static final int CAPITALIZE_WORDS = 0x2000;
    private static final int MENU_CUT = 3;
    private static final int MENU_PASTE = 5;

    private final List<String> events = new ArrayList<>();
    private EditingTextWrapper report;
    private CursorCoordinate cursor;
    private ComponentContainer root;
    private TextField field;
    private TextFieldHelper helper;
    private long channel;

    private interface Steps {
        void run() throws Exception;
    }

    /** A focused field that holds "abcdef", with the cursor at its end. */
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
            helper.nativeInputDataChannelSelectText(channel, 6, 6);
            Events.traverse(root.getHandle());
            try {
                steps.run();
            } finally {
                helper.mInputMethodWrapperListener = null;
                root.removeComponent(field);
            }
        });
    }

    /** Says yes to all questions, and notes the rest. */
    private <T> T listener(Class<T> type) {
        return type.cast(Proxy.newProxyInstance(
                type.getClassLoader(), new Class<?>[] {type}, (self, method, arguments) -> {
                    if (arguments != null && arguments[0] instanceof EditingTextWrapper text) {
                        report = text;
                    } else if (arguments != null && arguments[0] instanceof CursorCoordinate point) {
                        cursor = point;
                    } else if (!method.getName().startsWith("is")) {
                        events.add(method.getName() + (arguments == null ? "" : Arrays.toString(arguments)));
                    }
                    return true;
                }));
    }

    private void attachInputMethod(TextFieldHelper through) {
        through.mInputMethodWrapperListener = listener(InputMethodListener.class);
        through.nativeSetInputMethodWrapper(through.getHandle());
    }

    private void assertEvents(String... calls) {
        assertEquals(List.of(calls), events);
        events.clear();
    }

    private boolean press(int code) {
        return helper.nativeInputDataChannelSendEventKey(
                channel, new int[] {0, code, 0, 0, 0, 0, 0, 0, 0}, new long[2], new String[] {"keys"});
    }

    @Test
    public void enterStillLeadsToTheNextFieldAfterSettingNoListener() throws Exception {
        withField(() -> {
            TextField next = new TextField();
            ComponentTest.place(root, next, 0, 75, 20);
            Events.traverse(root.getHandle());
            field.setEditorActionListener(null);
            helper.nativeInputDataChannelSendKeyFunction(channel, ENTER);
            assertSame(next, root.findFocus());
            root.removeComponent(next);
        });
    }

    @Test
    public void theChannelEditsAndReads() throws Exception {
        withField(() -> {
            assertTrue(helper.nativeInputDataChannelInsertText(channel, " é😀"));
            assertTrue(helper.nativeInputDataChannelInsertText(channel, null));
            assertTrue(helper.nativeInputDataChannelDeleteBackward(channel, 1));
            helper.nativeInputDataChannelSelectText(channel, 1, 1);
            helper.nativeInputDataChannelDeleteForward(channel, 2);
            helper.nativeInputDataChannelMarkText(channel, 1, 3);
            helper.nativeInputDataChannelReplaceMarkedText(channel, "X");
            helper.nativeInputDataChannelUnmarkText(channel);
            helper.nativeInputDataChannelInsertText(channel, "Y");
            assertTrue(helper.nativeInputDataChannelReviseText(channel, 0, "a", "b"));
            assertEquals("aXYf é", field.getText());
            assertEquals("XY", helper.nativeInputDataChannelGetTextBeforeCursor(channel, 2));
            assertEquals("f é", helper.nativeInputDataChannelGetTextAfterCursor(channel, 9));

            for (int start : new int[] {4, 5}) {
                helper.nativeInputDataChannelSelectText(channel, start, 6);
                assertEquals(start == 5 ? CAPITALIZE_WORDS : 0,
                        helper.nativeInputDataChannelGetAutoCapitalizeMode(channel, CAPITALIZE_WORDS));
            }
            assertEquals("é", helper.nativeInputDataChannelGetSelectedText(channel, 0));
        });
    }

    @Test
    public void aKeyNeedsAllItsValues() throws Exception {
        withField(() -> {
            assertTrue(press(SHIFT) && helper.nativeInputDataChannelClearNoncharacterKeyState(channel, 0));
            assertTrue(press(LEFT) && press(SHIFT) && press(LEFT));
            assertEquals("e", helper.nativeInputDataChannelGetSelectedText(channel, 0));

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
    public void anInputMethodHearsTextSelectionAndCursor() throws Exception {
        withField(() -> {
            field.setHint("hint", 0);
            attachInputMethod(helper);
            Events.traverse(root.getHandle());
            helper.nativeSetEditingCapability(helper.getHandle(), 77, 1);
            helper.nativeInputDataChannelLock(channel);
            helper.nativeInputDataChannelSelectText(channel, 2, 3);
            helper.nativeInputDataChannelInsertText(channel, "XY");
            helper.nativeInputDataChannelSelectText(channel, 5, 4);
            assertEvents();
            helper.nativeInputDataChannelUnlock(channel);
            assertEvents("notifySelectionChanged[5, 4]");
            assertEquals(List.of(77, 2, 3, 5, 4, 1, "hint", "XY"),
                    List.of(report.token, report.changedStart, report.changedEnd,
                            report.selectionStart, report.selectionEnd, report.flags, report.hint,
                            report.text));

            helper.nativeInputDataChannelLock(channel);
            helper.nativeInputDataChannelSelectText(channel, 0, 0);
            helper.nativeInputDataChannelClose(channel);
            assertTrue(helper.nativeInputDataChannelSubscribeCaretContext(channel, 3));
            Events.traverse(root.getHandle());
            assertEvents("notifySelectionChanged[0, 0]", "setCursorCoordinateNotifyMode[3]");
            assertEquals(10, cursor.x, 0);
            assertTrue(cursor.top >= 30 && cursor.bottom >= cursor.top + 20);
            assertArrayEquals(new float[] {1, 0, 0, 0, 1, 0, 0, 0, 1}, cursor.matrix, 0);

            field.setEnabled(false);
            Events.traverse(root.getHandle());
            assertTrue(events.contains("stopInput[0]"));
        });
    }

    @Test
    public void theLastHelperServesAllTextsUntilItsHandleIsSomebodyElses() throws Exception {
        withField(() -> {
            helper.nativeSetInputMethodWrapper(helper.getHandle());
            assertFalse(field.nativeIsInputMethodActive(field.getHandle()));

            Text other = new Text();
            other.setEditable(true);
            attachInputMethod(other.getHelper());
            helper.nativeSetInputMethodWrapper(0);
            helper.nativeInputDataChannelSelectText(channel, 1, 2);
            assertEvents("notifySelectionChanged[1, 2]");

            CallbackHelper.add(other.getHelper().getHandle(), "no helper");
            assertFalse(field.nativeIsInputMethodActive(field.getHandle()));
        });
    }

    @Test
    public void theListenersOfFieldAndHelperHear() throws Exception {
        withField(() -> {
            field.mCursorChangedListener = (self, start, end) -> events.add((self == field) + " " + start + " " + end);
            field.nativeSetCursorChangedListener(field.getHandle());
            helper.mEditorActionListener = listener(Text.EditorActionListener.class);
            helper.nativeSetEditorActionListener(helper.getHandle());
            helper.nativeInputDataChannelSelectText(channel, 2, 2);
            helper.nativeInputDataChannelSendKeyFunction(channel, 6);
            assertEvents("true 2 2", "onTextEditorAction[6]");

            field.mCursorChangedListener = null;
            field.setEditingFunctionListener(listener(Text.EditingFunctionListener.class));
            field.nativeSetOnEditingFunctionCallback(field.getHandle(), null);  // takes nothing away
            field.nativeLockEditingState(field.getHandle());
            field.nativeSetSelection(field.getHandle(), 1, 3);
            field.nativeOnTextMenuItemClick(field.getHandle(), MENU_CUT);
            field.nativeOnTextMenuItemClick(field.getHandle(), MENU_PASTE);
            field.nativeUnlockEditingState(field.getHandle());
            assertEvents("onEditStart", "onCopy[bc]", "onPaste", "onEditEnd");
            field.insert("-");
            field.nativeAppend(field.getHandle(), "gh");
            field.nativeDeleteText(field.getHandle(), 1, true, -1);
            assertEquals("a-defg", field.getText());

            field.setEditingFunctionListener(null);
            field.nativeSetSelection(field.getHandle(), 1, 3);
            field.nativeOnTextMenuItemClick(field.getHandle(), MENU_CUT);
            assertEquals("a-defg", field.getText());

            assertTrue(field.nativeRequestInputMethodShowKeyboard(field.getHandle()));
            helper.nativeSetSoftInputVisible(helper.getHandle(), false);
            assertFalse(helper.nativeIsSoftInputVisible(helper.getHandle()));
            assertFalse(field.nativeRequestInputMethodShowKeyboard(field.getHandle()));
        });
    }

    @Test
    public void aClipboardWithoutTextDeletesNothing() throws Exception {
        assertPasted("abcdef", "", false);
        assertPasted("abcdef", "\n", false);
    }

    @Test
    public void whatIsPastedIntoOneLineHasNoLineBreaks() throws Exception {
        assertPasted("one two three", "one\r\ntwo\nthree\r\n", false);
        assertPasted("one\ntwo\n", "one\ntwo\n", true);
    }

    /** In place of all that the field holds. */
    private void assertPasted(String expected, String copied, boolean multipleLine) throws Exception {
        Text.setClipboard(new Text.Clipboard() {
            @Override
            public void write(String text) {}

            @Override
            public String read() {
                return copied;
            }
        });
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
                    .assertTheRestIsSilent();
            ZeroHandles helpers = ZeroHandles.of(TextFieldHelper.class).on(helper);
            for (String name : List.of("nativeSetInputMethodWrapper", "nativeSetEditorActionListener")) {
                helpers.expectLog("native Editor is null in Java_kivo_qor_components_TextFieldHelper_" + name, name);
            }
            helpers.assertTheRestIsSilent();
        });
    }
}
