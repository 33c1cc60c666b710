package kivo.qor.preview;

import static kivo.qor.preview.Drawing.*;

import java.util.function.Consumer;
import kivo.qor.components.Button;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.TabList;
import kivo.qor.components.Text;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.ShadowElement;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.StateElement;
import kivo.qor.components.element.VectorElement;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;

/**
 * Colours, sizes and components that make the pages look alike. Lengths are in vp; the screen has 360 x 780 vp.
 *
 * <pre>
 * ComponentContainer page = page("Title", "What the page shows");
 * ComponentContainer card = card(page, "HEADING", MARGIN, TOP, FULL_WIDTH, 120);
 * place(card, tile(TEAL), PADDING, CARD_TOP, 40, 40);
 * </pre>
 */
final class Kit {
    static final int WHITE = 0xFFFFFFFF;
    static final int INK = 0xFF231A4D;
    static final int MUTED = 0xFF7C7899;
    static final int PALE = 0xFFCFCBE3;
    static final int MIST = 0xFFEDEBF7;
    static final int VIOLET = 0xFF6C4CE0;
    static final int PINK = 0xFFE8558F;
    static final int BLUSH = 0xFFFCE4EE;
    static final int AMBER = 0xFFFFB347;
    static final int TEAL = 0xFF19B5A5;
    // The background of a page is a gradient from DAWN in its upper left to DUSK in its lower right.
    static final int DAWN = 0xFFFFEFE7;
    static final int DUSK = 0xFFDFDBF9;

    /** The pixels of 1 vp. */
    static final int DENSITY = 3;

    // Cards lie between TOP and BOTTOM, in one column of FULL_WIDTH or two of HALF_WIDTH.
    static final int TOP = 108;
    static final int BOTTOM = 762;
    static final int MARGIN = 16;
    static final int GAP = 12;
    static final int FULL_WIDTH = 328;
    static final int HALF_WIDTH = (FULL_WIDTH - GAP) / 2;
    static final int SECOND_COLUMN = MARGIN + HALF_WIDTH + GAP;
    static final int TAB_HEIGHT = 44;
    static final int BELOW_TABS = TOP + TAB_HEIGHT + GAP;

    // Inside a card.
    static final int RADIUS = 14;
    static final int PADDING = 12;
    /** Where the content of a card begins, below the heading. */
    static final int CARD_TOP = 28;

    // Paths for `icon`, in a square of 24 x 24.
    static final String SQUARE =
            "M7 2h10a5 5 0 0 1 5 5v10a5 5 0 0 1-5 5H7a5 5 0 0 1-5-5V7a5 5 0 0 1 5-5z";
    static final String CIRCLE = "M2 12a10 10 0 0 1 20 0a10 10 0 0 1-20 0z";
    static final String DOT = "M8 12a4 4 0 0 1 8 0a4 4 0 0 1-8 0z";
    static final String CHECK_MARK = "M7.5 12.2l3.2 3.2l5.8-6.4";
    static final String HALF_STAR = "M12 17.8L5.8 21l1.2-6.9L2 9.3l6.9-1L12 2";
    static final String STAR = HALF_STAR + "l3.1 6.3l6.9 1l-5 4.8l1.2 6.9z";

    private Kit() {}

    /** Converts vp to whole pixels. */
    static int vp(float length) {
        return Math.round(length * DENSITY);
    }

    /** Makes the background of a page, with a heading. Its children stay where `place` puts them. */
    static ComponentContainer page(String title, String subtitle) {
        ComponentContainer page = new ComponentContainer();
        page.setBackground(rounded(0, DAWN, DUSK));
        draw(place(page, new Component(), MARGIN, 0, FULL_WIDTH, TOP), canvas -> {
            Paint mark = bold(letters(VIOLET, 11));
            mark.setLetterSpacing(0.3f);
            // Each x makes up for the space before the first letter, such as half of the letter spacing.
            canvas.drawText("QOR", 0.4f, 34, mark);
            canvas.drawText(title, 1, 68, bold(letters(INK, 28)));
            canvas.drawText(subtitle, 2, 90, letters(MUTED, 12));
        });
        return page;
    }

