package kivo.qor.search;

import java.awt.Point;
import java.awt.Rectangle;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.Map;
import java.util.Random;
import java.util.StringJoiner;
import kivo.qor.desktop.Hand;
import kivo.qor.desktop.Key;
import kivo.qor.desktop.Screen;

/**
 * Plays cases one after the other on one screen.
 *
 * <p>`play` builds a `Stage` with the parts of the case. For each deed, `act` sends touches and keys to the screen, or
 * makes a call on the stage, and `waitFor` lets the pause pass. Before each frame, `pass` makes the interruptions that
 * are due, and after it `recordFrame` notes where everything is. In the end, `look` returns what can be seen.
 */
final class Player implements CasePlayer {
    /** The size of the pictures, as a share of the screen's. */
    private static final float SCALE = 0.25f;
    private static final int LONG_PRESS_FRAMES = 40;
    /** How long anything moves after a key. Then only a cursor still blinks. */
    private static final int LONGEST_MOVE_MS = 700;
    /** For how many frames the page can be away. */
    private static final int LONGEST_AWAY = 30;
    /**
     * For how many frames a finger rests before it is lifted, so that it flings nothing. The engine computes the speed
     * of a finger from its last 20 positions.
     */
    private static final int FRAMES_AT_REST = 20;
    /** How far a moving finger trembles, in pixels. */
    private static final int TREMBLING = 3;
    /** How far a stroke may deviate to a side, in percent of its length. */
    private static final int STEEPEST_SLANT = 27;
    private static final List<Key> KEYS = List.of(Key.TAB, Key.TAB, Key.TAB, Key.TAB.withShift(), Key.UP,
            Key.DOWN, Key.DOWN, Key.LEFT, Key.RIGHT, Key.ENTER, Key.BACKSPACE, Key.PAGE_UP, Key.PAGE_DOWN,
            Key.HOME, Key.END);

    private final Hand hand = new Hand(Stage.WIDTH, Stage.HEIGHT, SCALE) {
        @Override
        public boolean frame(int milliseconds) {
            boolean isDrawn = super.frame(milliseconds);
            ++framesSinceCause;
            if (stage != null) {
                if (isDrawn) {
                    recordFrame();
                }
                moveChecker.addFrame(describeTime(), places);
            }
            return isDrawn;
        }
    };
    private Part screen;
    private Stage stage;
    private FocusChecker focusChecker;
    private MoveChecker moveChecker;
    private Manner manner;
    private Machine machine;
    private List<String> recipe;
    /** The deed whose interruptions `pass` makes; null before the first deed and after the last. */
    private Deed deed;
    /** The number of frames since the deed has begun. */
    private int frame;
    /** The places of the visible components in the last frame, by their names. */
    private Map<String, Rectangle> places;
    /** What the present frames follow: the start, a line of the recipe, or a key. */
    private String cause;
    /** The number of frames since the cause, also of those in which nothing was drawn. */
    private int framesSinceCause;
    /** The longest step that a visible component has made in a single frame since the cause, in pixels. */
    private int longestStep;
    /** See `Snapshot`. */
    private final List<Snapshot.Frame> frames = new ArrayList<>();
    /** Cleared when a call can't be made because its part has not been built yet. */
    private boolean isPossible;

    @Override
    public Snapshot play(Case played, List<String> recipe) {
        this.recipe = recipe;
        isPossible = true;
        stage = null;
        frames.clear();
        deed = null;
        screen = played.screen();
        hand.screen.show(() -> null);  // removes the case before
        hand.rest();
        hand.key(Key.ESCAPE);  // ends touch mode, in which few components can take the focus
        manner = played.manner();
        machine = new Machine(hand, manner == Manner.SLOW);
        beginMove("the start");
        show(new Model());
        if (played.pause() == 0) {
            recipe.add("before the first frame:");
        }
        waitFor(played.pause());
        for (Deed next : played.deeds()) {
            deed = next;
            frame = 0;
            recipe.add("");  // the line of the deed, before those of its interruptions
            int line = recipe.size() - 1;
            beginMove("line " + (line + 1));
            recipe.set(line, act(next) + describeWait(next));
            waitFor(next.pause());
            if (next.pause() == Deed.REST) {
                focusChecker.check();
            }
        }
        deed = null;
        boolean rests = machine.rest();
        return isPossible ? look(rests) : null;
    }

    private void show(Model model) {
        hand.screen.show(() -> {
            stage = new Stage(hand.screen, screen, model);
            places = Map.of();
            stage.root.setRightToLeft(manner == Manner.MIRRORED);
            return stage.root;
        });
        focusChecker = new FocusChecker(stage, this::pressKeyAndRest, this::run);
        moveChecker = new MoveChecker();
    }

