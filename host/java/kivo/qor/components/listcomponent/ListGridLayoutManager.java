package kivo.qor.components.listcomponent;

/** Packs the items of a list into lanes. */
public class ListGridLayoutManager extends ListLinearLayoutManager {
    private static final class SingleLanes extends LaneInfoHelper {
        @Override
        public int getLaneIndex(int position, int laneCount) {
            return position % laneCount;
        }
    }

    private LaneInfoHelper laneInfoHelper;
    private int laneCount;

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

    /** A count below 1 is ignored. Without a helper, each item gets one lane. */
    public void setLaneCount(int count) {
        if (laneInfoHelper == null) {
            setLaneInfoHelper(new SingleLanes());
        }
        laneCount = count >= 1 ? count : laneCount;
        nativeSetLaneCount(handle, count);
    }

    @Override
    public final void restoreSettings() {
        nativeSetLaneCount(handle, laneCount);
    }

    public static native long nativeGetHandle();

    public native void nativeSetLaneInfoHelper(long handle, long helper);
    public native long nativeGetLaneInfoHelper(long handle);
    /** A count below 1 is ignored, and so is any while there is no helper. */
    public native void nativeSetLaneCount(long handle, int count);
    public native int nativeGetLaneCount(long handle);
    /** A grid always loads from its start. */
    @Override
    public native void nativeSetLoadFromEnd(long handle, boolean fromEnd);
    /** The scroll bar goes by groups of lanes, or else by items. */
    public native void nativeSetReckonScrollbarInfoWithLanes(long handle, boolean withLanes);
    public native boolean nativeIsReckonScrollbarInfoWithLanes(long handle);
}
