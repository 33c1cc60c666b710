package kivo.qor.components;

import java.lang.ref.Reference;
import kivo.qor.render.Paint;

/**
 * A ring of short texts, such as the letters of a contact list, which opens and closes. The user
 * chooses a text by a tap, and cannot do so by keys. The ring shows nothing until you call
 * `setIndexStrings` and `setPaints`. The paints are copied.
 */
public class IndexBar extends Component {
    /** The ring is closed, and shows at most four of the texts. */
    public static final int COLLAPSED = 0;
    /** The ring is opening. */
    public static final int OPENING = 1;
    /** The ring is closing. */
    public static final int CLOSING = 2;
    /** The ring is open, and shows all texts. */
    public static final int EXPANDED = 3;

    OnSelectedListener mListener;  // read by the engine at every call

    /** Creates a bar without texts. */
    public IndexBar() {
        super(self -> nativeGetIndexBarHandle());
        nativeInitIndexBar(handle);
    }

    /**
     * Sets 2 to 29 texts, and the paint of those that are not selected. After `setMaxCount` there can be more. Another
     * number of texts is an error, and nothing changes. Nothing is selected afterwards.
     */
    public void setIndexStrings(String[] strings, Paint paint) {
        nativeSetIndexString(handle, strings, handleOf(paint));
        Reference.reachabilityFence(paint);
    }

    /** Sets other texts with the same paint, for example in another language. The ring then opens again. */
    public void setIndexStrings(String[] strings) {
        nativeLanguageSwitch(handle, strings);
    }

    /** Sets how many texts have space on the full circle: from 30, the default, to 40. There have to be fewer texts. */
    public void setMaxCount(int max) {
        nativeSetMaxCount(handle, max);
    }

    /** {@return what `setMaxCount` sets} */
    public int getMaxCount() {
        return nativeGetMaxCount(handle);
    }

    /**
     * Sets the paints of the ring, of the dot below the selected text, and of the selected text. The ring and
     * the dot are as wide as the strokes of their paints: set a stroke width.
     */
    public void setPaints(Paint ring, Paint dot, Paint selectedString) {
        nativeSetIndexPaint(handle, handleOf(ring));
        nativeSetSelectedPaint(handle, handleOf(dot));
        nativeSetStringSelectedPaint(handle, handleOf(selectedString));
        Reference.reachabilityFence(ring);
        Reference.reachabilityFence(dot);
        Reference.reachabilityFence(selectedString);
    }

    /** Sets the radius of the ring in pixels. By default the ring fits into the component. */
    public void setRadius(float radius) {
        nativeSetIndexRadius(handle, radius);
    }

    /** {@return what `setRadius` sets} */
    public float getRadius() {
        return nativeGetIndexRadius(handle);
    }

    /** Selects the text with this index. The listener is not called. */
    public void select(int index) {
        nativeSetSelectedCount(handle, index);
    }

    /** Selects this text. The listener is not called. */
    public void select(String text) {
        nativeSetSelectedString(handle, text);
    }

    /** {@return the index of the selected text, or -1} */
    public int getSelectedIndex() {
        return nativeGetSelectedCount(handle);
    }

    /** {@return the selected text, or an empty one} */
    public String getSelectedString() {
        return nativeGetSelectedString(handle);
    }

    /** Opens or closes the ring. A ring that is moving does it when it has come to rest. */
    public void setExpanded(boolean expanded) {
        nativeSetIndexBarExpandedStatus(handle, expanded);
    }

    /** {@return COLLAPSED, OPENING, CLOSING or EXPANDED} */
    public int getStatus() {
        return nativeGetIndexBarStatus(handle);
    }

    /**
     * Sets a listener that is called when the user chooses a text. Without a listener, the user cannot choose any.
     * Null removes the listener.
     */
    public void setOnSelectedListener(OnSelectedListener listener) {
        mListener = listener;
        nativeSetSelectedCallback(handle, listener);
    }

    /** See {@link #setOnSelectedListener}. */
    public interface OnSelectedListener {
        /** Called with the index of the text that the user has chosen. */
        void onSelected(int index);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetIndexBarHandle();
    native void nativeInitIndexBar(long handle);
    native void nativeSetIndexRadius(long handle, float radius);
    native float nativeGetIndexRadius(long handle);
    native void nativeSetIndexPaint(long handle, long paint);
    native void nativeSetSelectedPaint(long handle, long paint);
    native void nativeSetStringSelectedPaint(long handle, long paint);
    native void nativeSetIndexString(long handle, String[] strings, long paint);
    native void nativeLanguageSwitch(long handle, String[] strings);
    /** Despite its name, selects the text with this index. */
    native void nativeSetSelectedCount(long handle, int index);
    /** Despite its name, returns the index of the selected text; -1 for none, and for handle 0. */
    native int nativeGetSelectedCount(long handle);
    native void nativeSetSelectedString(long handle, String text);
    native String nativeGetSelectedString(long handle);
    native void nativeSetIndexBarExpandedStatus(long handle, boolean expanded);
    native int nativeGetIndexBarStatus(long handle);
    native void nativeSetMaxCount(long handle, int max);
    native int nativeGetMaxCount(long handle);
    native void nativeSetMinCount(long handle, int min);
    native int nativeGetMinCount(long handle);
    native void nativeSetMinCountAndMaxCount(long handle, int min, int max);
    native void nativeSetSelectedCallback(long handle, OnSelectedListener listener);
}
