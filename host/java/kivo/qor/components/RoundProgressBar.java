package kivo.qor.components;

import kivo.qor.render.Canvas;

/**
 * A progress bar in the form of a ring, which begins at the top and fills clockwise. By default it is gray, and
 * cyan up to the progress. If you set elements of your own, use a ShapeElement with the shape ARC: any other is
 * drawn whole, whatever the progress.
 *
 * <p>The ring is 20 pixels thick. `setProgressColor` and `setProgressColors` make the progress thinner, unless you call
 * `setProgressWidth` before. `setDividerLines` makes the ring dashed, whatever the thickness and the colour.
 */
public class RoundProgressBar extends ProgressBar {
    DrawTask mIndeterminateDrawTask;  // draws over the ring; read by the engine at every call

    private Canvas canvasOverRing;  // kept alive: the engine holds only its address

    /** Creates a ring with the progress 0. */
    public RoundProgressBar() {
        super(self -> nativeGetRoundProgressBarHandle());
    }

    /** Sets where the ring begins, in degrees clockwise from the top. It is ignored while the ring is indeterminate. */
    public void setStartAngle(float degrees) {
        nativeSetStartAngle(handle, degrees);
    }

    /** {@return where the ring begins, or 0 while it is indeterminate} */
    public float getStartAngle() {
        return nativeGetStartAngle(handle);
    }

    /**
     * Sets the angle of the whole range in degrees, by default 360. A smaller one leaves a gap. It is ignored while the
     * ring is indeterminate.
     */
    public void setMaxAngle(float degrees) {
        nativeSetMaxAngle(handle, degrees);
    }

    /** {@return the angle of the whole range in degrees} */
    public float getMaxAngle() {
        return nativeGetMaxAngle(handle);
    }

    /** Sets a task that draws on top of the ring, whenever that is drawn anew. Null removes the task. */
    public void setDrawTaskOverRing(DrawTask task) {
        if (canvasOverRing == null) {
            canvasOverRing = new Canvas();
        }
        mIndeterminateDrawTask = task;
        nativeAddIndeterminateLayerDrawTask(handle, task, canvasOverRing.getHandle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetRoundProgressBarHandle();
    native void nativeSetStartAngle(long handle, float degrees);
    native float nativeGetStartAngle(long handle);
    native void nativeSetMaxAngle(long handle, float degrees);
    native float nativeGetMaxAngle(long handle);
    /** Despite its name, replaces the task of {@link #setDrawTaskOverRing}. */
    native void nativeAddIndeterminateLayerDrawTask(long handle, DrawTask task, long canvas);
}
