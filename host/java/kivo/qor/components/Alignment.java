package kivo.qor.components;

/** Where something stands in its room. One of each axis may be joined with `|`. */
public final class Alignment {
    public static final int LEFT = 0x03;
    public static final int HORIZONTAL_CENTER = 0x01;
    public static final int RIGHT = 0x05;
    // START and END follow the layout direction.
    public static final int START = 0x800003;
    public static final int END = 0x800005;

    public static final int TOP = 0x30;
    public static final int VERTICAL_CENTER = 0x10;
    public static final int BOTTOM = 0x50;

    public static final int CENTER = HORIZONTAL_CENTER | VERTICAL_CENTER;
    /** The child's layout decides. */
    public static final int UNSET = -1;

    private Alignment() {}
}
