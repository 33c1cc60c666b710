package kivo.qor.components;

import static kivo.qor.testkit.TestEngine.collectGarbage;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotEquals;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertTrue;

import java.lang.ref.Reference;
import java.lang.reflect.Method;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.Map;
import java.util.stream.Stream;
import kivo.qor.colors.StateColor;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.render.Paint;
import kivo.qor.styles.Style;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.text.CharInputFilter;
import kivo.qor.text.LengthFilter;
import kivo.qor.text.RichText;
import kivo.qor.text.UpperCaseFilter;
import org.junit.Test;

public class TextTest {
    /** The bit of a spec with an exact size. */
    private static final int EXACTLY = 0x40000000;
    /** The state of a disabled component, for a StateColor. */
    private static final int DISABLED = 0x20;
    /** A menu item for `nativeOnTextMenuItemClick`. */
    private static final int MENU_COPY = 4;

    private interface Steps {
        void run(Text text, long handle) throws Exception;
    }

    /** Runs the steps on the UI thread with a new text and its handle. */
    private static void withText(Steps steps) throws Exception {
        onUiThread(() -> {
            Text text = new Text();
            steps.run(text, text.getHandle());
            Reference.reachabilityFence(text);
        });
    }

    /** Returns the method with one of these names, or null. */
    private static Method find(String... names) {
        return Stream.of(Text.class.getDeclaredMethods())
                .filter(method -> List.of(names).contains(method.getName()))
                .findFirst()
                .orElse(null);
    }

    /** Returns a value for a property, which differs from the default `before` and has its type. */
    private static Object otherValue(String name, Object before) {
        if (before instanceof Boolean flag) {
            return !flag;
        } else if (before instanceof String) {
            return "aé😀";
        } else if (before instanceof Float) {
            return 1.5f;
        }
        return name.endsWith("Color") ? 0x80FF0001 : 77;
    }

    /** Tests each native that sets one value, if there is a getter for it. */
    @Test
    public void everyPropertyReadsBack() throws Exception {
        // These properties need special values. The others get `otherValue`.
        Map<String, Object> values = Map.of("TextAlignment", Text.ALIGN_CENTER, "Ellipsize", 3,
                "TextConversion", 2, "JustifyStrategy", 1, "HyphenationStrategy", 2,
                "LineBreakStrategy", 2, "TextDirectionStrategy", 3, "FontFamilyType", 2,
                "AutoScrollDuration", 5_000_000_000L, "FontFeatures", "\"smcp\" 1");
        onUiThread(() -> {
            List<String> tried = new ArrayList<>();
            for (Method setter : Text.class.getDeclaredMethods()) {
                String name = setter.getName().replaceFirst("^nativeSet", "");
                // Only this property has another name in its getter.
                String getterName = name.equals("HyphenationStrategy") ? "HyphenationType" : name;
                Method getter = find("nativeGet" + getterName, "nativeIs" + getterName);
                // Colour lists and the line height have tests of their own. Only an editable text has a cursor.
                if (getter == null || setter.getParameterCount() != 2
                        || name.matches(".*StateColor|LineHeight|CursorVisible")) {
                    continue;
                }
                Text text = new Text();
                Object before = getter.invoke(text, text.getHandle());
                Object value = values.getOrDefault(name, otherValue(name, before));
                assertNotEquals(name, value, before);
                setter.invoke(text, text.getHandle(), value);
                assertEquals(name, value, getter.invoke(text, text.getHandle()));
                tried.add(name);
            }
            assertTrue(tried.containsAll(values.keySet()));
        });
    }

    @Test
    public void passwordStaysHiddenWithoutCapitals() throws Exception {
        withText((t, h) -> {
            t.setTextInputType(Text.INPUT_PASSWORD);
            int hidden = t.nativeGetTextConversion(h);
            t.setAllUpperCase(false);
            assertEquals(hidden, t.nativeGetTextConversion(h));
        });
    }

