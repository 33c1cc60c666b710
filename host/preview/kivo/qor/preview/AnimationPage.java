package kivo.qor.preview;

import static kivo.qor.preview.Drawing.*;
import static kivo.qor.preview.Kit.*;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.animation.Animator.CurveType;
import kivo.qor.animation.AnimatorGroup;
import kivo.qor.animation.AnimatorProperty;
import kivo.qor.animation.AnimatorVector;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ComponentTransition;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.element.PixelMapElement;
import kivo.qor.components.element.VectorElement;
import kivo.qor.preview.Script.Spot;
import kivo.qor.render.Paint;
import kivo.qor.transition.Transition;
import kivo.qor.transition.TransitionFade;
import kivo.qor.transition.TransitionRotation;
import kivo.qor.transition.TransitionScene;
import kivo.qor.transition.TransitionScheduler;
import kivo.qor.transition.TransitionSlide;
import kivo.qor.transition.TransitionZoomingMove;

/** Shows animators of properties and of a path, a group of animators, a layout transition and scene transitions. */
final class AnimationPage implements Page {
    /** A dot that races with a curve of its own. */
    private record Lane(String name, int curve, int color) {}

    /** A scene transition, and the chip that starts it when it is tapped. */
    private record Effect(String name, Transition transition, Component chip) {
        Effect(String name, Transition transition) {
            this(name, transition, new Component());
        }
    }

    private static final int RACE_HEIGHT = 136;
    private static final int ROW_HEIGHT = 126;
    private static final int TILES_HEIGHT = 82;
    private static final int SECOND_ROW = TOP + RACE_HEIGHT + GAP;
    private static final int THIRD_ROW = SECOND_ROW + ROW_HEIGHT + GAP;
    private static final int LAST_ROW = THIRD_ROW + TILES_HEIGHT + GAP;
    private static final int INNER = FULL_WIDTH - 2 * PADDING;  // the width inside a card
    private static final int NIGHT = 0xFF3D2F8A;
    private static final int[] COLORS = {VIOLET, PINK, AMBER, TEAL};

    private static final Lane[] LANES = {new Lane("Linear", CurveType.LINEAR, VIOLET),
        new Lane("Accelerate", CurveType.ACCELERATE, PINK),
        new Lane("Overshoot", CurveType.OVERSHOOT, AMBER),
        new Lane("Bounce", CurveType.BOUNCE, TEAL)};
    // Where the dots start, and how far they race, in vp.
    private static final int START = 104;
    private static final int DISTANCE = 180;
    private static final int RACE_MS = 960;

    // The icons of the button. Each has two shapes of four points, so that one icon can turn into
    // the other.
    private static final String PLAY = "M8 5L13.5 8.5L13.5 15.5L8 19ZM13.4 8.44L19 12L19 12L13.4 15.56Z";
    private static final String PAUSE = "M6 5L10 5L10 19L6 19ZM14 5L18 5L18 19L14 19Z";

    /** How long each of the three steps of the dance takes. */
    private static final int DANCE_STEP_MS = 400;
    /** How long one icon takes to turn into the other. */
    private static final int MORPH_MS = 320;

    private static final int TILE_SIZE = 38;
    /** The distance from one tile to the next. */
    private static final int TILE_STEP = 44;
    private static final int MAX_TILES = 6;

    private static final int STAGE_HEIGHT = 194;
    private static final int SWITCH_MS = 640;
    private static final int PICTURE_ID = 1;

    private final ComponentContainer page = page("Animation", "Tap anything to set it going");

    private final List<AnimatorProperty> racers = new ArrayList<>();
    private ComponentContainer race;
    /** Set while the dots are at the right, or on their way there. */
    private boolean dotsAreAtRight;

    private final AnimatorGroup dance = new AnimatorGroup();
    private ComponentContainer danceFloor;

    private Component button;
    private AnimatorVector morph;
    /** Set while the button shows the pause icon, or turns into it. */
    private boolean playing;

    private final DirectionalLayout row = new DirectionalLayout(DirectionalLayout.HORIZONTAL);
    private final Component plus = showing(rounded(8, MIST));
    private int tileCount;
    private int tilesCreated;

