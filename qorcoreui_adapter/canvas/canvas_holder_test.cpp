/*
 * Tests for CanvasHolder in each of its modes, and for the lists and items that it records into.
 * Tests that record either count the items in the list, through CountItems(), or play them with
 * Replay() on fresh pixels and look at single colours. Tests that draw at once keep an SkBitmap of
 * their own: its copies share one block of memory, so what a holder draws into a texture or canvas
 * made from it can be read from the test's bitmap. The order of steps often matters: many tests
 * change or destroy an argument between the recorded call and the replay, or between two draws.
 */
#include "qorcoreui_adapter/canvas/canvas_holder.h"

#include <thread>

#include "gmock/gmock.h"
#include "include/core/SkPictureRecorder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/canvas/i_element.h"
#include "qorcoreui_adapter/canvas/op_items.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/text/decoration.h"

namespace KIVO::QOR {

namespace {

// The copy that is returned, and each further copy, refers to the same pixels. That is why tests
// can hand a bitmap to a texture or SkCanvas and later read the result from their own `const`
// variable.
SkBitmap NewPixels(int width = 20, int height = 20, SkColor color = SK_ColorTRANSPARENT) {
    SkBitmap pixels;
    pixels.allocN32Pixels(width, height);
    pixels.eraseColor(color);
    return pixels;
}

QORPaint PaintOf(SkColor color) {
    QORPaint paint;
    paint.SetColor(color);
    return paint;
}

/// Returns a bitmap of one pixel. Nothing else holds its pixel map.
PlatformBitmap BitmapOf(SkColor color) {
    // Create() returns a smart pointer of another kind, so release() hands the raw pointer over to
    // the StrongPtr.
    const StrongPtr<Media::PixelMap> pixelMap(
        Media::PixelMap::Create(
            {1, 1, Media::PixelFormat::BGRA_8888, Media::AlphaType::PREMULTIPLIED})
            .release());
    // An SkColor is 0xAARRGGBB, which lies in little-endian memory as B, G, R, A and so matches
    // BGRA_8888. SK_ColorCYAN, 0xFF00FFFF, gives the bytes FF FF 00 FF. Pass only opaque colours:
    // the format is premultiplied, and the bytes are written without multiplying by alpha.
    pixelMap->WritePixels(reinterpret_cast<const uint8_t*>(&color), sizeof(color));
    return PlatformBitmap(pixelMap.Get());
}

/// Logs an error if the holder has no list yet. Some tests set one to avoid that.
size_t CountItems(const CanvasHolder& holder) {
    const DrawCmdList* list = holder.GetDrawCmdList();
    return list != nullptr ? list->GetOpItems().size() : 0;
}

// Plays the items in the order they were recorded, on transparent pixels of 20 x 20. The holder
// must have a list already, since the pointer is used unchecked. Each call starts with new pixels,
// so what it returns shows this replay alone.
SkBitmap Replay(const CanvasHolder& holder) {
    const SkBitmap pixels = NewPixels();
    SkCanvas skCanvas(pixels);
    SkiaCanvas canvas(&skCanvas);
    for (const OpItem* item : holder.GetDrawCmdList()->GetOpItems()) {
        item->Processing(canvas);
    }
    return pixels;
}

// Serves as both the element and its own render plugin, so one object on the test's stack is
// enough. It draws through the holder that it is given, which makes a drawn element show up as a
// recorded item or as filled pixels.
class FakeElement : public IElement, public IElementRenderPlugin {
public:
    RectT<int> GetBounds() const override { return {1, 2, 30, 40}; }
    std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() override {
        // The pointer does not own this object: the test does.
        return hasPlugin ? std::shared_ptr<IElementRenderPlugin>(std::shared_ptr<void>(), this)
                         : nullptr;
    }
    const IElement* GetCurrent() const override { return this; }
    void UpdateState(uint32_t) override {}
    bool SetLayoutDirection(int) override { return false; }
    int GetOptimalWidth() const override { return 0; }
    int GetOptimalHeight() const override { return 0; }

    void DrawElement(CanvasHolder& holder, const IElement*, int width, int height) override {
        holder.DrawRect(Rect(0, 0, width, height), QORPaint());
    }

