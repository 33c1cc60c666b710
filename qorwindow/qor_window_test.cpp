/*
 * Tests a window from its output to its input by giving it a pixel function that copies each
 * received frame into a global screen. A test creates the output, sets content, reports the UI as
 * finished and loads. It then steps time by hand: a tick lets the window copy its changes to the
 * render thread, and the end of drawing makes the pixels readable. The test thread plays the UI
 * thread, so tasks posted by other threads wait until the test runs them. The screens and the
 * output scale are shared by all windows, which is why the fixture resets them.
 */
#include "qorwindow/qor_window.h"

#include <pthread.h>

#include <future>
#include <thread>
#include <utility>

#include "base/time_stamp_logger.h"
#include "bench/bytes_in_use.h"
#include "gmock/gmock.h"
#include "qor/accessibility/accessibility_client.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/component/window_scene_manager.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/mouse_event.h"
#include "qor/event/rotation_event.h"
#include "qor/event/touch_event.h"
#include "qor/event/unified_event.h"
#include "qor/label/ui_text.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/widget/progress/ui_progress_bar.h"
#include "testing/capture_log.h"
#include "testing/output_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;

constexpr int SIZE = 100;  // the width and the height of most windows and their outputs
constexpr float DENSITY = 3;
constexpr int WINDOW_TYPE = 0;
constexpr int ORDINARY_FLAG = 1;  // the accessibility client is told of the window's content

/// The screen of a host. Of each frame it copies only the changed rectangle, so that a wrong
/// rectangle shows in the pixels.
struct Screen : ReceivedFrame {
    // Counts received frames, so that a test can also prove that no frame arrived.
    int count = 0;
};
// The pixel function gets no argument that tells which output it serves, so its screen has to be
// global.
Screen g_screens[2];

// Each INDEX makes a separate function with its own screen, so two windows can be told apart. Rows
// follow each other without padding, at one 32-bit value per pixel: in a frame 100 wide, the
// change (10, 10, 20, 20) starts at index 10 * 100 + 10 = 1010.
template <int INDEX>
void Receive(const uint8_t* pixels, int width, int height, int x, int y, int w, int h) {
    Screen& screen = g_screens[INDEX];
    ++screen.count;
    screen.dirty = {x, y, w, h};
    screen.width = width;
    // Keeps the earlier pixels if the size is the same, and these stay visible outside the changed
    // rectangle. After a change of width they would sit at wrong positions, so a test that changes
    // the size of the output clears the screen first.
    screen.pixels.resize(width * height);
    for (int row = y; row < y + h; ++row) {
        std::copy_n(reinterpret_cast<const uint32_t*>(pixels) + row * width + x, w,
                    &screen.pixels[row * width + x]);
    }
}

/// Content that fills its window. It holds a box of 20 x 20 pixels in one colour, and shows the
/// background of the window around it.
struct Content : UIComponentContainer {
    // With the default position the box covers the pixels 10 to 29 in both directions. Hence the
    // tests look for its colour at (15, 15), and for the background at places such as (50, 50) or
    // (99, 99).
    explicit Content(SkColor color = SK_ColorRED, int position = 10) {
        SetWidth(MATCH_PARENT);
        SetHeight(MATCH_PARENT);
        Paint(color);
        box.SetBackground(&paint);
        box.SetPosition({position, position});
        box.SetWidth(20);
        box.SetHeight(20);
        AddComponent(&box);
    }

    // Changes the colour in place. The box needs no new background, because it refers to `paint`,
    // and the tests rely on this change alone to request a frame.
    void Paint(SkColor color) { paint.SetColor(Colors::RgbColor::FromArgbInt(color)); }

    // Declared before `box`, which refers to it: members are destroyed in reverse order, so the
    // paint outlives the box.
    ShapeElement paint;
    UIComponent box;
};

// Returns when the call has ended. Tasks that the call posted to the UI thread are still pending
// then, because this thread was blocked in join(). For the same reason the call must not wait for
// the UI thread, or both would wait forever.
template <typename Call>
void RunOnOtherThread(const Call& call) {
    std::thread(call).join();
}

/// While this exists, the system can't create threads: it finds no place for their stacks.
class ThreadShortage {
public:
    // Changes the default attributes of the whole process, which std::thread uses too. The old
    // ones are kept in `before_` for the destructor.
    ThreadShortage() {
        pthread_getattr_default_np(&before_);
        pthread_attr_t huge;
        pthread_attr_init(&huge);
        // 2^60 bytes are more than the address space of a process can hold, so the stack can't be
        // mapped and the creation of a thread fails. The cast matters: a plain int can't be
        // shifted by 60.
        pthread_attr_setstacksize(&huge, size_t{1} << 60);
        pthread_setattr_default_np(&huge);
        pthread_attr_destroy(&huge);
    }
    // Puts the old stack size back. Without this, no later test in the process could start a
    // thread.
    ~ThreadShortage() {
        pthread_setattr_default_np(&before_);
        pthread_attr_destroy(&before_);
    }

private:
    pthread_attr_t before_;
};

// Holds one window and its content on the UI thread. A test that needs a second window passes it
// to the static Open with the other pixel function.
class QORWindowTest : public EngineFixture {
protected:
    QORWindowTest() {
        SetGlobalTimeStampLog("/dev/null");
        // The screens outlive a test, so pixels and counts of the previous one have to go.
        g_screens[0] = g_screens[1] = {};
    }

    ~QORWindowTest() override {
        // CreateOutput may have changed the scale, which all windows share.
        ScaleRenderBuffer::GetInstance().scaleX = 1;
        ScaleRenderBuffer::GetInstance().scaleY = 1;
    }