    /** Adds a white card with a heading, which may be empty. */
    static ComponentContainer card(
            ComponentContainer parent, String heading, float x, float y, float width, float height) {
        ComponentContainer card = place(parent, new ComponentContainer(), x, y, width, height);
        card.setBackground(new ShapeElement(WHITE));
        raise(card, 4);
        draw(place(card, new Component(), 0, 0, width, CARD_TOP),
                canvas -> heading(canvas, heading, MUTED));
        return card;
    }

    /** Adds a tab bar without tabs, in a card of its own at the top of the page. */
    static TabList tabBar(ComponentContainer page) {
        TabList bar = place(card(page, "", MARGIN, TOP, FULL_WIDTH, TAB_HEIGHT),
                new TabList(), RADIUS, 0, FULL_WIDTH - 2 * RADIUS, TAB_HEIGHT);
        bar.setTabText(vp(13), Text.ALIGN_CENTER, MUTED, VIOLET);
        bar.setIndicator(TabList.INDICATOR_BOTTOM_LINE, vp(3), VIOLET);
        bar.setFixedMode(true);
        return bar;
    }

    /** Draws a heading in the upper left corner of a card. */
    static void heading(Canvas canvas, String text, int color) {
        Paint paint = letters(color, 8);
        paint.setLetterSpacing(0.14f);
        canvas.drawText(text, PADDING - 0.6f, 19, paint);  // half of the letter spacing comes first
    }

    /** Rounds the corners of a component, and gives it the shadow of this elevation. */
    static void raise(Component component, float elevation) {
        component.setRoundedContour(vp(RADIUS));
        ShadowElement shadow = new ShadowElement(
                vp(elevation), /*ambientAlpha=*/0.04f, /*spotAlpha=*/0.09f, /*translationY=*/0);
        component.setShadow(shadow, 0xFF362A7A);
    }

    /** Adds the child above its siblings, at this place and with this size. Returns the child. */
    static <T extends Component> T place(
            ComponentContainer parent, T child, float x, float y, float width, float height) {
        child.setPosition(vp(x), vp(y));
        child.setSize(vp(width), vp(height));
        parent.addComponent(child);
        return child;
    }

    /** Makes a rounded rectangle with one colour, or with a gradient from its upper left to its lower right. */
    static ShapeElement rounded(float radius, int... colors) {
        ShapeElement shape = ShapeElement.rounded(vp(radius), colors);
        shape.setOrientation(ShapeElement.TOP_LEFT_TO_BOTTOM_RIGHT);
        return shape;
    }

    /** Makes an icon from a path in a square of 24 x 24. */
    static VectorElement icon(float size, String path, int fill, int stroke) {
        VectorElement icon = new VectorElement(24, 24, vp(size), vp(size));
        icon.addPath(path, fill, stroke, 2);
        icon.setBounds(0, 0, vp(size), vp(size));
        return icon;
    }

    static ShapeElement disc(float size, int color) {
        ShapeElement disc = new ShapeElement(color);
        disc.setShape(ShapeElement.OVAL);
        disc.setBounds(0, 0, vp(size), vp(size));
        return disc;
    }

    /** Makes a component that only shows this element. */
    static Component showing(Element element) {
        Component component = new Component();
        component.setBackground(element);
        return component;
    }

    static Component tile(int color) {
        return showing(rounded(8, color));
    }

    /** Makes a text of one line, which is centred vertically. */
    static Text label(String text, int color, float size) {
        return styleText(new Text(), text, color, size);
    }

    static Text boldLabel(String text, int color, float size) {
        return styleText(new Text(bold(new Paint())), text, color, size);
    }

    static Button button(String text, int color) {
        Button button = styleText(new Button(), text, WHITE, 13);
        button.setBackground(new StateElement(StateElement.PRESSED, rounded(10, INK), rounded(10, color)));
        return button;
    }

    private static <T extends Text> T styleText(T label, String text, int color, float size) {
        label.setText(text);
        label.setTextColor(color);
        label.setTextSize(vp(size));
        return label;
    }

    /** Lets `drawing` draw over the component's content, in vp. It is called again after each `invalidate`. */
    static void draw(Component component, Consumer<Canvas> drawing) {
        component.setDrawTask(
                (self, canvas) -> scaled(canvas, DENSITY, () -> drawing.accept(canvas)));
    }
}