    // Set this to false to get the case of an element that draws nothing:
    // CreateElementRenderPlugin() then returns null.
    bool hasPlugin = true;
};

}  // namespace

// Recording. -------------------------------------------------------------------------------------

TEST(CanvasHolder, CountsItsSavesWhileRecording) {
    CanvasHolder holder;
    EXPECT_EQ(holder.GetSaveCount(), 0);
    EXPECT_EQ(holder.Save(), 0);
    EXPECT_EQ(holder.SaveLayer({0, 0, 9, 9}, QORPaint()), 1);
    EXPECT_EQ(holder.SaveLayerAlpha({0, 0, 9, 9}, 128), 2);
    EXPECT_EQ(holder.GetSaveCount(), 3);

    // There are only 3 saves, so this records nothing.
    holder.RestoreToCount(5);
    EXPECT_EQ(CountItems(holder), 3u);

    // The count goes from 3 to 0, which adds three restores to the three saves, hence 6 items
    // below. The extra Restore() adds none because the count is already 0.
    holder.RestoreToCount(-1);  // restores all saves
    holder.Restore();           // finds nothing to restore
    EXPECT_EQ(holder.GetSaveCount(), 0);
    EXPECT_EQ(CountItems(holder), 6u) << "one restore for each save";
}

// The unmatched restore is recorded and takes the count from 0 to -1. A Restore() after it must
// treat a negative count like 0: it records nothing, so the list stays at one item.
TEST(CanvasHolder, RestoreDirectlyNeedsNoMatchingSave) {
    CanvasHolder holder;
    holder.RestoreDirectly();
    EXPECT_EQ(holder.GetSaveCount(), -1);
    holder.Restore();
    EXPECT_EQ(CountItems(holder), 1u) << "Restore needs a save";
}

TEST(CanvasHolder, AnswersQueriesWhileRecording) {
    CanvasHolder holder;
    holder.Save();
    holder.Translate(10, 20);
    holder.ClipRect({0, 0, 100, 100}, PlatformCanvas::INTERSECT);

    SkMatrix matrix;
    holder.GetMatrix(matrix);
    EXPECT_EQ(matrix, SkMatrix::Translate(10, 20));
    // Device bounds include the matrix: the clip of 0 to 100, moved by (10, 20), ends at 110 and
    // 120. QuickReject() takes coordinates before the matrix, so 200 to 300 lies outside the clip,
    // while the path from 50 to 300 overlaps it.
    EXPECT_EQ(holder.GetDeviceClipBounds(), SkIRect::MakeLTRB(10, 20, 110, 120));
    EXPECT_TRUE(holder.QuickReject(200, 200, 300, 300));
    const QORPathSkia path(SkPath::Rect(SkRect::MakeLTRB(50, 50, 300, 300)));
    EXPECT_FALSE(holder.QuickReject(&path));

    // This works only because Save() was made on the query canvas too, before the translation.
    holder.Restore();
    holder.GetMatrix(matrix);
    EXPECT_TRUE(matrix.isIdentity());
}

TEST(CanvasHolder, StartsWithoutMatrixOrClipOfEarlierHolder) {
    // The next holder reuses the canvas that keeps the matrix and the clip of a recording.
    {
        CanvasHolder earlier;
        earlier.Translate(10, 20);
        earlier.ClipRect({0, 0, 5, 5}, PlatformCanvas::INTERSECT);
        // The save is left open, and comes after the translation and the clip. Restoring it alone
        // would bring both back, so the next holder needs a deeper reset than that.
        earlier.Save();
    }
    const CanvasHolder holder;
    SkMatrix matrix;
    holder.GetMatrix(matrix);
    EXPECT_TRUE(matrix.isIdentity());
    // Without a clip, the bounds are the size of that canvas.
    EXPECT_EQ(holder.GetDeviceClipBounds(), SkIRect::MakeWH(32766, 32766)) << "no clip";
}

TEST(CanvasHolder, ReplayIgnoresLaterChangesOfTheArguments) {
    QORPaint paint = PaintOf(SK_ColorRED);
    QORPathSkia path(SkPath::Rect(SkRect::MakeWH(10, 10)));
    auto texture = std::make_unique<QORSkiaTexture>(NewPixels(5, 5, SK_ColorBLUE));
    PlatformBitmap bitmap = BitmapOf(SK_ColorCYAN);
    CanvasHolder holder;
    holder.DrawPath(&path, paint);
    holder.DrawBitmap(&bitmap, 15, 0, paint);
    holder.DrawTexture(12, 12, *texture);

    // From here each argument is spoilt in its own way: the paint gets another colour, the path is
    // emptied, the texture is destroyed and the bitmap loses its pixel map. The replay is right
    // only if the items hold on to what they need themselves.
    paint.SetColor(SK_ColorGREEN);
    path.Reset();
    texture.reset();
    bitmap.SetPixelMap(nullptr);
    const SkBitmap replayed = Replay(holder);
    EXPECT_EQ(replayed.getColor(5, 5), SK_ColorRED);
    // The texture covers 12 to 17 in both directions, clear of the path, which ends at 10, and of
    // the bitmap's single pixel at (15, 0).
    EXPECT_EQ(replayed.getColor(14, 14), SK_ColorBLUE);
    EXPECT_EQ(replayed.getColor(15, 0), SK_ColorCYAN);
}

TEST(CanvasHolder, RecordedTextureShowsLaterDrawingUnlessChangeless) {
    QORSkiaTexture texture(NewPixels(5, 5, SK_ColorBLUE));
    texture.SetSkImage();  // the image that DrawChangelessTexture draws
    CanvasHolder holder;
    holder.DrawTexture(0, 0, texture);
    holder.DrawChangelessTexture(10, 0, texture);

    // A second holder draws into the pixels that `texture` shares. The item of DrawTexture() reads
    // them during the replay and gets red, while the other item draws the image made by
    // SetSkImage() above, when they were still blue.
    CanvasHolder(texture).DrawColor(SK_ColorRED, SkBlendMode::kSrc);
    const SkBitmap replayed = Replay(holder);
    EXPECT_EQ(replayed.getColor(2, 2), SK_ColorRED);
    EXPECT_EQ(replayed.getColor(12, 2), SK_ColorBLUE);
}

// Six floats are asked for and the array has four. The call still adds an item, of type INVALID,
// unlike a null array, which adds none. So the number of items does not tell how much will be
// drawn.
TEST(CanvasHolder, LinesBeyondTheirArrayAreRecordedAsInvalid) {
    const float points[] = {0, 0, 9, 9};
    CanvasHolder holder;
    holder.DrawLines(points, /*count=*/6, /*length=*/4, QORPaint());
    ASSERT_EQ(CountItems(holder), 1u);
    EXPECT_EQ(holder.GetDrawCmdList()->GetOpItems()[0]->GetType(), OpItem::INVALID);
}

TEST(CanvasHolder, LinesWithoutArrayAreLoggedAndNotRecorded) {
    DrawCmdList list;
    CanvasHolder holder;
    holder.SetDrawCmdList(list);
    testing::internal::CaptureStdout();
    holder.DrawLines(nullptr, /*count=*/4, /*length=*/4, QORPaint());
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("CanvasHolder: points array is null\n"));
    EXPECT_EQ(CountItems(holder), 0u);
}

