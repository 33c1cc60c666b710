package kivo.qor.preview;

import static kivo.qor.preview.Drawing.*;
import static kivo.qor.preview.Kit.*;

import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DragInfo;
import kivo.qor.components.element.FrameAnimationElement;
import kivo.qor.components.element.PixelMapElement;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.StateElement;
import kivo.qor.components.element.VectorElement;
import kivo.qor.desktop.Key;
import kivo.qor.desktop.Screen;
import kivo.qor.preview.Script.Spot;

/** Shows what plain components can do: elements, contours, shadows, transforms, clicks, drags and the focus. */
final class ComponentsPage implements Page {
    private static final int PICTURE_HEIGHT = 218;
    private static final int ROW_HEIGHT = 126;
    private static final int SECOND_ROW = TOP + PICTURE_HEIGHT + GAP;
    private static final int THIRD_ROW = SECOND_ROW + ROW_HEIGHT + GAP;
    private static final int LAST_ROW = THIRD_ROW + ROW_HEIGHT + GAP;

    // Where the movable card is at first, and again after a click.
    private static final int MOVABLE_X = MARGIN + PADDING;
    private static final int MOVABLE_Y = LAST_ROW + CARD_TOP + 2;

    private static final int DARK_VIOLET = 0xFF4A2FB8;
    private static final int DARK_TEAL = 0xFF0E8F83;

    // The counter shows a row of lamps, and each frame of the animation a row of bars.
    private static final int LAMPS = 8;
    private static final int UNLIT_LAMP = 0xFF9279EA;
    private static final int BARS = 9;
    private static final int FRAMES = 24;

    private final ComponentContainer page =
            page("Components", "Click, drag, or try Tab and Enter");
    private final Component picture =
            showing(new PixelMapElement(Landscape.picture(vp(FULL_WIDTH), vp(PICTURE_HEIGHT))));
    private final Component counter = new Component();
    private final Component movable = new Component();
    private final FrameAnimationElement animation = new FrameAnimationElement();
    private Component heart;
    private Component wave;
    private int clicks;

    @Override
    public ComponentContainer build() {
        addPicture();
        addIcons(card(page, "VECTORS", MARGIN, SECOND_ROW, HALF_WIDTH, ROW_HEIGHT));
        addWave(card(page, "FRAME ANIMATION", SECOND_COLUMN, SECOND_ROW, HALF_WIDTH, ROW_HEIGHT));
        addFan(card(page, "ROTATION, ALPHA", MARGIN, THIRD_ROW, HALF_WIDTH, ROW_HEIGHT));
        addCounter();
        addMovable(card(page, "DRAG", MARGIN, LAST_ROW, FULL_WIDTH, BOTTOM - LAST_ROW));
        return page;
    }

    @Override
    public void stop() {
        animation.stop();
    }

    private void addPicture() {
        raise(place(page, picture, MARGIN, TOP, FULL_WIDTH, PICTURE_HEIGHT), 4);
        draw(picture, canvas -> {
            heading(canvas, "PIXEL MAP", WHITE);
            canvas.drawText("Clipped to its contour", PADDING + 2, 204, letters(WHITE, 13));
        });
    }

    private void addIcons(ComponentContainer card) {
        heart = place(card, icon(PINK, 0, "M12 21C5 15.5 2 12.3 2 8.5C2 5.4 4.4 3 7.5 3"
                + "C9.3 3 10.9 3.8 12 5.2C13.1 3.8 14.7 3 16.5 3"
                + "C19.6 3 22 5.4 22 8.5C22 12.3 19 15.5 12 21Z"), 12, 36, 76, 76);
        place(card, icon(AMBER, AMBER, "M12 3L14.7 8.9L21 9.6L16.3 13.9L17.6 20.2L12 17"
                + "L6.4 20.2L7.7 13.9L3 9.6L9.3 8.9Z"), 102, 32, 40, 40);
        place(card, icon(0, TEAL, "M12 3A9 9 0 1 1 12 21A9 9 0 1 1 12 3Z M8 12.3L11 15.2L16 9.5"),
                102, 76, 40, 40);
    }

