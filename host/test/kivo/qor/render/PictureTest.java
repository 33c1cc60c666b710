package kivo.qor.render;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotEquals;

import java.util.List;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Pixels;
import kivo.qor.utils.NativeLibraries;
import org.junit.BeforeClass;
import org.junit.Test;

public class PictureTest {
    private static final int NONE = 0;
    private static final int RED = 0xFFFF0000;
    private static final int BLUE = 0xFF0000FF;
    /** The blend mode that draws on top. */
    private static final int COVER = 3;

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    private static int colorOf(Picture picture) {
        Pixels pixels = new Pixels(4, 4);
        Canvas.nativeDrawPicture(pixels.canvas(), picture.getHandle());
        return pixels.at(1, 1);
    }

    @Test
    public void pictureIgnoresDrawingAfterEndRecording() {
        Picture picture = new Picture();
        Canvas canvas = picture.beginRecording(4, 4);
        Canvas.nativeDrawColor(canvas.getHandle(), RED, COVER);
        picture.endRecording();
        Canvas.nativeDrawColor(canvas.getHandle(), BLUE, COVER);

        assertEquals(RED, colorOf(picture));
    }

    @Test
    public void newRecordingEndsThePreviousRecording() {
        Picture picture = new Picture();
        Canvas first = new Canvas(Picture.nativeBeginRecording(picture.getHandle(), 4, 4));
        Canvas second = new Canvas(Picture.nativeBeginRecording(picture.getHandle(), 4, 4));
        Canvas.nativeDrawColor(second.getHandle(), RED, COVER);
        Canvas.nativeDrawColor(first.getHandle(), BLUE, COVER);  // ignored
        Picture.nativeEndRecording(picture.getHandle());

        assertEquals(RED, colorOf(picture));
    }

    @Test
    public void canvasMayOutliveItsPicture() {
        long picture = Picture.nativeCreatePictureHandle();
        Canvas canvas = new Canvas(Picture.nativeBeginRecording(picture, 4, 4));
        assertNotEquals(0, canvas.getHandle());
        Picture.PictureCleaner.nativePictureRelease(picture);
        // Ignored. Drawing into the released picture could end the process.
        Canvas.nativeDrawColor(canvas.getHandle(), BLUE, COVER);
    }

    @Test
    public void pictureWithoutARecordingDrawsNothing() {
        Picture picture = new Picture();
        Picture.nativeEndRecording(picture.getHandle());
        assertEquals(NONE, colorOf(picture));
    }

    @Test
    public void handleZeroIsLogged() {
        String noPicture = "JNI: qorPicture is nullptr";
        assertEquals(List.of(noPicture, noPicture, noPicture), EngineLog.errorsOf(() -> {
            assertEquals(0, Picture.nativeBeginRecording(0, 4, 4));
            Picture.nativeEndRecording(0);
            Picture.PictureCleaner.nativePictureRelease(0);
        }));
    }
}
