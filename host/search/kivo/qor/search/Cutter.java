package kivo.qor.search;

import java.util.ArrayList;
import java.util.List;
import java.util.Optional;
import java.util.function.Predicate;

/** Brings a case down to the fewest parts and deeds. */
final class Cutter {
    private Cutter() {}

    /** For which the fact still holds. */
    static Case cut(Case whole, Predicate<Case> holds) {
        Case least = whole;
        for (Optional<Case> next = Optional.of(whole); next.isPresent();
                next = least.simpler().filter(holds).findFirst()) {
            least = next.get();
        }
        return least;
    }

    /** The list without one half, without one quarter and so on, down to a single one. */
    static <T> List<List<T>> fewer(List<T> all) {
        List<List<T>> lists = new ArrayList<>();
        for (int length = Math.max(all.size() / 2, 1); length > 0 && !all.isEmpty(); length /= 2) {
            for (int start = 0; start < all.size(); start += length) {
                List<T> fewer = new ArrayList<>(all);
                fewer.subList(start, Math.min(start + length, all.size())).clear();
                lists.add(fewer);
            }
        }
        return lists;
    }
}
