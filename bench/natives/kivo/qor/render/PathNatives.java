package kivo.qor.render;

/**
 * Calls natives of {@link Path} for a path that only has a handle. Points and rectangles may be of any class with the
 * fields that the natives read.
 */
public final class PathNatives {
    private PathNatives() {}

    public static void lineTo(long path, float x, float y) {
        Path.nativeLineTo(path, x, y);
    }

    public static void quadTo(long path, Object control, Object end) {
        Path.nativeQuadTo(path, control, end);
    }

    public static void cubicTo(long path, Object control1, Object control2, Object end) {
        Path.nativeCubicTo(path, control1, control2, end);
    }

    public static void addCircle(long path, Object center, float radius) {
        Path.nativeAddCircle(path, center, radius, Path.CLOCKWISE);
    }

    public static void addRect(long path, Object rect) {
        Path.nativeAddRect(path, rect, Path.CLOCKWISE);
    }

    public static void addRoundRect(long path, Object rect, float[] radii) {
        Path.nativeAddRoundRect(path, rect, radii, radii.length, Path.CLOCKWISE);
    }
}