TEST(CanvasHolder, DrawsNoMeshThatIsLargerThanItsArrays) {
    // A mesh of one cell has four vertices, each with two floats and a colour. The arrays have one
    // value more, which an offset of 1 skips.
    const std::vector<float> vertices(8 + 1);
    const std::vector<uint32_t> colors(4 + 1);
    // Each row changes the defaults, one cell with offsets of 1, which need 1 + 8 floats and 1 + 4
    // colours and just fit. A vertex offset of 2 needs 10 floats of 9. Two cells have six
    // vertices, so 12 floats. The negative mesh is the subtle one: (-3 + 1) x (-3 + 1) is 4, a
    // count that would fit, so the signs must be checked before multiplying. In the last row,
    // adding 1 to 0x7FFFFFFF already overflows an int.
    const struct {
        const char* name;
        int columns = 1;
        int rows = 1;
        int vertexOffset = 1;
        int colorOffset = 1;
        size_t recordedItems = 0;
    } MESHES[] = {
        {.name = "fits", .recordedItems = 1},
        {.name = "vertex offset too large", .vertexOffset = 2},
        {.name = "colour offset too large", .colorOffset = 2},
        {.name = "vertex offset before the array", .vertexOffset = -1},
        {.name = "colour offset before the array", .colorOffset = -1},
        {.name = "too many cells", .columns = 2, .vertexOffset = 0, .colorOffset = 0},
        {.name = "no cells", .columns = 0, .vertexOffset = 0, .colorOffset = 0},
        {.name = "negative", .columns = -3, .rows = -3, .vertexOffset = 0, .colorOffset = 0},
        {.name = "too many to count",
         .columns = 0x7FFFFFFF,
         .rows = 0x7FFFFFFF,
         .vertexOffset = 0,
         .colorOffset = 0},
    };
    for (const auto& mesh : MESHES) {
        DrawCmdList list;
        CanvasHolder holder;
        holder.SetDrawCmdList(list);
        // The null bitmap does not keep the first mesh from being recorded, so the sizes alone
        // decide the outcome of each row.
        holder.DrawDeformedPixelMap(/*bitmap=*/nullptr,
                                    {mesh.columns, mesh.rows, colors.data(), vertices.data(),
                                     mesh.vertexOffset, mesh.colorOffset},
                                    static_cast<int>(colors.size()),
                                    static_cast<int>(vertices.size()), QORPaint());
        EXPECT_EQ(CountItems(holder), mesh.recordedItems) << mesh.name;
    }
}

