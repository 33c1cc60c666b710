package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * Points are local to the component, in pixels of its parent; deltas count from the last update,
 * velocities are those of the end in pixels per second. `downPoint` is set in onDragDown alone,
 * `startPoint` in onDragStart, `updatePoint` in onDragUpdate and onDragEnd. What is not known is 0:
 * crown and wheel have only deltas. The way since the finger came down is that from the `downPoint` of
 * onDragDown to `updatePoint`: the deltas lack its first pixels, and the last update, as the finger
 * lifts, has hardly any. A component that moves with the finger takes its points along, and so adds its
 * own movement to them: at each update it moves on by that way, and not by the delta. The points lie
 * along its own axes: to move it while it is turned, turn the way between two points by its rotation.
 * The way before a drag starts is caught up by a pixel an update, so after a short drag the component
 * rests some pixels behind the finger.
 *
 * @param takenAway of an end or a cancel: the finger was not lifted, so nothing is dropped
 */
public record DragInfo(Point downPoint, Point startPoint, Point updatePoint, double deltaX,
        double deltaY, double velocityX, double velocityY, boolean takenAway) {
    public DragInfo(Point downPoint, Point startPoint, Point updatePoint, double deltaX,
            double deltaY, double velocityX, double velocityY) {
        this(downPoint, startPoint, updatePoint, deltaX, deltaY, velocityX, velocityY, false);
    }
}
