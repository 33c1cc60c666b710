package kivo.qor.search;

import java.util.List;

/**
 * One difference that must not change the outcome. The search plays each random case, and the same case without the
 * difference, and compares what is seen in the end.
 */
interface Relation {
    /** Returns a random case. */
    Case randomCase(CaseGenerator cases);

    /** Returns the same case without the difference. What is seen after it counts as right. */
    Case expectedCase(Case tested);

    /**
     * Returns the subject of a line of `differences`, such as "A key finds nothing". The search
     * simplifies a case only as long as that leads to a difference with the same subject. By
     * default, all differences have the same subject.
     */
    default String subjectOf(String difference) {
        return "";
    }

    /** Returns a line for each difference that is not intended. */
    default List<String> differences(Snapshot expected, Snapshot actual) {
        return expected.differencesTo(actual);
    }

    /** Returns what plays the cases. */
    default CasePlayer newPlayer() {
        return new Player();
    }
}
