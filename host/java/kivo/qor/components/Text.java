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
 * A component that shows text: on one line, at its start and centred vertically, until it is told
 * otherwise. Offsets and lengths count UTF-16 units.
 */
public class Text extends Component {
    // An alignment has at most one bit for each axis.
    public static final int ALIGN_LEFT = 0x4;
    public static final int ALIGN_HORIZONTAL_CENTER = 0x8;
    public static final int ALIGN_RIGHT = 0x10;
    public static final int ALIGN_TOP = 0x20;
    public static final int ALIGN_VERTICAL_CENTER = 0x40;
    public static final int ALIGN_BOTTOM = 0x80;
    // ALIGN_START and ALIGN_END follow the layout direction.
    public static final int ALIGN_START = 0x100 | ALIGN_LEFT;
    public static final int ALIGN_END = 0x100 | ALIGN_RIGHT;
    public static final int ALIGN_CENTER = ALIGN_HORIZONTAL_CENTER | ALIGN_VERTICAL_CENTER;

    public static final int ELLIPSIS_NONE = 0;
    public static final int ELLIPSIS_AT_START = 1;
    public static final int ELLIPSIS_IN_MIDDLE = 2;
    public static final int ELLIPSIS_AT_END = 3;
    /** The text moves through its box instead. */
    public static final int MARQUEE = 4;
    /** As the count of a marquee. */
    public static final int FOREVER = -1;

    public static final int INPUT_TEXT = 2;
    public static final int INPUT_NUMBER = 3;
    public static final int INPUT_PASSWORD = 7;

    private static volatile Clipboard clipboard;

    public TextObserversHandler mTextObserversHandler;
    public EditingFunctionListener mOnEditingFunctionListener;
    public FontVariationsChangeListener mFontVariationsChangeListener;

    // Kept alive here: the engine holds only their addresses.
    private Paint mPaint;
    private Element[] mAroundElements;
    private Element mCursor;
    private Element mCursorBubble;
    private Element[] mSelectionBubbles = new Element[2];
    private RichText mRichText;
    private final List<InputFilter> mInputFilters = new ArrayList<>();

    private final List<TextObserversHandler> mTextObservers = new CopyOnWriteArrayList<>();

    /** From the time that the text is first editable. */
    TextFieldHelper mHelper;

    public Text() {
        this(self -> nativeGetTextHandle(0, 0));
    }

    /** The text draws with the paint and writes into it, so each text needs its own. */
    public Text(Paint paint) {
        this(self -> nativeGetTextHandle(handleOf(paint), 0));
        mPaint = paint;
    }

    /** For a subclass, with its creation native. */
    protected Text(ToLongFunction<NativeObject> create) {
        super(create);
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        applyAroundElements(style);
        style.takeElement("element_cursor_bubble", this::setCursorBubbleElement);
        style.takeElement("element_selection_left_bubble",
                left -> setSelectionBubbleElements(left, mSelectionBubbles[1]));
        style.takeElement("element_selection_right_bubble",
                right -> setSelectionBubbleElements(mSelectionBubbles[0], right));
        style.takeString("text_font", name -> setFont(new Font(name, Font.REGULAR, false)));
    }

    /**
     * If the style has an element for any side, all four are replaced. If it has one for the start or the end, its
     * left and right elements are ignored.
     */
    private void applyAroundElements(Style style) {
        Map<String, Element> at = new HashMap<>();
        for (String side : List.of("left", "top", "right", "bottom", "start", "end")) {
            style.takeElement("element_" + side, element -> at.put(side, element));
        }
        if (at.get("start") != null || at.get("end") != null) {
            setAroundElementsRelative(
                    at.get("start"), at.get("top"), at.get("end"), at.get("bottom"));
        } else if (!at.isEmpty()) {
            setAroundElements(at.get("left"), at.get("top"), at.get("right"), at.get("bottom"));
        }
    }

    /** Moves the cursor to the start. */
    public void setText(String text) {
        mRichText = null;  // first: an observer may set the next one
        nativeSetText(handle, text);
    }

    /** Replaces the text. Editing changes `text` itself. Null is ignored. */
    public void setRichText(RichText text) {
        if (text != null) {
            mRichText = text;
            nativeSetRichText(handle, text.getHandle());
        }
    }

    public String getText() {
        return nativeGetText(handle);
    }

    /** Shown while the text is empty. */
    public void setHint(String hint, int color) {
        nativeSetHint(handle, hint);
        nativeSetHintTextColor(handle, color);
    }

    public void setTextSize(int size) {
        nativeSetTextSize(handle, size);
    }