    // Brings a window to the state where the next tick draws it. NotifyUIFinish has to precede the
    // load: the first load waits for that signal, and here no other thread would send it. A failed
    // ASSERT_TRUE leaves only this helper, not the test that called it.
    static void Open(QORWindow& window, Content& content,
                     QORWindow::PixelFunction function = &Receive<0>) {
        window.CreateOutput(function, SIZE, SIZE, SIZE, SIZE);
        window.SetContentLayout(&content);
        window.NotifyUIFinish();
        ASSERT_TRUE(window.LoadAndDraw(SIZE, SIZE));
    }

    // Also draws the first frame, so that a test starts with a filled screen and with no frame
    // pending.
    void Open() {
        Open(*window_, content_);
        Frame();
    }

    /// Draws a frame, if one has been requested.
    void Frame() {
        // The tick returns as soon as the render thread has copied the changes, since
        // DrawHoldingMutex calls UnlockFrame before it draws. The pixels may only be read after
        // the drawing has finished as well.
        Tick();
        FinishDrawing();
    }

    // The director counts for all windows together. A window adds one callback while its drawing
    // is allowed, however often it is started.
    size_t CountFrameCallbacks() {
        return Director().GetVsyncCallbackCount(VsyncCallback::CallbackType::FRAME);
    }

    /// Dispatches a touch event on the box. A CANCEL without a touch presses nothing, but still
    /// begins touch mode, or ends it if the source is the mouse.
    bool Touch(TouchAction action, int source = SourceDevice::TOUCH) {
        TouchEvent event;
        event.action = action;
        event.source = source;
        event.pointerCount = 1;
        // The point lies in the box at its default position, which covers 10 to 29. It is set for
        // the event and for its only pointer.
        event.position = event.pointers[0].position = {15, 15};
        return window_->DispatchTouchEvent(event);
    }

    // Down and up at the same point make a click. The window is in touch mode afterwards.
    void Tap() {
        Touch(TouchAction::FIRST_DOWN);
        Touch(TouchAction::LAST_UP);
    }

    /// Dispatches an event of the key A on a keyboard.
    void TypeKey(int action) {
        // The source matters: DispatchKeyEvent ends touch mode only for events of a keyboard.
        window_->DispatchKeyEvent(
            KeyEvent::obtain(action, KeyCode::A, /*keyDownDuration=*/0, SourceDevice::KEYBOARD));
    }

    /// Presses and releases a button of the mouse on the box. Returns how many of the two events
    /// were consumed.
    int ClickMouse(int button) {
        MouseEvent event(SourceDevice::MOUSE, /*deviceId=*/L"", /*inputDeviceId=*/0,
                         /*occurredTime=*/0);
        event.position = {15, 15};
        // Set for the release as well as for the press. DispatchMouseEvent recognises the primary
        // button by this field or by the pressed buttons, which are not set here.
        event.actionButton = button;
        int consumed = 0;
        for (const MouseAction action : {MouseAction::PRESS, MouseAction::RELEASE}) {
            event.action = action;
            consumed += window_->DispatchMouseEvent(event) ? 1 : 0;
        }
        return consumed;
    }

    void TurnCrown() {
        window_->DispatchRotationEvent(RotationEvent::obtain(/*value=*/1, SourceDevice::ROTATION,
                                                             /*deviceId=*/L"", /*inputDeviceId=*/0,
                                                             /*occurredTime=*/0));
    }

    // The screen that both forms of Open use unless told otherwise.
    Screen& screen_ = g_screens[0];
    Content content_;
    // Declared after `content_`, so the window is destroyed first, while its content still exists.
    std::unique_ptr<QORWindow> window_ = std::make_unique<QORWindow>(DENSITY, WINDOW_TYPE);
};

// Frames. -----------------------------------------------------------------------------------------

