package kivo.qor.preview;

import java.awt.Rectangle;
import java.awt.image.BufferedImage;
import java.nio.file.Path;
import java.util.Arrays;
import java.util.List;
import java.util.Random;
import kivo.qor.desktop.Key;
import kivo.qor.desktop.Screen;

/**
 * Uses a page at random: `RandomScript page [seed [rounds]]`. Each round plays 40 actions on one view of the page. Then
 * the page has to come to rest, `Page.expectAtRest` has to hold, and the picture that the frames have left bit by bit
 * has to equal a whole repaint.
 *
 * <p>A seed always leads to the same actions and pictures; each round prints a hash of its pictures. Pictures have the
 * size of the screen with even seeds, and about that of a window with odd ones. The rounds use the views in turn, and
 * by default there are enough rounds for all.
 */
final class RandomScript extends HandScript {
    private static final float WINDOW_SCALE = 0.4f;
    private static final int MIN_ROUNDS = 3;
    private static final int ACTIONS_PER_ROUND = 40;
    private static final int REST_STEP_MS = 100;
    private static final int MAX_STEPS_TO_REST = 300;
    /** `Screen.touch` takes the x, the y and the id of each finger. Here the id is 0 or 1. */
    private static final int FLOATS_PER_FINGER = 3;

    /** By how much each channel of a pixel may differ, because colours are rounded. */
    private static final int ROUNDING = 2;

    private static final List<Key> KEYS = List.of(Key.TAB, Key.TAB, Key.TAB, Key.UP, Key.DOWN,
            Key.LEFT, Key.RIGHT, Key.ENTER, Key.BACKSPACE, Key.DELETE, Key.ESCAPE, Key.PAGE_UP,
            Key.PAGE_DOWN, Key.HOME, Key.END, Key.of(' '), Key.of('a'), Key.of('c'), Key.of('v'),
            Key.of('x'), Key.of('z'), Key.of('7'), Key.of('\u05D0'));  // the last is a Hebrew letter

    private final BufferedImage lastPicture = screen.newPicture();
    private final String name;
    private final Random random;
    private Page page;
    private int round;

    private RandomScript(String name, long seed) {
        super(seed % 2 == 0 ? 1 : WINDOW_SCALE);
        this.name = name;
        random = new Random(seed * 31 + name.hashCode());
    }

    public static void main(String[] arguments) {
        long seed = arguments.length > 1 ? Long.parseLong(arguments[1]) : 0;
        RandomScript script = new RandomScript(arguments[0], seed);
        script.showNewPage();
        int rounds = arguments.length > 2
                ? Integer.parseInt(arguments[2]) : Math.max(MIN_ROUNDS, script.page.viewCount());
        while (script.round < rounds) {
            System.out.println("Round " + script.round + " of seed " + seed);
            script.playRound();
        }
    }

    private void showNewPage() {
        page = show(name);
        showView(round);
    }

    private void showView(int turn) {
        runOnUiThread(() -> page.showView(turn % page.viewCount()));
    }

    private void playRound() {
        int hash = 0;
        for (int i = 0; i < ACTIONS_PER_ROUND; ++i) {
            doRandomAction();
            readPicture(lastPicture);
            hash = 31 * hash + Arrays.hashCode(Screen.pixelsOf(lastPicture));
        }
        System.out.printf("It looked like %08X%n", hash);
        // The actions may have resized the window. A page with an endless motion would never come to rest.
        screen.resize(Screen.WIDTH, Screen.HEIGHT);
        runOnUiThread(page::stopEndlessMotion);
        expectRest();
        page.expectAtRest(this);
        expectWholePicture();
        ++round;
        showNewPage();
    }

    // Actions. ------------------------------------------------------------------------------------

    private void doRandomAction() {
        int percent = random.nextInt(100);
        if (percent < 60) {
            touchAtRandom();
        } else if (percent < 85) {
            pressKeys();
        } else if (percent < 97) {
            disturb();
        } else {
            changePage();
        }
        tick(random.nextInt(4) == 0 ? random.nextInt(200) : 0);  // 0 also makes one frame
    }

