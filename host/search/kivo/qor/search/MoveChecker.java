package kivo.qor.search;

import java.awt.Rectangle;
import java.util.ArrayList;
import java.util.IntSummaryStatistics;
import java.util.List;
import java.util.Map;
import java.util.function.ToIntFunction;

/**
 * Notes the first jerk of what moves by itself: a step that is longer or shorter than both the one before it and the
 * one after it. A component makes a step in each frame. While a finger leads it, its steps are not checked.
 *
 * <p>It also notes slips, which only `Steadily` uses: rows of a vertical list that leave the finger, or do not come to
 * rest where they belong.
 */
final class MoveChecker {
    /** By how much a step may differ from its neighbours without anybody noticing it, in pixels. */
    private static final int SMALL_DIFFERENCE = 20;
    /** By how much a step may differ when a finger goes down, which may stop what is just gaining speed. */
    private static final int DIFFERENCE_AT_TOUCH = 100;

    /** Where the visible components were after the last frames, by their names. Four frames make three steps. */
    private final List<Map<String, Rectangle>> frames = new ArrayList<>();
    private final List<String> jerks = new ArrayList<>();
    private final List<String> slips = new ArrayList<>();
    /** Set if a finger has moved since the last frame. */
    private boolean isLed;
    /** How far down it has moved, in pixels. */
    private int lead;
    private int framesSinceTouch;

    /** Called before a finger goes down. */
    void touch() {
        framesSinceTouch = 0;
    }

    /** Called when a finger moves. `down` is how far down, in pixels. */
    void lead(int down) {
        isLed = true;
        lead = down;
    }

    /** Called after each frame, also if nothing was drawn. `time` says which frame this is. */
    void addFrame(String time, Map<String, Rectangle> places) {
        ++framesSinceTouch;
        if (!frames.isEmpty()) {
            checkRows(frames.get(frames.size() - 1), places, time);
        }
        frames.add(places);
        if (frames.size() == 4) {
            places.keySet().forEach(name -> {
                checkSteps(name, time, place -> place.x);
                checkSteps(name, time, place -> place.y);
            });
            frames.remove(0);
        }
        if (isLed) {  // the next step follows the finger
            frames.clear();
            frames.add(places);
            isLed = false;
        }
    }

    /** Checks the last three steps of a component along one axis. */
    private void checkSteps(String name, String time, ToIntFunction<Rectangle> axis) {
        // The control in a row, such as "list 1, item 105's button", may jump when the row gets another height.
        boolean isInRow = name.contains("'s ");
        if (isInRow || !jerks.isEmpty() || !frames.stream().allMatch(places -> places.containsKey(name))) {
            return;
        }
        int[] at = frames.stream().mapToInt(places -> axis.applyAsInt(places.get(name))).toArray();
        int before = at[1] - at[0];
        int step = at[2] - at[1];
        int after = at[3] - at[2];
        int difference = framesSinceTouch <= 2 ? DIFFERENCE_AT_TOUCH : SMALL_DIFFERENCE;
        if (step > Math.max(before, after) + difference || step < Math.min(before, after) - difference) {
            boolean isLong = Math.abs(step) > Math.max(Math.abs(before), Math.abs(after));
            jerks.add(name + (isLong ? " jumps" : " halts") + ": by " + before + ", " + step + " and " + after
                    + " pixels, up to " + time);
        }
    }

    /** Checks that some rows stay in view, and that none moves against the finger, or much further. */
    private void checkRows(Map<String, Rectangle> before, Map<String, Rectangle> now, String time) {
        List<String> rows = before.keySet().stream().filter(name -> name.matches(".*item \\d+")).toList();
        IntSummaryStatistics steps = rows.stream().filter(now::containsKey)
                .mapToInt(name -> now.get(name).y - before.get(name).y).summaryStatistics();
        if (!rows.isEmpty() && steps.getCount() == 0) {
            slips.add("all rows leave the view at once, in " + time);
        }
        int longest = 2 * lead;  // a list waits until the finger has moved a little, and then catches up
        if (isLed && (steps.getMax() > Math.max(longest, 0) + SMALL_DIFFERENCE
                || steps.getMin() < Math.min(longest, 0) - SMALL_DIFFERENCE)) {
            slips.add("rows move by " + steps.getMin() + " to " + steps.getMax()
                    + " pixels under a finger that moves by " + lead + ", in " + time);
        }
    }

    /** Returns whether a list at rest leaves space free that its rows could fill. */
    private static boolean hasHole(Part list, Map<String, Rectangle> places) {
        Rectangle view = places.getOrDefault(list.name(), new Rectangle());
        Rectangle rows = places.keySet().stream().filter(name -> name.startsWith(list.name() + ","))
                .map(places::get).reduce(Rectangle::union).orElse(view);
        int room = list.is(Part.Trait.ROOM) ? Holder.ROOM_LENGTH : 0;
        int above = rows.y - view.y - room;
        int below = view.y + view.height - rows.y - rows.height - room;
        return above > SMALL_DIFFERENCE || below > SMALL_DIFFERENCE && above < -SMALL_DIFFERENCE;
    }

    /** `parts` are those of the screen. */
    void addTo(Snapshot snapshot, List<Part> parts) {
        snapshot.jerks.addAll(jerks);
        snapshot.slips.addAll(slips);
        parts.stream().filter(part -> hasHole(part, snapshot.places)).forEach(part ->
                snapshot.slips.add(part.name() + " leaves space free that its rows could fill"));
    }
}