    @Test
    public void cursorElementCanComeBeforeTheTextIsEditable() throws Exception {
        onUiThread(() -> {
            int red = 0xFFFF0000;
            Text text = new Text();
            text.setCursorElement(new ShapeElement(red));
            text.setEditable(true);
            ComponentContainer root = ComponentTest.root();
            ComponentTest.place(root, text, /*x=*/0, /*y=*/0, /*size=*/50);
            text.requestFocus();
            Events.traverse(root.getHandle());
            Pixels pixels = new Pixels(50, 50);
            text.nativeDraw(text.getHandle(), pixels.canvas());
            assertEquals(red, pixels.at(1, 25));
        });
    }

    @Test
    public void inputTypeReadsBackWithSeveralLines() throws Exception {
        withText((t, h) -> {
            t.setMultipleLine(true);
            for (int type : new int[] {Text.INPUT_TEXT, Text.INPUT_NUMBER, Text.INPUT_PASSWORD}) {
                t.setTextInputType(type);
                assertEquals(type, t.getTextInputType());
            }
        });
    }

    @Test
    public void lineSpacingReadsBack() throws Exception {
        withText((t, h) -> {
            t.nativeSetLineSpacing(h, /*extra=*/4, /*multiplier=*/1.5f);
            assertEquals(4, t.nativeGetLineSpacingExtra(h), 0);
            assertEquals(1.5f, t.nativeGetLineSpacingMultiplier(h), 0);
        });
    }

    @Test
    public void textShadowReadsBack() throws Exception {
        withText((t, h) -> {
            t.nativeSetTextShadow(h, /*dx=*/1, /*dy=*/2, /*radius=*/3, 0x80010203);
            assertEquals(1, t.nativeGetTextShadowOffsetX(h), 0);
            assertEquals(2, t.nativeGetTextShadowOffsetY(h), 0);
            assertEquals(3, t.nativeGetTextShadowRadius(h), 0);
            assertEquals(0x80010203, t.nativeGetTextShadowColor(h));
        });
    }

    @Test
    public void automaticFontSizesReadBack() throws Exception {
        withText((t, h) -> {
            t.nativeSetAutoFontSize(h, /*on=*/true, /*userSizeFirst=*/false);
            t.nativeSetAutoFontSizeConfiguration(h, /*min=*/10, /*max=*/20, /*step=*/4);
            assertEquals(10, t.nativeGetMinAutoFontSize(h));
            assertEquals(20, t.nativeGetMaxAutoFontSize(h));
            assertEquals(4, t.nativeGetAutoFontSizeStep(h));
        });
    }

    @Test
    public void eachBubbleHasItsOwnSize() throws Exception {
        withText((t, h) -> {
            t.nativeSetBubbleSize(h, /*width=*/1, /*height=*/2);
            t.nativeSetLeftBubbleSize(h, /*width=*/3, /*height=*/4);
            t.nativeSetRightBubbleSize(h, /*width=*/5, /*height=*/6);
            assertEquals(1, t.nativeGetBubbleWidth(h));
            assertEquals(2, t.nativeGetBubbleHeight(h));
            assertEquals(3, t.nativeGetSelectionLeftBubbleWidth(h));
            assertEquals(4, t.nativeGetSelectionLeftBubbleHeight(h));
            assertEquals(5, t.nativeGetSelectionRightBubbleWidth(h));
            assertEquals(6, t.nativeGetSelectionRightBubbleHeight(h));
        });
    }

    @Test
    public void selectionMayEndBeforeItsStart() throws Exception {
        withText((t, h) -> {
            t.setText("abc");
            t.setSelection(3, 1);
            assertEquals(3, t.getSelectionStart());
            assertEquals(1, t.getSelectionEnd());
        });
    }

    @Test
    public void minAndMaxLinesReadBack() throws Exception {
        withText((t, h) -> {
            t.setMinLines(2);
            t.setMaxLines(4);
            assertEquals(2, t.nativeGetMinTextLines(h));
            assertEquals(4, t.nativeGetMaxLines(h));
        });
    }

    /** Returns a list with the colour 1 for a disabled text, and otherwise 2. */
    private static StateColor oneIfDisabled() {
        return new StateColor(new int[][] {{DISABLED}, {}}, new int[] {1, 2});
    }

