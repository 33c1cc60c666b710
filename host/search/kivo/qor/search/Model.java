package kivo.qor.search;

import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.stream.Stream;

/**
 * The application's data, the properties that it has set, and its open dialogs. A new screen can be built from the
 * same model.
 */
final class Model {
    /** The greatest number of plain rows in a holder, which are those that no part fills. */
    private static final int MAX_ROWS = 100;
    private static final int IDS_PER_PART = 100;
    /**
     * In a SPARSE holder with more rows than this, one of so many is enabled. They are more than fit on the screen. In
     * one with fewer rows, the last one is disabled.
     */
    private static final int ROWS_PER_ENABLED_ONE = 20;

    /** The calls that have set a property of a part, in their order. A new screen repeats them. */
    final List<Deed> settings = new ArrayList<>();

    /** The options of the open dialogs, as in `Dialogs`, the topmost last. */
    final List<Integer> dialogs = new ArrayList<>();

    private final Map<Part, List<Item>> items = new HashMap<>();
    /** The number of the newest item of each part. */
    private final Map<Part, Integer> numbers = new HashMap<>();
    /** Item numbers start after this one, so that new data have other ids. */
    private int numberOffset;
    private int maxRows = MAX_ROWS;

    /**
     * Returns the items of a holder, first those of its parts and then those of its plain rows, or the single item of a
     * control. Always returns the same list for a part.
     */
    List<Item> itemsOf(Part part) {
        return items.computeIfAbsent(part, this::make);
    }

    private List<Item> make(Part part) {
        List<Item> made = new ArrayList<>();
        part.parts().forEach(inner -> made.add(new Item(inner.id(), inner)));
        int newItems = part.kind().isHolder() ? Math.min(part.rowCount(), maxRows) : 1;  // a control has one item
        for (int i = 0; i < newItems; ++i) {
            made.add(newItem(part));
        }
        made.stream().findFirst().ifPresent(item -> item.isHeader = true);
        return made;
    }

    /** Returns a new item for a plain row of the holder, or for the control. */
    Item newItem(Part part) {
        int number = numbers.getOrDefault(part, numberOffset) + 1;
        numbers.put(part, number);
        Item item = new Item(IDS_PER_PART * part.id() + number, null);
        boolean isLong = part.rowCount() > ROWS_PER_ENABLED_ONE;
        item.enabled = !part.is(Part.Trait.SPARSE)
                || (isLong ? number % ROWS_PER_ENABLED_ONE == 1 : number < part.rowCount());
        return item;
    }

    /** Returns the names of all controls and plain rows in the part, in the order of Tab. */
    Stream<String> namesIn(Part part) {
        return !part.kind().isHolder() ? Stream.of(part.name()) : itemsOf(part).stream()
                .flatMap(item -> item.part != null ? namesIn(item.part) : Stream.of(Row.nameOf(part, item)));
    }

    /** After this, no control asks for the focus when it shows its item. */
    void forgetRequests() {
        items.values().forEach(all -> all.forEach(item -> item.asksForFocus = false));
    }

    /** Gives all parts other items, with at most `newMaxRows` plain rows each. */
    void renew(int newMaxRows) {
        numberOffset = IDS_PER_PART / 2;
        maxRows = newMaxRows;
        numbers.clear();
        items.forEach((part, old) -> {
            old.clear();
            old.addAll(make(part));
        });
    }
}
