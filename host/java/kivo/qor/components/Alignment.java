package kivo.qor.components;

/**
 * Constants for the place of a child in its layout. Join a horizontal and a vertical one with `|`:
 * `Alignment.END | Alignment.TOP`. The text inside a {@link Text} has constants of its own, such as
 * `Text.ALIGN_END`.
 */
public final class Alignment {
    /** On the left. */
    public static final int LEFT = 0x03;
    /** In the middle of the width. */
    public static final int HORIZONTAL_CENTER = 0x01;
    /** On the right. */
    public static final int RIGHT = 0x05;
    /** On the left, or on the right if the layout direction is right to left. */
    public static final int START = 0x800003;
    /** On the right, or on the left if the layout direction is right to left. */
    public static final int END = 0x800005;

    /** At the top. */
    public static final int TOP = 0x30;
    /** In the middle of the height. */
    public static final int VERTICAL_CENTER = 0x10;
    /** At the bottom. */
    public static final int BOTTOM = 0x50;

    /** In the middle of width and height. */
    public static final int CENTER = HORIZONTAL_CENTER | VERTICAL_CENTER;
    /** The child has no alignment of its own: its layout chooses the place. */
    public static final int UNSET = -1;

    private Alignment() {}
}
