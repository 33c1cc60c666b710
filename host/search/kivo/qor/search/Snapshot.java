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
import java.util.Set;
import java.util.TreeMap;
import java.util.TreeSet;
import kivo.qor.desktop.Screen;

/** What a user has before him, by the names of the components. */
final class Snapshot implements Serializable {
    private static final long serialVersionUID = 1;
    /** In pixels, as sizes are rounded. */
    private static final int ROUNDING = 2;
    /** By how much a channel of a colour has to differ. */
    private static final int CONTRAST = 40;

    final Map<String, Rectangle> places = new TreeMap<>();
    /** What can be seen of the places. */
    final Map<String, Rectangle> parts = new TreeMap<>();
    /** Texts and values, with the focus, and what the listeners have heard. */
    final Map<String, String> facts = new TreeMap<>();
    /** The parts that lie in view as far as there is room. */
    final Set<String> whole = new HashSet<>();
    /** What Tab and Shift+Tab have reached. */
    final Set<String> reached = new TreeSet<>();
    /** What keys have done wrong. */
    final List<String> faults = new ArrayList<>();
    /** By the names of holders: the rows to which they have been sent, or null. */
    final Map<String, String> goals = new TreeMap<>();
    transient BufferedImage picture;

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

    /** A line for each thing in which the other differs; none when they are the same. */
    List<String> differencesTo(Snapshot other) {
        List<String> lines = new ArrayList<>();
        for (String name : namesIn(facts, other.facts)) {
            String one = facts.getOrDefault(name, "out of view");
            String two = other.facts.getOrDefault(name, "out of view");
            if (!one.equals(two)) {
                lines.add(name + ": " + one + " | " + two);
            }
        }
        places.forEach((name, place) -> {
            Rectangle otherPlace = other.places.getOrDefault(name, place);
            if (!isNear(place, otherPlace)) {
                lines.add(name + " lies at " + describe(place) + " | " + describe(otherPlace));
            }
        });
        if (lines.isEmpty()) {
            Rectangle part = differingPart(other);
            if (part.width > 2 && part.height > 2) {
                lines.add("picture differs at " + describe(part));
            }
        }
        return lines;
    }

    /** Leaves out of those lines what depends on how far views have scrolled, but for a focus out of view. */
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

    private Rectangle differingPart(Snapshot other) {
        int[] one = Screen.pixelsOf(picture);
        int[] two = Screen.pixelsOf(other.picture);
        int width = picture.getWidth();
        Rectangle part = new Rectangle(0, 0, -1, -1);
        for (int i = width + 1; i < one.length - width - 1; ++i) {
            if (one[i] != two[i]
                    && (standsOut(one[i], two, i, width) || standsOut(two[i], one, i, width))) {
                part.add(new Rectangle(i % width, i / width, 1, 1));
            }
        }
        return part;
    }

    /** From all pixels around there, so that an edge may lie a little aside. */
    private static boolean standsOut(int color, int[] pixels, int at, int width) {
        for (int near : new int[] {at, at - 1, at + 1, at - width, at + width}) {
            if (difference(color, pixels[near]) < CONTRAST) {
                return false;
            }
        }
        return true;
    }

    private static int difference(int one, int two) {
        int most = 0;
        for (int shift = 0; shift < 24; shift += 8) {
            most = Math.max(most, Math.abs((one >> shift & 0xFF) - (two >> shift & 0xFF)));
        }
        return most;
    }
}
