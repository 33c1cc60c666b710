package kivo.qor.components;

import kivo.qor.components.element.Element;

/**
 * A score as a row of stars, at first five of five. The progress counts whole or half stars. With the
 * default stars it needs a size: MATCH_CONTENT fits it only to star elements that have bounds.
 */
public class Rating extends AbsSlider {
    public interface RatingChangedListener {
        void onProgressChanged(Rating rating, int progress, boolean fromUser);

        default void onStartTrackingTouch(Rating rating) {}

        default void onStopTrackingTouch(Rating rating) {}
    }

    public RatingChangedListener mRatingChangeListener;

    // Kept alive here: the engine holds only their addresses.
    private Element mFilledElement;
    private Element mUnfilledElement;
    private Element mHalfFilledElement;

    public Rating() {
        super(self -> nativeGetRatingHandle());
    }

    public void setScore(float score) {
        nativeSetScore(handle, score);
    }

    public float getScore() {
        return nativeGetRating(handle);
    }

    /** 1 or 0.5 stars. Refused while the score is 0. */
    public void setGrainSize(float size) {
        nativeSetGrainSize(handle, size);
    }

    /** Their bounds give the size of a star. Null brings back a default. */
    public void setStarElements(Element filled, Element half, Element unfilled) {
        mFilledElement = withOwnStates(filled);
        mHalfFilledElement = withOwnStates(half);
        mUnfilledElement = withOwnStates(unfilled);
        nativeSetFilledElement(handle, handleOf(mFilledElement));
        nativeSetHalfFilledElement(handle, handleOf(mHalfFilledElement));
        nativeSetUnfilledElement(handle, handleOf(mUnfilledElement));
    }

    public void setRatingChangedListener(RatingChangedListener listener) {
        mRatingChangeListener = listener;
        nativeSetRatingChangesListener(handle, listener);
    }

    public static native long nativeGetRatingHandle();

    public native void nativeSetScore(long handle, float score);
    public native float nativeGetRating(long handle);
    public native void nativeSetGrainSize(long handle, float size);
    public native float nativeGetGrainSize(long handle);
    public native void nativeSetIsIndicator(long handle, boolean indicator);
    public native boolean nativeIsIndicator(long handle);
    public native void nativeSetFilledElement(long handle, long element);
    public native void nativeSetUnfilledElement(long handle, long element);
    public native void nativeSetHalfFilledElement(long handle, long element);
    public native void nativeSetRatingItems(long handle, int count);
    public native int nativeGetRatingItems(long handle);
    public native void nativeSetRatingChangesListener(long handle, RatingChangedListener listener);
}