    private static Component icon(int fill, int stroke, String path) {
        VectorElement icon = new VectorElement(24, 24, vp(24), vp(24));
        icon.addPath(path, fill, stroke, 2);
        return showing(icon);
    }

    private void addWave(ComponentContainer card) {
        int[] colors = {VIOLET, PINK, AMBER};
        for (int frame = 0; frame < FRAMES; ++frame) {
            VectorElement bars = new VectorElement(134, 84, vp(134), vp(84));
            for (int bar = 0; bar < BARS; ++bar) {
                double phase = 2 * Math.PI * ((double) frame / FRAMES - (double) bar / BARS);
                int halfHeight = (int) Math.round(19 + 15 * Math.sin(phase));
                bars.addPath("M" + (7 + 15 * bar) + " " + (42 - halfHeight) + "v" + 2 * halfHeight, 0,
                        colors[bar / 3], 9);
            }
            animation.addFrame(bars, /*duration=*/48);
        }
        wave = place(card, showing(animation), PADDING, CARD_TOP + 2, 134, 84);
        animation.start();
    }

    private void addFan(ComponentContainer card) {
        int[] colors = {TEAL, VIOLET, PINK, AMBER};
        for (int i = 0; i < colors.length; ++i) {
            float fromMiddle = i - 1.5f;
            Component leaf =
                    place(card, tile(colors[i]), 57 + 24 * fromMiddle, 38 + 4 * fromMiddle * fromMiddle, 44, 62);
            leaf.setRotation(16 * fromMiddle);
            leaf.setAlpha(0.8f);
        }
    }

    private void addCounter() {
        raise(place(page, counter, SECOND_COLUMN, THIRD_ROW, HALF_WIDTH, ROW_HEIGHT), 4);
        counter.setBackground(states(VIOLET, DARK_VIOLET));
        counter.setClickedListener(self -> {
            ++clicks;
            counter.invalidate();
        });
        draw(counter, canvas -> {
            heading(canvas, "STATES", WHITE);
            canvas.drawText("" + clicks, HALF_WIDTH / 2f, 72, centered(bold(letters(WHITE, 40))));
            canvas.drawText(clicks == 1 ? "click" : "clicks", HALF_WIDTH / 2f, 89,
                    centered(letters(MIST, 11)));
            // Each click lights one more lamp. After the last lamp, they begin again with one.
            int lit = clicks == 0 ? 0 : (clicks - 1) % LAMPS + 1;
            for (int i = 0; i < LAMPS; ++i) {
                canvas.drawCircle(lampX(i), 107, 4, fill(i < lit ? AMBER : UNLIT_LAMP));
            }
        });
    }

    private static float lampX(int lamp) {
        return HALF_WIDTH / 2f + 14 * (lamp - (LAMPS - 1) / 2f);
    }

    /** Makes a background that is darker while pressed, and has an amber border while the component has the focus. */
    private static StateElement states(int color, int pressed) {
        ShapeElement focused = rounded(RADIUS - 2, color);
        focused.setStroke(vp(5), AMBER);
        StateElement states = new StateElement();
        states.addState(new int[] {StateElement.PRESSED}, rounded(RADIUS, pressed));
        states.addState(new int[] {StateElement.FOCUSED}, focused);
        states.addState(null, rounded(RADIUS, color));
        return states;
    }

