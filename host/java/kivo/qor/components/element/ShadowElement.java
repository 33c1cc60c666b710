package kivo.qor.components.element;

/** Describes the shadow of a component. It draws nothing itself. */
public class ShadowElement extends Element {
    /**
     * `elevation` is how high the component seems to lie, in pixels: a greater one makes the shadow
     * larger and softer. `ambientAlpha` is the strength of the shadow all around, and `spotAlpha`
     * that of the shadow that falls to a side, both from 0 to 1. `translationY` moves the shadow
     * down, in pixels.
     */
    public ShadowElement(float elevation, float ambientAlpha, float spotAlpha, float translationY) {
        super(create(elevation, ambientAlpha, spotAlpha, translationY));
    }

    private static long create(float elevation, float ambient, float spot, float translationY) {
        long params = nativeCreatShadowEffect();
        nativeSetShadowEffectParams(params, elevation, ambient, spot, translationY);
        return nativeCreateShadowElement(params);
    }

    /** Creates parameters that are all 0. Give them to one element, which frees them. */
    public static native long nativeCreatShadowEffect();
    /** Sets the four parameters; see the constructor. */
    public static native void nativeSetShadowEffectParams(
            long params, float elevation, float ambientAlpha, float spotAlpha, float translationY);
    /** Creates the native element with these parameters. Returns 0 if `params` is 0. */
    public static native long nativeCreateShadowElement(long params);
    /** {@return whether the device shows shadows: 1 yes, 0 no, -1 unknown} */
    public static native int nativeGetShadowFeatureEnable();
    /**
     * Writes which shadows the device offers, as far as the arrays have room. Each shadow takes
     * three places in `devices`: the size, the mode and the device for which it is meant. It takes
     * four in `effects`: its parameters, in the order of the constructor.
     */
    public static native void nativeGetShadowEffectConfig(String[] devices, String[] effects);
}
