package kivo.qor.preview;

import kivo.qor.components.ComponentContainer;

/**
 * One page of the preview. Each time that a page is shown, a new object is created. `build`, `stop`,
 * `stopEndlessMotion` and `showView` are called on the UI thread.
 */
interface Page {
    /** Returns the content, which fills the screen. {@link Kit#page} makes the usual background. */
    ComponentContainer build();

    /** Called when the page has left the screen. Stops what would otherwise go on, such as a timer. */
    default void stop() {}

    /** Stops clocks and endless animations, so that the page can come to rest. */
    default void stopEndlessMotion() {
        stop();
    }

    /** Returns the number of views, such as tabs. RandomScript and KeyScript use each of them. */
    default int viewCount() {
        return 1;
    }

    /** Shows the view with this index. */
    default void showView(int view) {}

    /** Brings the page into the state in which `Preview` takes its picture. */
    default void prepareForPicture(Script script) {}

    /** Uses the page as a person would, and checks what it shows. The tests call this. */
    void play(Script script);

    /** Checks what must be true whenever the page rests, however it has been used. */
    default void expectAtRest(Script script) {}
}
