package kivo.qor.search;

import java.util.List;

/** Plays cases on a build of the engine. */
interface CasePlayer {
    /**
     * Returns what is seen in the end, and adds a line for each deed to `told`. Returns null if the case can't be
     * played, because it calls a part that no list has asked for yet.
     */
    Snapshot play(Case played, List<String> told);
}
