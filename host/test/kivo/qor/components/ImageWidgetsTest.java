package kivo.qor.components;

import static kivo.qor.components.ComponentTest.place;
import static kivo.qor.components.ComponentTest.root;
import static kivo.qor.components.Image.ImageCacheForResource.nativeAddByteData;
import static kivo.qor.components.Image.ImageCacheForResource.nativeCreateBuffer;
import static kivo.qor.components.Image.ImageCacheForResource.nativeFindCacheById;
import static kivo.qor.components.Image.ImageCacheForResource.nativeReleaseBufferToCache;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertTrue;

import java.io.ByteArrayInputStream;
import java.io.InputStream;
import java.lang.reflect.Method;
import java.lang.reflect.Proxy;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.concurrent.FutureTask;
import kivo.media.image.PixelMap;
import kivo.qor.components.surfaceprovider.SurfaceProvider;
import kivo.qor.components.textureprovider.TextureProvider;
import kivo.qor.render.PixelMapHolder;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Test;

/** Tests Image, SearchBar, SurfaceProvider, TextureProvider and RootContainerView. */
public class ImageWidgetsTest {
    /** Calls of the recording listeners: the name of the method, then its arguments. */
    private final List<List<Object>> events = new ArrayList<>();
    private ComponentContainer root;
    /** Returned by the recording listeners. */
    private boolean listenerResult;

    /** Lays out the component at (10, 20), with 50 x 50 pixels. */
    private void show(Component component) {
        root = root();
        place(root, component, 10, 20, 50);
        Events.traverse(root.getHandle());
    }

    /** Returns a listener that adds its calls to `events`. */
    private <T> T recordingListener(Class<T> type) {
        return type.cast(Proxy.newProxyInstance(
                type.getClassLoader(), new Class<?>[] {type}, (proxy, method, arguments) -> {
                    List<Object> call = new ArrayList<>(List.of(method.getName()));
                    call.addAll(arguments == null ? List.of() : List.of(arguments));
                    events.add(call);
                    return listenerResult;
                }));
    }

    /** Checks the calls since the last check. */
    private void assertEvents(List<?>... calls) {
        assertEquals(List.of(calls), events);
        events.clear();
    }

    /** Returns the width and height that the image asks for. */
    private static List<Integer> sizeOf(Image image) {
        long handle = image.getHandle();
        image.nativeEstimateSize(handle, /*widthSpec=*/0, /*heightSpec=*/0);  // without limits
        return List.of(image.nativeGetEstimatedWidth(handle), image.nativeGetEstimatedHeight(handle));
    }

