package kivo.qor.components;

import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.concurrent.CopyOnWriteArrayList;
import java.util.function.ToLongFunction;
import java.util.stream.Stream;
import kivo.qor.colors.StateColor;
import kivo.qor.components.element.Element;
import kivo.qor.render.Paint;
import kivo.qor.styles.Style;
import kivo.qor.text.Font;
import kivo.qor.text.InputFilter;
import kivo.qor.text.LengthFilter;
import kivo.qor.text.RichText;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * Shows text. By default it is black, 24 pixels high, on one line, and stands in the middle of the height and
 * where its own language begins a line: English on the left, Arabic on the right, whatever the layout
 * direction is. `setTextAlignment` with ALIGN_START follows the layout direction instead. Positions in the
 * text count UTF-16 units, as `String` does.
 */
public class Text extends Component {
    // The bit 0x100 makes an alignment follow the layout direction.
    /** For `setTextAlignment`: on the left. */
    public static final int ALIGN_LEFT = 0x4;
    /** For `setTextAlignment`: in the middle of the width. */
    public static final int ALIGN_HORIZONTAL_CENTER = 0x8;
    /** For `setTextAlignment`: on the right. */
    public static final int ALIGN_RIGHT = 0x10;
    /** For `setTextAlignment`: at the top. */
    public static final int ALIGN_TOP = 0x20;
    /** For `setTextAlignment`: in the middle of the height. */
    public static final int ALIGN_VERTICAL_CENTER = 0x40;
    /** For `setTextAlignment`: at the bottom. */
    public static final int ALIGN_BOTTOM = 0x80;
    /** For `setTextAlignment`: on the left, or on the right if the layout direction is right to left. */
    public static final int ALIGN_START = 0x100 | ALIGN_LEFT;
    /** For `setTextAlignment`: on the right, or on the left if the layout direction is right to left. */
    public static final int ALIGN_END = 0x100 | ALIGN_RIGHT;
    /** For `setTextAlignment`: in the middle of width and height. */
    public static final int ALIGN_CENTER = ALIGN_HORIZONTAL_CENTER | ALIGN_VERTICAL_CENTER;

    /** For `setEllipsize`: a text that is too long is cut off, as by default. */
    public static final int ELLIPSIS_NONE = 0;
    /** For `setEllipsize`: an ellipsis replaces the start of a text that is too long. */
    public static final int ELLIPSIS_AT_START = 1;
    /** For `setEllipsize`: an ellipsis replaces the middle of a text that is too long. */
    public static final int ELLIPSIS_IN_MIDDLE = 2;
    /** For `setEllipsize`: an ellipsis replaces the end of a text that is too long. */
    public static final int ELLIPSIS_AT_END = 3;
    /**
     * For `setEllipsize`: a text that is too long moves through the component instead of being cut.
     * `startAutoScroll` starts it.
     */
    public static final int MARQUEE = 4;
    /** For `startAutoScroll`: without end. */
    public static final int FOREVER = -1;

    /** For `setTextInputType`: any text, as by default. */
    public static final int INPUT_TEXT = 2;
    /**
     * For `setTextInputType`: digits. It only tells the input method which keyboard to show: the user can
     * still type letters.
     */
    public static final int INPUT_NUMBER = 3;
    /** For `setTextInputType`: a password, which is shown as dots and cannot be copied. */
    public static final int INPUT_PASSWORD = 7;

    /** The bit that the engine adds to INPUT_TEXT in a text of several lines. */
    private static final int INPUT_FLAG_MULTIPLE_LINE = 0x200;

    // Conversions of `nativeSetTextConversion`.
    private static final int NO_CONVERSION = 0;
    private static final int UPPER_CASE = 1;

    // Items of `nativeOnTextMenuItemClick`.
    private static final int SELECT_ALL = 0;
    private static final int CUT = 3;
    private static final int COPY = 4;
    private static final int PASTE = 5;

    private static volatile Clipboard clipboard;  // see `setClipboard`

    // The engine reads each of these from its field at every call.
    TextObserversHandler mTextObserversHandler;  // calls all of `textObservers`
    EditingFunctionListener mOnEditingFunctionListener;
    FontVariationsChangeListener mFontVariationsChangeListener;

    /** Set once `setEditingFunctionListener` was called, also with null. */
    private boolean editingFunctionsSet;

    // Kept alive here: the engine holds only their addresses.
    private Paint paint;
    private Element[] aroundElements;
    private Element cursor;
    private Element cursorBubble;
    private Element leftSelectionBubble;
    private Element rightSelectionBubble;
    private RichText richText;
    private final List<InputFilter> inputFilters = new ArrayList<>();

    private final List<TextObserversHandler> textObservers = new CopyOnWriteArrayList<>();

    /** Connects the text with an input method. Null until the text is first editable. */
    TextFieldHelper mHelper;

    /** Creates an empty text. */
    public Text() {
        this(self -> nativeGetTextHandle(/*paint=*/0, /*helper=*/0));
    }

    /**
     * Creates an empty text that uses this paint instead of one of its own, and has no default
     * colours. The text also changes the paint, so give each text another one.
     */
    public Text(Paint paint) {
        this(self -> nativeGetTextHandle(handleOf(paint), /*helper=*/0));
        this.paint = paint;
    }

    /** For a subclass: `create` calls the native that creates the engine's object, and returns its handle. */
    Text(ToLongFunction<NativeObject> create) {
        super(create);
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        applyAroundElements(style);
        if (style.has("text_selectable")) {
            useClipboard();  // the engine sets the property itself
        }
        style.takeElement("element_cursor_bubble", this::setCursorBubbleElement);
        style.takeElement("element_selection_left_bubble",
                left -> setSelectionBubbleElements(left, rightSelectionBubble));
        style.takeElement("element_selection_right_bubble",
                right -> setSelectionBubbleElements(leftSelectionBubble, right));
        style.takeString("text_font",
                name -> setFont(new Font(name, Font.REGULAR, /*italic=*/false)));
    }

