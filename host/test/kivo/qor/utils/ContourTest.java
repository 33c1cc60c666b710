package kivo.qor.utils;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import org.junit.Test;

public class ContourTest {
    private final Contour contour = new Contour();

    @Test
    public void copyKeepsRectAlphaAndColour() {
        contour.setRoundRect(new Rect(1, 2, 30, 40), /*radius=*/5);
        contour.translate(10, 0);
        Contour.nativeSetAlpha(contour.getHandle(), 300);
        Contour.nativeSetContourColor(contour.getHandle(), 0x80FF0000);

        Contour copy = new Contour();
        copy.set(contour);

        assertEquals("Rect(11, 2, 40, 40)", copy.getRect().toString());
        assertEquals(300, Contour.nativeGetAlpha(copy.getHandle()));
        assertEquals(0x80FF0000, Contour.nativeGetContourColor(copy.getHandle()));
    }

    @Test
    public void nullInPlaceOfAPathMakesTheContourEmpty() {
        contour.setRoundRect(new Rect(1, 2, 30, 40), /*radius=*/5);
        contour.setPath(null);
        assertTrue(contour.isEmpty());
    }
}