    private void addMovable(ComponentContainer card) {
        place(card, showing(rounded(RADIUS, MIST)), PADDING, CARD_TOP + 2, 134, 106);
        draw(card, canvas -> {
            canvas.drawText("Take it anywhere", 164, 72, bold(letters(INK, 14)));
            canvas.drawText("It follows the finger.", 164, 92, letters(MUTED, 11));
            canvas.drawText("A click sends it home.", 164, 107, letters(MUTED, 11));
        });

        raise(place(page, movable, MOVABLE_X, MOVABLE_Y, 134, 106), 5);
        movable.setBackground(states(TEAL, DARK_TEAL));
        VectorElement arrows = new VectorElement(134, 106, vp(134), vp(106));
        arrows.addPath("M67 31v44M45 53h44M60 38l7-7 7 7M60 68l7 7 7-7M52 46l-7 7 7 7M82 46l7 7-7 7",
                0, WHITE, 3);
        movable.setForeground(arrows);
        movable.setClickedListener(self -> movable.setTranslation(0, 0));
        movable.setDraggedListener(Component.DRAG_BOTH_WAYS, new Component.DraggedListener() {
            /** The place on the card that the finger holds. Null for crown and wheel, which also report drags. */
            private float[] grip;

            @Override
            public void onDragDown(Component self, DragInfo info) {
                grip = info.downPoint().position;
            }

            @Override
            public void onDragUpdate(Component self, DragInfo info) {
                if (grip != null) {
                    float[] finger = info.updatePoint().position;
                    moveBy(finger[0] - grip[0], finger[1] - grip[1]);
                }
            }

            @Override
            public void onDragEnd(Component self, DragInfo info) {
                grip = null;
            }

            @Override
            public void onDragCancel(Component self, DragInfo info) {
                grip = null;
            }
        });
    }

    /** Moves the card, but not beyond the edge of the screen. A mouse can go there, and the card would be lost. */
    private void moveBy(float right, float down) {
        float x = vp(MOVABLE_X) + movable.getTranslationX() + right;
        float y = vp(MOVABLE_Y) + movable.getTranslationY() + down;
        x = Math.max(0, Math.min(x, Screen.WIDTH - movable.getWidth()));
        y = Math.max(0, Math.min(y, Screen.HEIGHT - movable.getHeight()));
        movable.setTranslation(x - vp(MOVABLE_X), y - vp(MOVABLE_Y));
    }

    @Override
    public void play(Script script) {
        playPictures(script);
        playCounter(script);
        playMovable(script);
        playFocus(script);
    }

    private void playPictures(Script script) {
        script.expectPixel("the picture shows its sun",
                script.pixelIn(picture, 198, 105), Landscape.SUN);
        script.expectPixel("the icon is drawn", script.center(heart), PINK);
        // The middle bar reaches this point only while it is long.
        Spot crest = script.pixelIn(wave, 67, 20);
        for (int color : new int[] {WHITE, PINK}) {
            script.tickUntilPixel("the animation runs", crest, color);
        }
    }

    private void playCounter(Script script) {
        Spot face = script.pixelIn(counter, 20, 60);
        script.press(face);
        script.tickUntilPixel("the counter is pressed", face, DARK_VIOLET);
        script.release();
        script.tickUntilPixel("the counter is let go", face, VIOLET);
        script.expectPixel("a click is counted", script.pixelIn(counter, lampX(0), 107), AMBER);
        script.expectPixel("only one click is counted", script.pixelIn(counter, lampX(1), 107), UNLIT_LAMP);
    }

    private void playMovable(Script script) {
        Spot home = script.pixelIn(movable, 12, 12);
        Spot away = home.plus(150, -300);
        script.drag(home, away);
        // The finger holds the card 12 vp from its upper left corner. So the next point is just inside the card, and
        // the one after it just beside the card.
        script.tickUntilPixel("the card follows the finger", away.plus(-6, -6), TEAL);
        script.expectOtherPixel("it goes no further", away.plus(-18, 12), TEAL);
        script.expectPixel("it has left its place", home, MIST);
        // This drag ends beyond the right edge of the screen. A card that went there would not cover the point.
        script.drag(away, away.plus(240, 0));
        script.tickUntilPixel("it stops at the edge", away.plus(60, 0), TEAL);
        script.tap(away.plus(60, 0));
        script.tickUntilPixel("a click sends it home", home, TEAL);
    }

    private void playFocus(Script script) {
        Spot counterRim = script.pixelIn(counter, 2, 60);
        script.key(Key.TAB);
        script.expectPixel("Tab gives the counter the focus", counterRim, AMBER);
        script.key(Key.ENTER);
        script.expectPixel("Enter clicks", script.pixelIn(counter, lampX(1), 107), AMBER);  // the second click
        script.key(Key.TAB);
        script.expectPixel("Tab moves the focus on", script.pixelIn(movable, 2, 50), AMBER);
        script.tickUntilPixel("the counter has lost it", counterRim, VIOLET);
    }
}
