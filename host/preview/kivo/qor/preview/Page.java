package kivo.qor.preview;

import kivo.qor.components.ComponentContainer;

/** One screen of the preview. A new one is made each time that it is shown. */
interface Page {
    /** On the UI thread. The content fills the screen; {@link Kit#page} gives the usual start. */
    ComponentContainer build();

    /** On the UI thread, when the page has left the screen: ends what would run on without it. */
    default void stop() {}

    /** On the UI thread: halts the clocks and endless animations, so that the page can come to rest. */
    default void stopEndlessMotion() {
        stop();
    }

    /** For a page that shows one view at a time, each of which is to be used at random. */
    default int viewCount() {
        return 1;
    }

    /** On the UI thread. */
    default void showView(int view) {}

    /** Brings the page into the state that its picture is to show. */
    default void prepareForPicture(Script script) {}

    /** Uses the page as a person would, and says what is to be seen. The tests play it. */
    void play(Script script);

    /** Says what is to be seen whenever the page rests, however it has been used. */
    default void expectAtRest(Script script) {}
}