    /** With automatic sizing, returns the size that was found. */
    public int getTextSize() {
        return nativeGetTextSize(handle);
    }

    /** The text keeps a copy. */
    public void setFont(Font font) {
        nativeSetFont(handle, handleOf(font));
        Reference.reachabilityFence(font);
    }

    public void setAutoFontSize(boolean on) {
        nativeSetAutoFontSize(handle, on, false);
    }

    public void setTextColor(int color) {
        nativeSetTextColor(handle, color);
    }

    public void setTextShadow(float dx, float dy, float radius, int color) {
        nativeSetTextShadow(handle, dx, dy, radius, color);
    }

    /**
     * The sum of a horizontal and a vertical ALIGN constant. Without ALIGN_START the text stands left, also in a
     * right-to-left layout.
     */
    public void setTextAlignment(int alignment) {
        nativeSetTextAlignment(handle, alignment);
    }

    /** Call this before setTextInputType(INPUT_PASSWORD): a later call shows the password in clear. */
    public void setMultipleLine(boolean multiple) {
        nativeSetMultipleLine(handle, multiple);
    }

    /** Further lines are cut off. */
    public void setMaxLines(int lines) {
        nativeSetMaxLines(handle, lines);
    }

    public void setMinLines(int lines) {
        nativeSetMinTextLines(handle, lines);
    }

    public void setLineSpacing(float extra, float multiplier) {
        nativeSetLineSpacing(handle, extra, multiplier);
    }

    public void setJustified(boolean justified) {
        nativeSetJustifyStrategy(handle, justified ? 1 : 0);
    }

    public void setEllipsize(int mode) {
        nativeSetEllipsize(handle, mode);
    }

    /** Needs setEllipsize(MARQUEE). Runs `count` rounds, and fades the text over `fadeWidth` at both edges. */
    public void startAutoScroll(int count, int fadeWidth) {
        nativeSetAutoScrollCount(handle, count);
        nativeSetFadeEffectBoundaryWidth(handle, fadeWidth);
        nativeStartAutoScroll(handle);
    }

    public void stopAutoScroll() {
        nativeStopAutoScroll(handle);
    }

    public void setTextInputType(int type) {
        nativeSetTextInputType(handle, type, false);
    }

    /** Any may be null. */
    public void setAroundElements(Element left, Element top, Element right, Element bottom) {
        mAroundElements = new Element[] {
            withOwnStates(left), withOwnStates(top), withOwnStates(right), withOwnStates(bottom)};
        nativeSetAroundElements(handle, handlesOf(mAroundElements));
    }

    /** Any may be null. Start and end follow the layout direction. */
    public void setAroundElementsRelative(Element start, Element top, Element end, Element bottom) {
        mAroundElements = new Element[] {
            withOwnStates(start), withOwnStates(top), withOwnStates(end), withOwnStates(bottom)};
        nativeSetAroundElementsRelative(handle, handlesOf(mAroundElements));
    }

    private static long[] handlesOf(Element... elements) {
        return Stream.of(elements).mapToLong(Text::handleOf).toArray();
    }

    public void setAroundElementsPadding(int padding) {
        nativeSetAroundElementsPadding(handle, padding);
    }

    /** Filters the present text, and then whatever is set or typed. */
    public void addInputFilter(InputFilter filter) {
        mInputFilters.add(filter);
        if (filter instanceof LengthFilter) {
            nativeAddLengthInputFilter(handle, filter.getHandle());
        } else {  // the native for capitals does the same
            nativeAddCharInputFilter(handle, filter.getHandle());
        }
    }

    public void clearInputFilters() {
        nativeClearInputFilters(handle);
        mInputFilters.clear();
    }

    public void setEditable(boolean editable) {
        useClipboard();
        if (editable && mHelper == null) {
            mHelper = new TextFieldHelper(TextFieldHelper.nativeGetTextFieldHelperHandle(), this);
        }
        nativeSetEditable(handle, editable, handleOf(mHelper));
    }

    /** Null until the text is editable. */
    public TextFieldHelper getHelper() {
        return mHelper;
    }

    /** Draws the cursor of an editable text, which has none by default. */
    public void setCursorElement(Element element) {
        if (element != null) {
            nativeSetTextCursorElement(handle, element.getHandle());
            mCursor = element;
        }
    }

    /** The handle below the cursor. Null brings the default one back. */
    public void setCursorBubbleElement(Element element) {
        nativeSetCursorBubbleElement(handle, handleOf(element));
        mCursorBubble = element;
    }

    /** The handles at the ends of a selection. */
    public void setSelectionBubbleElements(Element left, Element right) {
        nativeSetSelectionLeftBubbleElement(handle, handleOf(left));
        nativeSetSelectionRightBubbleElement(handle, handleOf(right));
        mSelectionBubbles = new Element[] {left, right};
    }