    private final Effect[] effects = {new Effect("Move", new Transition()),
        new Effect("Fade", new TransitionFade()),
        new Effect("Turn", new TransitionRotation(360)),
        new Effect("Slide", new TransitionSlide(Transition.FROM_BOTTOM)),
        new Effect("Zoom", new TransitionZoomingMove(Transition.FROM_RIGHT))};
    private final TransitionScheduler scheduler = new TransitionScheduler();
    private final ComponentContainer stage = new ComponentContainer();
    private Effect chosenEffect;
    private int switchCount;
    private boolean largePicture;
    private int transitionsEnded;

    @Override
    public ComponentContainer build() {
        addRace();
        addDance();
        addButton(card(page, "VECTOR", SECOND_COLUMN, SECOND_ROW, HALF_WIDTH, ROW_HEIGHT));
        addTiles(card(page, "LAYOUT TRANSITION", MARGIN, THIRD_ROW, FULL_WIDTH, TILES_HEIGHT));
        addScenes(card(page, "SCENES", MARGIN, LAST_ROW, FULL_WIDTH, BOTTOM - LAST_ROW));
        return page;
    }

    // Animators. ----------------------------------------------------------------------------------

    /** Returns the y of the middle of a lane, in the card of the race. */
    private static float laneY(int lane) {
        return CARD_TOP + 13 + 25 * lane;
    }

    private void addRace() {
        race = card(page, "CURVES", MARGIN, TOP, FULL_WIDTH, RACE_HEIGHT);
        for (int i = 0; i < LANES.length; ++i) {
            Lane lane = LANES[i];
            draw(place(race, new Component(), 0, laneY(i) - 10, FULL_WIDTH, 20), canvas -> {
                canvas.drawText(lane.name, PADDING, 14, letters(INK, 11));
                Paint track = stroke(fill(MIST), 4);
                canvas.drawPath(polyline(START, 10, START + DISTANCE, 10), track);
                canvas.drawCircle(START + DISTANCE, 10, 5, fill(MIST));
            });
            AnimatorProperty racer = new AnimatorProperty(
                    place(race, tile(lane.color), START - 8, laneY(i) - 8, 16, 16));
            racer.setCurveType(lane.curve);
            racer.setDuration(RACE_MS);
            racers.add(racer);
        }
        race.setClickedListener(self -> {
            dotsAreAtRight = !dotsAreAtRight;
            for (AnimatorProperty racer : racers) {
                racer.end();  // a dot that still moves jumps to its end, and starts from there
                racer.moveByX(vp(dotsAreAtRight ? DISTANCE : -DISTANCE)).start();
            }
        });
    }

    private void addDance() {
        danceFloor = card(page, "ANIMATOR SET", MARGIN, SECOND_ROW, HALF_WIDTH, ROW_HEIGHT);
        // The dancer moves onto this mark, shrinks there, and comes back.
        place(danceFloor, showing(rounded(4, MIST)), 102, 61, 20, 20);
        Component dancer = place(danceFloor, tile(PINK), 22, 47, 48, 48);
        dance.runParallel(new AnimatorProperty(dancer).moveByX(vp(66)),
                new AnimatorProperty(dancer).rotateBy(90));
        dance.runParallel(new AnimatorProperty(dancer).scale(0.5f).alpha(0.4f));
        dance.runParallel(new AnimatorProperty(dancer).moveByX(vp(-66)).rotateBy(-90),
                new AnimatorProperty(dancer).scale(1).alpha(1));
        dance.setDuration(DANCE_STEP_MS);
        dance.setCurveType(CurveType.ACCELERATE_DECELERATE);
        danceFloor.setClickedListener(self -> dance.start());
    }

    private void addButton(ComponentContainer card) {
        VectorElement icon = new VectorElement(24, 24, vp(24), vp(24));
        VectorElement.PathNode path = icon.addPath(PLAY, WHITE, 0, 0);
        place(card, showing(rounded(36, VIOLET)), 43, 35, 72, 72);
        button = place(card, showing(icon), 55, 47, 48, 48);
        morph = new AnimatorVector(button);
        morph.setDuration(MORPH_MS);
        card.setClickedListener(self -> {
            morph.end();
            playing = !playing;
            morph.setPathData(path, playing ? PLAY : PAUSE, playing ? PAUSE : PLAY);
            morph.start();
        });
    }

    // The layout transition. ----------------------------------------------------------------------

    private void addTiles(ComponentContainer card) {
        place(card, row, PADDING, CARD_TOP + 2, MAX_TILES * TILE_STEP, TILE_SIZE);
        for (int i = 0; i < 4; ++i) {
            addTile();
        }
        row.setComponentTransition(new ComponentTransition());

        VectorElement sign = new VectorElement(24, 24, vp(24), vp(24));
        sign.addPath("M12 8v8M8 12h8", 0, VIOLET, 1.6f);
        place(card, plus, FULL_WIDTH - PADDING - TILE_SIZE, CARD_TOP + 2, TILE_SIZE, TILE_SIZE).setForeground(sign);
        plus.setClickedListener(self -> addTile());
    }

