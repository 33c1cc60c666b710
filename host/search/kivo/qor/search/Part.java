package kivo.qor.search;

import java.io.Serializable;
import java.util.ArrayList;
import java.util.EnumSet;
import java.util.List;
import java.util.Set;
import java.util.StringJoiner;
import java.util.stream.Stream;

/**
 * A part of a screen as plain data: a control, or a holder, which has other parts and then plain rows. So the search
 * can leave a part out, put it elsewhere, and build it in more than one way.
 *
 * @param length   in pixels, along the axis of the holder around it; 0 fills that holder
 * @param rowKind  the kind of control in each plain row
 * @param rowCount the number of plain rows
 * @param parts    the parts of a holder
 */
record Part(int id, Kind kind, Set<Trait> traits, int length, Kind rowKind, int rowCount, List<Part> parts)
        implements Serializable {
    /** `isHolder` relies on the order of the two groups. */
    enum Kind {
        // Holders.
        COLUMN, SCROLL, NESTED_SCROLL, PAGES, DRAWER, LIST, GRID, STAGGERED, LIST_CONTAINER,

        // Controls.
        /** A coloured rectangle, which looks the same when it is turned. */
        BOX,
        LABEL, BUTTON, CHECK, SWITCH, SLIDER, RATING, FIELD,
        /** A text field with several lines. */
        NOTE,
        /** A long text that the user can select. */
        PROSE,
        SEARCH, PICKER, DATE, TABS,
        /** A text that takes no focus. */
        PLAIN;

        boolean isHolder() {
            return compareTo(BOX) < 0;
        }

        boolean isListComponent() {
            return this == LIST || this == GRID || this == STAGGERED;
        }

        /** Returns whether the holder asks for each row only when that comes into view. */
        boolean bindsRows() {
            return isListComponent() || this == LIST_CONTAINER;
        }

        int usualLength() {
            boolean isTall = this == NOTE || this == PROSE || this == PICKER || this == DATE;
            return isHolder() ? 700 : isTall ? 400 : 130;
        }
    }

    /** What is special about a holder. A control has no traits. `isCommon` relies on the order of the two groups. */
    enum Trait {
        /** It is laid out, scrolls or opens horizontally. */
        SIDEWAYS,
        /** The user can pull its content beyond the end. */
        REBOUND,
        /** It animates its rows when the data change. */
        ANIMATED,
        /** It comes to rest only where a row is aligned. */
        SNAPS,
        /** The user can drag its rows after a long press. */
        REORDERS,
        /** The user can swipe its rows away. */
        SWIPES,
        /** Its rows are as long as their texts. */
        LOOSE,
        /** Its first row takes all lanes of a staggered grid. */
        HEADED,
        /** Its content is wider than the screen. */
        WIDE,

        // Only the lists of certain relations have these.
        /** Rows are disabled: most of many, or the last one of a few. */
        SPARSE,
        /** There is free space before the first row and after the last, for bars that lie over the list. */
        ROOM,
        /** The application hides the control beside it while the user scrolls on. */
        HIDES,
        /** The application adds rows at an end that comes near. */
        GROWS;

        boolean isCommon() {
            return compareTo(SPARSE) < 0;
        }
    }

    /** Makes a holder that has other parts and no plain rows. It fills the holder around it. */
    static Part of(int id, Kind kind, List<Part> parts) {
        return new Part(id, kind, Set.of(), 0, Kind.LABEL, 0, parts);
    }

    boolean is(Trait trait) {
        return traits.contains(trait);
    }

    Part with(List<Part> otherParts) {
        return new Part(id, kind, traits, length, rowKind, rowCount, otherParts);
    }

    /** Returns a copy that fills the holder around it. */
    Part filling() {
        return new Part(id, kind, traits, 0, rowKind, rowCount, parts);
    }

    /** Returns this part and all in it. */
    Stream<Part> all() {
        return Stream.concat(Stream.of(this), parts.stream().flatMap(Part::all));
    }

    /**
     * Returns whether the component of this name is in this holder, also if it is in another holder in there. A row has
     * a name like "list 3, item 5".
     */
    boolean containsNamed(String component) {
        return all().anyMatch(part -> component.equals(part.name()) || component.startsWith(part.name() + ","));
    }

    /** Returns all parts that are simpler than this one in one respect. */
    List<Part> simpler() {
        List<Part> simpler = new ArrayList<>();
        Cutter.fewer(parts).forEach(fewer -> simpler.add(with(fewer)));
        for (int i = 0; i < parts.size(); ++i) {
            for (Part part : parts.get(i).simpler()) {
                List<Part> others = new ArrayList<>(parts);
                others.set(i, part);
                simpler.add(with(others));
            }
        }
        for (Trait trait : traits) {
            Set<Trait> fewer = EnumSet.copyOf(traits);
            fewer.remove(trait);
            simpler.add(new Part(id, kind, fewer, length, rowKind, rowCount, parts));
        }
        // A label is simpler than the controls after it in `Kind`.
        if (rowCount > 0 && rowKind.compareTo(Kind.LABEL) > 0) {
            simpler.add(new Part(id, kind, traits, length, Kind.LABEL, rowCount, parts));
        }
        return simpler;
    }

    String name() {
        return kind.name().toLowerCase() + " " + id;
    }

    /** Returns a line for this part and for each part in it. */
    String describe(String indent) {
        StringJoiner line = new StringJoiner(", ", indent, "\n");
        line.add(name());
        traits.forEach(trait -> line.add(trait.name().toLowerCase()));
        if (rowCount > 0) {
            line.add(rowCount + " rows with a " + rowKind.name().toLowerCase());
        }
        StringBuilder lines = new StringBuilder(line.toString());
        parts.forEach(part -> lines.append(part.describe(indent + "  ")));
        return lines.toString();
    }
}
