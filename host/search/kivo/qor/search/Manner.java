package kivo.qor.search;

import java.awt.Point;
import java.awt.Rectangle;
import kivo.qor.desktop.Key;

/** How a case is played. */
enum Manner {
    USUAL,
    /** With few and irregular frames. */
    SLOW,
    /** From right to left. Touches and arrow keys are mirrored too. */
    MIRRORED,
    /** With x and y exchanged below the bar at the top of the screen, also for touches and arrow keys. */
    TURNED;

    /** Converts a place in a usual play to the corresponding one on the screen of this play. */
    Rectangle toScreen(Rectangle place) {
        return switch (this) {
            case MIRRORED -> new Rectangle(
                    Stage.WIDTH - place.x - place.width, place.y, place.width, place.height);
            case TURNED -> new Rectangle(
                    place.y - Stage.TOP, place.x + Stage.TOP, place.height, place.width);
            default -> place;
        };
    }

    /** Converts a point in a usual play to the corresponding one on the screen of this play. */
    Point toScreen(int x, int y) {
        return toScreen(new Rectangle(x, y, 1, 1)).getLocation();
    }

    /** Converts a place on the screen of this play to the corresponding one in a usual play. */
    Rectangle fromScreen(Rectangle place) {
        return toScreen(place);  // to mirror or to turn it again undoes that
    }

    /** Returns the key that does in this play what `key` does in a usual play. */
    Key convert(Key key) {
        return switch (this) {
            case MIRRORED -> exchange(key, Key.LEFT, Key.RIGHT);
            case TURNED -> exchange(exchange(key, Key.LEFT, Key.UP), Key.RIGHT, Key.DOWN);
            default -> key;
        };
    }

    /** Returns `two` for `one`, `one` for `two`, and any other key as it is. */
    private static Key exchange(Key key, Key one, Key two) {
        return key.equals(one) ? two : key.equals(two) ? one : key;
    }
}