TEST_F(QORWindowTest, SendsChangesAndRequestsNoOtherFrames) {
    Open();
    // Creating the output, setting the content and loading lead to one frame together, not to one
    // each.
    EXPECT_EQ(screen_.count, 1);
    EXPECT_EQ(screen_.At(15, 15), SK_ColorRED);
    EXPECT_EQ(screen_.At(99, 99), SK_ColorWHITE);
    EXPECT_FALSE(IsFrameRequested());

    content_.Paint(SK_ColorBLUE);
    Frame();
    EXPECT_EQ(screen_.At(15, 15), SK_ColorBLUE);
    // The rectangle holds a position and a size, not two corners. It covers just the box, so the
    // unchanged background is not sent again.
    EXPECT_EQ(screen_.dirty, RectT<int>(10, 10, 20, 20));
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(QORWindowTest, LaterLoadsResizeBothScenes) {
    // One scene is the white background of the window, the other one the content.
    window_->CreateOutput(&Receive<0>, SIZE, SIZE, SIZE, SIZE);
    window_->SetContentLayout(&content_);
    window_->NotifyUIFinish();
    window_->LoadAndDraw(50, 60);
    Frame();
    // This pixel lies outside the first size of 50 x 60, and inside the second.
    EXPECT_EQ(screen_.At(70, 70), SK_ColorTRANSPARENT);
    EXPECT_TRUE(window_->LoadAndDraw(80, 90));
    Frame();
    // Nothing of the content is painted here, so this pixel shows the new size of the background.
    // The two edges below show the size of the content.
    EXPECT_EQ(screen_.At(70, 70), SK_ColorWHITE);
    EXPECT_EQ(content_.GetRight(), 80);
    EXPECT_EQ(content_.GetBottom(), 90);
}

TEST_F(QORWindowTest, NewOutputShowsEverythingAtItsScale) {
    Open();
    // The scales are 0.5, 2 and 1. The last one shows that a window returns to its ordinary size
    // after both a smaller and a larger buffer.
    for (const int buffer : {50, 200, SIZE}) {
        SCOPED_TRACE(buffer);
        // Removes the pixels of the old output. If the new one got only changes, the background
        // would be missing below, as nothing in the content has changed.
        screen_ = {};
        window_->CreateOutput(&Receive<0>, SIZE, SIZE, buffer, buffer);
        Frame();
        // A frame has room for the window and for the buffer. Only the buffer's part is shown.
        EXPECT_EQ(screen_.width, std::max(SIZE, buffer));
        EXPECT_EQ(screen_.dirty, RectT<int>(0, 0, buffer, buffer));
        // The box ends at 30 in the window.
        const int boxEnd = 30 * buffer / SIZE;
        // For the buffer of 50 the box ends at 30 * 50 / 100 = 15, so pixel 14 has to be red and
        // pixel 16 white. For the buffer of 200 it ends at 60. The pixel on the edge itself is not
        // checked.
        EXPECT_EQ(screen_.At(boxEnd - 1, boxEnd - 1), SK_ColorRED);
        EXPECT_EQ(screen_.At(boxEnd + 1, boxEnd + 1), SK_ColorWHITE);
        // Each new output stops and starts rendering, and these restarts must not add up
        // callbacks.
        EXPECT_EQ(CountFrameCallbacks(), 1u);
    }
}

TEST_F(QORWindowTest, InvalidOutputKeepsTheOldOutput) {
    Open();
    // The first output has no function, the second no width, the third a negative buffer height.
    window_->CreateOutput(nullptr, SIZE, SIZE, SIZE, SIZE);
    // CreateOutput checks its arguments before it stops the old output, so a refused call changes
    // nothing. The second pixel function would count any frame that went to a refused output.
    window_->CreateOutput(&Receive<1>, 0, SIZE, SIZE, SIZE);
    window_->CreateOutput(&Receive<1>, SIZE, SIZE, SIZE, -1);

    content_.Paint(SK_ColorBLUE);
    Frame();
    EXPECT_EQ(screen_.At(15, 15), SK_ColorBLUE);
    EXPECT_EQ(g_screens[1].count, 0);
}

TEST_F(QORWindowTest, OutputCreatedAfterLoadShowsTheContent) {
    window_->SetContentLayout(&content_);
    window_->NotifyUIFinish();
    EXPECT_TRUE(window_->LoadAndDraw(SIZE, SIZE));
    // Without an output there is no render target, so DrawHoldingMutex gives up before it copies
    // anything.
    EXPECT_FALSE(window_->Draw()) << "there is no output yet";
    Tick();  // for the frame that the load has requested; the output has to request another

    RunOnOtherThread([&] { window_->CreateOutput(&Receive<0>, SIZE, SIZE, SIZE, SIZE); });
    EXPECT_EQ(CountFrameCallbacks(), 0u);  // the UI thread registers it later
    // The tick first runs the tasks that the other thread has posted. They register the callback
    // and request the frame.
    Frame();
    EXPECT_EQ(screen_.At(15, 15), SK_ColorRED);
}

TEST_F(QORWindowTest, TwoThreadsReplaceTheOutputAtOnce) {
    Open();
    for (int i = 0; i < 1000; ++i) {
        {
            const auto replaceOutput = [&] {
                window_->CreateOutput(&Receive<0>, SIZE, SIZE, SIZE, SIZE);
            };
            // Joins at the end of the block, so both outputs are complete before the frame. Which
            // of them comes last is left open. CreateOutput holds a mutex from the stop to the new
            // target: otherwise one thread could delete the native window for which the other is
            // just making a target.
            const std::jthread other(replaceOutput);
            replaceOutput();
        }
        screen_ = {};
        Frame();
        ASSERT_EQ(screen_.At(15, 15), SK_ColorRED);
    }
}

TEST_F(QORWindowTest, LastStartOrStopDecidesOnTheFrameCallback) {
    window_->StartRender();
    // The second start finds a callback in place and registers no other one.
    window_->StartRender();
    EXPECT_EQ(CountFrameCallbacks(), 1u);
    // The start from the other thread waits for the UI thread, and the later stop cancels it.
    RunOnOtherThread([&] { window_->StartRender(); });
    window_->StopRender();
    // The task of the other thread runs only now. It reads `attached_` at this moment, not at the
    // time of the start, finds drawing forbidden, and so registers nothing.
    RunTasks();
    EXPECT_EQ(CountFrameCallbacks(), 0u);
}

TEST_F(QORWindowTest, LoadAndTickReturnWithoutRenderThread) {
    {
        // Has to exist before the output is created, because StartRender starts the render thread.
        // It ends with the block, so that the second output can start one.
        const ThreadShortage shortage;
        Open(*window_, content_);
        // RunRenderStep returns early if the render thread is not running. Otherwise the tick
        // would wait in LockFrame for a step that nobody executes.
        EXPECT_TRUE(Tick());
    }
    EXPECT_EQ(screen_.count, 0);
    Open();  // the new output starts the thread
    EXPECT_EQ(screen_.At(15, 15), SK_ColorRED);
}

TEST_F(QORWindowTest, TransparentWindowClearsChangedPixels) {
    window_->SetBackgroundColor(0, 255, 0);
    Open();
    EXPECT_EQ(screen_.At(50, 50), SK_ColorGREEN);

    window_->SetWindowTransparent(true);
    Frame();
    EXPECT_EQ(screen_.At(50, 50), SK_ColorTRANSPARENT);

    content_.box.SetTranslationX(50);  // moves the box from (10, 10) to (60, 10)
    Frame();
    // The place that the box has left belongs to the changed region too. Without clearing it, the
    // red pixels would remain, as a transparent window paints nothing over them.
    EXPECT_EQ(screen_.At(15, 15), SK_ColorTRANSPARENT);
    EXPECT_EQ(screen_.At(65, 15), SK_ColorRED);

    window_->SetWindowTransparent(false);
    Frame();
    // The window still knows the colour that was set before it became transparent.
    EXPECT_EQ(screen_.At(15, 15), SK_ColorGREEN);
}

TEST_F(QORWindowTest, TransparentWindowKeepsWhatLiesBetweenChanges) {
    constexpr int LARGE = 400;  // changes in its corners are drawn by themselves
    // The boxes start at 10, 200 and 370. Only the outer two move below, by 50 towards the middle,
    // to 60 and 320.
    Content middle(SK_ColorRED, /*position=*/200);
    Content last(SK_ColorRED, /*position=*/370);
    content_.AddComponent(&middle);
    content_.AddComponent(&last);
    window_->CreateOutput(&Receive<0>, LARGE, LARGE, LARGE, LARGE);
    window_->SetContentLayout(&content_);
    window_->NotifyUIFinish();
    ASSERT_TRUE(window_->LoadAndDraw(LARGE, LARGE));
    window_->SetWindowTransparent(true);
    Frame();

    content_.box.SetTranslationX(50);
    last.box.SetTranslationX(-50);
    Frame();
    EXPECT_EQ(screen_.At(15, 15), SK_ColorTRANSPARENT);
    EXPECT_EQ(screen_.At(375, 375), SK_ColorTRANSPARENT);
    // Each changed part is cleared by itself. One rectangle around both changes would also contain
    // the middle box, which did not change, and would erase it.
    EXPECT_EQ(screen_.At(205, 205), SK_ColorRED);
}

TEST_F(QORWindowTest, TransparentWindowShowsLaterBackgroundColor) {
    Open();
    window_->SetWindowTransparent(true);
    // The order counts: a colour set after the window became transparent is shown, while an
    // earlier one is hidden.
    window_->SetBackgroundColor(0, 0, 255);
    Frame();
    EXPECT_EQ(screen_.At(50, 50), SK_ColorBLUE);
}

TEST_F(QORWindowTest, BlurCallbackRunsOnTheRenderThread) {
    // Starts with the id of this thread, so the test also fails if the callback never runs.
    std::thread::id thread = std::this_thread::get_id();
    content_.SetOnWindowBlurCallback([&] { thread = std::this_thread::get_id(); });
    Open();
    EXPECT_NE(thread, std::this_thread::get_id());
}

// Content. ----------------------------------------------------------------------------------------

TEST_F(QORWindowTest, FirstLoadWaitsForContentFromAnotherThread) {
    window_->CreateOutput(&Receive<0>, SIZE, SIZE, SIZE, SIZE);
    const std::jthread host([&] {
        // The content has to be set before the signal, because the waiting load goes on as soon as
        // it gets it.
        window_->SetContentLayout(&content_);
        window_->NotifyUIFinish();
    });
    EXPECT_TRUE(window_->LoadAndDraw(SIZE, SIZE));
    Frame();
    EXPECT_EQ(screen_.At(15, 15), SK_ColorRED);
}

TEST_F(QORWindowTest, LateContentIsAttachedOnTheUiThread) {
    window_->CreateOutput(&Receive<0>, SIZE, SIZE, SIZE, SIZE);
    // Only the first wait for content takes time, so the load does not wait.
    window_->WaitUIFinish(std::chrono::milliseconds(0));
    EXPECT_FALSE(window_->LoadAndDraw(SIZE, SIZE));

    RunOnOtherThread([&] { window_->SetContentLayout(&content_); });
    // The other thread has only handed the content over. It joins the scene when this thread runs
    // the posted task, which happens in the tick below.
    EXPECT_FALSE(content_.IsAddedToScene());
    Frame();
    EXPECT_EQ(screen_.At(15, 15), SK_ColorRED);
}

TEST_F(QORWindowTest, ReplacedContentIsErasedAndMayComeBack) {
    Open();
    auto small = std::make_unique<Content>(SK_ColorBLUE, /*position=*/0);
    small->SetWidth(5);
    small->SetHeight(5);
    EXPECT_TRUE(window_->SetContentLayout(small.get()));
    Frame();
    EXPECT_EQ(screen_.At(2, 2), SK_ColorBLUE);
    // This pixel was red before: it lies in the old box, from 10 to 29, and outside the new one,
    // from 0 to 19.
    EXPECT_EQ(screen_.At(25, 25), SK_ColorWHITE);

    window_->SetContentLayout(&content_);
    // Destroyed only after the window has changed to other content, and before the frame, which
    // therefore must not use it.
    small.reset();
    Frame();
    EXPECT_EQ(screen_.At(2, 2), SK_ColorWHITE);
    EXPECT_EQ(screen_.At(25, 25), SK_ColorRED);
}

class MovingContentTest : public QORWindowTest {
protected:
    // Takes moving content through four states: shown, replaced by other content, shown again, and
    // left without a window. `moving` belongs to the caller, needs an open window, and is taken
    // out of `content_` at the end because `content_` lives longer.
    void ExpectFramesOnlyWhileShown(UIComponent& moving) {
        moving.SetWidth(50);
        moving.SetHeight(20);
        content_.AddComponent(&moving);
        moving.RequestFocus();
        EXPECT_TRUE(KeepsRequestingFrames());

        Content other;
        window_->SetContentLayout(&other);
        EXPECT_FALSE(KeepsRequestingFrames());

        window_->SetContentLayout(&content_);
        EXPECT_TRUE(KeepsRequestingFrames());

        window_.reset();
        EXPECT_FALSE(KeepsRequestingFrames());
        content_.RemoveComponent(&moving);
    }

private:
    /// Draws up to 100 frames. Returns whether yet another frame is requested then.
    bool KeepsRequestingFrames() {
        // Content at rest may still need a few frames, for example after it was replaced, and the
        // loop lets it use them up. Moving content never stops by itself, so the loop needs a
        // limit.
        for (int i = 0; i < 100 && IsFrameRequested(); i++) {
            Frame();
        }
        return IsFrameRequested();
    }
};

TEST_F(MovingContentTest, CursorRequestsFramesOnlyWhileShown) {
    Open();
    UIText field;
    field.SetEditable(true);
    field.SetText(u"a");
    ExpectFramesOnlyWhileShown(field);
}

TEST_F(MovingContentTest, ProgressBarRequestsFramesOnlyWhileShown) {
    Open();
    UIProgressBar bar;
    bar.SetIndeterminate(true);
    ExpectFramesOnlyWhileShown(bar);
}

TEST_F(QORWindowTest, RefusesContentThatHasAParent) {
    Open();
    const auto part = std::make_unique<UIComponentContainer>();
    content_.AddComponent(part.get());
    QORWindow other(DENSITY, WINDOW_TYPE);
    EXPECT_FALSE(other.SetContentLayout(part.get()));
    EXPECT_FALSE(other.SetPreContentLayout(part.get(), /*width=*/40, /*height=*/50));

    // The window still shows its content.
    content_.Paint(SK_ColorBLUE);
    Frame();
    EXPECT_EQ(screen_.At(15, 15), SK_ColorBLUE);
}

TEST_F(QORWindowTest, ReturningContentGetsThePresentWindowSize) {
    Open();
    Content other;
    int width = SIZE;
    // The first round replaces the content by other content, the second one removes it.
    Content* const others[] = {&other, nullptr};
    for (Content* meanwhile : others) {
        // The window is resized while it has other content, or none.
        window_->SetContentLayout(meanwhile);
        // The width is 99 in the first round and 98 in the second, so a size left from an earlier
        // layout can't pass the check. The result is ignored, since a load without content fails.
        window_->Load(--width, SIZE);
        EXPECT_TRUE(window_->SetContentLayout(&content_));
        Frame();
        EXPECT_EQ(content_.GetRight(), width);
    }
}

TEST_F(QORWindowTest, ContentDestroyedBeforeLoadIsNotAttached) {
    // The temporary pointer deletes the content at the end of this statement, so the window has to
    // learn that it is gone before the load.
    window_->SetContentLayout(std::make_unique<Content>().get());
    EXPECT_FALSE(window_->Load(SIZE, SIZE));
}

TEST_F(QORWindowTest, ForgetsReleasedOrDestroyedContent) {
    for (const bool releasedByHost : {true, false}) {
        SCOPED_TRACE(releasedByHost ? "released" : "destroyed");
        auto content = std::make_unique<Content>();
        Open(*window_, *content);
        if (releasedByHost) {
            content->CheckComponentRootBeforeRelease();
        } else {
            content.reset();
            // After a destruction the test lets pending tasks run before it checks the window.
            // After a release by the host the window has to forget the content at once.
            RunTasks();
        }
        EXPECT_FALSE(window_->Draw());
        EXPECT_FALSE(Touch(TouchAction::FIRST_DOWN));
        EXPECT_FALSE(window_->Load(SIZE, SIZE));
    }
}

TEST_F(QORWindowTest, NewWindowDisablesFramesUnlessAnotherHasContent) {
    // The window of the fixture has disabled them: it has no content yet.
    EXPECT_FALSE(Director().IsFrameEnabled());
    Open();
    // The switch for frames belongs to the director and thus to all windows. An empty new window
    // must not stop the one that is already shown.
    const QORWindow second(DENSITY, WINDOW_TYPE);
    EXPECT_TRUE(Director().IsFrameEnabled());
}

TEST_F(QORWindowTest, SecondWindowMayTakeOverContent) {
    Open();
    QORWindow second(DENSITY, WINDOW_TYPE);
    Content other(SK_ColorGREEN, /*position=*/50);
    Open(second, other, &Receive<1>);
    // Each window shows its own content.
    content_.Paint(SK_ColorBLUE);
    // One tick draws both windows, because each has its own frame callback.
    Frame();
    EXPECT_EQ(screen_.At(15, 15), SK_ColorBLUE);
    EXPECT_EQ(g_screens[1].At(55, 55), SK_ColorGREEN);

    // The second window takes the content of the first one.
    second.SetContentLayout(&content_);
    EXPECT_FALSE(window_->Draw());
    // The first window no longer owns the content, so its end must not detach the content from the
    // second one.
    window_.reset();
    Frame();
    EXPECT_EQ(g_screens[1].At(15, 15), SK_ColorBLUE);
    EXPECT_EQ(g_screens[1].At(55, 55), SK_ColorWHITE);
}

TEST_F(QORWindowTest, WindowFromOtherThreadKeepsFramesOfNewContent) {
    // The empty window of the fixture has switched frames off. They are switched on by hand, so
    // that a change by the second window would show.
    Director().SetFrameEnabled(true);
    std::unique_ptr<QORWindow> second;
    RunOnOtherThread([&] { second = std::make_unique<QORWindow>(DENSITY, WINDOW_TYPE); });
    // On the UI thread, the new window will disable frames unless there is content by then.
    EXPECT_TRUE(Director().IsFrameEnabled());
    // Sets the content before its tick runs the pending task of the second window. That task then
    // finds content and leaves frames on.
    Open();
    EXPECT_TRUE(Director().IsFrameEnabled());
}

TEST_F(QORWindowTest, PreContentIsLaidOutWithoutBecomingContent) {
    EXPECT_FALSE(window_->SetPreContentLayout(nullptr, /*width=*/40, /*height=*/50));
    EXPECT_TRUE(window_->SetPreContentLayout(&content_, /*width=*/40, /*height=*/50));
    EXPECT_EQ(content_.GetBottom(), 50);
    EXPECT_FALSE(Director().IsFrameEnabled());
    EXPECT_FALSE(window_->Load(SIZE, SIZE)) << "the window has no content yet";

    Open();
    // The height of 50 from the early layout must not last: the load lays the content out again.
    EXPECT_EQ(content_.GetBottom(), SIZE);
    EXPECT_EQ(screen_.At(15, 15), SK_ColorRED);
}

TEST_F(QORWindowTest, PassesSettingsToContent) {
    int pointerChanges = 0;
    // No scene exists yet, so the window has to keep these settings and hand them over when the
    // content is attached.
    window_->SetHapticFeedbackSettingsCaller([] { return false; });
    window_->SetUpdateMousePointerStyleCaller([&](UIComponent*, int) { ++pointerChanges; });
    window_->SetDefaultFocusBorderParams(/*color=*/0x123456, /*width=*/2);
    window_->SetIsSmartWindow(true);

    Open();

    WindowSceneManager& scene = *content_.GetWindowSceneManager();
    EXPECT_TRUE(scene.IsSmartWindow());
    EXPECT_FALSE(scene.GetHapticFeedbackSystemSettings());
    EXPECT_EQ(content_.GetSceneManager()->GetFocusBorderColor(), 0x123456);
    EXPECT_EQ(content_.GetSceneManager()->GetFocusBorderWidth(), 2);
    scene.UpdateMousePointerStyle(&content_, /*style=*/1);
    EXPECT_EQ(pointerChanges, 1);
}

TEST_F(QORWindowTest, DestroyedWindowRemovesItsInputMethodHooks) {
    std::string events;
    window_->SetStartInputMethod([&] { events += "start "; });
    window_->SetRestartInputMethod([&] { events += "restart "; });
    window_->SetStopInputMethod([&] { events += "stop "; });
    window_->SetStartNotifyFocus([&](int value) { events += std::to_string(value); });
    Open();
    // The scene belongs to the content, which outlives the window. It can therefore still be
    // called after the window is gone, when the old hooks would reach an owner that no longer
    // exists.
    const auto callHooks = [&scene = *content_.GetWindowSceneManager()] {
        scene.StartInputMethod();
        scene.RestartInputMethod();
        scene.StopInputMethod();
        scene.StartNotifyFocus(7);
    };
    callHooks();
    EXPECT_EQ(std::exchange(events, ""), "start restart stop 7");

    window_.reset();
    callHooks();
    EXPECT_EQ(events, "");
}

TEST_F(QORWindowTest, ContentGetsEarlierAndLaterWindowOffset) {
    window_->SetWindowOffset(3, 4);
    Open();
    EXPECT_EQ(content_.box.GetWindowOffset(), Vector2<int>(3, 4));
    // Takes effect at once, without a frame or another load.
    window_->SetWindowOffset(5, 6);
    EXPECT_EQ(content_.box.GetWindowOffset(), Vector2<int>(5, 6));
}

TEST_F(QORWindowTest, ContentWithExistingSceneGetsTheOffset) {
    window_->SetWindowOffset(3, 4);
    window_->SetPreContentLayout(&content_, /*width=*/40, /*height=*/50);  // creates the scene
    Open();
    EXPECT_EQ(content_.box.GetWindowOffset(), Vector2<int>(3, 4));

    QORWindow second(DENSITY, WINDOW_TYPE);
    second.SetWindowOffset(5, 6);
    // The content comes with a scene that still has the offset (3, 4) of its first window. Taking
    // it over has to replace that offset.
    Open(second, content_, &Receive<1>);
    EXPECT_EQ(content_.box.GetWindowOffset(), Vector2<int>(5, 6));
}

TEST_F(QORWindowTest, HostEventsWithoutContentAreLogged) {
    EXPECT_THAT(CaptureLog([&] { window_->NotifyBarrierFree(false); }), HasSubstr("OnTop fail"));
    EXPECT_THAT(CaptureLog([&] { window_->NotifyWindowFocusChange(true); }),
                HasSubstr("uiComponentContainer_ in QORWindow is null"));

    window_->SetContentLayout(&content_);  // has no scene before the first load
    EXPECT_THAT(CaptureLog([&] { window_->SetWindowVisibleRect({}); }), HasSubstr("curManager"));
}

TEST_F(QORWindowTest, PassesVisibleRectangleToScene) {
    Open();
    // Four different numbers, so that swapped fields would show.
    window_->SetWindowVisibleRect({1, 2, 3, 4});
    RectT<int> rect;
    content_.GetWindowSceneManager()->GetWindowVisibleRect(rect);
    EXPECT_EQ(rect, RectT<int>(1, 2, 3, 4));
}

TEST_F(QORWindowTest, FlagHidesNewContentFromAccessibilityClient) {
    const AccessibilityClient& client = *AccessibilityClient::GetInstance();
    Open();
    window_->NotifyBarrierFree(true);
    EXPECT_EQ(client.GetRootComponent(), &content_);

    Content hidden;
    // The flag is looked at when content is set, so it has to be saved before.
    window_->SaveFlag(QORWindow::FLAG_WITHOUT_REPORTS);
    window_->SetContentLayout(&hidden);
    EXPECT_NE(client.GetRootComponent(), &hidden);

    Content known;
    window_->SaveFlag(ORDINARY_FLAG);
    window_->SetContentLayout(&known);
    EXPECT_EQ(client.GetRootComponent(), &known);
}

TEST_F(QORWindowTest, DestroyedWindowIsReportedToAccessibilityClient) {
    Open();
    window_->SaveFlag(ORDINARY_FLAG);
    window_->NotifyBarrierFree(true);
    EXPECT_THAT(CaptureLog([&] { window_.reset(); }),
                testing::AllOf(HasSubstr("release old ability"), HasSubstr("release old content")));
}

// The end. ----------------------------------------------------------------------------------------

TEST_F(QORWindowTest, ListenerMayDestroyTheWindowDuringAFrame) {
    Open();
    // Arranging is part of DoTraverseHierarchy, so the window is destroyed while its own
    // ScheduleDraw is still running. That method goes on to RunRenderStep after this callback
    // returns.
    content_.SetOnArrangeCallback([&](int, int, int, int) {
        // Destroy takes the ownership. The fixture gives its pointer up first, as it would
        // otherwise delete the window a second time.
        QORWindow::Destroy(window_.release());
        return false;
    });
    content_.RequestLayout();
    Frame();
    // Proves that the callback has run; without it, the test would pass for the wrong reason.
    EXPECT_EQ(window_, nullptr);
    EXPECT_EQ(CountFrameCallbacks(), 0u);
}

TEST_F(QORWindowTest, DestroyEndsTheWaitForContent) {
    QORWindow* window = window_.release();
    {
        const std::jthread host([&] { QORWindow::Destroy(window); });
        // An hour stands for no limit: the test hangs if Destroy does not end the wait. Destroy
        // may also come before the wait begins, and then the wait has to return at once.
        window->WaitUIFinish(std::chrono::hours(1));
        // The window can still be used after Destroy, because its deletion is left to this thread,
        // which gets to it in RunTasks below.
        EXPECT_FALSE(window->LoadAndDraw(SIZE, SIZE));
    }
    RunTasks();  // deletes the window
}

TEST_F(QORWindowTest, DestroyingWindowsDuringFramesLeaksNothing) {
    long long bytesWithFullCaches = 0;
    // Many rounds are needed, as the two threads meet at a different point of the tick each time.
    for (int i = 0; i < 1000; ++i) {
        Content content;
        auto* window = new QORWindow(DENSITY, WINDOW_TYPE);
        Open(*window, content);
        content.Paint(SK_ColorBLUE);
        const auto destroy = [&] {
            QORWindow::Destroy(window);
            // The count is final once Destroy has returned. A render step holds the mutex while it
            // draws, and one that comes later finds no window behind its link and does nothing.
            return screen_.count;
        };
        // Half of the windows are destroyed by another thread during the tick. The others are
        // destroyed by this thread after it: a deferred call runs in get().
        auto framesWhenDestroyed =
            std::async(i % 2 == 0 ? std::launch::async : std::launch::deferred, destroy);
        Tick();
        const int frames = framesWhenDestroyed.get();
        // Requests a frame after the end of the window, so that a callback left behind would get
        // its chance to draw.
        Director().ScheduleDoFrame(/*force=*/false);
        Frame();
        ASSERT_EQ(screen_.count, frames);  // the host has received no more frames
        ASSERT_EQ(CountFrameCallbacks(), 0u);
        // The first 101 rounds fill caches that are kept on purpose, so the memory is compared
        // from here on.
        if (i == 100) {
            bytesWithFullCaches = Bench::BytesInUse();
        }
    }
    // That is less than 36 bytes for each of the 899 windows since.
    EXPECT_LT(static_cast<long long>(Bench::BytesInUse()) - bytesWithFullCaches, 32'000);
}

// Input. ------------------------------------------------------------------------------------------

TEST_F(QORWindowTest, TouchStartsTouchModeAndClearsFocus) {
    UIComponent& box = content_.box;
    box.SetOnClickCallback([](UIComponent*) {});  // makes it focusable
    Open();
    EXPECT_TRUE(window_->DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB)));
    ASSERT_TRUE(box.IsFocused());
    // An event without an action is refused before it can begin touch mode.
    EXPECT_FALSE(Touch(TouchAction::NONE));
    EXPECT_FALSE(box.IsInTouchMode());

    EXPECT_TRUE(Touch(TouchAction::FIRST_DOWN));
    EXPECT_TRUE(box.IsInTouchMode());
    // The box can be focused, but not in touch mode, so ClearComponentTreeFocus takes the focus
    // away.
    EXPECT_FALSE(box.IsFocused());
}