    /**
     * Shows the elements that the style has for the sides. If it has one for any side, all four are
     * replaced. If it has one for the start or the end, its left and right elements are ignored.
     */
    private void applyAroundElements(Style style) {
        Map<String, Element> bySide = new HashMap<>();
        for (String side : List.of("left", "top", "right", "bottom", "start", "end")) {
            style.takeElement("element_" + side, element -> bySide.put(side, element));
        }
        if (bySide.get("start") != null || bySide.get("end") != null) {
            setAroundElementsRelative(
                    bySide.get("start"), bySide.get("top"), bySide.get("end"), bySide.get("bottom"));
        } else if (!bySide.isEmpty()) {
            setAroundElements(bySide.get("left"), bySide.get("top"), bySide.get("right"), bySide.get("bottom"));
        }
    }

    /**
     * Replaces the text, plain or rich, moves the cursor to the start, and calls the text observers. If the
     * text is the same plain text already, nothing happens.
     */
    public void setText(String text) {
        richText = null;  // before the native, in which an observer may set a new rich text
        nativeSetText(handle, text);
    }

    /**
     * Shows a text with several styles. The component uses this object, not a copy: when the user edits,
     * `text` changes. The cursor moves to the start. Links in an editable text do not react to taps. Null is
     * ignored.
     */
    public void setRichText(RichText text) {
        if (text != null) {
            richText = text;
            nativeSetRichText(handle, text.getHandle());
        }
    }

    /** {@return the text, plain or rich, without the hint; empty by default} */
    public String getText() {
        return nativeGetText(handle);
    }

    /** Adds characters at the end, also if the user cannot edit the text. */
    public void append(String text) {
        nativeAppend(handle, text);
    }

    /**
     * Sets whether the text is shown in capitals. `getText` still returns what was set. `setMultipleLine` ends it, so
     * call this one later. Do not use it for a password, which it would show in clear.
     */
    public void setAllUpperCase(boolean upperCase) {
        if (upperCase != isAllUpperCase()) {  // or false would show a password in clear
            nativeSetTextConversion(handle, upperCase ? UPPER_CASE : NO_CONVERSION);
        }
    }

    /** {@return whether the text is shown in capitals} */
    public boolean isAllUpperCase() {
        return nativeIsAllUpperCase(handle);
    }

    /** Sets a text that appears in this colour while the component is empty. It is not part of `getText`. */
    public void setHint(String hint, int color) {
        nativeSetHint(handle, hint);
        nativeSetHintTextColor(handle, color);
    }

    /** Sets a hint with colours for different states of the component. The text copies the colours. */
    public void setHint(String hint, StateColor colors) {
        nativeSetHint(handle, hint);
        nativeSetHintStateColor(handle, colors.getHandle());
        keepAlive(colors);
    }

    /** {@return the text that appears while the component is empty} */
    public String getHint() {
        return nativeGetHint(handle);
    }

    /** {@return the colour that the hint has in the present state of the component} */
    public int getHintColor() {
        return nativeGetHintTextColor(handle);
    }

    /** Sets the height of the letters in pixels. By default it is 24. */
    public void setTextSize(int size) {
        nativeSetTextSize(handle, size);
    }

    /** Returns the height of the letters in pixels. With automatic sizing, it is the size that was found. */
    public int getTextSize() {
        return nativeGetTextSize(handle);
    }

    /** Sets the font. The text keeps a copy. Null brings the default font back. */
    public void setFont(Font font) {
        nativeSetFont(handle, handleOf(font));
        keepAlive(font);
    }

    /** Sets features of the font, such as `liga=0, smcp`. */
    public void setFontFeatures(String features) {
        nativeSetFontFeatures(handle, features);
    }

    /** {@return what `setFontFeatures` sets} */
    public String getFontFeatures() {
        return nativeGetFontFeatures(handle);
    }

    /** Sets additional space between letters, as a part of the text size. By default it is 0. */
    public void setLetterSpacing(float ems) {
        nativeSetLetterSpacing(handle, ems);
    }

    /** {@return what `setLetterSpacing` sets} */
    public float getLetterSpacing() {
        return nativeGetLetterSpacing(handle);
    }

    /** Makes letters wider or narrower by this factor. */
    public void setTextScaleX(float factor) {
        nativeSetTextHorizontalScale(handle, factor);
    }

    /** {@return what `setTextScaleX` sets} */
    public float getTextScaleX() {
        return nativeGetTextHorizontalScale(handle);
    }

    /** Call it when you have changed the paint that the text was created with. */
    public void notifyPaintChanged() {
        nativeUpdatePaint(handle);
    }

    /**
     * Lets the text choose its own size: the largest, from 5 pixels on, with which it fits into the component.
     * `setTextSize` then has no lasting effect.
     */
    public void setAutoFontSize(boolean on) {
        nativeSetAutoFontSize(handle, on, /*userSizeFirst=*/false);
    }

    /** Like the other `setAutoFontSize`. With `userSizeFirst`, the size of `setTextSize` stays as long as it fits. */
    public void setAutoFontSize(boolean on, boolean userSizeFirst) {
        nativeSetAutoFontSize(handle, on, userSizeFirst);
    }

    /** {@return whether the text chooses its own size} */
    public boolean isAutoFontSize() {
        return nativeGetAutoFontSize(handle);
    }

    /** For `setAutoFontSize`: sets the sizes from which the text chooses, in pixels. */
    public void setAutoFontSizes(int... sizes) {
        nativeSetAutoFontSizePreSet(handle, sizes);
    }

    /** For `setAutoFontSize`: lets the text choose among `min`, `min + step` and so on, and `max` pixels. */
    public void setAutoFontSizeRange(int min, int max, int step) {
        nativeSetAutoFontSizeConfiguration(handle, min, max, step);
    }

    /** {@return the sizes from which the text chooses, the smallest first} */
    public int[] getAutoFontSizes() {
        return nativeGetAutoFontSizeRule(handle);
    }

    /**
     * For `setAutoFontSize`: sets whether a text with `setMultipleLine(true)` may have several lines, as by default, or
     * becomes so small that it fits on one.
     */
    public void setAutoFontSizeWrapped(boolean wrapped) {
        nativeSetAutoFontWrapFirst(handle, wrapped);
    }

    /**
     * Sets the colour of the text, by default black. A disabled text is gray until you set another colour, which
     * counts in all states. To show then that it is disabled, set a StateColor, call `setAlpha`, or use a StateElement
     * as background.
     */
    public void setTextColor(int color) {
        nativeSetTextColor(handle, color);
    }

