package kivo.qor.colors;

import static org.junit.Assert.assertEquals;

import org.junit.Test;

public class ColorConverterTest {
    /** Each test class has a virtual machine of its own, so nothing else has loaded the engine here. */
    @Test
    public void firstCallLoadsTheEngine() {
        assertEquals(120, ColorConverter.toHsl(0xFF00FF00).mHue, 0);
    }
}
