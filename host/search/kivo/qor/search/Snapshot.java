package kivo.qor.search;

import java.awt.Rectangle;
import java.awt.image.BufferedImage;
import java.io.IOException;
import java.io.ObjectInputStream;
import java.io.ObjectOutputStream;
import java.io.Serializable;
import java.util.ArrayList;
import java.util.HashSet;
import java.util.List;
import java.util.Map;
import java.util.Optional;
import java.util.Set;
import java.util.TreeMap;
import java.util.TreeSet;
import kivo.qor.desktop.Screen;

/** What can be seen on a screen, by the names of the components. */
final class Snapshot implements Serializable {
    private static final long serialVersionUID = 1;
    /** By how many pixels places may differ, since sizes are rounded. */
    private static final int ROUNDING = 2;
    /** By how much two colours have to differ in one of their channels, or they count as the same. */
    private static final int CONTRAST = 40;
    /** How wide and high a differing area has to be, or it is ignored. An edge that is off by a pixel is thinner. */
    private static final int MIN_AREA_SIDE = 3;
    private static final Frame NO_FRAME = new Frame("none", Map.of());
    /** How the lines of `findOtherMove` begin. */
    static final String MOVE = "a move: ";

    final Map<String, Rectangle> places = new TreeMap<>();
    /** The visible part of each place. */
    final Map<String, Rectangle> visibleParts = new TreeMap<>();
    /**
     * The text or value of each component. Besides, `focus` names the component with the focus, and `heard` lists the
     * calls of listeners.
     */
    final Map<String, String> facts = new TreeMap<>();
    /** The components that are wholly in view, or fill the visible part of the holder around them. */
    final Set<String> whollyVisible = new HashSet<>();
    /** The components that Tab and Shift+Tab have reached. */
    final Set<String> reached = new TreeSet<>();
    /** What keys have done wrong. */
    final List<String> faults = new ArrayList<>();
    /** What has moved with a jerk. */
    final List<String> jerks = new ArrayList<>();
    /** How rows of a vertical list have left the finger, or the place where they belong. */
    final List<String> slips = new ArrayList<>();
    /** The rows to which calls have scrolled, by the names of their holders. */
    final Map<String, String> goals = new TreeMap<>();
    /** The frames in which something has moved. */
    final List<Frame> frames = new ArrayList<>();
    /** Null if the process has ended before. */
    transient BufferedImage picture;

    /** Where the visible components are, by their names. `time` says which frame this is, as "frame 3 after line 1". */
    record Frame(String time, Map<String, Rectangle> places) implements Serializable {}

    private void writeObject(ObjectOutputStream out) throws IOException {
        out.defaultWriteObject();
        out.writeInt(picture.getWidth());
        out.writeObject(Screen.pixelsOf(picture));
    }

    private void readObject(ObjectInputStream in) throws IOException, ClassNotFoundException {
        in.defaultReadObject();
        int width = in.readInt();
        int[] pixels = (int[]) in.readObject();
        picture = new BufferedImage(width, pixels.length / width, BufferedImage.TYPE_INT_ARGB_PRE);
        System.arraycopy(pixels, 0, Screen.pixelsOf(picture), 0, pixels.length);
    }

    boolean hasFocus() {
        return !facts.get("focus").equals("nothing");
    }

    /** Returns whether a text field has the focus, and so shows its cursor. */
    boolean hasCursor() {
        return facts.get("focus").contains(" at letter ");
    }