    /**
     * Sets colours for different states of the component. The text copies them. Of the buttons that are on or off, only
     * a Checkbox keeps them, without their default colour: use `setTextColors` for the others.
     */
    public void setTextColor(StateColor colors) {
        nativeSetTextStateColor(handle, colors.getHandle());
        keepAlive(colors);
    }

    /** {@return the colour that the text has in the present state of the component} */
    public int getTextColor() {
        return nativeGetTextColor(handle);
    }

    /** Draws a shadow, moved by `dx` and `dy` pixels. A greater `radius`, in pixels, makes it softer. */
    public void setTextShadow(float dx, float dy, float radius, int color) {
        nativeSetTextShadow(handle, dx, dy, radius, color);
    }

    /** Sets the colour of the links in a rich text. Call it after `setRichText`. */
    public void setHyperLinkColor(int color) {
        nativeSetHyperLinkColor(handle, color);
    }

    /** Sets colours of links for different states of the component. The text copies them. */
    public void setHyperLinkColor(StateColor colors) {
        nativeSetHyperLinkStateColor(handle, colors.getHandle());
        keepAlive(colors);
    }

    /** Sets whether links react to taps. `setRichText` switches it on for a text with links. */
    public void setHyperLinkClickable(boolean clickable) {
        nativeSetHyperLinkClickable(handle, clickable);
    }

    /** {@return whether links react to taps} */
    public boolean isHyperLinkClickable() {
        return nativeIsHyperLinkClickable(handle);
    }

    /**
     * Sets where the text stands in the component: one horizontal and one vertical ALIGN constant of this
     * class, joined with `|`. Without a vertical one the text goes to the top. Without a horizontal one it
     * stands where its own language begins a line. ALIGN_START and ALIGN_END follow the layout direction,
     * ALIGN_LEFT does not.
     */
    public void setTextAlignment(int alignment) {
        nativeSetTextAlignment(handle, alignment);
    }

    /** {@return what `setTextAlignment` sets} */
    public int getTextAlignment() {
        return nativeGetTextAlignment(handle);
    }

    /**
     * Sets how the direction of the text is found: a constant of {@link kivo.qor.text.BidiAnalyzer}, by default
     * FIRST_STRONG_LTR.
     */
    public void setBidiStrategy(int strategy) {
        nativeSetTextDirectionStrategy(handle, strategy);
    }

    /** {@return what `setBidiStrategy` sets} */
    public int getBidiStrategy() {
        return nativeGetTextDirectionStrategy(handle);
    }

    /** {@return whether the text runs from right to left} */
    public boolean isTextRtl() {
        return nativeIsTextRtl(handle);
    }

    /**
     * Sets whether a long text continues on further lines. By default it stays on one. This call also shows a
     * password in clear: call `setTextInputType(INPUT_PASSWORD)` after it.
     */
    public void setMultipleLine(boolean multiple) {
        nativeSetMultipleLine(handle, multiple);
    }

    /** {@return whether a long text continues on further lines} */
    public boolean isMultipleLine() {
        return nativeIsMultipleLine(handle);
    }

    /**
     * Sets how many lines are shown at most, 1 or more. It needs `setMultipleLine(true)`. With
     * `setEllipsize(ELLIPSIS_AT_END)` the last line ends in an ellipsis.
     */
    public void setMaxLines(int lines) {
        nativeSetMaxLines(handle, lines);
    }

    /** {@return the limit of `setMaxLines`, by default Integer.MAX_VALUE; -1 if `setMaxTextHeight` has replaced it} */
    public int getMaxLines() {
        return nativeGetMaxLines(handle);
    }

    /** Makes the component at least as high as this many lines. By default 0. */
    public void setMinLines(int lines) {
        nativeSetMinTextLines(handle, lines);
    }

    /** {@return the limit of `setMinLines`; -1 if `setMinTextHeight` has replaced it} */
    public int getMinLines() {
        return nativeGetMinTextLines(handle);
    }

    /** Makes the component as high as this many lines, whatever the text is. */
    public void setLines(int lines) {
        nativeSetLines(handle, lines);
    }

    /**
     * Sets the largest height for MATCH_CONTENT, in pixels, without the paddings. It replaces `setMaxLines`. A longer
     * text shows its middle. To see its first lines, call `setTextAlignment` with ALIGN_TOP.
     */
    public void setMaxTextHeight(int height) {
        nativeSetMaxTextHeight(handle, height);
    }

    /** {@return the limit of `setMaxTextHeight`; -1 if there is none} */
    public int getMaxTextHeight() {
        return nativeGetMaxTextHeight(handle);
    }

    /** Sets the smallest height for MATCH_CONTENT, in pixels, without the paddings. It replaces `setMinLines`. */
    public void setMinTextHeight(int height) {
        nativeSetMinTextHeight(handle, height);
    }

    /** {@return the limit of `setMinTextHeight`; -1 if there is none} */
    public int getMinTextHeight() {
        return nativeGetMinTextHeight(handle);
    }

    /** Sets the largest width for MATCH_CONTENT, in pixels, without the paddings. */
    public void setMaxTextWidth(int width) {
        nativeSetMaxTextWidth(handle, width);
    }

    /** {@return what `setMaxTextWidth` sets} */
    public int getMaxTextWidth() {
        return nativeGetMaxTextWidth(handle);
    }

    /** Sets the smallest width for MATCH_CONTENT, in pixels, without the paddings. */
    public void setMinTextWidth(int width) {
        nativeSetMinTextWidth(handle, width);
    }

    /** {@return what `setMinTextWidth` sets} */
    public int getMinTextWidth() {
        return nativeGetMinTextWidth(handle);
    }

    /**
     * Sets the height of each line but the last: that of the font times `multiplier`, plus `extra` pixels. The
     * defaults are 1 and 0. Letters that the font lacks come from another one, whose lines may be much higher:
     * in a card of fixed height, try each language, and use a multiplier below 1 if its lines are too high.
     */
    public void setLineSpacing(float extra, float multiplier) {
        nativeSetLineSpacing(handle, extra, multiplier);
    }

    /** {@return the `extra` of `setLineSpacing`} */
    public float getLineSpacingExtra() {
        return nativeGetLineSpacingExtra(handle);
    }