TEST(PixelMapDrawInfo, CountsNoVerticesBeyond16Bits) {
    // A mesh of 255 x 255 cells has 256 x 256 vertices.
    EXPECT_EQ((PlatformCanvas::PixelMapDrawInfo{255, 255}.CountVertices()), 65536);
    // One more row of cells makes 256 x 257 = 65792 vertices. A 16-bit index ends at 65535, so
    // 65536 vertices, numbered from 0, are the most it can reach. Beyond that the count is 0, not
    // a truncated number.
    EXPECT_EQ((PlatformCanvas::PixelMapDrawInfo{255, 256}.CountVertices()), 0);
}

TEST(CanvasHolder, DrawsElementsOnlyWhileRecording) {
    FakeElement element;
    CanvasHolder holder;
    holder.DrawElement(&element);
    EXPECT_EQ(CountItems(holder), 1u);

    const SkBitmap pixels = NewPixels();
    CanvasHolder(QORSkiaTexture(pixels)).DrawElement(&element);
    SkCanvas page(pixels);
    CanvasHolder(&page).DrawElement(&element);
    // Both holders above draw into these same pixels, so one check covers the texture and the
    // canvas.
    EXPECT_EQ(pixels.getColor(5, 5), SK_ColorTRANSPARENT);
}

TEST(CanvasHolder, RecordsNothingForNullOrElementWithoutPlugin) {
    FakeElement element;
    element.hasPlugin = false;
    DrawCmdList list;
    CanvasHolder holder;
    holder.SetDrawCmdList(list);
    holder.DrawElement(&element);
    holder.DrawElement(nullptr);
    EXPECT_EQ(CountItems(holder), 0u);
}

TEST(CanvasHolder, LogsMissingListAndNullItem) {
    testing::internal::CaptureStdout();
    CanvasHolder holder;
    EXPECT_EQ(holder.GetDrawCmdList(), nullptr);
    holder.Clear();
    holder.CheckAndAddOp(nullptr);
    const std::string log = testing::internal::GetCapturedStdout();
    // GetDrawCmdList() and Clear() each log this line.
    const std::string missing = "CanvasHolder: drawCmdList_ is null\n";
    // The inner find() gives the first match, and the outer one searches from the character after
    // it, so this needs two matches. If there is none, npos + 1 wraps to 0 and the outer search
    // fails as well.
    EXPECT_NE(log.find(missing, log.find(missing) + 1), std::string::npos);
    EXPECT_NE(log.find("CanvasHolder: opItem is null\n"), std::string::npos);
}

TEST(CanvasHolder, RecordsIntoTheGivenList) {
    DrawCmdList list;
    {
        CanvasHolder holder;
        holder.DrawPaint(QORPaint());  // into the holder's own list, which the next call deletes
        holder.SetDrawCmdList(list);
        holder.DrawPaint(QORPaint());
        holder.Save();
    }
    // The list is read after the holder is gone and still has its items, as it belongs to the
    // test. They are the second DrawPaint() and the Save().
    EXPECT_EQ(list.GetOpItems().size(), 2u);
}

// Drawing at once. -------------------------------------------------------------------------------

TEST(CanvasHolder, SetTextureEndsRecording) {
    const SkBitmap pixels = NewPixels();
    CanvasHolder holder;
    holder.DrawPaint(QORPaint());
    holder.SetTexture(QORSkiaTexture(pixels));
    holder.DrawPaint(PaintOf(SK_ColorRED));
    EXPECT_EQ(pixels.getColor(5, 5), SK_ColorRED);
    // The holder's own list outlives the change of mode, with the item recorded before it.
    EXPECT_EQ(CountItems(holder), 1u) << "only the first call is recorded";
    EXPECT_EQ(holder.Save(), 1) << "Skia's own count, which starts at 1";
}

