package kivo.qor.components.flex.core;

import kivo.qor.components.flex.LayoutRequest;

/** The rectangle for the children, as the engine passes it on. */
public record LayoutRequestImpl(int left, int top, int right, int bottom, int direction)
        implements LayoutRequest {
    /** Called by the engine. */
    public static LayoutRequestImpl create(int left, int top, int right, int bottom, int direction) {
        return new LayoutRequestImpl(left, top, right, bottom, direction);
    }
}
