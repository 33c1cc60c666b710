package kivo.qor.components;

import kivo.qor.components.element.Element;

/**
 * A row of stars that the user taps or drags to give a score. At first there are five stars, and
 * all are full. By default a full star is a blue disc, and an empty one is a white disc, which
 * cannot be seen on white: call `setStarElements`. Set a size: MATCH_CONTENT only works with star
 * elements that have bounds.
 *
 * <p>Arrow keys do not change the score: to use them, set a key listener that calls `setScore`. The colours, elements,
 * lines and hints that a {@link ProgressBar} can have do not show here.
 */
public class Rating extends AbsSlider {
    RatingChangedListener mRatingChangeListener;  // read by the engine at every call

    // Kept alive here: the engine holds only their addresses.
    private Element filledElement;
    private Element unfilledElement;
    private Element halfFilledElement;

    /** Creates a row of five full stars. */
    public Rating() {
        super(self -> nativeGetRatingHandle());
    }

    /**
     * Sets how many stars there are, at most 255. By default there are five. The step of the score becomes 0.5 if there
     * is an element for half stars, and otherwise 1.
     */
    public void setStarCount(int count) {
        nativeSetRatingItems(handle, count);
    }

    /** {@return how many stars there are} */
    public int getStarCount() {
        return nativeGetRatingItems(handle);
    }

    /**
     * Sets how many stars are full, rounded to the step of `setGrainSize`. A score below 0, or above the
     * number of stars, is refused.
     */
    public void setScore(float score) {
        nativeSetScore(handle, score);
    }

    /** {@return how many stars are full} */
    public float getScore() {
        return nativeGetRating(handle);
    }

    /**
     * Sets the step of the score: 0.5 for half stars, or 1 for whole ones. Set a score above 0 first, or the
     * call is ignored.
     */
    public void setGrainSize(float size) {
        nativeSetGrainSize(handle, size);
    }

    /** {@return the step of the score: 0.5 or 1} */
    public float getGrainSize() {
        return nativeGetGrainSize(handle);
    }

    /**
     * Sets whether the stars only show the score, and ignore touches. By default the user can change it. True also
     * removes the thumb element.
     */
    public void setIndicator(boolean indicator) {
        nativeSetIsIndicator(handle, indicator);
    }

    /** {@return whether the stars only show the score} */
    public boolean isIndicator() {
        return nativeIsIndicator(handle);
    }

    /**
     * Sets how a full, a half and an empty star look. Their bounds set the size of a star. Null brings a
     * default one back.
     */
    public void setStarElements(Element filled, Element half, Element unfilled) {
        filledElement = copyIfStatesAreShared(filled);
        halfFilledElement = copyIfStatesAreShared(half);
        unfilledElement = copyIfStatesAreShared(unfilled);
        nativeSetFilledElement(handle, handleOf(filledElement));
        nativeSetHalfFilledElement(handle, handleOf(halfFilledElement));
        nativeSetUnfilledElement(handle, handleOf(unfilledElement));
    }

    /**
     * Sets a listener that is called when the score changes, and when a touch begins and ends. Null removes the
     * listener.
     */
    public void setRatingChangedListener(RatingChangedListener listener) {
        mRatingChangeListener = listener;
        nativeSetRatingChangesListener(handle, listener);
    }

    /** See {@link #setRatingChangedListener}. */
    public interface RatingChangedListener {
        /**
         * Called when the user or a call has set the score. `steps` counts whole stars, or half stars after
         * `setGrainSize(0.5f)`. `getScore` always returns stars. `fromUser` is true for the user.
         */
        void onProgressChanged(Rating rating, int steps, boolean fromUser);

        /** Called when a finger goes down on the stars. */
        default void onStartTrackingTouch(Rating rating) {}

        /** Called when the finger is lifted. */
        default void onStopTrackingTouch(Rating rating) {}
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetRatingHandle();
    native void nativeSetScore(long handle, float score);
    native float nativeGetRating(long handle);
    native void nativeSetGrainSize(long handle, float size);
    native float nativeGetGrainSize(long handle);
    native void nativeSetIsIndicator(long handle, boolean indicator);
    native boolean nativeIsIndicator(long handle);
    native void nativeSetFilledElement(long handle, long element);
    native void nativeSetUnfilledElement(long handle, long element);
    native void nativeSetHalfFilledElement(long handle, long element);
    native void nativeSetRatingItems(long handle, int count);
    native int nativeGetRatingItems(long handle);
    native void nativeSetRatingChangesListener(long handle, RatingChangedListener listener);
}