TEST(CanvasHolder, SetTextureReplacesPreviousTexture) {
    const SkBitmap previous = NewPixels();
    const SkBitmap next = NewPixels();
    CanvasHolder holder;
    holder.SetTexture(QORSkiaTexture(previous));
    holder.DrawPaint(PaintOf(SK_ColorRED));
    holder.SetTexture(QORSkiaTexture(next));
    holder.DrawPaint(PaintOf(SK_ColorBLUE));
    EXPECT_EQ(next.getColor(5, 5), SK_ColorBLUE);
    EXPECT_EQ(previous.getColor(5, 5), SK_ColorRED);
}

TEST(CanvasHolder, HolderForCanvasIgnoresSetTexture) {
    const SkBitmap pixels = NewPixels();
    SkCanvas canvas(pixels);
    CanvasHolder holder(&canvas);
    holder.SetTexture(QORSkiaTexture(NewPixels()));
    holder.DrawPaint(PaintOf(SK_ColorRED));
    // Had the holder switched to the texture, the red would have gone into that other bitmap and
    // these pixels would still be transparent.
    EXPECT_EQ(pixels.getColor(5, 5), SK_ColorRED);
}

TEST(CanvasHolder, HolderForCanvasCountsNoSaves) {
    SkCanvas canvas(NewPixels());
    CanvasHolder holder(&canvas);
    holder.Save();
    EXPECT_EQ(holder.GetSaveCount(), 0);
}

// DrawTextBlob is meant for a holder that records, and so does not ask for the mode.
TEST(CanvasHolder, HolderForCanvasRecordsOnlyTextBlobs) {
    SkCanvas canvas(NewPixels());
    CanvasHolder holder(&canvas);
    holder.DrawPaint(PaintOf(SK_ColorRED));
    EXPECT_EQ(CountItems(holder), 0u);
    // This first item makes the holder create its list, though the holder draws on a canvas. The
    // null blob does no harm here because the item is never played.
    holder.DrawTextBlob(nullptr, 0, 0, QORPaint());
    EXPECT_EQ(CountItems(holder), 1u);
}

TEST(CanvasHolder, DoesNothingAfterItsCanvasIsClosed) {
    const auto isOpen = std::make_shared<std::atomic<bool>>(true);
    auto canvas = std::make_unique<SkCanvas>(NewPixels());
    CanvasHolder holder(canvas.get(), isOpen);
    // Gives the canvas a matrix other than identity, so that the identity read at the end cannot
    // come from it.
    holder.Translate(5, 5);
    *isOpen = false;
    // The canvas is really destroyed, and only after the flag is cleared. From here, a call that
    // still reached it would use freed memory.
    canvas.reset();

    EXPECT_EQ(holder.Save(), 0);
    holder.DrawPaint(QORPaint());
    holder.DrawText(QORPaint(), std::u16string(u"a"), 5, 5, nullptr);
    // Without the closed flag this call would add an item even for a holder made for a canvas.
    holder.DrawTextBlob(nullptr, 0, 0, QORPaint());
    SkMatrix matrix;
    holder.GetMatrix(matrix);
    EXPECT_TRUE(matrix.isIdentity());
    EXPECT_EQ(holder.GetSkiaCanvas(), nullptr);
    EXPECT_EQ(CountItems(holder), 0u);
}

TEST(CanvasHolder, EmptyTextDrawsItsDecorationExceptIntoATexture) {
    const auto decoration = std::make_shared<Decoration>();
    // Large enough to cover the pixel at (5, 5) that both halves of the test read.
    decoration->width = decoration->height = 10;
    const SkBitmap direct = NewPixels();
    SkCanvas canvas(direct);
    CanvasHolder(&canvas).DrawText(QORPaint(), std::u16string(), 0, 0, decoration);
    EXPECT_EQ(direct.getColor(5, 5), SK_ColorWHITE) << "the decoration's default colour";

    const SkBitmap texture = NewPixels();
    CanvasHolder(QORSkiaTexture(texture)).DrawText(QORPaint(), std::u16string(), 0, 0, decoration);
    EXPECT_EQ(texture.getColor(5, 5), SK_ColorTRANSPARENT);
}

