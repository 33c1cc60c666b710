package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import java.util.function.IntConsumer;
import kivo.qor.components.Component;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.LayerElement;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.StateElement;
import kivo.qor.desktop.Key;

/** What the pages do for those who use them by keys. Tab, Enter and the focus' border need nothing. */
final class Keys {
    private static final int RIM = 2;

    private Keys() {}

    /**
     * Has two arrows do what a finger does to the component, in place of moving the focus. Each press is a
     * step of -1 or 1.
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

    /** For a component without a background: gives it a transparent one, whose corners the border has. */
    static void roundFocusBorder(Component component, float radius) {
        component.setBackground(gradient(radius, 0));
    }

    /** Adds a light line inside the focus border, for a component on a dark or changing background. */
    static void addContrastBorder(Component component, float radius) {
        LayerElement rim = new LayerElement();
        rim.addElement(line(radius, RIM, INK));
        int inner = rim.addElement(line(radius - RIM, RIM, WHITE));
        int inlay = dp(RIM);
        LayerElement.nativeSetElementInlay(rim.getHandle(), inner, inlay, inlay, inlay, inlay);
        component.setForeground(new StateElement(StateElement.FOCUSED, rim, gradient(0, 0)));
    }

    /** A thumb for a slider, which shows the focus in place of a border around the whole slider. */
    static Element thumb(float size, float radius, int color, int edge) {
        return new StateElement(StateElement.FOCUSED, thumb(size, radius, color, 4, INK),
                thumb(size, radius, color, 2, edge));
    }

    private static Element thumb(float size, float radius, int color, int width, int edge) {
        ShapeElement thumb = line(radius, width, edge);
        thumb.setColors(color);
        thumb.setBounds(0, 0, dp(size), dp(size));
        return thumb;
    }

    /** The radius is that of the outer edge. */
    private static ShapeElement line(float radius, float width, int color) {
        ShapeElement line = gradient(Math.max(radius - width / 2, 0), 0);
        line.setStroke(dp(width), color);
        return line;
    }
}
