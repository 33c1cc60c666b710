package kivo.qor.search;

import java.util.List;

/** Two plays of one screen, with a difference that must not matter. */
interface Relation {
    Case any(Chance chance);

    /** The same case as it shows what is right. */
    Case plain(Case other);

    /** A line for each, without those that are meant. */
    default List<String> differences(Sight plain, Sight other) {
        return plain.differencesTo(other);
    }
}