    /** Does something that can also happen while a finger is down. */
    private void disturb() {
        // The last case needs a page with several views.
        switch (random.nextInt(page.viewCount() > 1 ? 6 : 5)) {
            case 0 -> System.gc();
            case 1 -> screen.turnCrown(random.nextFloat(-4, 4));
            case 2 -> key(anyKey());
            case 3 -> resize();
            case 4 -> turnWheel();
            default -> changeView();
        }
    }

    private void turnWheel() {
        int x = random.nextInt(Screen.WIDTH);
        int y = random.nextInt(Screen.HEIGHT);
        boolean sideways = random.nextInt(4) == 0;
        for (int steps = random.nextInt(8); steps >= 0; --steps) {
            int step = random.nextInt(5) - 1;  // mostly down or to the right
            screen.wheel(x, y, sideways ? step : 0, sideways ? 0 : step);
            tick(random.nextInt(4) * FRAME_MS);
        }
    }

    private void resize() {
        switch (random.nextInt(3)) {
            case 0 -> screen.resize(Screen.HEIGHT, Screen.WIDTH);
            case 1 -> screen.resize(1 + random.nextInt(Screen.WIDTH), 1 + random.nextInt(Screen.HEIGHT));
            default -> screen.resize(Screen.WIDTH, Screen.HEIGHT);
        }
        tick(FRAME_MS);
        if (random.nextBoolean()) {
            screen.resize(Screen.WIDTH, Screen.HEIGHT);
        }
    }

    /** Shows any page for a moment, and then the tested page anew. */
    private void changePage() {
        show(anyOf(List.copyOf(Pages.names())));
        System.gc();
        showNewPage();
    }

    /** Shows any view for a moment, and then that of this round again. */
    private void changeView() {
        showView(random.nextInt(page.viewCount()));
        tick(random.nextInt(100));
        showView(round);
    }

    private void pressKeys() {
        for (int count = 1 + random.nextInt(4); count > 0; --count) {
            key(anyKey());
        }
    }

    private Key anyKey() {
        Key key = anyOf(KEYS);
        return switch (random.nextInt(6)) {
            case 0 -> key.withShift();
            case 1 -> key.withCtrl();
            default -> key;
        };
    }

    /** Makes a tap, a double tap, a long press, a drag or a fling, sometimes with a second finger. */
    private void touchAtRandom() {
        float[] finger = {random.nextInt(Screen.WIDTH), random.nextInt(Screen.HEIGHT), 0};
        // A tap first, so that the next touch can make it a double tap.
        if (random.nextInt(8) == 0) {
            sendTouch(Screen.DOWN, 0, finger);
            sendTouch(Screen.UP, 0, finger);
        }
        sendTouch(Screen.DOWN, 0, finger);
        if (random.nextInt(25) == 0) {
            tick(LONG_PRESS_MS);
        }
        while (random.nextBoolean()) {
            switch (random.nextInt(40)) {
                case 0 -> changePage();
                case 1, 2, 3, 4 -> disturb();
                case 5, 6, 7, 8 -> pinch(finger);
                default -> moveFingers(finger);
            }
        }
        sendTouch(random.nextInt(12) == 0 ? Screen.CANCEL : Screen.UP, 0, finger);
    }

    /** Adds a second finger, moves both, and lifts one of them. `finger` is then the other one. */
    private void pinch(float[] finger) {
        float otherId = 1 - finger[2];
        float[] both = {finger[0], finger[1], finger[2], finger[0] + random.nextInt(-300, 300),
            finger[1] + random.nextInt(-300, 300), otherId};
        sendTouch(Screen.FURTHER_DOWN, 1, both);
        moveFingers(both);
        int lifted = random.nextInt(2);
        sendTouch(Screen.FURTHER_UP, lifted, both);
        // Keeps the finger that is still down.
        System.arraycopy(both, FLOATS_PER_FINGER * (1 - lifted), finger, 0, FLOATS_PER_FINGER);
    }

