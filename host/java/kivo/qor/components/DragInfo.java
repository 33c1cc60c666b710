package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * One event of a drag. `downPoint` is set in onDragDown, `startPoint` in onDragStart, `updatePoint` in onDragUpdate
 * and onDragEnd, the velocities in onDragEnd. The deltas count from the last update. Values that are not set are 0:
 * crown and wheel set only the deltas. Points are measured from the component's corner, in pixels of its parent;
 * velocities are pixels per second.
 *
 * <p>To see how far the finger has moved, compare `updatePoint` with the `downPoint` of onDragDown. The deltas do
 * not add up to that: they lack the first pixels.
 *
 * <p>To move the component with the finger, move it at each update by that same difference. It does not grow from
 * update to update, since the component's corner moves along. If the component is rotated, rotate the difference
 * too. The pixels before the start of the drag are made up for one by one, so after a short drag the component
 * rests some pixels behind the finger.
 *
 * @param takenAway in onDragEnd and onDragCancel: the finger was not lifted, so nothing is dropped
 */
public record DragInfo(Point downPoint, Point startPoint, Point updatePoint, double deltaX,
        double deltaY, double velocityX, double velocityY, boolean takenAway) {
    public DragInfo(Point downPoint, Point startPoint, Point updatePoint, double deltaX,
            double deltaY, double velocityX, double velocityY) {
        this(downPoint, startPoint, updatePoint, deltaX, deltaY, velocityX, velocityY, false);
    }
}
