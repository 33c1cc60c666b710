package kivo.qor.search;

import java.awt.Point;
import java.awt.Rectangle;
import kivo.qor.desktop.Key;

/** How a case is played. */
enum Manner {
    USUAL,
    /** With few frames, which come irregularly. */
    SLOW,
    /** Read from right to left, by a hand that is mirrored too. */
    MIRRORED,
    /** Lying what stands otherwise, in the square below the bar. */
    TURNED;

    /** Where it would be in a usual play; and from there back. */
    Rectangle place(Rectangle place) {
        return switch (this) {
            case MIRRORED -> new Rectangle(
                    Stage.WIDTH - place.x - place.width, place.y, place.width, place.height);
            case TURNED -> new Rectangle(
                    place.y - Stage.TOP, place.x + Stage.TOP, place.height, place.width);
            default -> place;
        };
    }

    Point place(int x, int y) {
        return place(new Rectangle(x, y, 0, 0)).getLocation();
    }

    /** Whether the first key finds the same, as it begins at the upper left corner of the screen. */
    boolean canBeginWith(Key key) {
        return switch (this) {
            case MIRRORED -> key.code() == Key.TAB.code();
            case TURNED -> !key.equals(Key.LEFT) && !key.equals(Key.UP);  // the bar lies in only one way
            default -> true;
        };
    }

    Key key(Key key) {
        if (this == MIRRORED) {
            return key.equals(Key.LEFT) ? Key.RIGHT : key.equals(Key.RIGHT) ? Key.LEFT : key;
        }
        return this != TURNED ? key
                : key.equals(Key.LEFT) ? Key.UP : key.equals(Key.UP) ? Key.LEFT
                : key.equals(Key.RIGHT) ? Key.DOWN : key.equals(Key.DOWN) ? Key.RIGHT : key;
    }
}
