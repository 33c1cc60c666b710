package kivo.qor.search;

import java.util.ArrayList;
import java.util.List;
import java.util.function.Predicate;

/** Shrinks a failing case. */
final class Cutter {
    private Cutter() {}

    /** Simplifies the case step by step, as long as the simpler case still fails. */
    static Case cut(Case whole, Predicate<Case> stillFails) {
        return whole.simpler().filter(stillFails).findFirst().map(simpler -> cut(simpler, stillFails)).orElse(whole);
    }

    /** Returns shorter copies of the list. Each lacks one half, one quarter and so on, down to a single element. */
    static <T> List<List<T>> fewer(List<T> all) {
        List<List<T>> lists = new ArrayList<>();
        for (int length = Math.max(all.size() / 2, 1); length > 0 && !all.isEmpty(); length /= 2) {
            for (int start = 0; start < all.size(); start += length) {
                List<T> shorter = new ArrayList<>(all);
                shorter.subList(start, Math.min(start + length, all.size())).clear();
                lists.add(shorter);
            }
        }
        return lists;
    }
}
