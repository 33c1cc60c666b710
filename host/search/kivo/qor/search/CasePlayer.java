package kivo.qor.search;

import java.util.List;

/** Plays cases on a build of the engine. */
interface CasePlayer {
    /**
     * Returns what is seen in the end, and adds a line for each deed to `recipe`. Returns null if
     * a call can't be made because it concerns a part that its list has not built yet.
     */
    Snapshot play(Case played, List<String> recipe);
}