    @Test
    public void textCopiesItsStateColors() throws Exception {
        withText((t, h) -> {
            StateColor colors = oneIfDisabled();
            t.nativeSetTextStateColor(h, colors.getHandle());
            colors.setDefaultColor(9);  // too late: the text has a copy
            t.setEnabled(false);
            assertEquals(1, t.nativeGetTextColor(h));
            assertNotEquals(colors.getHandle(), t.nativeGetTextStateColor(h));
            Reference.reachabilityFence(colors);
        });
    }

    @Test
    public void hintHasStateColorsOfItsOwn() throws Exception {
        withText((t, h) -> {
            StateColor colors = oneIfDisabled();
            t.setEnabled(false);
            t.nativeSetTextStateColor(h, colors.getHandle());
            assertEquals(0xFF888888, t.nativeGetHintTextColor(h));  // the default colour of a hint
            t.nativeSetHintStateColor(h, t.nativeGetTextStateColor(h));  // copies those of the text
            assertEquals(1, t.nativeGetHintTextColor(h));
            Reference.reachabilityFence(colors);
        });
    }

    @Test
    public void linkColorOfPlainTextIsIgnored() throws Exception {
        withText((t, h) -> {
            StateColor colors = oneIfDisabled();
            t.nativeSetHintStateColor(h, colors.getHandle());
            t.nativeSetHyperLinkStateColor(h, t.nativeGetHintStateColor(h));  // copies those of the hint
            t.nativeSetHyperLinkColor(h, 5);
            t.nativeSetTextStateColor(h, t.nativeGetHyperLinkStateColor(h));
            assertEquals(2, t.nativeGetTextColor(h));
            Reference.reachabilityFence(colors);
        });
    }

    @Test
    public void textKeepsItsSizeInAGivenPaint() throws Exception {
        onUiThread(() -> {
            Paint paint = new Paint();
            Text text = new Text(paint);
            text.setTextSize(33);
            assertEquals(33, paint.getTextSize());
            assertEquals(0, text.nativeGetTextStateColor(text.getHandle()));  // no list of colours has been set
        });
    }

    @Test
    public void negativePresetFontSizesAreSkipped() throws Exception {
        withText((t, h) -> {
            assertArrayEquals(new int[] {}, t.nativeGetAutoFontSizeRule(h));
            t.nativeSetAutoFontSizePreSet(h, new int[] {18, -1, 12});
            t.nativeSetAutoFontSizePreSet(h, null);  // changes nothing
            // The sizes are sorted.
            assertArrayEquals(new int[] {12, 18}, t.nativeGetAutoFontSizeRule(h));
            assertEquals(2, t.nativeGetAutoFontSizeRuleSize(h));
        });
    }

    /** Returns the paddings with the space for the elements, in the order left, top, right and bottom. */
    private static int[] combinedPaddings(Text t, long h) {
        return new int[] {t.nativeGetCombinedPaddingLeft(h), t.nativeGetCombinedPaddingTop(h),
            t.nativeGetCombinedPaddingRight(h), t.nativeGetCombinedPaddingBottom(h)};
    }

    @Test
    public void aroundElementsNeedFourHandles() throws Exception {
        withText((t, h) -> {
            // The elements have sizes from 1 to 4, so that the paddings show their sides.
            Element[] elements = new Element[4];
            long[] handles = new long[4];
            for (int i = 0; i < 4; ++i) {
                elements[i] = new ShapeElement(0);
                handles[i] = elements[i].getHandle();
                elements[i].setBounds(0, 0, i + 1, i + 1);
            }
            t.setRightToLeft(true);
            t.nativeSetAroundElements(h, handles);
            t.nativeSetAroundElements(h, new long[3]);  // too few handles: changes nothing
            t.nativeSetAroundElementsRelative(h, null);  // changes nothing
            assertArrayEquals(new int[] {1, 2, 3, 4}, combinedPaddings(t, h));

            // The first of the relative elements is at the start, which is on the right in this text.
            t.nativeSetAroundElementsRelative(h, handles);
            assertArrayEquals(new int[] {3, 2, 1, 4}, combinedPaddings(t, h));
            Reference.reachabilityFence(elements);
        });
    }