TEST_F(QORWindowTest, KeyboardEndsTouchModeButUnknownDeviceDoesNot) {
    Open();
    Touch(TouchAction::FIRST_DOWN);
    // A source that is neither mouse nor touch leaves the mode as it is.
    Touch(TouchAction::CANCEL, /*source=*/0);
    window_->DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::A));
    EXPECT_TRUE(content_.IsInTouchMode());

    TypeKey(KeyEvent::KEY_UP);
    EXPECT_FALSE(content_.IsInTouchMode());
}

TEST_F(QORWindowTest, CrownStartsTouchModeButKeepsFocus) {
    UIComponent& box = content_.box;
    box.SetOnClickCallback([](UIComponent*) {});  // makes it focusable
    Open();
    ASSERT_TRUE(box.RequestFocus());

    // Unlike a touch, a turn does not call ClearComponentTreeFocus. The box keeps the focus
    // although it is not focusable in touch mode.
    TurnCrown();
    EXPECT_TRUE(box.IsInTouchMode());
    EXPECT_TRUE(box.IsFocused());

    Touch(TouchAction::CANCEL, SourceDevice::MOUSE);
    EXPECT_FALSE(box.IsInTouchMode());
}

TEST_F(QORWindowTest, FocusBorderIsHiddenInTouchMode) {
    UIComponent& box = content_.box;
    Open();
    // Lets the box keep the focus when a touch begins touch mode, so that only the border changes.
    box.SetFocusableInTouchMode(true);
    const std::function<void()> startsOfTouchMode[] = {
        [&] { Tap(); },
        [&] { Touch(TouchAction::CANCEL); },
        [&] { TurnCrown(); },
    };
    MouseEvent wheel(SourceDevice::MOUSE, /*deviceId=*/L"", /*inputDeviceId=*/0,
                     /*occurredTime=*/0);
    wheel.scrollY = 1;
    // The box first has the default border, and then the animated one.
    for (const bool isAnimated : {false, true}) {
        SCOPED_TRACE(isAnimated ? "animated border" : "default border");
        box.SetFocusBorderEnable(isAnimated);
        ASSERT_TRUE(box.RequestFocus());
        const auto slot = isAnimated ? UIComponent::LAYER_SLOT_FOCUS_BORDER
                                     : UIComponent::LAYER_SLOT_DEFAULT_FOCUS_BORDER;
        // Valid only after the focus request, which creates the layer. The layer stays in its
        // slot, and a hidden border is a layer without an element.
        const auto& layer = *box.GetSlotLayer<UIElementLayer>(slot);
        const auto showsBorder = [&layer] { return layer.GetElement() != nullptr; };
        EXPECT_TRUE(showsBorder());
        for (const auto& startTouchMode : startsOfTouchMode) {
            startTouchMode();
            window_->DispatchMouseEvent(wheel);  // does not end touch mode
            EXPECT_TRUE(box.IsFocused());
            EXPECT_FALSE(showsBorder());
            ASSERT_TRUE(box.RequestFocus());
            EXPECT_FALSE(showsBorder()) << "a new request does not bring the border back";

            // SetTouchMode(false) runs the same border calls as the start of touch mode. Each
            // round thus begins with a visible border again.
            TypeKey(KeyEvent::KEY_UP);  // ends touch mode
            EXPECT_TRUE(showsBorder());
        }
    }
}

