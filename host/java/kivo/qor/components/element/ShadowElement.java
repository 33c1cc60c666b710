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
        return nativeCreateShadowElement(params);  // which owns the parameters
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreatShadowEffect();
    static native void nativeSetShadowEffectParams(long params, float elevation, float ambientAlpha,
            float spotAlpha, float translationY);
    static native long nativeCreateShadowElement(long params);
    static native int nativeGetShadowFeatureEnable();
    static native void nativeGetShadowEffectConfig(String[] devices, String[] effects);
}
