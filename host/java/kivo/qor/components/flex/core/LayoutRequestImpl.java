package kivo.qor.components.flex.core;

import kivo.qor.components.flex.LayoutRequest;

/** The values that the engine passes to a flex container. See {@link LayoutRequest}. */
public record LayoutRequestImpl(int left, int top, int right, int bottom, int direction)
        implements LayoutRequest {
    /** Called by the engine. */
    public static LayoutRequestImpl create(int left, int top, int right, int bottom, int direction) {
        return new LayoutRequestImpl(left, top, right, bottom, direction);
    }
}