TEST_F(QORWindowTest, TypingIntoTouchedFieldShowsNoFocusBorder) {
    struct Field : UIComponent {
        // Makes SetTouchMode return before it touches the border.
        bool isCurrentViewEditable() override { return true; }
    } field;
    content_.AddComponent(&field);
    Open();
    // Touch mode has to begin before the field gets the focus, or the request itself would show a
    // border.
    Tap();
    field.SetFocusableInTouchMode(true);
    ASSERT_TRUE(field.RequestFocus());

    TypeKey(KeyEvent::KEY_DOWN);
    // No layer was ever made for the border, which is stricter than a layer without an element.
    EXPECT_EQ(field.GetSlotLayer(UIComponent::LAYER_SLOT_DEFAULT_FOCUS_BORDER), nullptr);
    // The field is a local variable and `content_` outlives it.
    content_.RemoveComponent(&field);
}

TEST_F(QORWindowTest, ReplacingContentCancelsItsTouch) {
    int clicks = 0;
    int lastAction = 0;
    content_.box.SetOnClickCallback([&](UIComponent*) { ++clicks; });
    content_.box.SetOnTouchCallback([&](auto*, const auto&, int, int, int action, int) {
        lastAction = action;
        return true;
    });
    Open();
    Touch(TouchAction::FIRST_DOWN);
    ASSERT_TRUE(content_.box.IsPressed());

    Content next(SK_ColorBLUE);
    window_->SetContentLayout(&next);
    // The old content gets a CANCEL when it is replaced, as it will never see the end of the
    // touch. The later LAST_UP goes to the new content and makes no click here.
    EXPECT_FALSE(content_.box.IsPressed());
    EXPECT_EQ(lastAction, static_cast<int>(TouchAction::CANCEL));
    Touch(TouchAction::LAST_UP);
    EXPECT_EQ(clicks, 0);
}

