package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * One event of a drag. Each method of {@link Component.DraggedListener} gets other values; the rest is 0:
 *
 * <ul>
 * <li>`onDragDown`: `downPoint`;
 * <li>`onDragStart`: `startPoint`;
 * <li>`onDragUpdate`: `updatePoint`, and the deltas since the last update. Crown and mouse wheel set only the deltas;
 * <li>`onDragEnd`: `updatePoint`, the velocities in pixels per second, and `wasCancelled`;
 * <li>`onDragCancel`: `wasCancelled`.
 * </ul>
 *
 * <p>Points are measured from the component's upper left corner, in pixels of its parent.
 *
 * <p>To let the component follow the finger, keep the `downPoint` of `onDragDown`. At each update, add
 * `updatePoint - downPoint` to the component's translation: this is the way that the component has still to go, because
 * the points are measured from its corner. If the component is rotated, rotate this difference too. Don't add up the
 * deltas instead: the move that starts the drag is missing in them. Ignore updates without an `onDragDown` before: they
 * come from the crown or the mouse wheel.
 *
 * <p>A drag starts only when the finger has moved some pixels. So that the component does not jump by these,
 * `updatePoint` starts behind the finger, and comes at most one pixel nearer with each update. After a short drag, the
 * component still rests some pixels behind the finger.
 *
 * @param wasCancelled the drag was cancelled before the finger was lifted, so nothing is dropped
 */
public record DragInfo(Point downPoint, Point startPoint, Point updatePoint, double deltaX,
        double deltaY, double velocityX, double velocityY, boolean wasCancelled) {
    /** For an event of a drag that was not cancelled. */
    public DragInfo(Point downPoint, Point startPoint, Point updatePoint, double deltaX,
            double deltaY, double velocityX, double velocityY) {
        this(downPoint, startPoint, updatePoint, deltaX, deltaY, velocityX, velocityY,
                /*wasCancelled=*/false);
    }
}