    private void addTile() {
        if (tileCount == MAX_TILES) {
            return;
        }
        ++tileCount;
        Component tile = tile(COLORS[tilesCreated++ % COLORS.length]);
        tile.setClickedListener(self -> {
            --tileCount;
            Keys.moveFocusOff(tile);
            row.removeComponent(tile);
        });
        row.addComponent(tile, new DirectionalLayout.LayoutConfig(vp(TILE_SIZE), vp(TILE_SIZE))
                .marginsRelative(0, 0, vp(TILE_STEP - TILE_SIZE), 0));
    }

    // Scene transitions. --------------------------------------------------------------------------

    private void addScenes(ComponentContainer card) {
        place(card, stage, PADDING, CARD_TOP + 2, INNER, STAGE_HEIGHT).setBackground(rounded(0, MIST));
        stage.setRoundedContour(vp(8));
        Keys.addContrastBorder(stage, 8);
        stage.addComponent(scene(/*night=*/false, /*largePicture=*/false));
        stage.setClickedListener(self -> switchBy(effects[switchCount % effects.length]));

        for (int i = 0; i < effects.length; ++i) {
            Effect effect = effects[i];
            effect.transition.setDuration(SWITCH_MS);
            effect.transition.setCurveType(CurveType.ACCELERATE_DECELERATE);
            place(card, effect.chip, PADDING + 62 * i, CARD_TOP + STAGE_HEIGHT + 12, 56, 28);
            effect.chip.setClickedListener(self -> switchBy(effect));
            draw(effect.chip, canvas -> canvas.drawText(effect.name, 28, 18,
                    centered(letters(effect == chosenEffect ? WHITE : INK, 11))));
        }
        choose(/*effect=*/null);
    }

    private void choose(Effect effect) {
        chosenEffect = effect;
        for (Effect each : effects) {
            each.chip.setBackground(rounded(14, each == chosenEffect ? VIOLET : MIST));
            each.chip.invalidate();
        }
    }

    private void switchBy(Effect effect) {
        choose(effect);
        scheduler.setTransition(effect.transition);
        scheduler.setTransitionEndListener(() -> ++transitionsEnded);
        if (effect.transition instanceof TransitionZoomingMove) {  // the others do not change the picture's size
            largePicture = !largePicture;
        }
        ++switchCount;
        boolean night = switchCount % 2 == 1;
        scheduler.startTransition(new TransitionScene(stage, scene(night, largePicture)));
    }

