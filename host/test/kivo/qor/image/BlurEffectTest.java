package kivo.qor.image;

import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;

import java.util.List;
import kivo.media.image.PixelMap;
import kivo.qor.testkit.EngineLog;
import org.junit.Test;

public class BlurEffectTest {
    private static final int RED = 0xFFFF0000;

    @Test
    public void boxBlurOnlyLogsErrors() {
        PixelMap source = new PixelMap(1, 1);
        source.setPixels(new int[] {RED});
        PixelMap destination = new PixelMap(1, 1);
        assertEquals(List.of("Blur effect jni: pixelMapObject is null",
                        "ImageEffectProcessor, input pixelMap is nullptr"),
                EngineLog.errorsOf(() -> BlurEffect.nativeBoxBlur(destination, /*destination=*/null, /*radius=*/2)));
        // This build has no algorithm for a blur.
        assertEquals(List.of("ImageEffectProcessor, imageAlgorithm is nullptr"),
                EngineLog.errorsOf(() -> BlurEffect.nativeBoxBlur(source, destination, /*radius=*/2)));
        assertArrayEquals("unchanged", new int[] {0}, destination.getPixels());
    }
}
