package kivo.qor.components;

import kivo.qor.render.Canvas;

/**
 * A progress bar in the form of a ring, which begins at the top and fills clockwise. By default it is gray, and
 * cyan up to the progress. If you set elements of your own, use a ShapeElement with the shape ARC: any other is
 * drawn whole, whatever the progress.
 */
public class RoundProgressBar extends ProgressBar {
    public DrawTask mIndeterminateDrawTask;  // draws over the ring; read by the engine at every call

    private Canvas canvasOverRing;  // kept alive: the engine holds only its address

    /** Creates a ring with the progress 0. */
    public RoundProgressBar() {
        super(self -> nativeGetRoundProgressBarHandle());
    }

    /** Sets a task that draws on top of the ring, whenever that is drawn anew. Null removes the task. */
    public void setDrawTaskOverRing(DrawTask task) {
        if (canvasOverRing == null) {
            canvasOverRing = new Canvas();
        }
        mIndeterminateDrawTask = task;
        nativeAddIndeterminateLayerDrawTask(handle, task, canvasOverRing.getHandle());
    }

    /** Creates the native ring. */
    public static native long nativeGetRoundProgressBarHandle();

    /** Sets where the ring begins, clockwise from the top. */
    public native void nativeSetStartAngle(long handle, float degrees);
    public native float nativeGetStartAngle(long handle);
    /** Sets the angle of the whole range, by default 360. */
    public native void nativeSetMaxAngle(long handle, float degrees);
    public native float nativeGetMaxAngle(long handle);
    /** Despite its name, replaces the task of {@link #setDrawTaskOverRing}. */
    public native void nativeAddIndeterminateLayerDrawTask(long handle, DrawTask task, long canvas);
}