    /** Moves each finger in a straight line, mostly along an axis. */
    private void moveFingers(float[] fingers) {
        float[] step = new float[fingers.length];
        for (int at = 0; at < fingers.length; at += FLOATS_PER_FINGER) {
            int axis = random.nextInt(2);
            step[at + axis] = random.nextFloat(-120, 120);
            step[at + 1 - axis] = random.nextInt(4) == 0 ? random.nextFloat(-60, 60) : 0;
        }
        for (int count = 1 + random.nextInt(7); count > 0; --count) {
            for (int i = 0; i < fingers.length; ++i) {
                fingers[i] += step[i];
            }
            sendTouch(Screen.MOVE, 0, fingers);
        }
    }

    /**
     * Reports fingers to the screen; `index` tells which of them acts. Most events, but not all,
     * are followed by a frame.
     */
    private void sendTouch(int action, int index, float[] fingers) {
        screen.touch(action, index, fingers.clone());
        if (random.nextInt(4) != 0) {
            tick(FRAME_MS);
        }
    }

    private <T> T anyOf(List<T> choices) {
        return choices.get(random.nextInt(choices.size()));
    }

    // Checks. -------------------------------------------------------------------------------------

    private void expectRest() {
        for (int step = 0; step <= MAX_STEPS_TO_REST; ++step) {
            boolean isMoving = ask(() -> frame(REST_STEP_MS));
            if (!isMoving) {
                return;
            }
        }
        save(Path.of("failed-" + name + ".png"));
        throw new AssertionError("The page does not come to rest");
    }

    private void expectWholePicture() {
        BufferedImage fromFrames = screen.newPicture();
        BufferedImage whole = screen.newPicture();
        runOnUiThread(() -> {  // in one task, so that no timer comes in between
            frame(FRAME_MS);
            readPicture(fromFrames);
            screen.wipe();
            screen.createOutput();  // makes the next frame draw the whole screen
            frame(FRAME_MS);
            readPicture(whole);
        });
        Rectangle wrong = differingPart(fromFrames, whole);
        if (!wrong.isEmpty()) {
            Screen.save(fromFrames, Path.of("failed-" + name + ".png"));
            Screen.save(whole, Path.of("failed-" + name + "-whole.png"));
            throw new AssertionError("A whole repaint differs in " + wrong);
        }
    }

    private static Rectangle differingPart(BufferedImage first, BufferedImage second) {
        int[] a = Screen.pixelsOf(first);
        int[] b = Screen.pixelsOf(second);
        Rectangle part = new Rectangle(0, 0, -1, -1);  // no pixel, not even the one at 0, 0
        int width = first.getWidth();
        for (int i = 0; i < a.length; ++i) {
            if (a[i] != b[i] && difference(a[i], b[i]) > getTolerance(b, i, width)) {
                part.add(new Rectangle(i % width, i / width, 1, 1));
            }
        }
        return part;
    }

    /**
     * Returns by how much this pixel may differ: by half of the contrast around it. If the changed rectangle of a frame
     * cuts through a smoothed edge, Skia gives the pixels on that edge slightly other colours.
     */
    private static int getTolerance(int[] pixels, int at, int width) {
        int contrast = 0;
        for (int step : new int[] {1, width}) {
            int before = pixels[Math.max(at - step, 0)];
            int after = pixels[Math.min(at + step, pixels.length - 1)];
            int toNeighbour = Math.max(difference(before, pixels[at]), difference(pixels[at], after));
            // The colour of a pixel on a smoothed edge lies between those of its neighbours. So these differ more from
            // each other than from the pixel.
            contrast = Math.max(contrast, Math.max(toNeighbour, difference(before, after)));
        }
        return ROUNDING + contrast / 2;
    }
}
