package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import kivo.qor.components.Alignment;
import kivo.qor.components.Component;
import kivo.qor.components.StackLayout;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.VectorElement;

/** A drawing of a sun and hills, like a photo of some place. The place's number decides the shapes and colours. */
final class Photo extends StackLayout {
    private record Light(int sky, int horizon, int ground) {}

    private static final Light[] LIGHTS = {new Light(VIOLET, 0xFFFFB8A8, INK),
        new Light(0xFFFF9E6B, 0xFFFFE9A8, 0xFFB04A8F), new Light(TEAL, 0xFFE2F7DC, 0xFF0E5F6B),
        new Light(PINK, 0xFFFFD2A1, 0xFF5B2A7E), new Light(INK, 0xFF9C7BF0, 0xFF171036),
        new Light(0xFF8FA8F5, BLUSH, 0xFF4B3A9E), new Light(AMBER, 0xFFFFF3D6, 0xFF13877F)};
    private static final int SUN = 0xFFFFF8E1;
    /** Makes the colour of the ridges behind the nearest one translucent. */
    private static final int HAZE_MASK = 0x55FFFFFF;

    /** Landscapes with three ridges each, from the farthest to the nearest, in a square of 24 x 24. */
    private static final String[][] RIDGES = {
        {"M0 15L5 11L9 14L15 9.5L24 16", "M0 16Q6 14 12 17T24 15.5", "M0 20Q7 17 14 19.5T24 19"},
        {"M0 13Q5 10 11 13.5T24 12", "M0 18L8 14.5L14 17.5L19 15L24 17", "M0 19Q9 22 16 19.5T24 18.5"},
        {"M0 16L7 10L13 15L18 12L24 15", "M0 15.5Q8 19 15 16T24 16", "M0 20.5Q6 18 13 20T24 20.5"}};

    private static final String[] KINDS = {"Ridge", "Falls", "Valley", "Pass", "Lake", "Heath", "Peak"};
    private static final String[] NAMES = {"Alder", "Raven", "Amber", "Silver", "Bracken", "Fox",
        "Misty", "Heron", "Larch", "Copper", "Willow"};

    private final float sunSize;
    private final Component sun;
    private final Component hills = new Component();

    Photo(float radius, float sunSize) {
        this.sunSize = sunSize;
        sun = showing(disc(sunSize, SUN));
        addComponent(sun, new LayoutConfig(vp(sunSize), vp(sunSize)).align(Alignment.CENTER));
        addComponent(hills, new LayoutConfig(MATCH_PARENT, MATCH_PARENT));
        setRoundedContour(vp(radius));
    }

    static String nameOf(int place) {
        return NAMES[place % NAMES.length] + " " + KINDS[place % KINDS.length];
    }

    /** Returns the length and the duration of the walk to the place, as a text. */
    static String describeWalk(int place) {
        int hectometres = 42 + place * 53 % 170;
        int minutes = hectometres / 3 * 5;  // 300 metres take five minutes
        return "%d.%d km \u00B7 %d h %02d min"
                .formatted(hectometres / 10, hectometres % 10, minutes / 60, minutes % 60);
    }

    void show(int place) {
        Light light = lightOf(place);
        ShapeElement sky = new ShapeElement(light.sky, light.horizon, light.horizon);
        sky.setOrientation(ShapeElement.TOP_TO_BOTTOM);
        setBackground(sky);
        int step = place * 3 % 5 - 2;  // the sun has five positions, from left to right
        sun.setTranslation(vp(sunSize * 0.55f * step), vp(-sunSize * 1.1f));

        VectorElement land = new VectorElement(24, 24, vp(24), vp(24));
        String[] ridges = RIDGES[place % RIDGES.length];
        for (int i = 0; i < ridges.length; ++i) {
            int color = i == ridges.length - 1 ? light.ground : light.ground & HAZE_MASK;
            String shape = ridges[i] + "V24H0z";  // all that lies below the ridge
            land.addPath(shape, color, /*strokeColor=*/0, /*strokeWidth=*/0);
        }
        hills.setBackground(land);
    }

    private static Light lightOf(int place) {
        return LIGHTS[place % LIGHTS.length];
    }

    /** Checks that this place is shown, by the colour of its ground. */
    void expectPlace(Script script, String claim, int place) {
        // From the centre, this leads almost to the lower edge.
        float down = script.ask(this::getHeight) * 0.45f / DENSITY;
        script.expectPixel(claim, script.center(this).plus(0, down), lightOf(place).ground);
    }
}
