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
import kivo.qor.testkit.Events;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.text.CharInputFilter;
import kivo.qor.text.LengthFilter;
import kivo.qor.text.RichText;
import kivo.qor.text.UpperCaseFilter;
import org.junit.Test;

public class TextTest {
    private static final int EXACTLY = 0x40000000;
    private static final int DISABLED = 0x20;

    private interface Steps {
        void run(Text text, long handle) throws Exception;
    }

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

    /** Calls each setter of one value whose getter has the same name, or is in `getters`. */
    @Test
    public void everyPropertyReadsBack() throws Exception {
        Map<String, String> getters = Map.of("HyphenationStrategy", "GetHyphenationType");
        // These properties need special values. The others get one that fits their type.
        Map<String, Object> values = Map.of("TextAlignment", Text.ALIGN_CENTER, "Ellipsize", 3,
                "TextConversion", 2, "JustifyStrategy", 1, "HyphenationStrategy", 2,
                "LineBreakStrategy", 2, "TextDirectionStrategy", 3, "FontFamilyType", 2,
                "AutoScrollDuration", 5_000_000_000L, "FontFeatures", "\"smcp\" 1");
        onUiThread(() -> {
            List<String> tried = new ArrayList<>();
            for (Method setter : Text.class.getDeclaredMethods()) {
                String name = setter.getName().replaceFirst("^nativeSet", "");
                Method getter =
                        find("nativeGet" + name, "nativeIs" + name, "native" + getters.get(name));
                // Colour lists and the line height have tests of their own. Only an editable text has a cursor.
                if (getter == null || setter.getParameterCount() != 2
                        || name.matches(".*StateColor|LineHeight|CursorVisible")) {
                    continue;
                }
                Text text = new Text();
                Object before = getter.invoke(text, text.getHandle());
                Object value = values.getOrDefault(name,
                        before instanceof Boolean flag ? (Object) !flag
                                : before instanceof String ? "aé😀"
                                : before instanceof Float ? (Object) 1.5f
                                : name.endsWith("Color") ? 0x80FF0001 : 77);
                assertNotEquals(name, value, before);
                setter.invoke(text, text.getHandle(), value);
                assertEquals(name, value, getter.invoke(text, text.getHandle()));
                tried.add(name);
            }
            assertTrue(tried.containsAll(values.keySet()));
        });
    }

    @Test
    public void settersOfSeveralValuesKeepTheirOrder() throws Exception {
        withText((t, h) -> {
            t.nativeSetLineSpacing(h, 4, 1.5f);
            t.nativeSetTextShadow(h, 1, 2, 3, 0x80010203);
            assertEquals(4, t.nativeGetLineSpacingExtra(h), 0);
            assertEquals(1.5f, t.nativeGetLineSpacingMultiplier(h), 0);
            assertEquals(1, t.nativeGetTextShadowOffsetX(h), 0);
            assertEquals(2, t.nativeGetTextShadowOffsetY(h), 0);
            assertEquals(3, t.nativeGetTextShadowRadius(h), 0);
            assertEquals(0x80010203, t.nativeGetTextShadowColor(h));

            t.nativeSetAutoFontSize(h, true, false);
            t.nativeSetAutoFontSizeConfiguration(h, 10, 20, 4);
            t.nativeSetBubbleSize(h, 1, 2);
            t.nativeSetLeftBubbleSize(h, 3, 4);
            t.nativeSetRightBubbleSize(h, 5, 6);
            assertEquals(10, t.nativeGetMinAutoFontSize(h));
            assertEquals(20, t.nativeGetMaxAutoFontSize(h));
            assertEquals(4, t.nativeGetAutoFontSizeStep(h));
            assertEquals(1, t.nativeGetBubbleWidth(h));
            assertEquals(2, t.nativeGetBubbleHeight(h));
            assertEquals(3, t.nativeGetSelectionLeftBubbleWidth(h));
            assertEquals(4, t.nativeGetSelectionLeftBubbleHeight(h));
            assertEquals(5, t.nativeGetSelectionRightBubbleWidth(h));
            assertEquals(6, t.nativeGetSelectionRightBubbleHeight(h));

            t.setMinLines(2);
            t.setMaxLines(4);
            t.setText("abc");
            t.setSelection(3, 1);
            assertEquals(2, t.nativeGetMinTextLines(h));
            assertEquals(4, t.nativeGetMaxLines(h));
            assertEquals(3, t.getSelectionStart());
            assertEquals(1, t.getSelectionEnd());
        });
    }

    @Test
    public void stateColorsAreCopied() throws Exception {
        withText((t, h) -> {
            StateColor colors = new StateColor(new int[][] {{DISABLED}, {}}, new int[] {1, 2});
            t.nativeSetTextStateColor(h, colors.getHandle());
            StateColor.nativeSetDefaultColor(colors.getHandle(), 9);  // too late: the text has a copy
            t.setEnabled(false);
            assertEquals(1, t.nativeGetTextColor(h));
            assertEquals(0xFF888888, t.nativeGetHintTextColor(h));  // the default
            assertNotEquals(colors.getHandle(), t.nativeGetTextStateColor(h));

            // The hint and the links get copies of the text's colours.
            t.nativeSetHintStateColor(h, t.nativeGetTextStateColor(h));
            t.nativeSetHyperLinkStateColor(h, t.nativeGetHintStateColor(h));
            t.nativeSetHyperLinkColor(h, 5);  // ignored, because the text is plain
            assertEquals(1, t.nativeGetHintTextColor(h));
            assertEquals(2, StateColor.nativeGetColorOfState(
                    t.nativeGetHyperLinkStateColor(h), new int[] {}, 0));
            Reference.reachabilityFence(colors);
        });
    }