    public void setTextSelectable(boolean selectable) {
        useClipboard();
        nativeSetTextSelectable(handle, selectable);
    }

    public void setSelectionColor(int color) {
        nativeSetSelectionColor(handle, color);
    }

    /** Equal offsets only move the cursor. An offset beyond the text counts as 0. */
    public void setSelection(int start, int end) {
        nativeSetSelection(handle, start, end);
    }

    /** May be larger than getSelectionEnd. -1 before the first selection. */
    public int getSelectionStart() {
        return nativeGetSelectionStart(handle);
    }

    public int getSelectionEnd() {
        return nativeGetSelectionEnd(handle);
    }

    /** Inserts at the cursor, or replaces the selection. An empty string deletes the selection. */
    public void insert(String text) {
        nativeInsertText(handle, text, -1);
    }

    /** Called after each change of the text, in the order in which observers were added. */
    public void addTextObserver(TextObserversHandler observer) {
        if (mTextObserversHandler == null) {
            mTextObserversHandler = (text, start, before, count) -> mTextObservers.forEach(
                    each -> each.onTextChanged(text, start, before, count));
            nativeSetTextObserversHandler(handle, mTextObserversHandler);
        }
        mTextObservers.add(observer);
    }

    public void removeTextObserver(TextObserversHandler observer) {
        mTextObservers.remove(observer);
    }

    /** Used by all texts that are made editable or selectable from now on. Null for none. */
    public static void setClipboard(Clipboard shared) {
        clipboard = shared;
    }

