package kivo.qor.search;

import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;

/** What an application keeps when its screen is built anew: its data, and how its parts were set. */
final class Model {
    private static final int MOST = 100;

    /** Calls after which a part stays as it has been set, in their order. */
    final List<Deed> settings = new ArrayList<>();

    /** The dialogs that are open, the topmost last. */
    final List<Integer> dialogs = new ArrayList<>();

    private final Map<Part, List<Item>> items = new HashMap<>();
    private final Map<Part, Integer> next = new HashMap<>();
    private int first;
    private int most = MOST;

    /** Returns an item for each row, or a single one for a control. The list stays the same. */
    List<Item> itemsOf(Part part) {
        return items.computeIfAbsent(part, this::make);
    }

    private List<Item> make(Part part) {
        List<Item> made = new ArrayList<>();
        part.parts().forEach(inner -> made.add(new Item(inner.id(), inner)));
        for (int left = part.kind().holds() ? Math.min(part.count(), most) : 1; left > 0; --left) {
            made.add(newItem(part));
        }
        made.stream().findFirst().ifPresent(item -> item.leads = true);
        return made;
    }

    Item newItem(Part part) {
        return new Item(MOST * part.id() + next.merge(part, first + 1, (last, one) -> last + 1), null);
    }

    /** No row asks for the focus any more when it is bound. */
    void forgetRequests() {
        items.values().forEach(all -> all.forEach(item -> item.asks = false));
    }

    /** Gives all parts other data, with so many rows at the most. */
    void renew(int mostRows) {
        first = MOST / 2;
        most = mostRows;
        next.clear();
        items.forEach((part, old) -> {
            old.clear();
            old.addAll(make(part));
        });
    }
}