    private static String describeWait(Deed done) {
        return switch (done.pause()) {
            case Deed.REST -> "";
            case Deed.STILL -> ", until it seems at rest";
            default -> ", and " + done.pause() + " frames later";
        };
    }

    private Snapshot look(boolean isAtRest) {
        Snapshot snapshot = hand.screen.ask(stage::look);
        focusChecker.addTo(snapshot);
        moveChecker.addTo(snapshot, screen.parts());
        if (!isAtRest) {
            snapshot.slips.add("the screen never comes to rest");
        }
        snapshot.frames.addAll(frames);
        snapshot.places.replaceAll((name, place) -> manner.fromScreen(place));
        snapshot.picture = hand.screen.newPicture();
        hand.screen.finishDrawing();
        hand.screen.read(snapshot.picture);
        int pixelsOfBar = snapshot.picture.getWidth() * (int) (Stage.TOP * SCALE);
        Arrays.fill(Screen.pixelsOf(snapshot.picture), 0, pixelsOfBar, 0);  // the bar at the top is not compared
        return snapshot;
    }

    // Time. ---------------------------------------------------------------------------------------

    private void waitFor(int frames) {
        if (frames == Deed.REST) {
            pass(framesToLastInterruption());
            machine.rest();
        } else if (frames == Deed.STILL) {
            machine.waitUntilStill();
        } else {
            pass(frames);
        }
    }

    /** Returns how many frames have to pass until all interruptions of the deed have been made. */
    private int framesToLastInterruption() {
        int last = deed == null ? -1
                : deed.interruptions().stream().mapToInt(Deed.Interruption::frame).max().orElse(-1);
        return Math.max(0, last + 1 - frame);
    }

    /** Lets frames pass, and makes the interruptions that are due. */
    private void pass(int frames) {
        for (int i = 0; i < frames; ++i) {
            if (deed != null) {
                deed.interruptions().stream().filter(other -> other.frame() == frame)
                        .forEach(other -> recipe.add("    in frame " + frame + " " + call(other.deed())));
            }
            ++frame;
            machine.tick();
        }
    }

    /** Called before anything that can move components. */
    private void beginMove(String cause) {
        this.cause = cause;
        framesSinceCause = 0;
        longestStep = 0;
    }

    /** Called on the UI thread after each drawn frame. If anything has moved, notes where everything is now. */
    private void recordFrame() {
        Map<String, Rectangle> before = places;
        places = stage.findPlaces();
        if (!places.equals(before)) {
            frames.add(new Snapshot.Frame(describeTime(), places));
            longestStep = Math.max(longestStep, longestWayFrom(before));
        }
    }

    private String describeTime() {
        return "frame " + framesSinceCause + " after " + cause;
    }

    /** Returns how far the component that has moved most is from its place in `before`, in pixels. */
    private int longestWayFrom(Map<String, Rectangle> before) {
        return places.entrySet().stream().mapToInt(now -> (int) now.getValue().getLocation().distance(
                before.getOrDefault(now.getKey(), now.getValue()).getLocation())).max().orElse(0);
    }

    /** Runs the task on the UI thread, and waits for its end. */
    private void run(Runnable task) {
        hand.screen.ask(() -> {
            task.run();
            return null;
        });
    }

    // Deeds. --------------------------------------------------------------------------------------
    // The functions that return a text describe for the recipe what they have done.

    /** Makes the call, and in the same task its interruptions with SAME_TASK. */
    private String call(Deed call) {
        StringJoiner descriptions = new StringJoiner(", and at once ");
        run(() -> {
            makeCall(descriptions, call);
            call.interruptions().stream().filter(other -> other.frame() == Deed.SAME_TASK)
                    .forEach(other -> makeCall(descriptions, other.deed()));
        });
        return descriptions.toString();
    }

    private void makeCall(StringJoiner descriptions, Deed call) {
        String description = stage.call(call);
        isPossible &= description != null;
        descriptions.add(description);
    }

    private String act(Deed next) {
        Random random = new Random(next.seed());
        return switch (next.kind()) {
            case LEAVE, RESIZE, BLUR, LEAVE_FOCUS_TO_ENGINE -> leaveAndComeBack(next, random);
            case START, RENEW -> startOver(next);
            case REBUILD -> rebuild();
            case RESUME -> resume();
            case PRESS -> focusChecker.pressAnyKey(random);
            case PRESS_WHILE_DISABLED -> focusChecker.pressWhileDisabled(random);
            case WALK -> focusChecker.walkAround(random);
            case TYPE -> typeLetters(/*atOnce=*/next.pause() == 0);
            case KEY -> pressKeyRepeatedly(random);
            case KEY_FROM_FOCUS -> startFromFocus() + pressKeyRepeatedly(random);
            case CROWN -> turnCrown(random);
            default -> next.kind().isCall() ? call(next) : touchPart(next, random);
        };
    }

