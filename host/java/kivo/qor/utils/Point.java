package kivo.qor.utils;

/** Its x is `position[0]`, its y `position[1]`. The engine reads and writes them. */
public final class Point {
    public final float[] position;

    public Point(float x, float y) {
        position = new float[] {x, y};
    }
}
