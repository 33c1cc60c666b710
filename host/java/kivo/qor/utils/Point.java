package kivo.qor.utils;

/** A point. The engine reads and writes its position. */
public final class Point {
    /** x, then y. */
    public final float[] position;

    public Point(float x, float y) {
        position = new float[] {x, y};
    }
}
