package kivo.qor.utils;

/** A point in the plane. */
public final class Point {
    /** The x and the y. The engine reads and writes them. */
    public final float[] position;

    /** Creates a point. */
    public Point(float x, float y) {
        position = new float[] {x, y};
    }

    /** {@return the distance from the left} */
    public float getX() {
        return position[0];
    }

    /** {@return the distance from the top} */
    public float getY() {
        return position[1];
    }
}