    private String leaveAndComeBack(Deed leave, Random random) {
        String left = call(leave);
        int frames = random.nextInt(LONGEST_AWAY);
        pass(frames);
        run(stage::comeBack);
        return left + " for " + frames + " frames";
    }

    private String startOver(Deed start) {
        pressKey(Key.ESCAPE, /*atOnce=*/false);  // ends touch mode, as in `play`
        String started = call(start);
        machine.rest();
        stage.forget();  // what the listeners have reported so far
        return started;
    }

    private String rebuild() {
        show(stage.model);
        return "the screen is built anew";
    }

    private String resume() {
        List<Deed> turns = hand.screen.ask(stage::turnsToPresentPlaces);
        show(stage.model);
        for (Deed turn : turns) {
            machine.rest();
            run(() -> stage.call(turn));
        }
        return "the screen is built anew, at the same places";
    }

    private String typeLetters(boolean atOnce) {
        "abc".chars().forEach(typed -> pressKey(Key.of((char) typed), atOnce));
        return "type 'abc'";
    }

    private String startFromFocus() {
        if (hand.screen.ask(() -> stage.root.findFocus() != null)) {
            return "";
        }
        pressKey(Key.TAB, /*atOnce=*/false);
        return "press Tab, then ";
    }

    private String pressKeyRepeatedly(Random random) {
        Key key = KEYS.get(random.nextInt(KEYS.size()));
        int times = 1 + random.nextInt(4);
        for (int i = 0; i < times; ++i) {
            pressKey(key, /*atOnce=*/false);
        }
        return "press " + key.code() + " " + times + " times";
    }

    private String turnCrown(Random random) {
        int turn = random.nextInt(-5, 6);
        hand.screen.turnCrown(turn);
        return "turn the crown by " + turn;
    }

    /** Presses and releases the key. Unless `atOnce` is set, a frame passes after each. */
    private void pressKey(Key key, boolean atOnce) {
        hand.screen.key(manner.convert(key), /*down=*/true);
        focusChecker.noteFound();
        pass(atOnce ? 0 : 1);
        hand.screen.key(manner.convert(key), /*down=*/false);
        pass(atOnce ? 0 : 1);
    }

    private void pressKeyAndRest(Key key) {
        String focusBefore = nameOfFocus();
        Map<String, Rectangle> placesBefore = places;
        beginMove("key " + key.code() + (key.shift() ? " with Shift" : "") + " from " + focusBefore);
        pressKey(key, /*atOnce=*/false);
        hand.rest(LONGEST_MOVE_MS);
        if (deed.interruptions().isEmpty()) {  // a change of the data may move everything at once
            focusChecker.checkScroll(focusBefore, nameOfFocus(), longestWayFrom(placesBefore), longestStep);
        }
    }

    private String nameOfFocus() {
        return hand.screen.ask(() -> stage.nameOf(stage.focused()));
    }

    // Touches. ------------------------------------------------------------------------------------
    // Places and distances are those of a usual play, which is neither mirrored nor turned. They are converted only for
    // the screen.

    /**
     * A straight way from x, y: `length` pixels along one axis, and `deviation` pixels along the other. Negative ones
     * lead to the left or up.
     */
    private record Stroke(int x, int y, int length, int deviation, boolean isSideways) {
        int dx() {
            return isSideways ? length : deviation;
        }

        int dy() {
            return isSideways ? deviation : length;
        }
    }