TEST(CanvasHolder, PictureIgnoresLaterDrawingIntoItsTexture) {
    const QORSkiaTexture texture(NewPixels(5, 5, SK_ColorBLUE));
    SkPictureRecorder recorder;
    // The recorder's canvas stores the call, and the pixels are put to use only when the picture
    // is played. The result is blue only if the holder hands over a copy of the texture's pixels
    // now. A holder that records into a DrawCmdList behaves the other way and shows the later red.
    CanvasHolder(recorder.beginRecording(20, 20)).DrawTexture(0, 0, texture);
    CanvasHolder(texture).DrawColor(SK_ColorRED, SkBlendMode::kSrc);

    const SkBitmap pixels = NewPixels();
    CanvasHolder(QORSkiaTexture(pixels)).DrawPicture(recorder.finishRecordingAsPicture());
    EXPECT_EQ(pixels.getColor(2, 2), SK_ColorBLUE);
}

TEST(CanvasHolder, TextureCanBeDrawnIntoItself) {
    const SkBitmap pixels = NewPixels(20, 20, SK_ColorBLUE);
    pixels.erase(SK_ColorRED, SkIRect::MakeWH(20, 2));
    const QORSkiaTexture texture(pixels);
    // Moves the content down by two rows, so row 3 gets the red row 1 and row 4 gets the blue row
    // 2. Copying row by row in place would turn row 2 red first and then carry that red on to row
    // 4.
    CanvasHolder(texture).DrawTexture(0, 2, texture);
    EXPECT_EQ(pixels.getColor(5, 3), SK_ColorRED);
    EXPECT_EQ(pixels.getColor(5, 4), SK_ColorBLUE) << "read before it was drawn over";
}

TEST(CanvasHolder, WeakLinkIsNullAfterDestruction) {
    auto holder = std::make_unique<CanvasHolder>();
    const SharedDataPointer<CanvasHolder> link(holder.get());
    EXPECT_EQ(link.Get(), holder.get());
    holder.reset();
    EXPECT_EQ(link.Get(), nullptr);
}

TEST(CanvasHolder, CanBeDestroyedOnAnotherThread) {
    auto holder = std::make_unique<CanvasHolder>();
    std::thread([&holder] { holder.reset(); }).join();  // a leak fails under the leak sanitizer
}

TEST(CanvasHolder, CanBeDestroyedWithItsThread) {
    std::thread([] {
        // Thread-locals are destroyed in the reverse order of their creation. So any others that a
        // holder uses are gone before this one.
        thread_local std::unique_ptr<CanvasHolder> outlivesOtherThreadLocals;
        outlivesOtherThreadLocals = std::make_unique<CanvasHolder>();
        // A second holder is made, used and destroyed while the first one is alive, and it leaves
        // its save open.
        CanvasHolder().Save();
    }).join();  // crashes if anything is freed twice
}

TEST(DrawCmdList, IgnoresANullItem) {
    DrawCmdList list;
    list.AddOpItem(nullptr);
    EXPECT_THAT(list.GetOpItems(), testing::IsEmpty());
}

TEST(DrawCmdList, SwapOpItemsMovesItemsToOtherList) {
    DrawCmdList list;
    list.AddOpItem(new SaveOpItem());
    DrawCmdList other;
    list.SwapOpItems(other);
    // Clearing the first list must not delete the item, which `other` owns since the swap.
    list.ClearOpItems();
    EXPECT_EQ(other.GetOpItems().size(), 1u);
}

TEST(DrawCmdList, TakesItemsFromSeveralThreads) {
    DrawCmdList list;
    const auto add = [&list] {
        for (int i = 0; i < 100; ++i) {
            list.AddOpItem(new SaveOpItem());
            // Reading between the additions lets reads, and not just additions, overlap with the
            // other thread's work.
            list.GetOpItems();
        }
    };
    std::thread other(add);
    add();
    other.join();
    EXPECT_EQ(list.GetOpItems().size(), 200u);
}

TEST(OpItem, LayerAlphaDoesNotAccumulate) {
    PaintOpItem item(PaintOf(0xCC000000));  // an alpha of 0.8
    for (int i = 0; i < 2; ++i) {
        item.ApplyLayerAlpha(0.5f);
        // Both rounds must give 0.8 x 0.5 = 0.4. If the factor were applied to the previous
        // result, the second round would give 0.2.
        EXPECT_NEAR(item.GetPaint()->GetSkPaint().getAlphaf(), 0.4f, 0.01f);
    }
    // A factor of 1 brings back 0.8, which shows that the item still knows its original alpha.
    item.ApplyLayerAlpha(1);
    EXPECT_NEAR(item.GetPaint()->GetSkPaint().getAlphaf(), 0.8f, 0.01f);
}

}  // namespace KIVO::QOR
