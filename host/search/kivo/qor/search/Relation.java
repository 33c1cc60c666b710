package kivo.qor.search;

import java.util.List;

/** Two plays of one screen, with a difference that must not matter. */
interface Relation {
    Case any(CaseGenerator cases);

    /** Returns the case that shows what is right. */
    Case reference(Case other);

    /** Returns what a difference is about. One that is cut down stays about the same. */
    default String subjectOf(String difference) {
        return "";
    }

    /** A line for each, without those that are meant. */
    default List<String> differences(Snapshot reference, Snapshot other) {
        return reference.differencesTo(other);
    }
}