    /** Touches the part, or turns the wheel over it. */
    private String touchPart(Deed next, Random random) {
        Part part = screen.all().filter(each -> each.id() == next.part()).findFirst().orElse(null);
        Rectangle place = part == null ? new Rectangle() : anyPlaceIn(part, random);
        if (place.isEmpty()) {  // out of view, or left out while a case was simplified
            return "nothing";
        }
        Stroke stroke = anyStroke(part, place, random);
        if (next.kind() == Deed.Kind.WHEEL) {
            return turnWheel(stroke);
        }
        focusChecker.touch();
        moveChecker.touch();
        String atPlace = " at " + stroke.x + "," + stroke.y;
        String fromPlace = " from " + stroke.x + "," + stroke.y + " by " + stroke.dx() + "," + stroke.dy();
        switch (next.kind()) {
            case TAP -> {
                hold(stroke.x, stroke.y, /*frames=*/3);
                return "tap" + atPlace;
            }
            case LONG_PRESS -> {
                hold(stroke.x, stroke.y, LONG_PRESS_FRAMES);
                return "long press" + atPlace;
            }
            case DRAG -> {
                drag(stroke, /*framesBefore=*/1, /*moves=*/12, FRAMES_AT_REST, random);
                return "drag" + fromPlace;
            }
            case FLING -> {
                int moves = random.nextInt(4, 12);
                drag(stroke, /*framesBefore=*/1, moves, /*framesAfter=*/0, random);
                return "fling" + fromPlace + " in " + moves + " frames";
            }
            case CARRY -> {
                drag(stroke, LONG_PRESS_FRAMES, /*moves=*/12, FRAMES_AT_REST, random);
                return "long press, then drag" + fromPlace;
            }
            default -> throw new IllegalArgumentException(next.kind() + " is no touch");
        }
    }

    /** Returns a stroke that begins in this place of the part, mostly along the axis in which the part may scroll. */
    private Stroke anyStroke(Part part, Rectangle place, Random random) {
        int x = place.x + (int) (place.width * random.nextFloat());
        int y = place.y + (int) (place.height * random.nextFloat());
        int length = random.nextInt(100, 900) * (random.nextBoolean() ? 1 : -1);
        int deviation = length * random.nextInt(-STEEPEST_SLANT, STEEPEST_SLANT + 1) / 100;
        boolean isAcross = random.nextInt(3) == 0;
        boolean isSideways = isAcross ? !scrollsSideways(part) : scrollsSideways(part);
        return new Stroke(x, y, length, deviation, isSideways);
    }

    /** Returns whether the part scrolls sideways in a usual play. In a turned play, its axes are exchanged. */
    private boolean scrollsSideways(Part part) {
        return part.kind().isHolder() && part.is(Part.Trait.SIDEWAYS) != (manner == Manner.TURNED);
    }

    /** Turns the wheel where the stroke begins, in its direction. */
    private String turnWheel(Stroke stroke) {
        int steps = stroke.length / 200;
        // The steps are converted like a way between two points.
        Point at = manner.toScreen(stroke.x, stroke.y);
        Point end = manner.toScreen(
                stroke.x + (stroke.isSideways ? steps : 0), stroke.y + (stroke.isSideways ? 0 : steps));
        hand.screen.wheel(at.x, at.y, end.x - at.x, end.y - at.y);
        pass(1);
        return "turn the wheel by " + steps + (stroke.isSideways ? " sideways" : "") + " at " + stroke.x + ","
                + stroke.y;
    }

    /**
     * Returns where the part, or something in it, is visible, converted to a usual play. Returns an
     * empty rectangle if the part is not visible.
     */
    private Rectangle anyPlaceIn(Part part, Random random) {
        Map<String, Rectangle> visibleParts = hand.screen.ask(stage::look).visibleParts;
        Rectangle seen = part == screen ? Stage.PAGE : visibleParts.get(part.name());
        if (seen == null) {
            return new Rectangle();
        }
        List<Rectangle> inside = visibleParts.values().stream().filter(seen::contains).toList();
        boolean takesWholePart = inside.isEmpty() || random.nextInt(3) == 0;
        return manner.fromScreen(takesWholePart ? seen : inside.get(random.nextInt(inside.size())));
    }

    /** Puts the finger down, and lifts it after some frames. */
    private void hold(int x, int y, int frames) {
        touch(Screen.DOWN, x, y);
        pass(frames);
        touch(Screen.UP, x, y);
        pass(1);
    }

    /** Puts the finger down, moves it after some frames, holds it still for some, and lifts it. */
    private void drag(Stroke stroke, int framesBefore, int moves, int framesAfter, Random random) {
        touch(Screen.DOWN, stroke.x, stroke.y);
        pass(framesBefore);
        for (int i = 1; i <= moves + framesAfter; ++i) {
            int step = Math.min(i, moves);
            int trembling = i < moves ? random.nextInt(-TREMBLING, TREMBLING + 1) : 0;
            touch(Screen.MOVE, stroke.x + stroke.dx() * step / moves + trembling,
                    stroke.y + stroke.dy() * step / moves - trembling);
            if (i <= moves) {
                moveChecker.lead(stroke.dy() / moves);
            }
            pass(1);
        }
        touch(Screen.UP, stroke.x + stroke.dx(), stroke.y + stroke.dy());
        pass(1);
    }

    private void touch(int action, int x, int y) {
        Point at = manner.toScreen(x, y);
        hand.screen.touch(action, at.x, at.y);
    }
}