    void useClipboard() {
        Clipboard shared = clipboard;
        if (shared == null || mOnEditingFunctionListener != null) {
            return;
        }
        setEditingFunctionListener(new EditingFunctionListener() {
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
                if (!text.isEmpty()) {  // that would only delete the selection
                    insert(text);
                }
            }

            @Override
            public void onEditStart() {}

            @Override
            public void onEditEnd() {}
        });
    }

    /** Without the line breaks at its end, and with a space for each other one. */
    private static String putOnOneLine(String text) {
        return text.replaceFirst("[\\r\\n]+$", "").replaceAll("\\r\\n|[\\r\\n]", " ");
    }

    /** Replaces the clipboard for this text. */
    public void setEditingFunctionListener(EditingFunctionListener listener) {
        mOnEditingFunctionListener = listener;
        nativeSetOnEditingFunctionCallback(handle, listener);
    }

    /**
     * Call setEditable(true) first, or this throws NullPointerException. Without a listener, Enter leads from a
     * single line to the next field, or from the last to the first.
     */
    public void setEditorActionListener(EditorActionListener listener) {
        mHelper.mEditorActionListener = listener;
        mHelper.nativeSetEditorActionListener(mHelper.getHandle());
    }

    public interface EditorActionListener {
        /** 0 for the Enter key, or an action of the input method. */
        boolean onTextEditorAction(int action);
    }

    public interface TextObserversHandler {
        /**
         * `before` is the length of the whole text before the change. If `count` is above 0, that many characters
         * from `start` on are new. If it is below 0, characters next to `start` were deleted; compare with the
         * old text to see which. While an input method composes, `count` is how much shorter the text became.
         */
        void onTextChanged(String text, int start, int before, int count);
    }

    public interface Clipboard {
        /** Gets the selected text. The selection ends, and the cursor stands behind it. */
        void write(String text);

        /** Empty when it holds no text. */
        String read();
    }

    public interface EditingFunctionListener {
        void onCopy(String text);
        void onPaste();
        void onEditStart();
        void onEditEnd();
    }

    public interface FontVariationsChangeListener {
        /** Make a font with these variations here, and set it. */
        void onFontVariationsChanged(String variations);
    }

    /** Either may be 0. Only a text without a paint has default colours. */
    public static native long nativeGetTextHandle(long paint, long helper);

    // The text, the hint and how they are shown. --------------------------------------------------

    public native void nativeSetText(long handle, String text);
    public native String nativeGetText(long handle);
    public native int nativeLength(long handle);
    /** Keep the rich text alive. 0 changes nothing. */
    public native void nativeSetRichText(long handle, long richText);
    public native void nativeSetHint(long handle, String hint);
    public native String nativeGetHint(long handle);
    /** 0 none, 1 capitals, 2 password, 3 one line, 4 line ends as line feeds. */
    public native void nativeSetTextConversion(long handle, int conversion);
    public native int nativeGetTextConversion(long handle);
    public native boolean nativeIsAllUpperCase(long handle);
    public native boolean nativeIsTextRtl(long handle);
    /** Always empty. */
    public native String nativeGetErrorDialogText(long handle);

    // Colours. A StateColor is copied; one that is returned belongs to the text, and is valid until
    // the next setter of that colour. -------------------------------------------------------------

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

    public native void nativeSetHyperLinkFlag(long handle, int categories);
    public native int nativeGetHyperLinkFlag(long handle);
    public native void nativeSetHyperLinkClickable(long handle, boolean clickable);
    public native boolean nativeIsHyperLinkClickable(long handle);
    /** Only for a rich text. */
    public native void nativeSetHyperLinkColor(long handle, int color);
    public native void nativeSetHyperLinkStateColor(long handle, long colors);
    public native long nativeGetHyperLinkStateColor(long handle);

    // The font and the paint. ---------------------------------------------------------------------

    public native void nativeSetTextSize(long handle, int size);
    public native int nativeGetTextSize(long handle);
    /** Ems. */
    public native void nativeSetLetterSpacing(long handle, float spacing);
    public native float nativeGetLetterSpacing(long handle);
    public native void nativeSetTextHorizontalScale(long handle, float scale);
    public native float nativeGetTextHorizontalScale(long handle);
    public native void nativeSetFont(long handle, long font);
    public native void nativeSetFontFamilyType(long handle, int type);
    public native int nativeGetFontFamilyType(long handle);
    public native void nativeSetFontFeatures(long handle, String features);
    public native String nativeGetFontFeatures(long handle);
    public native void nativeCheckFontVariationsChanged(long handle);
    public native void nativeSetFallbackFontMetricsEnabled(long handle, boolean enabled);
    public native boolean nativeIsFallbackFontMetricsEnabled(long handle);
    /** After a change of the paint that the text was made with. */
    public native void nativeUpdatePaint(long handle);

    // Lines and alignment. ------------------------------------------------------------------------

    /** Takes any conversion away, that of a password too. */
    public native void nativeSetMultipleLine(long handle, boolean multiple);
    public native boolean nativeIsMultipleLine(long handle);
    /** ALIGN bits. False for two of one axis. */
    public native boolean nativeSetTextAlignment(long handle, int alignment);
    public native int nativeGetTextAlignment(long handle);
    public native void nativeSetLineSpacing(long handle, float extra, float multiplier);
    public native float nativeGetLineSpacingExtra(long handle);
    public native float nativeGetLineSpacingMultiplier(long handle);
    public native void nativeSetLineHeight(long handle, int height);
    public native int nativeGetLineHeight(long handle);
    public native int nativeGetLineCount(long handle);
    public native int nativeGetLineBaseLine(long handle, int line);
    /** Writes left, top, right and bottom. */
    public native void nativeGetBoundingRect(long handle, int line, int[] rect);
    public native int nativeGetOffsetByCoordinates(long handle, float x, float y);
    /** 0 none, 1 wider spaces. */
    public native void nativeSetJustifyStrategy(long handle, int strategy);
    public native int nativeGetJustifyStrategy(long handle);
    /** 0 none, 1 normal, 2 full. */
    public native void nativeSetHyphenationStrategy(long handle, int strategy);
    public native int nativeGetHyphenationType(long handle);
    /** 0 greedy, 1 high quality, 2 balanced. */
    public native void nativeSetLineBreakStrategy(long handle, int strategy);
    public native int nativeGetLineBreakStrategy(long handle);
    /** 0 and 1 by the first letter, else as 2 and 3: left to right, right to left. 4 by locale. */
    public native void nativeSetTextDirectionStrategy(long handle, int strategy);
    public native int nativeGetTextDirectionStrategy(long handle);

    // Limits. The getter of a limit that was given in another unit returns -1. ------------------------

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
    public native void nativeOnWindowFocusChanged(long handle, boolean focused);

    // Automatic font size. ------------------------------------------------------------------------

    public native void nativeSetAutoFontSize(long handle, boolean on, boolean userSizeFirst);
    public native boolean nativeGetAutoFontSize(long handle);
    public native void nativeSetAutoFontWrapFirst(long handle, boolean wrapFirst);
    public native void nativeSetAutoFontSizeConfiguration(long handle, int min, int max, int step);
    public native int nativeGetMinAutoFontSize(long handle);
    public native int nativeGetMaxAutoFontSize(long handle);
    public native int nativeGetAutoFontSizeStep(long handle);
    /** Negative sizes are skipped. */
    public native void nativeSetAutoFontSizePreSet(long handle, int[] sizes);
    public native int[] nativeGetAutoFontSizeRule(long handle);
    public native int nativeGetAutoFontSizeRuleSize(long handle);

    // The elements around the text, to be kept alive, and paddings. --------------------------------

    /** Left, top, right and bottom; 0 for none. Fewer than four change nothing. */
    public native void nativeSetAroundElements(long handle, long[] elements);
    /** Start, top, end and bottom. */
    public native void nativeSetAroundElementsRelative(long handle, long[] elements);
    public native void nativeSetAroundElementsPadding(long handle, int padding);
    public native int nativeGetAroundElementsPadding(long handle);
    public native void nativeSetAroundElementsTintList(long handle, long colors);
    public native void nativeRefreshElement(long handle, long element);
    public native void nativeRefreshElementState(long handle);
    public native int nativeGetCombinedPaddingLeft(long handle);
    public native int nativeGetCombinedPaddingTop(long handle);
    public native int nativeGetCombinedPaddingRight(long handle);
    public native int nativeGetCombinedPaddingBottom(long handle);
    public native int nativeGetCombinedPaddingStart(long handle);
    public native int nativeGetCombinedPaddingEnd(long handle);
    public native int nativeGetTextToTopSpace(long handle);
    public native int nativeGetTextToBottomSpace(long handle);
    /** Whether the font's own room above and below the text is kept. */
    public native void nativeSetPaddingForText(long handle, boolean included);
    public native boolean nativeGetPaddingForText(long handle);
    public native void nativeSetFirstBaselineToTopHeight(long handle, int distance);
    public native int nativeGetFirstBaselineToTopHeight(long handle);
    public native void nativeSetLastBaselineToBottomHeight(long handle, int distance);
    public native int nativeGetLastBaselineToBottomHeight(long handle);

    // Filters, to be kept alive. One that is added runs at once. -----------------------------------

    public native void nativeAddCharInputFilter(long handle, long filter);
    public native void nativeAddUpperCaseInputFilter(long handle, long filter);
    /** Also sets the limit for editing, which nativeClearInputFilters lifts. */
    public native void nativeAddLengthInputFilter(long handle, long filter);
    public native void nativeClearInputFilters(long handle);

    // Editing. A negative position stands for that of the cursor. ---------------------------------

    /** The helper may be 0. */
    public native void nativeSetEditable(long handle, boolean editable, long helper);
    public native boolean nativeIsEditable(long handle);
    /** Null unless the text is editable. */
    public native String nativeGetEditableText(long handle);
    public native void nativeAppend(long handle, String text);
    /** A selection is replaced, wherever the position is. -1 is the cursor. */
    public native void nativeInsertText(long handle, String text, int position);
    public native void nativeDeleteText(long handle, int count, boolean backward, int position);
    public native void nativeSetTextInputType(long handle, int type, boolean unused);
    public native int nativeGetTextInputType(long handle);
    public native boolean nativeCanReplaceOnEnter(long handle);
    public native boolean nativeOnTextMenuItemClick(long handle, int id);
    public native void nativeLockEditingState(long handle);
    public native void nativeUnlockEditingState(long handle);
    public native void nativeClearComposingText(long handle);
    public native boolean nativeIsInputMethodActive(long handle);
    public native boolean nativeRequestInputMethodShowKeyboard(long handle);

    // Cursor and selection. -----------------------------------------------------------------------

    public native void nativeSetCursorVisible(long handle, boolean visible);
    public native boolean nativeIsCursorVisible(long handle);
    public native void nativeSetTextCursorElement(long handle, long element);
    public native void nativeSetAutoCursorAdjustmentEnabled(long handle, boolean enabled);
    public native boolean nativeAdjustCursorPosition(long handle);
    public native boolean nativeMoveToPosition(long handle, int position);
    public native void nativeSetTextSelectable(long handle, boolean selectable);
    public native boolean nativeIsTextSelectable(long handle);
    public native void nativeSetAutoSelectEnabled(long handle, boolean enabled);
    public native boolean nativeIsAutoSelectEnabled(long handle);
    public native boolean nativeSetSelection(long handle, int start, int end);
    public native int nativeGetSelectionStart(long handle);
    public native int nativeGetSelectionEnd(long handle);
    public native boolean nativeIsTextSelected(long handle);
    public native boolean nativeIsFocusedByTouch(long handle);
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

    /** Each call adds an observer. Null removes all, those of the engine too. */
    public native void nativeSetTextObserversHandler(long handle, TextObserversHandler listener);
    /** For these two, null changes nothing. */
    public native void nativeSetOnEditingFunctionCallback(
            long handle, EditingFunctionListener listener);
    public native void nativeSetFontVariationsChangeCallback(
            long handle, FontVariationsChangeListener listener);
}
