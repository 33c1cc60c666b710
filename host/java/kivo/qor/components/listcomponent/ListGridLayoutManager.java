package kivo.qor.components.listcomponent;

/** Packs the items of a list into lanes. It takes a lane count only once it has a helper. */
public class ListGridLayoutManager extends ListLinearLayoutManager {
    private LaneInfoHelper laneInfoHelper;

    public ListGridLayoutManager() {
        super(nativeGetHandle());
    }

    /** Null keeps the one before. */
    public void setLaneInfoHelper(LaneInfoHelper helper) {
        nativeSetLaneInfoHelper(handle, handleOf(helper));
        if (helper != null) {
            laneInfoHelper = helper;
        }
    }

    public void setLaneCount(int count) {
        nativeSetLaneCount(handle, count);
    }

    public static native long nativeGetHandle();

    public native void nativeSetLaneInfoHelper(long handle, long helper);
    public native long nativeGetLaneInfoHelper(long handle);
    /** A count below 1 is ignored. */
    public native void nativeSetLaneCount(long handle, int count);
    public native int nativeGetLaneCount(long handle);
    /** A grid always loads from its start. */
    @Override
    public native void nativeSetLoadFromEnd(long handle, boolean fromEnd);
    /** The scroll bar goes by groups of lanes, or else by items. */
    public native void nativeSetReckonScrollbarInfoWithLanes(long handle, boolean withLanes);
    public native boolean nativeIsReckonScrollbarInfoWithLanes(long handle);
}