    /** {@return the `multiplier` of `setLineSpacing`} */
    public float getLineSpacingMultiplier() {
        return nativeGetLineSpacingMultiplier(handle);
    }

    /**
     * Sets the line spacing so that lines in the text's own font have this height in pixels. Call it after `setFont`
     * and `setTextSize`. The last line and lines with letters of another font can have another height.
     */
    public void setLineHeight(int height) {
        nativeSetLineSpacing(handle, /*extra=*/0, /*multiplier=*/1);  // with another one, the native misses the height
        nativeSetLineHeight(handle, height);
    }

    /** Sets whether a line gets higher if letters come from another, higher font. On by default. */
    public void setFallbackFontMetrics(boolean enabled) {
        nativeSetFallbackFontMetricsEnabled(handle, enabled);
    }

    /** {@return what `setFallbackFontMetrics` sets} */
    public boolean isFallbackFontMetrics() {
        return nativeIsFallbackFontMetricsEnabled(handle);
    }

    /** Sets whether the font's free space above the first line and below the last one is kept, as by default. */
    public void setFontPaddingIncluded(boolean included) {
        nativeSetPaddingForText(handle, included);
    }

    /**
     * Sets the padding at the top so that the first baseline has about this distance from there. Does nothing if the
     * font needs more space. Use it with the height MATCH_CONTENT or with ALIGN_TOP.
     */
    public void setFirstBaselineToTop(int distance) {
        nativeSetFirstBaselineToTopHeight(handle, distance);
    }

    /**
     * Sets the padding at the bottom so that the last baseline has about this distance from there. Does nothing if the
     * font needs more space. Use it with the height MATCH_CONTENT or with ALIGN_BOTTOM.
     */
    public void setLastBaselineToBottom(int distance) {
        nativeSetLastBaselineToBottomHeight(handle, distance);
    }

    /**
     * Sets whether the spaces of a long text are widened, so that all lines but the last are equally long. By
     * default they are not.
     */
    public void setJustified(boolean justified) {
        nativeSetJustifyStrategy(handle, justified ? 1 : 0);
    }

    /** {@return whether the lines are made equally long} */
    public boolean isJustified() {
        return nativeGetJustifyStrategy(handle) != 0;
    }

    /**
     * Sets how lines and words are broken: a BREAK and a HYPHENATION constant of {@link kivo.qor.text.TextLayout}. The
     * default of both is 0.
     */
    public void setBreakStrategies(int lineBreak, int hyphenation) {
        nativeSetLineBreakStrategy(handle, lineBreak);
        nativeSetHyphenationStrategy(handle, hyphenation);
    }

    /**
     * Returns the number of lines; 0 until the first layout. Lines that `setMaxLines` hides count too, unless the text
     * ends with an ellipsis.
     */
    public int getLineCount() {
        return nativeGetLineCount(handle);
    }

    /** {@return the height of a line in the text's own font; 0 until the first layout} */
    public int getLineHeight() {
        return nativeGetLineHeight(handle);
    }

    /**
     * Returns where the baseline of a line is, in pixels from the top of the component, as if the text was not
     * scrolled.
     */
    public int getLineBaseline(int line) {
        return nativeGetLineBaseLine(handle, line);
    }

    /**
     * Returns the rectangle of a line in the component, as if the text was not scrolled. It is empty until the first
     * layout.
     */
    public Rect getLineBounds(int line) {
        int[] edges = new int[4];
        nativeGetBoundingRect(handle, line, edges);
        return new Rect(edges[0], edges[1], edges[2], edges[3]);
    }

    /** {@return the position in the text that is next to this point of the component; -1 until the first layout} */
    public int getOffsetAt(float x, float y) {
        return nativeGetOffsetByCoordinates(handle, x, y);
    }

    /**
     * Sets what happens to a text that is too long: one of the ELLIPSIS constants, or MARQUEE. An editable
     * text ignores it, as it scrolls.
     */
    public void setEllipsize(int mode) {
        nativeSetEllipsize(handle, mode);
    }

    /** {@return what `setEllipsize` sets} */
    public int getEllipsize() {
        return nativeGetEllipsize(handle);
    }

    /**
     * Starts the marquee: call `setEllipsize(MARQUEE)` first. It runs `count` times, or without end for
     * FOREVER, and only if the text is too long for its line. The text fades out over `fadeWidth` pixels at
     * both edges.
     */
    public void startAutoScroll(int count, int fadeWidth) {
        nativeSetAutoScrollCount(handle, count);
        nativeSetFadeEffectBoundaryWidth(handle, fadeWidth);
        nativeStartAutoScroll(handle);
    }

    /** Stops the marquee, and shows the text from its start. */
    public void stopAutoScroll() {
        nativeStopAutoScroll(handle);
    }

    /**
     * Sets how long the marquee moves each time, in milliseconds. With 0, the default, it has a fixed speed. Call it
     * before `startAutoScroll`.
     */
    public void setAutoScrollDuration(long milliseconds) {
        nativeSetAutoScrollDuration(handle, milliseconds);
    }

    /** {@return what `setAutoScrollDuration` sets} */
    public long getAutoScrollDuration() {
        return nativeGetAutoScrollDuration(handle);
    }

    /**
     * Sets whether the user can scroll a text that is too long: one line sideways, several lines up and down. By
     * default only an editable or a selectable text can be scrolled.
     */
    public void setScrollable(boolean scrollable) {
        nativeSetScrollable(handle, scrollable);
    }

    /** {@return whether the user can scroll a text that is too long} */
    public boolean isScrollable() {
        return nativeIsScrollable(handle);
    }

    /**
     * Scrolls until this position of the text is in view, if the user can scroll the text too: see `setScrollable`.
     * After a change of the text, call it when that is shown.
     */
    public void scrollToPosition(int position) {
        nativeMoveToPosition(handle, position);
    }

    /** Sets what the user is to type, one of the INPUT constants. */
    public void setTextInputType(int type) {
        nativeSetTextInputType(handle, type, /*unused=*/false);
    }

    /** {@return what the user is to type, one of the INPUT constants; 1 until it is set or the text is editable} */
    public int getTextInputType() {
        return nativeGetTextInputType(handle) & ~INPUT_FLAG_MULTIPLE_LINE;
    }

