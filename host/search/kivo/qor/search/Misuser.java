package kivo.qor.search;

import java.util.List;
import java.util.Random;
import kivo.qor.desktop.Hand;
import kivo.qor.desktop.Key;

/**
 * Plays the cases of `Unharmed`. Each call is added to the recipe before it is made. UI thread only, except `play`.
 */
final class Misuser implements CasePlayer {
    /** The size of the pictures, as a share of the screen's. */
    private static final float SCALE = 0.25f;
    private static final List<Key> KEYS = List.of(Key.TAB, Key.TAB.withShift(), Key.UP, Key.DOWN, Key.LEFT, Key.RIGHT,
            Key.ENTER, Key.BACKSPACE, Key.PAGE_DOWN, Key.HOME, Key.END, Key.of('a'), Key.of('c').withCtrl());

    private final Hand hand = new Hand(Stage.WIDTH, Stage.HEIGHT, SCALE);
    private Misuse misuse;

    @Override
    public Snapshot play(Case played, List<String> recipe) {
        Snapshot seen = new Snapshot();
        hand.screen.show(() -> {
            Stage stage = new Stage(hand.screen, played.screen(), new Model());
            // All deeds name the same classes.
            int classes = played.deeds().stream().mapToInt(Deed::part).findFirst().orElse(0);
            misuse = new Misuse(stage.root, classes, recipe);
            return stage.root;
        });
        hand.tick(played.pause() * Hand.FRAME_MS);
        for (Deed deed : played.deeds()) {
            if (deed.kind() == Deed.Kind.MISUSE) {
                hand.screen.ask(() -> {
                    misuse.call(deed.seed());
                    return null;
                });
            } else {
                recipe.add(deed.kind().name().toLowerCase());
                act(deed.kind(), new Random(deed.seed()));
            }
            hand.tick(deed.pause() * Hand.FRAME_MS);
        }
        seen.faults.addAll(misuse.faults);
        seen.picture = hand.screen.newPicture();
        hand.screen.finishDrawing();
        hand.screen.read(seen.picture);
        hand.screen.show(() -> null);
        return seen;
    }

    private void act(Deed.Kind kind, Random random) {
        int x = random.nextInt(Stage.WIDTH);
        int y = random.nextInt(Stage.HEIGHT);
        int endX = random.nextInt(Stage.WIDTH);
        int endY = random.nextInt(Stage.HEIGHT);
        switch (kind) {
            case TAP -> hand.tap(x, y);
            case LONG_PRESS -> hand.longPress(x, y);
            case DRAG -> hand.drag(x, y, endX, endY);
            case FLING -> hand.fling(x, y, endX, endY);
            case KEY -> hand.key(KEYS.get(random.nextInt(KEYS.size())));
            case WHEEL -> hand.wheel(x, y, random.nextInt(-3, 4), random.nextInt(-3, 4));
            default -> throw new IllegalArgumentException(kind + " is no input");
        }
    }
}
