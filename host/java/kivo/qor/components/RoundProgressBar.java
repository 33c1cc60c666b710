package kivo.qor.components;

import kivo.qor.render.Canvas;

/** A progress bar as a ring. Angles are degrees, clockwise from the top. */
public class RoundProgressBar extends ProgressBar {
    public DrawTask mIndeterminateDrawTask;

    private Canvas mIndeterminateCanvas;  // kept alive: the engine holds only its address

    public RoundProgressBar() {
        super(self -> nativeGetRoundProgressBarHandle());
    }

    /** The task draws on top of the ring, at each of its updates. Null removes it. */
    public void setIndeterminateDrawTask(DrawTask task) {
        if (mIndeterminateCanvas == null) {
            mIndeterminateCanvas = new Canvas();
        }
        mIndeterminateDrawTask = task;
        nativeAddIndeterminateLayerDrawTask(handle, task, mIndeterminateCanvas.getHandle());
    }

    public static native long nativeGetRoundProgressBarHandle();

    public native void nativeSetStartAngle(long handle, float degrees);
    public native float nativeGetStartAngle(long handle);
    public native void nativeSetMaxAngle(long handle, float degrees);
    public native float nativeGetMaxAngle(long handle);
    public native void nativeAddIndeterminateLayerDrawTask(long handle, DrawTask task, long canvas);
}