    /**
     * Shows icons beside, above and below the text. Each is as large as its bounds, see `Element.setBounds`.
     * Null leaves a side free. All four are replaced at each call.
     *
     * <p>The icons stand at the edges of the component, inside its padding, and the text is aligned in what is left.
     * To bring them together, use MATCH_CONTENT or call `setPadding`.
     */
    public void setAroundElements(Element left, Element top, Element right, Element bottom) {
        aroundElements = new Element[] {copyIfStatesAreShared(left), copyIfStatesAreShared(top),
            copyIfStatesAreShared(right), copyIfStatesAreShared(bottom)};
        nativeSetAroundElements(handle, handlesOf(aroundElements));
    }

    /** Like `setAroundElements`. Start and end follow the layout direction. */
    public void setAroundElementsRelative(Element start, Element top, Element end, Element bottom) {
        aroundElements = new Element[] {copyIfStatesAreShared(start), copyIfStatesAreShared(top),
            copyIfStatesAreShared(end), copyIfStatesAreShared(bottom)};
        nativeSetAroundElementsRelative(handle, handlesOf(aroundElements));
    }

    private static long[] handlesOf(Element... elements) {
        return Stream.of(elements).mapToLong(Text::handleOf).toArray();
    }

    /**
     * Sets the least space between the text and each icon, in pixels. By default it is 0. In a component that is
     * larger than its content, the space can be wider, see `setAroundElements`.
     */
    public void setAroundElementsPadding(int padding) {
        nativeSetAroundElementsPadding(handle, padding);
    }

    /** {@return what `setAroundElementsPadding` sets} */
    public int getAroundElementsPadding() {
        return nativeGetAroundElementsPadding(handle);
    }

    /** Adds a filter for all that is set or typed. It also filters the present text. */
    public void addInputFilter(InputFilter filter) {
        inputFilters.add(filter);
        if (filter instanceof LengthFilter) {
            nativeAddLengthInputFilter(handle, filter.getHandle());
        } else {  // also for an UpperCaseFilter, as `nativeAddUpperCaseInputFilter` does the same
            nativeAddCharInputFilter(handle, filter.getHandle());
        }
    }

    /** Removes all filters. The text stays as it is. */
    public void clearInputFilters() {
        nativeClearInputFilters(handle);
        inputFilters.clear();
    }

    /**
     * Sets whether the user can edit the text; a TextField is editable from the beginning. True also makes
     * the text selectable. Without `setCursorElement` there is no cursor.
     */
    public void setEditable(boolean editable) {
        useClipboard();
        boolean isFirstTime = editable && mHelper == null;
        if (isFirstTime) {
            mHelper = new TextFieldHelper(TextFieldHelper.nativeGetTextFieldHelperHandle(), this);
        }
        nativeSetEditable(handle, editable, handleOf(mHelper));
        if (isFirstTime && cursor != null) {  // the engine has ignored it
            nativeSetTextCursorElement(handle, cursor.getHandle());
        }
    }

    /** {@return whether the user can edit the text; false while it is disabled} */
    public boolean isEditable() {
        return nativeIsEditable(handle);
    }

    /** Asks for the keyboard of the system, as a tap on the text does. Does nothing unless the text is editable. */
    public void showKeyboard() {
        nativeRequestInputMethodShowKeyboard(handle);
    }

    /** Returns what connects the text with an input method. Null until the text is editable. */
    public TextFieldHelper getHelper() {
        return mHelper;
    }

    /**
     * Sets how the cursor looks, for example a ShapeElement with a colour. Without this call an editable text
     * shows no cursor. Null is ignored.
     */
    public void setCursorElement(Element element) {
        if (element != null) {
            nativeSetTextCursorElement(handle, element.getHandle());
            cursor = element;
        }
    }

    /** Sets whether an editable text shows its cursor. It does by default, and after each `setEditable(true)`. */
    public void setCursorVisible(boolean visible) {
        nativeSetCursorVisible(handle, visible);
    }

    /** {@return whether the text is editable and shows its cursor} */
    public boolean isCursorVisible() {
        return nativeIsCursorVisible(handle);
    }

    /**
     * Sets whether the cursor moves to the nearest position in view when the user has scrolled it out of view. By
     * default it does.
     */
    public void setAutoCursorAdjustmentEnabled(boolean enabled) {
        nativeSetAutoCursorAdjustmentEnabled(handle, enabled);
    }

    /** Sets how the handle below the cursor looks, which a finger drags. Null brings the default one back. */
    public void setCursorBubbleElement(Element element) {
        nativeSetCursorBubbleElement(handle, handleOf(element));
        cursorBubble = element;
    }

    /** Sets the size of the handle below the cursor, in pixels. */
    public void setCursorBubbleSize(int width, int height) {
        nativeSetBubbleSize(handle, width, height);
    }

    /** Sets how the selection handles look, which a finger drags. Null brings a default one back. */
    public void setSelectionBubbleElements(Element left, Element right) {
        nativeSetSelectionLeftBubbleElement(handle, handleOf(left));
        nativeSetSelectionRightBubbleElement(handle, handleOf(right));
        leftSelectionBubble = left;
        rightSelectionBubble = right;
    }

    /** Sets the size of both selection handles, in pixels. */
    public void setSelectionBubbleSize(int width, int height) {
        nativeSetLeftBubbleSize(handle, width, height);
        nativeSetRightBubbleSize(handle, width, height);
    }

    /**
     * Sets whether the user can select text, with a long press, and copy it. By default only an editable text
     * can be selected.
     */
    public void setTextSelectable(boolean selectable) {
        useClipboard();
        nativeSetTextSelectable(handle, selectable);
    }

    /** {@return whether the user can select text} */
    public boolean isTextSelectable() {
        return nativeIsTextSelectable(handle);
    }

    /** Sets whether the whole text is selected when it gets the focus. By default it is not. */
    public void setAutoSelectEnabled(boolean enabled) {
        nativeSetAutoSelectEnabled(handle, enabled);
    }

    /** {@return whether the whole text is selected when it gets the focus} */
    public boolean isAutoSelectEnabled() {
        return nativeIsAutoSelectEnabled(handle);
    }

    /** Sets the colour behind selected text, by default a transparent blue. */
    public void setSelectionColor(int color) {
        nativeSetSelectionColor(handle, color);
    }