    @Test
    public void textKeepsItsSizeInAGivenPaint() throws Exception {
        onUiThread(() -> {
            Paint paint = new Paint();
            Text text = new Text(paint);
            text.setTextSize(33);
            assertEquals(33, Paint.nativeGetTextSize(paint.getHandle()));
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
                Element.nativeSetBounds(handles[i], new int[] {0, 0, i + 1, i + 1});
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

    @Test
    public void boundingRectHasTheEdgesOfALine() throws Exception {
        withText((t, h) -> {
            t.setText("one");
            t.nativeEstimateSize(h, 0, 0);
            int textWidth = t.nativeGetEstimatedWidth(h);
            t.setText("one\ntwo");
            t.setMultipleLine(true);
            t.setTextAlignment(Text.ALIGN_LEFT | Text.ALIGN_TOP);
            t.setPadding(10, 20, 0, 0);
            t.nativeSetLineHeight(h, 60);
            t.nativeEstimateSize(h, EXACTLY | 300, EXACTLY | 200);
            t.nativeArrange(h, 0, 0, 300, 200);
            assertEquals(2, t.nativeGetLineCount(h));
            assertEquals(60, t.nativeGetLineHeight(h));

            int[] first = {1, 1, 1, 1, 1};
            int[] second = new int[4];
            int[] tooShort = {1, 2, 3};
            t.nativeGetBoundingRect(h, 0, first);
            t.nativeGetBoundingRect(h, 1, second);
            t.nativeGetBoundingRect(h, 0, tooShort);
            t.nativeGetBoundingRect(h, 0, null);
            // The left and the top are those of the padding. The first line ends where the second begins.
            assertEquals(List.of(10, 20, second[1]), List.of(first[0], first[1], first[3]));
            assertEquals("only four values are replaced", 1, first[4]);
            assertEquals(10 + textWidth, first[2], 1);
            assertTrue(second[3] > t.nativeGetLineBaseLine(h, 1));
            assertTrue(second[1] < t.nativeGetLineBaseLine(h, 1));
            assertArrayEquals(new int[] {1, 2, 3}, tooShort);
        });
    }

    @Test
    public void multipleLinesEndThePasswordConversion() throws Exception {
        withText((t, h) -> {
            t.setTextInputType(Text.INPUT_PASSWORD);
            assertEquals(Text.INPUT_PASSWORD, t.nativeGetTextInputType(h));
            assertEquals(2, t.nativeGetTextConversion(h));  // shown as a password
            t.setMultipleLine(true);
            assertEquals(0, t.nativeGetTextConversion(h));
        });
    }

    @Test
    public void editableTextIsNullUnlessEditable() throws Exception {
        withText((t, h) -> {
            t.setText("a");
            assertNull(t.nativeGetEditableText(h));
            t.nativeSetEditable(h, true, 0);
            assertEquals("a", t.nativeGetEditableText(h));
            t.setText(null);
            assertEquals("", t.nativeGetEditableText(h));
        });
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
            // The text, the start of the change, and how many characters were replaced and inserted. The emoji is two.
            assertEquals(List.of("😀 0 3 2", "😀 0 3 2"), events);

            // The change under way still reaches both.
            events.clear();
            t.mTextObserversHandler = (text, start, before, count) -> {
                t.nativeSetTextObserversHandler(h, null);
                events.add(text);
            };
            t.setText("last");
            t.setText("unheard");
            assertEquals(List.of("last", "last"), events);
        });
    }

    @Test
    public void textKeepsItsFiltersObserversAndElementsAlive() throws Exception {
        Text[] texts = new Text[2];
        long[] bubbles = new long[3];
        List<String> events = new ArrayList<>();
        onUiThread(() -> {
            Text plain = texts[0] = new Text();
            plain.setEditable(true);
            plain.addInputFilter(new CharInputFilter("[a-zA-Z]"));
            plain.addInputFilter(new UpperCaseFilter(null));
            plain.addInputFilter(new LengthFilter(3));
            plain.addTextObserver((text, start, before, count) -> events.add("first " + text));
            plain.addTextObserver((text, start, before, count) -> events.add("second " + text));

            Text rich = texts[1] = new Text();
            rich.setText("plain");
            rich.setRichText(new RichText("rich"));
            Element[] elements = Stream.generate(() -> new ShapeElement(0)).limit(4)
                    .toArray(Element[]::new);
            rich.setAroundElementsRelative(elements[3], null, null, null);
            rich.setCursorBubbleElement(elements[0]);
            rich.setSelectionBubbleElements(elements[1], elements[2]);
            Arrays.setAll(bubbles, i -> elements[i].getHandle());
        });
        collectGarbage();
        onUiThread(() -> {
            texts[0].setText("a1b");
            texts[0].insert("cd");
            assertEquals("CAB", texts[0].getText());  // three letters in upper case
            assertEquals(List.of("first AB", "second AB", "first CAB", "second CAB"), events);

            Text rich = texts[1];
            long handle = rich.getHandle();
            assertEquals("rich", rich.getText());
            assertEquals(100, rich.nativeGetCombinedPaddingStart(handle));  // for an element without bounds
            assertArrayEquals(bubbles, new long[] {rich.nativeGetTextBubbleElement(handle),
                rich.nativeGetLeftBubbleElement(handle), rich.nativeGetRightBubbleElement(handle)});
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
                .assertTheRestIsSilent());
    }
}
