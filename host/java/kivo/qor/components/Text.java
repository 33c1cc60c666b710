package kivo.qor.components;

import java.lang.ref.Reference;
import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.concurrent.CopyOnWriteArrayList;
import java.util.function.ToLongFunction;
import java.util.stream.Stream;
import kivo.qor.components.element.Element;
import kivo.qor.render.Paint;
import kivo.qor.styles.Style;
import kivo.qor.text.Font;
import kivo.qor.text.InputFilter;
import kivo.qor.text.LengthFilter;
import kivo.qor.text.RichText;
import kivo.qor.utils.NativeObject;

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

    private static volatile Clipboard clipboard;  // see `setClipboard`

    // The engine reads each of these from its field at every call.
    public TextObserversHandler mTextObserversHandler;  // calls all of `textObservers`
    public EditingFunctionListener mOnEditingFunctionListener;
    public FontVariationsChangeListener mFontVariationsChangeListener;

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
    protected Text(ToLongFunction<NativeObject> create) {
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

    /** Sets a text that appears in this colour while the component is empty. It is not part of `getText`. */
    public void setHint(String hint, int color) {
        nativeSetHint(handle, hint);
        nativeSetHintTextColor(handle, color);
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
        Reference.reachabilityFence(font);
    }

    /**
     * Lets the text choose its own size: the largest, from 5 pixels on, with which it fits into the component
     * on one line. `setTextSize` then has no lasting effect.
     */
    public void setAutoFontSize(boolean on) {
        nativeSetAutoFontSize(handle, on, /*userSizeFirst=*/false);
    }

    /**
     * Sets the colour of the text, by default black. A disabled text is gray until you set another colour, which
     * counts in all states. To show then that it is disabled, call `setAlpha`, or use a StateElement as background.
     */
    public void setTextColor(int color) {
        nativeSetTextColor(handle, color);
    }

    /** Draws a shadow, moved by `dx` and `dy` pixels. A greater `radius`, in pixels, makes it softer. */
    public void setTextShadow(float dx, float dy, float radius, int color) {
        nativeSetTextShadow(handle, dx, dy, radius, color);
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

    /**
     * Sets whether a long text continues on further lines. By default it stays on one. This call also shows a
     * password in clear: call `setTextInputType(INPUT_PASSWORD)` after it.
     */
    public void setMultipleLine(boolean multiple) {
        nativeSetMultipleLine(handle, multiple);
    }

    /**
     * Sets how many lines are shown at most, 1 or more. It needs `setMultipleLine(true)`. With
     * `setEllipsize(ELLIPSIS_AT_END)` the last line ends in an ellipsis.
     */
    public void setMaxLines(int lines) {
        nativeSetMaxLines(handle, lines);
    }

    /** Makes the component at least as high as this many lines. By default 0. */
    public void setMinLines(int lines) {
        nativeSetMinTextLines(handle, lines);
    }

    /** Sets the largest width for MATCH_CONTENT, in pixels, without the paddings. */
    public void setMaxTextWidth(int width) {
        nativeSetMaxTextWidth(handle, width);
    }

    /**
     * Sets the height of each line but the last: that of the font times `multiplier`, plus `extra` pixels. The
     * defaults are 1 and 0. Letters that the font lacks come from another one, whose lines may be much higher:
     * in a card of fixed height, try each language, and use a multiplier below 1 if its lines are too high.
     */
    public void setLineSpacing(float extra, float multiplier) {
        nativeSetLineSpacing(handle, extra, multiplier);
    }

    /**
     * Sets whether the spaces of a long text are widened, so that all lines but the last are equally long. By
     * default they are not.
     */
    public void setJustified(boolean justified) {
        nativeSetJustifyStrategy(handle, justified ? 1 : 0);
    }

    /**
     * Sets what happens to a text that is too long: one of the ELLIPSIS constants, or MARQUEE. An editable
     * text ignores it, as it scrolls.
     */
    public void setEllipsize(int mode) {
        nativeSetEllipsize(handle, mode);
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

    /** Sets what the user is to type, one of the INPUT constants. */
    public void setTextInputType(int type) {
        nativeSetTextInputType(handle, type, /*unused=*/false);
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
        if (editable && mHelper == null) {
            mHelper = new TextFieldHelper(TextFieldHelper.nativeGetTextFieldHelperHandle(), this);
        }
        nativeSetEditable(handle, editable, handleOf(mHelper));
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

    /** Sets how the handle below the cursor looks, which a finger drags. Null brings the default one back. */
    public void setCursorBubbleElement(Element element) {
        nativeSetCursorBubbleElement(handle, handleOf(element));
        cursorBubble = element;
    }

    /** Sets how the selection handles look, which a finger drags. Null brings a default one back. */
    public void setSelectionBubbleElements(Element left, Element right) {
        nativeSetSelectionLeftBubbleElement(handle, handleOf(left));
        nativeSetSelectionRightBubbleElement(handle, handleOf(right));
        leftSelectionBubble = left;
        rightSelectionBubble = right;
    }

    /**
     * Sets whether the user can select text, with a long press, and copy it. By default only an editable text
     * can be selected.
     */
    public void setTextSelectable(boolean selectable) {
        useClipboard();
        nativeSetTextSelectable(handle, selectable);
    }

    /** Sets the colour behind selected text, by default a transparent blue. */
    public void setSelectionColor(int color) {
        nativeSetSelectionColor(handle, color);
    }

    /**
     * Selects the text from `start` up to, but without, `end`. If both are equal, only the cursor moves. A
     * position behind the end of the text counts as 0.
     */
    public void setSelection(int start, int end) {
        nativeSetSelection(handle, start, end);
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

    /**
     * Creates the native text. Both handles may be 0. Only a text without a paint has default
     * colours.
     */
    public static native long nativeGetTextHandle(long paint, long helper);

    // The text, the hint and how they are shown. --------------------------------------------------

    public native void nativeSetText(long handle, String text);
    public native String nativeGetText(long handle);
    public native int nativeLength(long handle);
    /** Sets a rich text, which you have to keep alive. 0 changes nothing. */
    public native void nativeSetRichText(long handle, long richText);
    public native void nativeSetHint(long handle, String hint);
    public native String nativeGetHint(long handle);
    /**
     * Sets how the text is shown: 0 as it is, 1 in capitals, 2 as a password, 3 on one line, 4 with
     * invisible carriage returns.
     */
    public native void nativeSetTextConversion(long handle, int conversion);
    public native int nativeGetTextConversion(long handle);
    public native boolean nativeIsAllUpperCase(long handle);
    public native boolean nativeIsTextRtl(long handle);
    /** Always returns an empty text. */
    public native String nativeGetErrorDialogText(long handle);

    // Colours. ------------------------------------------------------------------------------------

    // A StateColor is copied. One that is returned belongs to the text, and is valid until the next setter of that
    // colour.

    public native void nativeSetTextColor(long handle, int color);
    public native int nativeGetTextColor(long handle);
    public native void nativeSetTextStateColor(long handle, long colors);
    public native long nativeGetTextStateColor(long handle);
    public native void nativeSetHintTextColor(long handle, int color);
    public native int nativeGetHintTextColor(long handle);
    public native void nativeSetHintStateColor(long handle, long colors);
    public native long nativeGetHintStateColor(long handle);
    public native void nativeSetSelectionColor(long handle, int color);
    public native int nativeGetSelectionColor(long handle);
    public native void nativeSetTextShadow(
            long handle, float dx, float dy, float radius, int color);
    public native float nativeGetTextShadowOffsetX(long handle);
    public native float nativeGetTextShadowOffsetY(long handle);
    public native float nativeGetTextShadowRadius(long handle);
    public native int nativeGetTextShadowColor(long handle);

    // Links. --------------------------------------------------------------------------------------

    /** Only stores the number: the text does not search for links. */
    public native void nativeSetHyperLinkFlag(long handle, int categories);
    public native int nativeGetHyperLinkFlag(long handle);
    public native void nativeSetHyperLinkClickable(long handle, boolean clickable);
    public native boolean nativeIsHyperLinkClickable(long handle);
    /** Sets the colour of links. It only counts for a rich text. */
    public native void nativeSetHyperLinkColor(long handle, int color);
    public native void nativeSetHyperLinkStateColor(long handle, long colors);
    public native long nativeGetHyperLinkStateColor(long handle);

    // The font and the paint. ---------------------------------------------------------------------

    public native void nativeSetTextSize(long handle, int size);
    public native int nativeGetTextSize(long handle);
    /** Sets the space between letters in ems, that is, in parts of the text size. */
    public native void nativeSetLetterSpacing(long handle, float spacing);
    public native float nativeGetLetterSpacing(long handle);
    public native void nativeSetTextHorizontalScale(long handle, float scale);
    public native float nativeGetTextHorizontalScale(long handle);
    public native void nativeSetFont(long handle, long font);
    public native void nativeSetFontFamilyType(long handle, int type);
    public native int nativeGetFontFamilyType(long handle);
    public native void nativeSetFontFeatures(long handle, String features);
    public native String nativeGetFontFeatures(long handle);
    /** Despite its name, calls the `FontVariationsChangeListener` again, even if nothing has changed. */
    public native void nativeCheckFontVariationsChanged(long handle);
    /** Sets whether letters that come from another font can make their line higher. */
    public native void nativeSetFallbackFontMetricsEnabled(long handle, boolean enabled);
    public native boolean nativeIsFallbackFontMetricsEnabled(long handle);
    /** Call it when you have changed the paint that the text was made with. */
    public native void nativeUpdatePaint(long handle);

    // Lines and alignment. ------------------------------------------------------------------------

    /** See `setMultipleLine`. Ends any conversion, also that of a password. */
    public native void nativeSetMultipleLine(long handle, boolean multiple);
    public native boolean nativeIsMultipleLine(long handle);
    /** See `setTextAlignment`. Returns false for two constants of one axis. */
    public native boolean nativeSetTextAlignment(long handle, int alignment);
    public native int nativeGetTextAlignment(long handle);
    public native void nativeSetLineSpacing(long handle, float extra, float multiplier);
    public native float nativeGetLineSpacingExtra(long handle);
    public native float nativeGetLineSpacingMultiplier(long handle);
    /**
     * Changes the line spacing so that lines in the text's own font are this high. Lines with letters of another
     * font stay higher.
     */
    public native void nativeSetLineHeight(long handle, int height);
    /** Returns the height of a line in the text's own font. */
    public native int nativeGetLineHeight(long handle);
    public native int nativeGetLineCount(long handle);
    public native int nativeGetLineBaseLine(long handle, int line);
    /** Writes left, top, right and bottom of a line into `rect`. */
    public native void nativeGetBoundingRect(long handle, int line, int[] rect);
    public native int nativeGetOffsetByCoordinates(long handle, float x, float y);
    /** Sets how lines become equally long: 0 not at all, 1 by wider spaces. */
    public native void nativeSetJustifyStrategy(long handle, int strategy);
    public native int nativeGetJustifyStrategy(long handle);
    /** Sets how often words are divided: 0 never, 1 normally, 2 as often as possible. */
    public native void nativeSetHyphenationStrategy(long handle, int strategy);
    public native int nativeGetHyphenationType(long handle);
    /** Sets how lines are broken: 0 one after the other, 1 for the best result, 2 for lines of similar length. */
    public native void nativeSetLineBreakStrategy(long handle, int strategy);
    public native int nativeGetLineBreakStrategy(long handle);
    /**
     * Sets the direction of the text: 2 left to right, 3 right to left, 4 that of the locale. With 0 and 1
     * the first letter decides; without one, it is left to right for 0, and right to left for 1.
     */
    public native void nativeSetTextDirectionStrategy(long handle, int strategy);
    public native int nativeGetTextDirectionStrategy(long handle);

    // Limits. -------------------------------------------------------------------------------------

    // A width is limited in pixels or in ems, and a height in pixels or in lines. The getter for the unit that is not
    // in use returns -1.

    public native void nativeSetTextWidth(long handle, int width);
    public native void nativeSetMinTextWidth(long handle, int width);
    public native int nativeGetMinTextWidth(long handle);
    public native void nativeSetMaxTextWidth(long handle, int width);
    public native int nativeGetMaxTextWidth(long handle);
    public native void nativeSetTextWidthInEms(long handle, int ems);
    public native void nativeSetMinWidthInEms(long handle, int ems);
    public native int nativeGetMinWidthInEms(long handle);
    public native void nativeSetMaxWidthInEms(long handle, int ems);
    public native int nativeGetMaxWidthInEms(long handle);
    public native void nativeSetTextHeight(long handle, int height);
    public native void nativeSetMinTextHeight(long handle, int height);
    public native int nativeGetMinTextHeight(long handle);
    public native void nativeSetMaxTextHeight(long handle, int height);
    public native int nativeGetMaxTextHeight(long handle);
    public native void nativeSetLines(long handle, int lines);
    public native void nativeSetMinTextLines(long handle, int lines);
    public native int nativeGetMinTextLines(long handle);
    public native void nativeSetMaxLines(long handle, int lines);
    public native int nativeGetMaxLines(long handle);

    // Text that does not fit: ellipsis, marquee and scrolling. ------------------------------------

    public native void nativeSetEllipsize(long handle, int mode);
    public native int nativeGetEllipsize(long handle);
    public native void nativeStartAutoScroll(long handle);
    public native void nativeStopAutoScroll(long handle);
    public native void nativeSetAutoScrollCount(long handle, int count);
    public native int nativeGetAutoScrollCount(long handle);
    public native void nativeSetAutoScrollDuration(long handle, long milliseconds);
    public native long nativeGetAutoScrollDuration(long handle);
    public native void nativeSetFadeEffectBoundaryWidth(long handle, int width);
    public native int nativeGetFadeEffectBoundaryWidth(long handle);
    public native void nativeSetScrollable(long handle, boolean scrollable);
    public native boolean nativeIsScrollable(long handle);
    /** Tells the text whether its window has the focus. Without it, the marquee stops. */
    public native void nativeOnWindowFocusChanged(long handle, boolean focused);

    // Automatic font size. ------------------------------------------------------------------------

    /** See `setAutoFontSize`. With `userSizeFirst`, the text keeps the size of `setTextSize` as long as it fits. */
    public native void nativeSetAutoFontSize(long handle, boolean on, boolean userSizeFirst);
    public native boolean nativeGetAutoFontSize(long handle);
    /** Sets whether automatic sizing may break the text into several lines. */
    public native void nativeSetAutoFontWrapFirst(long handle, boolean wrapFirst);
    public native void nativeSetAutoFontSizeConfiguration(long handle, int min, int max, int step);
    public native int nativeGetMinAutoFontSize(long handle);
    public native int nativeGetMaxAutoFontSize(long handle);
    public native int nativeGetAutoFontSizeStep(long handle);
    /** Sets the sizes to choose from. Negative ones are skipped. */
    public native void nativeSetAutoFontSizePreSet(long handle, int[] sizes);
    public native int[] nativeGetAutoFontSizeRule(long handle);
    public native int nativeGetAutoFontSizeRuleSize(long handle);

    // Elements around the text, and paddings. -----------------------------------------------------

    // Keep the elements alive: the engine holds only their addresses.

    /** `elements` has the left, top, right and bottom one; 0 stands for none. Fewer than four change nothing. */
    public native void nativeSetAroundElements(long handle, long[] elements);
    /** `elements` has the start, top, end and bottom one; 0 stands for none. */
    public native void nativeSetAroundElementsRelative(long handle, long[] elements);
    public native void nativeSetAroundElementsPadding(long handle, int padding);
    public native int nativeGetAroundElementsPadding(long handle);
    public native void nativeSetAroundElementsTintList(long handle, long colors);
    public native void nativeRefreshElement(long handle, long element);
    public native void nativeRefreshElementState(long handle);
    // The combined padding is the padding with the space for the element on that side.
    public native int nativeGetCombinedPaddingLeft(long handle);
    public native int nativeGetCombinedPaddingTop(long handle);
    public native int nativeGetCombinedPaddingRight(long handle);
    public native int nativeGetCombinedPaddingBottom(long handle);
    public native int nativeGetCombinedPaddingStart(long handle);
    public native int nativeGetCombinedPaddingEnd(long handle);
    /** Returns the distance from the top of the component to the first line. */
    public native int nativeGetTextToTopSpace(long handle);
    /** Returns the distance from the last line to the bottom of the component. */
    public native int nativeGetTextToBottomSpace(long handle);
    /** Sets whether the space that the font has above and below its letters is kept. */
    public native void nativeSetPaddingForText(long handle, boolean included);
    public native boolean nativeGetPaddingForText(long handle);
    /** Sets the padding at the top so that the first baseline has this distance from the top. */
    public native void nativeSetFirstBaselineToTopHeight(long handle, int distance);
    public native int nativeGetFirstBaselineToTopHeight(long handle);
    /** Sets the padding at the bottom so that the last baseline has this distance from there. */
    public native void nativeSetLastBaselineToBottomHeight(long handle, int distance);
    public native int nativeGetLastBaselineToBottomHeight(long handle);

    // Input filters. ------------------------------------------------------------------------------

    // A new filter also filters the present text. Keep it alive: the engine holds only its address.

    public native void nativeAddCharInputFilter(long handle, long filter);
    public native void nativeAddUpperCaseInputFilter(long handle, long filter);
    /** Adds the filter, and limits what the user can type until `nativeClearInputFilters`. */
    public native void nativeAddLengthInputFilter(long handle, long filter);
    public native void nativeClearInputFilters(long handle);

    // Editing. ------------------------------------------------------------------------------------

    // A negative position stands for the position of the cursor.

    /** See `setEditable`. The helper may be 0. */
    public native void nativeSetEditable(long handle, boolean editable, long helper);
    public native boolean nativeIsEditable(long handle);
    /** Returns the text, or null unless it is editable. */
    public native String nativeGetEditableText(long handle);
    public native void nativeAppend(long handle, String text);
    /**
     * Inserts at `position`; -1 is the cursor. If something is selected, that is replaced, wherever the
     * position is.
     */
    public native void nativeInsertText(long handle, String text, int position);
    public native void nativeDeleteText(long handle, int count, boolean backward, int position);
    public native void nativeSetTextInputType(long handle, int type, boolean unused);
    public native int nativeGetTextInputType(long handle);
    /** {@return whether Enter does something else than to break the line} */
    public native boolean nativeCanReplaceOnEnter(long handle);
    public native boolean nativeOnTextMenuItemClick(long handle, int id);
    /** Begins a batch of edits, see `EditingFunctionListener.onEditStart`. */
    public native void nativeLockEditingState(long handle);
    /** Ends a batch of edits. */
    public native void nativeUnlockEditingState(long handle);
    /** Does nothing. */
    public native void nativeClearComposingText(long handle);
    public native boolean nativeIsInputMethodActive(long handle);
    public native boolean nativeRequestInputMethodShowKeyboard(long handle);

    // Cursor and selection. -----------------------------------------------------------------------

    public native void nativeSetCursorVisible(long handle, boolean visible);
    public native boolean nativeIsCursorVisible(long handle);
    public native void nativeSetTextCursorElement(long handle, long element);
    /** Sets whether each drag of the text ends with `nativeAdjustCursorPosition`. */
    public native void nativeSetAutoCursorAdjustmentEnabled(long handle, boolean enabled);
    /**
     * Moves a cursor that was scrolled out of view to the nearest place in view. Returns whether it
     * had to.
     */
    public native boolean nativeAdjustCursorPosition(long handle);
    public native boolean nativeMoveToPosition(long handle, int position);
    public native void nativeSetTextSelectable(long handle, boolean selectable);
    public native boolean nativeIsTextSelectable(long handle);
    /** Sets whether the whole text is selected when it gets the focus. */
    public native void nativeSetAutoSelectEnabled(long handle, boolean enabled);
    public native boolean nativeIsAutoSelectEnabled(long handle);
    public native boolean nativeSetSelection(long handle, int start, int end);
    public native int nativeGetSelectionStart(long handle);
    public native int nativeGetSelectionEnd(long handle);
    public native boolean nativeIsTextSelected(long handle);
    /** {@return whether a tap or a long press has asked for the keyboard since the text got the focus} */
    public native boolean nativeIsFocusedByTouch(long handle);
    /** Until the next tap, a long press does not bring up the keyboard. */
    public native void nativeIgnoreLongPressUpEvent(long handle);

    // The handles of the cursor and of the two ends of a selection. -------------------------------

    public native void nativeSetCursorBubbleElement(long handle, long element);
    public native long nativeGetTextBubbleElement(long handle);
    public native void nativeSetBubbleSize(long handle, int width, int height);
    public native int nativeGetBubbleWidth(long handle);
    public native int nativeGetBubbleHeight(long handle);
    public native void nativeSetSelectionLeftBubbleElement(long handle, long element);
    public native long nativeGetLeftBubbleElement(long handle);
    public native void nativeSetLeftBubbleSize(long handle, int width, int height);
    public native int nativeGetSelectionLeftBubbleWidth(long handle);
    public native int nativeGetSelectionLeftBubbleHeight(long handle);
    public native void nativeSetSelectionRightBubbleElement(long handle, long element);
    public native long nativeGetRightBubbleElement(long handle);
    public native void nativeSetRightBubbleSize(long handle, int width, int height);
    public native int nativeGetSelectionRightBubbleWidth(long handle);
    public native int nativeGetSelectionRightBubbleHeight(long handle);

    // Listeners. ----------------------------------------------------------------------------------

    /** Adds an observer. Null removes all, also those of the engine. */
    public native void nativeSetTextObserversHandler(long handle, TextObserversHandler listener);
    /** Sets the listener in `mOnEditingFunctionListener`. Null changes nothing. */
    public native void nativeSetOnEditingFunctionCallback(
            long handle, EditingFunctionListener listener);
    /** Sets the listener in `mFontVariationsChangeListener`. Null changes nothing. */
    public native void nativeSetFontVariationsChangeCallback(
            long handle, FontVariationsChangeListener listener);
}