    /** Shows two lines of 60 pixels, with a padding of 10 pixels on the left and 20 above. */
    private static void showTwoLines(Text t, long h) {
        t.setText("one\ntwo");
        t.setMultipleLine(true);
        t.setTextAlignment(Text.ALIGN_LEFT | Text.ALIGN_TOP);
        t.setPadding(10, 20, 0, 0);
        t.nativeSetLineHeight(h, 60);
        t.nativeEstimateSize(h, EXACTLY | 300, EXACTLY | 200);
        t.nativeArrange(h, 0, 0, 300, 200);
        assertEquals(2, t.nativeGetLineCount(h));
        assertEquals(60, t.nativeGetLineHeight(h));
    }

    @Test
    public void boundingRectHasTheEdgesOfALine() throws Exception {
        withText((t, h) -> {
            t.setText("one");
            t.nativeEstimateSize(h, 0, 0);  // without a limit
            int widthOfOne = t.nativeGetEstimatedWidth(h);

            showTwoLines(t, h);
            // Left, top, right and bottom.
            int[] first = new int[4];
            int[] second = new int[4];
            t.nativeGetBoundingRect(h, 0, first);
            t.nativeGetBoundingRect(h, 1, second);

            // The first line begins beside the padding, and ends where the second begins.
            assertEquals(List.of(10, 20, second[1]), List.of(first[0], first[1], first[3]));
            assertEquals(10 + widthOfOne, first[2], /*delta=*/1);
            assertTrue(second[3] > t.nativeGetLineBaseLine(h, 1));
            assertTrue(second[1] < t.nativeGetLineBaseLine(h, 1));
        });
    }

    @Test
    public void boundingRectReplacesFourValuesOrNone() throws Exception {
        withText((t, h) -> {
            showTwoLines(t, h);
            int[] longer = {1, 1, 1, 1, 1};
            t.nativeGetBoundingRect(h, 0, longer);
            assertEquals("the padding", 10, longer[0]);
            assertEquals("the fifth value", 1, longer[4]);

            int[] tooShort = {1, 2, 3};
            t.nativeGetBoundingRect(h, 0, tooShort);
            assertArrayEquals("unchanged", new int[] {1, 2, 3}, tooShort);
            t.nativeGetBoundingRect(h, 0, null);  // does nothing
        });
    }

    @Test
    public void multipleLinesEndThePasswordConversion() throws Exception {
        withText((t, h) -> {
            t.setTextInputType(Text.INPUT_PASSWORD);
            assertEquals(Text.INPUT_PASSWORD, t.nativeGetTextInputType(h));
            assertEquals(2, t.nativeGetTextConversion(h));  // shown as a password
            t.setMultipleLine(true);
            assertEquals(0, t.nativeGetTextConversion(h));  // shown as it is
        });
    }

    @Test
    public void editableTextIsNullUnlessEditable() throws Exception {
        withText((t, h) -> {
            t.setText("a");
            assertNull(t.nativeGetEditableText(h));
            t.nativeSetEditable(h, /*editable=*/true, /*helper=*/0);
            assertEquals("a", t.nativeGetEditableText(h));
            t.setText(null);
            assertEquals("", t.nativeGetEditableText(h));
        });
    }

    @Test
    public void textThatAStyleMakesSelectableCanBeCopied() throws Exception {
        List<String> copied = new ArrayList<>();
        Text.setClipboard(new Text.Clipboard() {
            @Override
            public void write(String text) {
                copied.add(text);
            }

            @Override
            public String read() {
                return "";
            }
        });
        withText((t, h) -> {
            t.setText("abc");
            t.applyStyle(new Style("").set("text_selectable", true));
            t.nativeSetSelection(h, 0, 2);
            t.nativeOnTextMenuItemClick(h, MENU_COPY);
        });
        Text.setClipboard(null);
        assertEquals(List.of("ab"), copied);
    }

    @Test
    public void textObserverIsCalledOncePerRegistration() throws Exception {
        withText((t, h) -> {
            List<String> events = new ArrayList<>();
            t.mTextObserversHandler = (text, start, before, count) ->
                    events.add(text + " " + start + " " + before + " " + count);
            t.setText("abc");
            t.nativeSetTextObserversHandler(h, t.mTextObserversHandler);
            t.nativeSetTextObserversHandler(h, t.mTextObserversHandler);
            t.setText("😀");

            // The new text, the start of the change, the length of the old text, and that of the new one: an emoji
            // has two characters.
            assertEquals(List.of("😀 0 3 2", "😀 0 3 2"), events);
        });
    }