    /** Returns a BMP file with a black picture of 4 by 3 pixels. */
    private static byte[] encodedPicture() {
        ByteBuffer file = ByteBuffer.allocate(90).order(ByteOrder.LITTLE_ENDIAN);
        // The length of the file, and where its pixels begin: 3 rows of 12 bytes, which stay 0.
        file.put((byte) 'B').put((byte) 'M').putInt(90).putInt(0).putInt(54);
        // The length of this second header, the width and height, the planes, and the bits of each pixel.
        file.putInt(40).putInt(4).putInt(3).putShort((short) 1).putShort((short) 24);
        return file.array();
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            for (Object host : List.of(new Image(), new SearchBar(/*textSize=*/10), new RootContainerView(),
                         new SurfaceProvider(), new TextureProvider())) {
                ZeroHandles.of(host.getClass()).on(host).assertAllAreSilent();
            }
        });
    }

    @Test
    public void propertiesReadBack() throws Exception {
        record Case(Component host, String name, Class<?> type, Object initialValue, Object newValue) {}
        onUiThread(() -> {
            Image image = new Image();
            SearchBar bar = new SearchBar(/*textSize=*/10);
            // The clip direction 3 stands for both axes, and 2 for the vertical one. The clip alignment 0x1000 is the
            // centre, and 0x200 the right.
            for (Case c : List.of(new Case(image, "ClipDirection", int.class, 3, 2),
                         new Case(image, "ClipAlignment", int.class, 0x1000, 0x200),
                         new Case(image, "ScaleMode", int.class, -1, 6),
                         new Case(image, "CornerRadius", float.class, 0f, 2.5f),
                         new Case(image, "MaxImageWidth", int.class, Integer.MAX_VALUE, 50),
                         new Case(image, "MaxImageHeight", int.class, Integer.MAX_VALUE, 60),
                         new Case(bar, "SearchBarTextSize", int.class, 10, 30),
                         new Case(bar, "SearchBarQueryHint", String.class, "Search...", "Wo?"),
                         new Case(bar, "SearchBarMaxWidth", int.class, 0, 70),
                         new Case(bar, "SearchBarIconified", boolean.class, true, false),
                         new Case(bar, "SearchBarIconifiedByDefault", boolean.class, true, false),
                         new Case(bar, "SearchBarSubmitButtonEnabled", boolean.class, false, true),
                         new Case(new RootContainerView(), "SlideRecognizerMode", int.class, 0, 3))) {
                long handle = c.host.getHandle();
                var getter = c.host.getClass().getDeclaredMethod(
                        (c.type == boolean.class ? "nativeIs" : "nativeGet") + c.name, long.class);
                assertEquals(c.name, c.initialValue, getter.invoke(c.host, handle));
                c.host.getClass().getDeclaredMethod("nativeSet" + c.name, long.class, c.type)
                        .invoke(c.host, handle, c.newValue);
                assertEquals(c.name, c.newValue, getter.invoke(c.host, handle));
            }
        });
    }

    @Test
    public void cornerRadiiNeedEightValues() throws Exception {
        onUiThread(() -> {
            Image image = new Image();
            float[] radii = {1, 2, 3, 4, 5, 6, 7, 8};
            image.nativeSetCornerRadii(image.getHandle(), radii);

            // The other arrays change nothing.
            image.nativeSetCornerRadii(image.getHandle(), new float[4]);
            image.nativeSetCornerRadii(image.getHandle(), new float[9]);
            assertEquals(List.of("UIImage jni SetCornerRadii: Set corner radii failed"),
                    EngineLog.errorsOf(() -> image.nativeSetCornerRadii(image.getHandle(), null)));
            assertArrayEquals(radii, image.nativeGetCornerRadii(image.getHandle()), 0);
        });
    }

    @Test
    public void pixelMapHolderSetsSizeAndNotifiesObserver() throws Exception {
        onUiThread(() -> {
            Image image = new Image();
            image.mComponentObserverManager = (name, values) -> events.add(List.of(name, values.length));
            image.nativeSetObserverManager(image.getHandle());

            image.setPixelMapHolder(Pixels.image(/*width=*/2, -1, -1));  // two white pixels
            assertEquals(List.of(2, 1), sizeOf(image));
            // The name of the property that stands for a new picture. It has no values.
            assertEvents(List.of("kivo.qor.components.Image$ImageObserverHandler", 0));

            image.setPixelMapHolder(null);
            assertEquals(List.of(0, 0), sizeOf(image));
        });
    }

    @Test
    public void releasedPixelMapHolderLastsUntilUiTaskEnds() throws Exception {
        Method create = PixelMapHolder.class.getDeclaredMethod("nativeGetPlatformBitmapHandle", Object.class);
        create.setAccessible(true);
        Method release = Class.forName("kivo.qor.render.PixelMapHolder$PixelMapHolderCleaner")
                                 .getDeclaredMethod("nativePixelMapHolderRelease", long.class);
        release.setAccessible(true);
        Image[] image = {null};
        onUiThread(() -> {
            long holder = (long) create.invoke(null, new PixelMap(2, 1));
            image[0] = new Image();
            image[0].nativeSetImageHolder(image[0].getHandle(), holder);

            FutureTask<Object> cleaner = new FutureTask<>(() -> release.invoke(null, holder));
            new Thread(cleaner).start();
            cleaner.get();
            assertEquals(List.of(2, 1), sizeOf(image[0]));
        });
        onUiThread(() -> {  // by now, the UI thread has released the holder
            image[0].nativeRequestLayout(image[0].getHandle());
            assertEquals(List.of(0, 0), sizeOf(image[0]));
        });
    }

    @Test
    public void resourceIsNotCachedWithoutAnImage() throws Exception {
        onUiThread(() -> {
            int resourceId = 4;
            assertEquals(0, nativeReleaseBufferToCache(resourceId, nativeCreateBuffer(), /*image=*/0));
            assertEquals(0, nativeFindCacheById(resourceId));
        });
    }

    @Test
    public void resourceLoadedInPiecesIsCached() throws Exception {
        onUiThread(() -> {
            int resourceId = 5;
            byte[] file = encodedPicture();
            byte[] secondPiece = Arrays.copyOfRange(file, 16, file.length);
            long buffer = nativeCreateBuffer();
            nativeAddByteData(buffer, file, 16);  // the first piece: the array may be longer
            for (int badLength : new int[] {0, -1, file.length + 1}) {
                nativeAddByteData(buffer, file, badLength);  // ignored
            }
            nativeAddByteData(buffer, null, 1);  // ignored
            nativeAddByteData(buffer, secondPiece, secondPiece.length);

            Image first = new Image();
            first.nativeSetResourceCache(
                    first.getHandle(), nativeReleaseBufferToCache(resourceId, buffer, first.getHandle()));
            assertEquals(List.of(4, 3), sizeOf(first));

            Image second = new Image();
            second.setResource(resourceId, InputStream.nullInputStream());
            assertEquals("the picture in the cache", List.of(4, 3), sizeOf(second));
        });
    }

    @Test
    public void incompleteResourceCanBeLoadedAgain() throws Exception {
        onUiThread(() -> {
            byte[] file = encodedPicture();
            Image image = new Image();

            image.setResource(6, new ByteArrayInputStream(file, 0, file.length / 2));
            assertEquals("the rest is missing", 0, nativeFindCacheById(6));

            image.setResource(6, new ByteArrayInputStream(file));
            assertEquals(List.of(4, 3), sizeOf(image));
        });
    }

    /** Presses the Enter key of an input method. */
    private static void pressEnter(TextField field) {
        TextFieldHelper helper = field.getHelper();
        helper.nativeInputDataChannelSendKeyFunction(
                helper.nativeInputDataChannelGetHandle(helper.getHandle()), /*action=*/0);
    }

    /** Returns a search bar with recording listeners, which the search button has opened. */
    private SearchBar openSearchBar() {
        SearchBar bar = new SearchBar(/*textSize=*/10);
        long handle = bar.getHandle();
        show(bar);
        bar.setQueryListener(recordingListener(SearchBar.QueryListener.class));
        bar.setFoldListener(recordingListener(SearchBar.FoldListener.class));
        bar.mSearchClickListener = recordingListener(Component.ClickedListener.class);
        bar.mFocusChangedListener = recordingListener(Component.FocusChangedListener.class);
        bar.nativeSetSearchBarOnSearchClickListener(handle, bar.mSearchClickListener);
        bar.nativeSetSearchBarOnQueryTextFocusChangeListener(handle, bar.mFocusChangedListener);

        bar.nativePerformClick(bar.searchButton.getHandle());
        assertEvents(List.of("onClick", bar));
        Events.traverse(root.getHandle());
        assertEvents(List.of("onFocusChange", bar.field, true));
        return bar;
    }

    @Test
    public void searchBarReportsQueries() throws Exception {
        onUiThread(() -> {
            SearchBar bar = openSearchBar();
            bar.setQuery("größer", /*submit=*/true);
            assertEquals("größer", bar.nativeGetSearchBarQuery(bar.getHandle()));
            assertEvents(List.of("onQueryChanged", "größer"), List.of("onQuerySubmit", "größer"));
            pressEnter(bar.field);
            assertEvents(List.of("onQuerySubmit", "größer"));

            bar.setQuery("", /*submit=*/true);  // an empty query is not submitted
            pressEnter(bar.field);
            assertEvents(List.of("onQueryChanged", ""));
        });
    }

    @Test
    public void removedQueryListenerIsNotCalled() throws Exception {
        onUiThread(() -> {
            SearchBar bar = openSearchBar();
            bar.nativeSetSearchBarOnQueryTextListener(bar.getHandle(), null);
            bar.setQuery("a", /*submit=*/true);
            bar.setQuery(null, /*submit=*/true);
            assertEquals("null empties the field", "", bar.nativeGetSearchBarQuery(bar.getHandle()));
            assertEvents();
        });
    }

    @Test
    public void foldListenerDecidesWhetherSearchBarCloses() throws Exception {
        onUiThread(() -> {
            SearchBar bar = openSearchBar();
            long handle = bar.getHandle();
            bar.nativeSetSearchBarOnQueryTextFocusChangeListener(handle, null);  // a bar that closes loses the focus

            listenerResult = true;  // returned by `onFold`, which keeps the bar open
            bar.nativePerformClick(bar.closeButton.getHandle());
            assertFalse(bar.nativeIsSearchBarIconified(handle));  // iconified means closed

            listenerResult = false;
            bar.nativePerformClick(bar.closeButton.getHandle());
            assertTrue(bar.nativeIsSearchBarIconified(handle));
            assertEvents(List.of("onFold"), List.of("onFold"));
        });
    }

    @Test
    public void surfaceProviderReportsLayoutChanges() throws Exception {
        onUiThread(() -> {
            SurfaceProvider.setLayoutChangeListener(
                    recordingListener(SurfaceProvider.OnLayoutChangeListener.class));
            SurfaceProvider surface = new SurfaceProvider();
            show(surface);
            assertEvents(List.of("onFirstLayout", surface), List.of("onSetPosition", surface, 10f, 20f));

            surface.setSize(30, 40);
            assertEvents(List.of("onSetWidth", surface, 30), List.of("onSetHeight", surface, 40));

            SurfaceProvider.setLayoutChangeListener(null);
            surface.setSize(5, 5);  // is not reported
            assertEvents();
        });
    }

    @Test
    public void textureProviderReportsLayoutChanges() throws Exception {
        Method removeFromWindow = TextureProvider.class.getDeclaredMethod("nativeRemoveFromWindow", long.class);
        removeFromWindow.setAccessible(true);
        onUiThread(() -> {
            TextureProvider.setLayoutChangeListener(
                    recordingListener(TextureProvider.OnLayoutChangeListener.class));
            TextureProvider texture = new TextureProvider();
            show(texture);
            assertEvents(List.of("onFirstLayout", texture), List.of("onSetPosition", texture, 10f, 20f),
                    List.of("onSetAbsPosition", texture, 10, 20));

            // The first layout after the provider has left the window is reported as such again.
            removeFromWindow.invoke(texture, texture.getHandle());
            texture.requestLayout();
            Events.traverse(root.getHandle());
            assertEquals(List.of("onFirstLayout", texture), events.get(0));
        });
    }

    @Test
    public void rootViewReportsSlidesUntilListenerIsRemoved() throws Exception {
        onUiThread(() -> {
            RootContainerView view = new RootContainerView();
            long handle = view.getHandle();
            show(view);
            view.setPosition(0, 0);  // because the strokes begin at (5, 5)
            Events.traverse(root.getHandle());
            view.setSlideListener(
                    Component.DRAG_BOTH_WAYS, recordingListener(RootContainerView.OnSlideListener.class));

            Events.fire(handle, "long stroke", /*hostEvent=*/null, /*onNativeThread=*/false);
            assertEvents(List.of("onSlideStart", view));

            assertEquals(List.of("RootContainerView, onSlidelistener = null"),
                    EngineLog.errorsOf(() -> view.nativeSetOnSlideCallback(handle, null)));
            Events.fire(handle, "long stroke", /*hostEvent=*/null, /*onNativeThread=*/false);
            assertEvents();
        });
    }
}
