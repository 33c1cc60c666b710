package kivo.qor.components;

import java.util.Objects;
import java.util.function.ToLongFunction;
import kivo.qor.utils.NativeObject;

/**
 * Children on top of each other, each where its alignment says. A stack with MATCH_CONTENT measures a child with
 * MATCH_PARENT as if the stack had no paddings, so the child is larger than the room that shows it: set the paddings
 * of the child instead.
 */
public class StackLayout extends ComponentContainer {
    public StackLayout() {
        this(self -> nativeGetStackLayoutHandle());
    }

    /** For a subclass, with its creation native. */
    protected StackLayout(ToLongFunction<NativeObject> create) {
        super(create);
    }

    @Override
    ChildConfig<?> newLayoutConfig() {
        return new LayoutConfig(0, 0);
    }

    public static native long nativeGetStackLayoutHandle();

    /** Whether hidden children count for the size. */
    public native void nativeSetStackLayoutMeasureAllChildren(long handle, boolean all);
    public native boolean nativeGetStackLayoutMeasureAllChildren(long handle);

    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private int alignment = Alignment.UNSET;

        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /** One of the {@link Alignment} constants. */
        public LayoutConfig align(int alignment) {
            this.alignment = alignment;
            return this;
        }

        @Override
        void applyPlace(StyledPlace place) {
            alignment = Objects.requireNonNullElse(place.alignment, alignment);
        }

        @Override
        void applyTo(long component) {
            nativeSetStackLayoutConfig(component, valuesWith(alignment), relative);
        }

        /** Width, height, four margins and the alignment. */
        public static native void nativeSetStackLayoutConfig(
                long component, int[] values, boolean relative);
    }
}