    @Test
    public void removedTextObserversStillGetPresentChange() throws Exception {
        withText((t, h) -> {
            List<String> events = new ArrayList<>();
            t.mTextObserversHandler = (text, start, before, count) -> {
                t.nativeSetTextObserversHandler(h, null);  // removes both registrations
                events.add(text);
            };
            t.nativeSetTextObserversHandler(h, t.mTextObserversHandler);
            t.nativeSetTextObserversHandler(h, t.mTextObserversHandler);
            t.setText("last");
            t.setText("unheard");

            assertEquals(List.of("last", "last"), events);
        });
    }

    @Test
    public void textKeepsItsFiltersAndObserversAlive() throws Exception {
        Text[] texts = new Text[1];
        List<String> events = new ArrayList<>();
        onUiThread(() -> {
            Text text = texts[0] = new Text();
            text.setEditable(true);
            text.addInputFilter(new CharInputFilter("[a-zA-Z]"));
            text.addInputFilter(new UpperCaseFilter(null));
            text.addInputFilter(new LengthFilter(3));
            text.addTextObserver((newText, start, before, count) -> events.add("first " + newText));
            text.addTextObserver((newText, start, before, count) -> events.add("second " + newText));
        });

        collectGarbage();

        onUiThread(() -> {
            Text text = texts[0];
            text.setText("a1b");  // the filters make "AB" of it
            text.insert("cd");  // at the cursor, which is at the start; only one letter has space
            assertEquals("CAB", text.getText());
            assertEquals(List.of("first AB", "second AB", "first CAB", "second CAB"), events);
        });
    }

    @Test
    public void textKeepsItsRichTextAndElementsAlive() throws Exception {
        Text[] texts = new Text[1];
        long[] bubbles = new long[3];
        onUiThread(() -> {
            Text text = texts[0] = new Text();
            text.setText("plain");
            text.setRichText(new RichText("rich"));
            text.setAroundElementsRelative(/*start=*/new ShapeElement(0), null, null, null);
            Element[] elements = Stream.generate(() -> new ShapeElement(0)).limit(3)
                    .toArray(Element[]::new);
            text.setCursorBubbleElement(elements[0]);
            text.setSelectionBubbleElements(elements[1], elements[2]);
            Arrays.setAll(bubbles, i -> elements[i].getHandle());
        });

        collectGarbage();

        onUiThread(() -> {
            Text text = texts[0];
            long handle = text.getHandle();
            assertEquals("rich", text.getText());
            assertEquals(100, text.nativeGetCombinedPaddingStart(handle));  // for an element without bounds
            assertArrayEquals(bubbles, new long[] {text.nativeGetTextBubbleElement(handle),
                text.nativeGetLeftBubbleElement(handle), text.nativeGetRightBubbleElement(handle)});
        });
    }

    @Test
    public void fontVariationsListenerCanReplaceItself() throws Exception {
        withText((t, h) -> {
            List<String> events = new ArrayList<>();
            t.mFontVariationsChangeListener = variations -> {
                t.nativeSetFontVariationsChangeCallback(h, t.mFontVariationsChangeListener);
                events.add(variations);
            };
            t.nativeSetFontVariationsChangeCallback(h, t.mFontVariationsChangeListener);
            t.nativeCheckFontVariationsChanged(h);  // there are no variations yet
            assertEquals(List.of(), events);

            Events.setFontVariations(h, "'wght' 700");  // calls the listener, which sets itself again
            t.nativeSetFontVariationsChangeCallback(h, null);  // changes nothing
            t.nativeCheckFontVariationsChanged(h);  // calls the listener a second time
            assertEquals(List.of("'wght' 700", "'wght' 700"), events);
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        withText((t, h) -> ZeroHandles.of(Text.class)
                .on(t)
                .except("nativeGetTextHandle")
                .expectResult("", "nativeGetErrorDialogText")
                .assertAllAreSilent());
    }
}
