package kivo.qor.components;

import java.lang.ref.Reference;
import kivo.qor.render.Paint;

/** Index strings on a ring that opens and closes. The engine copies the paints. */
public class IndexBar extends Component {
    public static final int COLLAPSED = 0;
    public static final int OPENING = 1;
    public static final int CLOSING = 2;
    public static final int EXPANDED = 3;

    public interface OnSelectedListener {
        void onSelected(int index);
    }

    public OnSelectedListener mListener;

    public IndexBar() {
        super(self -> nativeGetIndexBarHandle());
        nativeInitIndexBar(handle);
    }

    /** There have to be more strings than the minimum count, at first 1, and fewer than the maximum, at first 30. */
    public void setIndexStrings(String[] strings, Paint paint) {
        nativeSetIndexString(handle, strings, handleOf(paint));
        Reference.reachabilityFence(paint);
    }

    /** The ring and the dot of the selection are as wide as the strokes of their paints. */
    public void setPaints(Paint ring, Paint dot, Paint selectedString) {
        nativeSetIndexPaint(handle, handleOf(ring));
        nativeSetSelectedPaint(handle, handleOf(dot));
        nativeSetStringSelectedPaint(handle, handleOf(selectedString));
        Reference.reachabilityFence(ring);
        Reference.reachabilityFence(dot);
        Reference.reachabilityFence(selectedString);
    }

    /** Without one, the ring fits into the component. */
    public void setRadius(float radius) {
        nativeSetIndexRadius(handle, radius);
    }

    /** The listener is not told. */
    public void select(int index) {
        nativeSetSelectedCount(handle, index);
    }

    public void setExpanded(boolean expanded) {
        nativeSetIndexBarExpandedStatus(handle, expanded);
    }

    public int getStatus() {
        return nativeGetIndexBarStatus(handle);
    }

    public void setOnSelectedListener(OnSelectedListener listener) {
        mListener = listener;
        nativeSetSelectedCallback(handle, listener);
    }

    public static native long nativeGetIndexBarHandle();

    public native void nativeInitIndexBar(long handle);
    public native void nativeSetIndexRadius(long handle, float radius);
    public native float nativeGetIndexRadius(long handle);
    public native void nativeSetIndexPaint(long handle, long paint);
    public native void nativeSetSelectedPaint(long handle, long paint);
    public native void nativeSetStringSelectedPaint(long handle, long paint);
    public native void nativeSetIndexString(long handle, String[] strings, long paint);
    /** Other strings in the same paint; the ring opens anew. */
    public native void nativeLanguageSwitch(long handle, String[] strings);
    public native void nativeSetSelectedCount(long handle, int index);
    /** -1 for none, and for handle 0. */
    public native int nativeGetSelectedCount(long handle);
    public native void nativeSetSelectedString(long handle, String text);
    public native String nativeGetSelectedString(long handle);
    public native void nativeSetIndexBarExpandedStatus(long handle, boolean expanded);
    public native int nativeGetIndexBarStatus(long handle);
    /** The slots of the full circle: 30 to 40. */
    public native void nativeSetMaxCount(long handle, int max);
    public native int nativeGetMaxCount(long handle);
    public native void nativeSetMinCount(long handle, int min);
    public native int nativeGetMinCount(long handle);
    public native void nativeSetMinCountAndMaxCount(long handle, int min, int max);
    public native void nativeSetSelectedCallback(long handle, OnSelectedListener listener);
}
