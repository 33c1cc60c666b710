package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import java.util.function.IntConsumer;
import kivo.qor.components.Component;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.LayerElement;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.StateElement;
import kivo.qor.desktop.Key;

/** Makes parts of the pages usable with keys. Tab, Enter and the focus border work without this class. */
final class Keys {
    private static final int LINE_WIDTH = 2;

    private Keys() {}

    /**
     * Lets two arrow keys do what a finger does to the component, instead of moving the focus. Each press calls `step`
     * with -1 or 1.
     */
    static void stepWithArrows(Component component, Key back, Key forward, IntConsumer step) {
        component.setFocusable(true);
        component.setKeyEventListener((self, event) -> {
            boolean isForward = event.getKeyCode() == forward.code();
            if (!isForward && event.getKeyCode() != back.code()) {
                return false;
            }
            if (event.isKeyDown()) {
                step.accept(isForward ? 1 : -1);
            }
            return true;
        });
    }

    /** Moves the focus from a component that is about to be removed to the next one. */
    static void moveFocusOff(Component component) {
        if (component.isFocused()) {
            component.moveFocus(Component.FOCUS_NEXT);
        }
    }

    /** Rounds the focus border of a component that has no background, by giving it a transparent one. */
    static void roundFocusBorder(Component component, float radius) {
        component.setBackground(rounded(radius, 0));
    }

    /** Shows the focus as a dark and a light line, one of which stands out from any background. */
    static void addContrastBorder(Component component, float radius) {
        LayerElement border = new LayerElement();
        border.addElement(outline(radius, LINE_WIDTH, INK));
        int innerLine = border.addElement(outline(radius - LINE_WIDTH, LINE_WIDTH, WHITE));
        int inset = vp(LINE_WIDTH);
        border.setElementInlay(innerLine, inset, inset, inset, inset);
        Element nothing = rounded(0, 0);
        component.setForeground(new StateElement(StateElement.FOCUSED, border, nothing));
    }

    /** Makes a thumb for a slider. The thumb shows the focus, so that the slider needs no focus border. */
    static Element thumb(float size, float radius, int color, int edgeColor) {
        return new StateElement(StateElement.FOCUSED,
                thumb(size, radius, color, /*edgeWidth=*/4, INK),
                thumb(size, radius, color, /*edgeWidth=*/2, edgeColor));
    }

    private static Element thumb(
            float size, float radius, int color, int edgeWidth, int edgeColor) {
        ShapeElement thumb = outline(radius, edgeWidth, edgeColor);
        thumb.setColors(color);
        thumb.setBounds(0, 0, vp(size), vp(size));
        return thumb;
    }

    /** Makes an outline. `radius` is that of its outer edge. */
    private static ShapeElement outline(float radius, float width, int color) {
        ShapeElement outline = rounded(Math.max(radius - width / 2, 0), 0);
        outline.setStroke(vp(width), color);
        return outline;
    }
}
