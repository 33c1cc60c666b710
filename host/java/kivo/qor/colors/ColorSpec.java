package kivo.qor.colors;

/** The colour models. The engine goes by their order. */
public enum ColorSpec {
    UNKNOWN,
    RGB,
    CMYK,
    HSV,
    HSL,
    USER_DEFINED
}