    /** {@return the colour behind selected text} */
    public int getSelectionColor() {
        return nativeGetSelectionColor(handle);
    }

    /**
     * Selects the text from `start` up to, but without, `end`. If both are equal, only the cursor moves. A
     * position behind the end of the text counts as 0.
     */
    public void setSelection(int start, int end) {
        nativeSetSelection(handle, start, end);
    }

    /** Selects the whole text. */
    public void selectAll() {
        nativeOnTextMenuItemClick(handle, SELECT_ALL);
    }

    /** {@return whether at least one character is selected} */
    public boolean isTextSelected() {
        return nativeIsTextSelected(handle);
    }

    /**
     * Returns where the selection starts. It may be larger than `getSelectionEnd`. Without a selection, both
     * are the position of the cursor. They are -1 until the text has had a cursor or a selection.
     *
     * <p>The selection ends when the text loses the focus. So the listener of a button that the user reaches with Tab
     * finds no selection: store it before, or use a menu item with an accelerator, which leaves the focus in the text.
     */
    public int getSelectionStart() {
        return nativeGetSelectionStart(handle);
    }

    /** Returns where the selection ends, which is also the position of the cursor. */
    public int getSelectionEnd() {
        return nativeGetSelectionEnd(handle);
    }

    /**
     * Replaces the selection, or inserts the text at the cursor if nothing is selected. An empty text deletes
     * the selection. Does nothing unless the text is editable.
     */
    public void insert(String text) {
        nativeInsertText(handle, text, /*position=*/-1);
    }

    /** Copies the selected text, as Ctrl+C does. After that, nothing is selected. */
    public void copySelection() {
        nativeOnTextMenuItemClick(handle, COPY);
    }

    /** Copies the selected text, as Ctrl+X does, and deletes it if the text is editable. */
    public void cutSelection() {
        nativeOnTextMenuItemClick(handle, CUT);
    }

    /** Pastes at the cursor, or in place of the selection, as Ctrl+V does. */
    public void paste() {
        nativeOnTextMenuItemClick(handle, PASTE);
    }

    /**
     * Adds an observer, which is called after each change of the text. Observers are called in the order in
     * which they were added.
     */
    public void addTextObserver(TextObserversHandler observer) {
        if (mTextObserversHandler == null) {
            mTextObserversHandler = (text, start, before, count) -> textObservers.forEach(
                    each -> each.onTextChanged(text, start, before, count));
            nativeSetTextObserversHandler(handle, mTextObserversHandler);
        }
        textObservers.add(observer);
    }

    /** Removes an observer. Does nothing if it was not added. */
    public void removeTextObserver(TextObserversHandler observer) {
        textObservers.remove(observer);
    }

    /**
     * Sets a listener that is called when a style has set other `font_variations`, which do nothing by themselves. Null
     * removes the listener.
     */
    public void setFontVariationsChangeListener(FontVariationsChangeListener listener) {
        mFontVariationsChangeListener = listener;
        nativeSetFontVariationsChangeCallback(handle, listener);
    }

    /**
     * Sets the clipboard of all texts that become editable or selectable after this call. The windows of
     * `kivo.qor.desktop` set that of the desktop. Null means none.
     */
    public static void setClipboard(Clipboard shared) {
        clipboard = shared;
    }

    /**
     * Lets copying and pasting use the clipboard that `setClipboard` has set. Does nothing if the application has
     * decided itself what they do: with `setEditingFunctionListener`, or with a listener in the field.
     */
    void useClipboard() {
        Clipboard shared = clipboard;
        if (shared != null && !editingFunctionsSet && mOnEditingFunctionListener == null) {
            setEditingFunctionListener(new ClipboardListener(shared));
        }
    }

    /** Copies to a clipboard, and pastes from there. */
    private final class ClipboardListener implements EditingFunctionListener {
        private final Clipboard shared;

        ClipboardListener(Clipboard shared) {
            this.shared = shared;
        }

        @Override
        public void onCopy(String text) {
            shared.write(text);
        }

        @Override
        public void onPaste() {
            String text = shared.read();
            if (!nativeIsMultipleLine(handle)) {
                text = putOnOneLine(text);
            }
            if (!text.isEmpty()) {  // an empty text would delete the selection
                insert(text);
            }
        }

        @Override
        public void onEditStart() {}

        @Override
        public void onEditEnd() {}
    }

    /** Removes the line breaks at the end of the text, and replaces each of the others by a space. */
    private static String putOnOneLine(String text) {
        return text.replaceFirst("[\\r\\n]+$", "").replaceAll("\\r\\n|[\\r\\n]", " ");
    }

    /** Sets what copying and pasting do in this text, in place of the shared clipboard. Null switches both off. */
    public void setEditingFunctionListener(EditingFunctionListener listener) {
        editingFunctionsSet = true;
        mOnEditingFunctionListener = listener;
        nativeSetOnEditingFunctionCallback(handle, listener);
    }

    /**
     * Sets what the Enter key does, for example send a message. Call `setEditable(true)` first; a TextField
     * is editable already. Without a listener, Enter breaks the line in a text of several lines. Otherwise it
     * moves the focus to the next text field, and from the last field to the first. Null removes a listener,
     * but does not bring this behaviour back: Enter then does nothing.
     */
    public void setEditorActionListener(EditorActionListener listener) {
        mHelper.mEditorActionListener = listener;
        // After the first call of this native, Enter does nothing by itself any more. So a null that comes before any
        // listener must not call it.
        if (listener != null) {
            mHelper.nativeSetEditorActionListener(mHelper.getHandle());
        }
    }

    /** See {@link #setEditorActionListener}. */
    public interface EditorActionListener {
        /**
         * Called for the Enter key, when `action` is 0, or for an action of the input method. The
         * result is ignored.
         */
        boolean onTextEditorAction(int action);
    }

    /** See {@link #addTextObserver}. */
    public interface TextObserversHandler {
        /**
         * Called with the whole new text. Use that, and ignore the numbers if you can:
         *
         * <ul>
         * <li>`start` is where the change begins.
         * <li>`before` is the length of the text before the change. After `setRichText` it is the new length.
         * <li>`count` is how many characters are new. If it is negative, so many were deleted next to `start`. It is
         *     0 if `insert` has deleted the selection. While an input method composes a word, it is how much shorter
         *     the text has become.
         * </ul>
         */
        void onTextChanged(String text, int start, int before, int count);
    }