TEST_F(QORWindowTest, KeysSetModifiersWithoutContent) {
    KeyEvent event = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::A);
    event.shift = event.alt = true;
    // The event is not consumed, yet its modifiers are stored, because DispatchKeyEvent copies
    // them before it looks for content.
    EXPECT_FALSE(window_->DispatchKeyEvent(event));
    EXPECT_TRUE(UnifiedEvent::MatchCtrlAltShift(/*ctrl=*/false, /*alt=*/true, /*shift=*/true));

    // The modifiers are static and shared by all windows. This event has none, so it resets them
    // for the following tests too.
    window_->DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::A));
    EXPECT_TRUE(UnifiedEvent::MatchCtrlAltShift(/*ctrl=*/false, /*alt=*/false, /*shift=*/false));
}

TEST_F(QORWindowTest, OnlyUnconsumedPrimaryButtonBecomesATouch) {
    int clicks = 0;
    content_.box.SetOnClickCallback([&](UIComponent*) { ++clicks; });
    Open();
    // No mouse listener consumes the two events, so each is converted into a touch. Both touches
    // are consumed, and together they make one click.
    EXPECT_EQ(ClickMouse(MouseEvent::PRIMARY_BUTTON), 2);
    EXPECT_EQ(clicks, 1);

    Advance(std::chrono::seconds(1));  // so that the next press can't belong to a double click
    constexpr int OTHER_BUTTON = 4;
    // The button is not the primary one, so neither event is converted and both return false.
    EXPECT_EQ(ClickMouse(OTHER_BUTTON), 0);
    EXPECT_EQ(clicks, 1);
}

}  // namespace
}  // namespace KIVO::QOR