    /** Makes a scene. Each switch needs a new one: a transition leaves its rotation and scale on the components. */
    private static ComponentContainer scene(boolean night, boolean largePicture) {
        ComponentContainer scene = new ComponentContainer();
        // A transition moves each component with an id of its own separately. The picture has the
        // same id and symbol in both scenes, so it flies from its old place to the new one.
        scene.setId(night ? 20 : 10);
        scene.setSize(vp(INNER), vp(STAGE_HEIGHT));
        scene.setBackground(rounded(0, night ? NIGHT : DUSK));

        // The picture is on the left in the morning, and on the right in the evening. The words are on its other side.
        float width = largePicture ? 144 : 126;
        float height = width * 2 / 3;
        float pictureX = night ? INNER - 18 - width : 18;
        float wordsX = night ? 18 : 36 + width;

        Component words = place(scene, new Component(), wordsX, 66, 106, 64);
        words.setId(night ? 21 : 11);
        draw(words, canvas -> {
            canvas.drawText(night ? "Evening" : "Morning", 0, 22,
                    bold(letters(night ? WHITE : INK, 20)));
            Paint small = letters(night ? DUSK : MUTED, 11);
            canvas.drawText("Both scenes share", 0, 42, small);
            canvas.drawText("this picture.", 0, 57, small);
        });

        Component picture = place(scene,
                showing(new PixelMapElement(Landscape.picture(vp(width), vp(height)))),
                pictureX, (STAGE_HEIGHT - height) / 2, width, height);
        picture.setRoundedContour(vp(8));
        picture.setId(PICTURE_ID);
        picture.setTransitionSymbol("picture");
        return scene;
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    public void play(Script script) {
        playRace(script);
        playDance(script);
        playMorph(script);
        playTiles(script);
        playScenes(script);
    }

    private void playRace(Script script) {
        script.tap(race);
        script.tick(RACE_MS / 2);
        script.expectPixel("the even dot is half way",
                script.pixelIn(race, START + DISTANCE / 2f, laneY(0)), VIOLET);
        script.expectPixel("the accelerating one has a quarter",
                script.pixelIn(race, START + DISTANCE / 4f, laneY(1)), PINK);
        script.tick(RACE_MS);
        for (int i = 0; i < LANES.length; ++i) {
            script.expectPixel(LANES[i].name + " has arrived",
                    script.pixelIn(race, START + DISTANCE, laneY(i)), LANES[i].color);
        }
    }

    private void playDance(Script script) {
        // The dancer covers this point only before the dance and at its end.
        Spot home = script.pixelIn(danceFloor, 30, 71);
        script.tap(danceFloor);
        script.tick(DANCE_STEP_MS);
        script.expectPixel("the first step has moved the dancer", script.pixelIn(danceFloor, 112, 71), PINK);
        script.expectPixel("it has left its place", home, WHITE);
        script.tick(2 * DANCE_STEP_MS + 200);
        script.expectPixel("the last step brings it home", home, PINK);
    }

    private void playMorph(Script script) {
        Spot middle = script.center(button);
        // Near the top of the right bar of the pause icon, where the play icon does not reach.
        Spot rightBar = script.pixelIn(button, 33, 13);
        script.expectPixel("the play icon is closed", middle, WHITE);
        script.tap(button);
        script.tick(MORPH_MS / 2);
        script.expectPixel("midway the right bar is still short", rightBar, VIOLET);
        script.expectPixel("a gap has opened", script.pixelIn(button, 25.5f, 24), VIOLET);
        script.tick(MORPH_MS);
        script.expectPixel("the pause icon has two bars", rightBar, WHITE);
        script.expectPixel("and a gap", middle, VIOLET);
    }

    private void playTiles(Script script) {
        // These points are near the left edge of a tile, where a tile that is still small does not
        // reach. The middle of the tile is 15 vp further right.
        Spot first = script.pixelIn(row, 4, 19);
        Spot fifth = first.plus(4 * TILE_STEP, 0);
        script.tap(plus);
        script.tick(150);
        script.expectOtherPixel("a tile grows in", fifth.plus(15, 0), WHITE);
        script.expectPixel("it is still small", fifth, WHITE);
        script.tick(300);
        script.expectPixel("it has its size", fifth, VIOLET);

        script.tap(first.plus(15, 0));
        script.tick(150);
        script.expectPixel("the first tile shrinks", first, WHITE);
        script.tick(700);
        script.expectPixel("the second has taken its place", first, PINK);
        script.expectPixel("the row is shorter", fifth, WHITE);
    }

    private void playScenes(Script script) {
        Spot corner = script.pixelIn(stage, 10, 10);
        // Points inside the sun of the picture: in each scene, and half way through each effect. There is none for
        // the fade, which does not move the picture.
        Spot morningSun = script.pixelIn(stage, 94, 95);
        Spot eveningSun = script.pixelIn(stage, 232, 95);
        Spot[] halfWay = {script.pixelIn(stage, 160, 90), null, script.pixelIn(stage, 134, 102),
            script.pixelIn(stage, 170, 90), script.pixelIn(stage, 151, 89)};
        for (int i = 0; i < effects.length; ++i) {
            String name = effects[i].name;
            int switches = i + 1;
            boolean night = switches % 2 == 1;
            Spot sun = night ? eveningSun : morningSun;
            script.tap(stage);
            script.tick(SWITCH_MS / 2);
            script.expectOtherPixel(name + " is under way", sun, Landscape.SUN);
            boolean movesPicture = halfWay[i] != null;
            if (movesPicture) {
                script.expectPixel(name + " has carried the picture half way", halfWay[i], Landscape.SUN);
            } else {
                script.expectOtherPixel("the new scene is not there yet", corner, DUSK);
                script.expectOtherPixel("the old one is fading", corner, NIGHT);
            }
            script.tick(SWITCH_MS);
            script.expect(name + " has ended once", () -> transitionsEnded == switches);
            script.expectPixel(name + " shows the other scene", corner, night ? NIGHT : DUSK);
            script.expectPixel(name + " shows its picture", sun, Landscape.SUN);
        }
    }
}