    /** Keeps the text that was copied last. See {@link #setClipboard}. */
    public interface Clipboard {
        /** Called with the selected text when the user copies or cuts. */
        void write(String text);

        /** Called when the user pastes. Return the text, or an empty one if there is none. */
        String read();
    }

    /** See {@link #setEditingFunctionListener}. */
    public interface EditingFunctionListener {
        /** Called with the selected text when the user copies or cuts. */
        void onCopy(String text);
        /** Called when the user pastes. Call `insert` with the text. */
        void onPaste();
        /** Called before a batch of edits, such as those of an input method. */
        void onEditStart();
        /** Called after a batch of edits. */
        void onEditEnd();
    }

    /** See {@link #setFontVariationsChangeListener}. */
    public interface FontVariationsChangeListener {
        /** Called with the variations that a style sets, such as `'wght' 650`. Set a `Font.withVariation` with them. */
        void onFontVariationsChanged(String variations);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTextHandle(long paint, long helper);
    native void nativeSetText(long handle, String text);
    native String nativeGetText(long handle);
    native int nativeLength(long handle);
    native void nativeSetRichText(long handle, long richText);
    native void nativeSetHint(long handle, String hint);
    native String nativeGetHint(long handle);
    native void nativeSetTextConversion(long handle, int conversion);
    native int nativeGetTextConversion(long handle);
    native boolean nativeIsAllUpperCase(long handle);
    native boolean nativeIsTextRtl(long handle);
    native String nativeGetErrorDialogText(long handle);
    native void nativeSetTextColor(long handle, int color);
    native int nativeGetTextColor(long handle);
    native void nativeSetTextStateColor(long handle, long colors);
    native long nativeGetTextStateColor(long handle);
    native void nativeSetHintTextColor(long handle, int color);
    native int nativeGetHintTextColor(long handle);
    native void nativeSetHintStateColor(long handle, long colors);
    native long nativeGetHintStateColor(long handle);
    native void nativeSetSelectionColor(long handle, int color);
    native int nativeGetSelectionColor(long handle);
    native void nativeSetTextShadow(long handle, float dx, float dy, float radius, int color);
    native float nativeGetTextShadowOffsetX(long handle);
    native float nativeGetTextShadowOffsetY(long handle);
    native float nativeGetTextShadowRadius(long handle);
    native int nativeGetTextShadowColor(long handle);
    native void nativeSetHyperLinkFlag(long handle, int categories);
    native int nativeGetHyperLinkFlag(long handle);
    native void nativeSetHyperLinkClickable(long handle, boolean clickable);
    native boolean nativeIsHyperLinkClickable(long handle);
    native void nativeSetHyperLinkColor(long handle, int color);
    native void nativeSetHyperLinkStateColor(long handle, long colors);
    native long nativeGetHyperLinkStateColor(long handle);
    native void nativeSetTextSize(long handle, int size);
    native int nativeGetTextSize(long handle);
    native void nativeSetLetterSpacing(long handle, float spacing);
    native float nativeGetLetterSpacing(long handle);
    native void nativeSetTextHorizontalScale(long handle, float scale);
    native float nativeGetTextHorizontalScale(long handle);
    native void nativeSetFont(long handle, long font);
    native void nativeSetFontFamilyType(long handle, int type);
    native int nativeGetFontFamilyType(long handle);
    native void nativeSetFontFeatures(long handle, String features);
    native String nativeGetFontFeatures(long handle);
    /** Despite its name, calls the `FontVariationsChangeListener` again, even if nothing has changed. */
    native void nativeCheckFontVariationsChanged(long handle);
    native void nativeSetFallbackFontMetricsEnabled(long handle, boolean enabled);
    native boolean nativeIsFallbackFontMetricsEnabled(long handle);
    native void nativeUpdatePaint(long handle);
    native void nativeSetMultipleLine(long handle, boolean multiple);
    native boolean nativeIsMultipleLine(long handle);
    native boolean nativeSetTextAlignment(long handle, int alignment);
    native int nativeGetTextAlignment(long handle);
    native void nativeSetLineSpacing(long handle, float extra, float multiplier);
    native float nativeGetLineSpacingExtra(long handle);
    native float nativeGetLineSpacingMultiplier(long handle);
    native void nativeSetLineHeight(long handle, int height);
    native int nativeGetLineHeight(long handle);
    native int nativeGetLineCount(long handle);
    native int nativeGetLineBaseLine(long handle, int line);
    native void nativeGetBoundingRect(long handle, int line, int[] rect);
    native int nativeGetOffsetByCoordinates(long handle, float x, float y);
    native void nativeSetJustifyStrategy(long handle, int strategy);
    native int nativeGetJustifyStrategy(long handle);
    native void nativeSetHyphenationStrategy(long handle, int strategy);
    native int nativeGetHyphenationType(long handle);
    native void nativeSetLineBreakStrategy(long handle, int strategy);
    native int nativeGetLineBreakStrategy(long handle);
    native void nativeSetTextDirectionStrategy(long handle, int strategy);
    native int nativeGetTextDirectionStrategy(long handle);
    native void nativeSetTextWidth(long handle, int width);
    native void nativeSetMinTextWidth(long handle, int width);
    native int nativeGetMinTextWidth(long handle);
    native void nativeSetMaxTextWidth(long handle, int width);
    native int nativeGetMaxTextWidth(long handle);
    native void nativeSetTextWidthInEms(long handle, int ems);
    native void nativeSetMinWidthInEms(long handle, int ems);
    native int nativeGetMinWidthInEms(long handle);
    native void nativeSetMaxWidthInEms(long handle, int ems);
    native int nativeGetMaxWidthInEms(long handle);
    native void nativeSetTextHeight(long handle, int height);
    native void nativeSetMinTextHeight(long handle, int height);
    native int nativeGetMinTextHeight(long handle);
    native void nativeSetMaxTextHeight(long handle, int height);
    native int nativeGetMaxTextHeight(long handle);
    native void nativeSetLines(long handle, int lines);
    native void nativeSetMinTextLines(long handle, int lines);
    native int nativeGetMinTextLines(long handle);
    native void nativeSetMaxLines(long handle, int lines);
    native int nativeGetMaxLines(long handle);
    native void nativeSetEllipsize(long handle, int mode);
    native int nativeGetEllipsize(long handle);
    native void nativeStartAutoScroll(long handle);
    native void nativeStopAutoScroll(long handle);
    native void nativeSetAutoScrollCount(long handle, int count);
    native int nativeGetAutoScrollCount(long handle);
    native void nativeSetAutoScrollDuration(long handle, long milliseconds);
    native long nativeGetAutoScrollDuration(long handle);
    @Override native void nativeSetFadeEffectBoundaryWidth(long handle, int width);
    @Override native int nativeGetFadeEffectBoundaryWidth(long handle);
    native void nativeSetScrollable(long handle, boolean scrollable);
    native boolean nativeIsScrollable(long handle);
    native void nativeOnWindowFocusChanged(long handle, boolean focused);
    native void nativeSetAutoFontSize(long handle, boolean on, boolean userSizeFirst);
    native boolean nativeGetAutoFontSize(long handle);
    native void nativeSetAutoFontWrapFirst(long handle, boolean wrapFirst);
    native void nativeSetAutoFontSizeConfiguration(long handle, int min, int max, int step);
    native int nativeGetMinAutoFontSize(long handle);
    native int nativeGetMaxAutoFontSize(long handle);
    native int nativeGetAutoFontSizeStep(long handle);
    native void nativeSetAutoFontSizePreSet(long handle, int[] sizes);
    native int[] nativeGetAutoFontSizeRule(long handle);
    native int nativeGetAutoFontSizeRuleSize(long handle);
    native void nativeSetAroundElements(long handle, long[] elements);
    native void nativeSetAroundElementsRelative(long handle, long[] elements);
    native void nativeSetAroundElementsPadding(long handle, int padding);
    native int nativeGetAroundElementsPadding(long handle);
    native void nativeSetAroundElementsTintList(long handle, long colors);
    native void nativeRefreshElement(long handle, long element);
    native void nativeRefreshElementState(long handle);
    native int nativeGetCombinedPaddingLeft(long handle);
    native int nativeGetCombinedPaddingTop(long handle);
    native int nativeGetCombinedPaddingRight(long handle);
    native int nativeGetCombinedPaddingBottom(long handle);
    native int nativeGetCombinedPaddingStart(long handle);
    native int nativeGetCombinedPaddingEnd(long handle);
    native int nativeGetTextToTopSpace(long handle);
    native int nativeGetTextToBottomSpace(long handle);
    native void nativeSetPaddingForText(long handle, boolean included);
    native boolean nativeGetPaddingForText(long handle);
    native void nativeSetFirstBaselineToTopHeight(long handle, int distance);
    native int nativeGetFirstBaselineToTopHeight(long handle);
    native void nativeSetLastBaselineToBottomHeight(long handle, int distance);
    native int nativeGetLastBaselineToBottomHeight(long handle);
    native void nativeAddCharInputFilter(long handle, long filter);
    native void nativeAddUpperCaseInputFilter(long handle, long filter);
    native void nativeAddLengthInputFilter(long handle, long filter);
    native void nativeClearInputFilters(long handle);
    native void nativeSetEditable(long handle, boolean editable, long helper);
    native boolean nativeIsEditable(long handle);
    native String nativeGetEditableText(long handle);
    native void nativeAppend(long handle, String text);
    native void nativeInsertText(long handle, String text, int position);
    native void nativeDeleteText(long handle, int count, boolean backward, int position);
    native void nativeSetTextInputType(long handle, int type, boolean unused);
    native int nativeGetTextInputType(long handle);
    native boolean nativeCanReplaceOnEnter(long handle);
    native boolean nativeOnTextMenuItemClick(long handle, int id);
    native void nativeLockEditingState(long handle);
    native void nativeUnlockEditingState(long handle);
    native void nativeClearComposingText(long handle);
    native boolean nativeIsInputMethodActive(long handle);
    native boolean nativeRequestInputMethodShowKeyboard(long handle);
    native void nativeSetCursorVisible(long handle, boolean visible);
    native boolean nativeIsCursorVisible(long handle);
    native void nativeSetTextCursorElement(long handle, long element);
    native void nativeSetAutoCursorAdjustmentEnabled(long handle, boolean enabled);
    native boolean nativeAdjustCursorPosition(long handle);
    native boolean nativeMoveToPosition(long handle, int position);
    native void nativeSetTextSelectable(long handle, boolean selectable);
    native boolean nativeIsTextSelectable(long handle);
    native void nativeSetAutoSelectEnabled(long handle, boolean enabled);
    native boolean nativeIsAutoSelectEnabled(long handle);
    native boolean nativeSetSelection(long handle, int start, int end);
    native int nativeGetSelectionStart(long handle);
    native int nativeGetSelectionEnd(long handle);
    native boolean nativeIsTextSelected(long handle);
    native boolean nativeIsFocusedByTouch(long handle);
    native void nativeIgnoreLongPressUpEvent(long handle);
    native void nativeSetCursorBubbleElement(long handle, long element);
    native long nativeGetTextBubbleElement(long handle);
    native void nativeSetBubbleSize(long handle, int width, int height);
    native int nativeGetBubbleWidth(long handle);
    native int nativeGetBubbleHeight(long handle);
    native void nativeSetSelectionLeftBubbleElement(long handle, long element);
    native long nativeGetLeftBubbleElement(long handle);
    native void nativeSetLeftBubbleSize(long handle, int width, int height);
    native int nativeGetSelectionLeftBubbleWidth(long handle);
    native int nativeGetSelectionLeftBubbleHeight(long handle);
    native void nativeSetSelectionRightBubbleElement(long handle, long element);
    native long nativeGetRightBubbleElement(long handle);
    native void nativeSetRightBubbleSize(long handle, int width, int height);
    native int nativeGetSelectionRightBubbleWidth(long handle);
    native int nativeGetSelectionRightBubbleHeight(long handle);
    native void nativeSetTextObserversHandler(long handle, TextObserversHandler listener);
    native void nativeSetOnEditingFunctionCallback(long handle, EditingFunctionListener listener);
    native void nativeSetFontVariationsChangeCallback(long handle, FontVariationsChangeListener listener);
}
