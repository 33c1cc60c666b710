package kivo.qor.preview;

import java.util.ArrayList;
import java.util.List;
import java.util.Random;
import java.util.function.BooleanSupplier;
import java.util.stream.Stream;
import kivo.qor.desktop.Key;
import kivo.qor.utils.EarlyRelease;

/**
 * Releases all objects of a page while the engine is at work: `ReleaseScript [seed [rounds [page...]]]`. First plays
 * the page's script once, to record its input and to count the calls of the engine to the host. Then each round gives
 * the same input to a new page, and releases all its objects at the end of a random call. The input goes on after that.
 */
final class ReleaseScript extends HandScript {
    private static final int ROUNDS = 5;
    /** Pictures are small, because their pixels are not checked. */
    private static final float SCALE = 0.05f;
    /** How many ticks replace waiting for a pixel. */
    private static final int TICKS_FOR_A_PIXEL = 10;
    private static final int TICK_MS = 100;

    private final List<Runnable> input = new ArrayList<>();
    private boolean isRecording;

    private ReleaseScript() {
        super(SCALE);
        runOnUiThread(() -> EngineHooks.setCallbackHelper(EarlyRelease.class));
    }

    public static void main(String[] arguments) {
        long seed = arguments.length > 0 ? Long.parseLong(arguments[0]) : 0;
        int rounds = arguments.length > 1 ? Integer.parseInt(arguments[1]) : ROUNDS;
        List<String> names = Stream.of(arguments).skip(2).toList();
        EarlyRelease.begin();
        ReleaseScript script = new ReleaseScript();
        for (String name : names.isEmpty() ? Pages.names() : names) {
            script.play(name, new Random(seed * 31 + name.hashCode()), rounds);
        }
    }

    private void play(String name, Random random, int rounds) {
        int calls = record(name);
        for (int round = 0; round < rounds; ++round) {
            // A random call in this round's share of the recording.
            int releasingCall = (calls * round + random.nextInt(calls)) / rounds + 1;
            System.out.println("The page " + name + " ends with call " + releasingCall + " of " + calls);
            playRound(name, releasingCall);
        }
    }

    /** Plays the page's script and records its input. Returns how many calls the engine has made to the host. */
    private int record(String name) {
        Page page = show(name, EarlyRelease.NEVER);
        input.clear();
        isRecording = true;
        page.play(this);
        isRecording = false;
        int calls = ask(EarlyRelease::countCalls);
        runOnUiThread(EarlyRelease::releaseAll);
        return calls;
    }

    private void playRound(String name, int releasingCall) {
        show(name, releasingCall);
        input.forEach(Runnable::run);
        // Some timers run in real time, so the releasing call may not have come.
        runOnUiThread(EarlyRelease::releaseAll);
        // This class's own expect() ignores all checks.
        super.expect("no frame is asked for once the page has gone", () -> !frame(TICK_MS));
    }

    /** Shows the page on an emptied screen. All objects are released at the end of the call `releasingCall`. */
    private Page show(String name, int releasingCall) {
        runOnUiThread(pages::forget);
        tick(0);  // the calls of this frame do not count
        Page page = pages.show(name);
        runOnUiThread(() -> EarlyRelease.releaseAfter(releasingCall));
        tick(FRAME_MS);
        return page;
    }

    // What a page's script calls. -----------------------------------------------------------------

    // Input is recorded. Checks and pixels are ignored.

    private void runAndRecord(Runnable step) {
        if (isRecording) {
            input.add(step);
        }
        step.run();
    }

    @Override
    public void tick(int milliseconds) {
        runAndRecord(() -> super.tick(milliseconds));
    }

    @Override
    void pause() {
        runAndRecord(super::pause);
    }

    @Override
    protected void touch(int action, float x, float y) {
        runAndRecord(() -> super.touch(action, x, y));
    }

    @Override
    protected void press(Key key, boolean down) {
        runAndRecord(() -> super.press(key, down));
    }

    @Override
    void expect(String claim, BooleanSupplier fact) {}

    @Override
    int pixel(Spot spot) {
        return 0;
    }

    @Override
    void expectPixel(String claim, Spot spot, int color) {}

    @Override
    void tickUntilPixel(String claim, Spot spot, int color) {
        for (int i = 0; i < TICKS_FOR_A_PIXEL; ++i) {
            pause();
            tick(TICK_MS);
        }
    }
}
