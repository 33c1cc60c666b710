package kivo.qor.search;

import java.awt.Rectangle;
import java.util.ArrayList;
import java.util.List;
import java.util.Map;
import java.util.function.ToIntFunction;

/**
 * Notes the first jerk of what moves by itself: a step that is longer or shorter than both the one before it and the
 * one after it. A component makes a step in each frame. While a finger leads it, its steps are not checked.
 */
final class MoveChecker {
    /** By how much a step may differ from its neighbours without anybody noticing it, in pixels. */
    private static final int SMALL_DIFFERENCE = 20;
    /** By how much a step may differ when a finger goes down, which may stop what is just gaining speed. */
    private static final int DIFFERENCE_AT_TOUCH = 100;

    /** Where the visible components were after the last frames, by their names. Four frames make three steps. */
    private final List<Map<String, Rectangle>> frames = new ArrayList<>();
    private final List<String> jerks = new ArrayList<>();
    /** Set if a finger has moved since the last frame. */
    private boolean isLed;
    private int framesSinceTouch;

    /** Called before a finger goes down. */
    void touch() {
        framesSinceTouch = 0;
    }

    /** Called when a finger moves. */
    void lead() {
        isLed = true;
    }

    /** Called after each frame, also if nothing was drawn. `time` says which frame this is. */
    void addFrame(String time, Map<String, Rectangle> places) {
        ++framesSinceTouch;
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
            jerks.add(name + " jerks: by " + before + ", " + step + " and " + after + " pixels, up to " + time);
        }
    }

    void addTo(Snapshot snapshot) {
        snapshot.jerks.addAll(jerks);
    }
}