    /** Returns a line for each difference. Compares the pictures only if there is no other difference. */
    List<String> differencesTo(Snapshot other) {
        List<String> lines = new ArrayList<>();
        for (String name : namesIn(facts, other.facts)) {
            String one = facts.getOrDefault(name, "out of view");
            String two = other.facts.getOrDefault(name, "out of view");
            if (!one.equals(two)) {
                lines.add(name + ": " + one + " | " + two);
            }
        }
        // If only one of the two shows a component, the line of its facts says so already.
        places.forEach((name, place) -> {
            Rectangle otherPlace = other.places.getOrDefault(name, place);
            if (!isNear(place, otherPlace)) {
                lines.add(name + " lies at " + describe(place) + " | " + describe(otherPlace));
            }
        });
        if (lines.isEmpty()) {
            Rectangle area = findDifferingArea(other);
            if (area.width >= MIN_AREA_SIDE && area.height >= MIN_AREA_SIDE) {
                lines.add("picture differs at " + describe(area));
            }
        }
        return lines;
    }

    /** Returns a line for the first frame in which something has moved otherwise than in `other`, if there is one. */
    Optional<String> findOtherMove(Snapshot other) {
        for (int i = 0; i < Math.max(frames.size(), other.frames.size()); ++i) {
            Frame one = i < frames.size() ? frames.get(i) : NO_FRAME;
            Frame two = i < other.frames.size() ? other.frames.get(i) : NO_FRAME;
            if (!one.time.equals(two.time)) {
                return Optional.of(MOVE + "the next one is " + one.time + " | " + two.time);
            }
            for (String name : one.places.keySet()) {
                Rectangle place = one.places.get(name);
                Rectangle otherPlace = two.places.getOrDefault(name, place);
                if (!isNear(place, otherPlace)) {
                    return Optional.of(MOVE + one.time + " brings " + name + " to " + describe(place) + " | "
                            + describe(otherPlace));
                }
            }
        }
        return Optional.empty();
    }

    /** Removes the lines that depend on how far views have scrolled, but keeps a focus that is out of view. */
    static void forgetPlaces(List<String> lines) {
        lines.removeIf(line ->
                !line.startsWith("focus") && line.matches(".*(out of view| lies at |picture).*"));
    }

    private static TreeSet<String> namesIn(Map<String, ?> one, Map<String, ?> two) {
        TreeSet<String> names = new TreeSet<>(one.keySet());
        names.addAll(two.keySet());
        return names;
    }

    private static boolean isNear(Rectangle one, Rectangle two) {
        return Math.abs(one.x - two.x) <= ROUNDING
                && Math.abs(one.y - two.y) <= ROUNDING
                && Math.abs(one.width - two.width) <= ROUNDING
                && Math.abs(one.height - two.height) <= ROUNDING;
    }

    private static String describe(Rectangle place) {
        return place.x + "," + place.y + " " + place.width + "x" + place.height;
    }

    /** Returns the smallest rectangle with all pixels that stand out. Its width is -1 if there are none. */
    private Rectangle findDifferingArea(Snapshot other) {
        int[] one = Screen.pixelsOf(picture);
        int[] two = Screen.pixelsOf(other.picture);
        int width = picture.getWidth();
        Rectangle area = new Rectangle(0, 0, -1, -1);
        // The first and the last row are left out: `standsOut` reads the pixels above and below.
        for (int i = width + 1; i < one.length - width - 1; ++i) {
            if (one[i] != two[i]
                    && (standsOut(one[i], two, i, width) || standsOut(two[i], one, i, width))) {
                area.add(new Rectangle(i % width, i / width, 1, 1));
            }
        }
        return area;
    }

    /**
     * Returns whether the colour differs from the pixel at `index` and from its four neighbours. So
     * an edge that is off by one pixel does not stand out.
     */
    private static boolean standsOut(int color, int[] pixels, int index, int width) {
        for (int near : new int[] {index, index - 1, index + 1, index - width, index + width}) {
            if (difference(color, pixels[near]) < CONTRAST) {
                return false;
            }
        }
        return true;
    }

    /** Returns the difference in the channel in which the two colours differ most. */
    private static int difference(int one, int two) {
        int largest = 0;
        for (int shift = 0; shift < 24; shift += 8) {
            largest = Math.max(largest, Math.abs((one >> shift & 0xFF) - (two >> shift & 0xFF)));
        }
        return largest;
    }
}
