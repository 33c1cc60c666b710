package kivo.qor.components;

import java.util.Objects;
import java.util.function.ToLongFunction;
import kivo.qor.utils.NativeObject;

/**
 * Children on top of each other; the last one added is in front. Set paddings on the children rather than on
 * a stack with the size MATCH_CONTENT: there, a child with MATCH_PARENT would be too large by the stack's
 * paddings.
 */
public class StackLayout extends ComponentContainer {
    /** Creates a stack without children. */
    public StackLayout() {
        this(self -> nativeGetStackLayoutHandle());
    }

    /** For a subclass: `create` calls the native that creates the engine's object, and returns its handle. */
    protected StackLayout(ToLongFunction<NativeObject> create) {
        super(create);
    }

    @Override
    ChildConfig<?> newLayoutConfig() {
        return new LayoutConfig(0, 0);  // the caller sets the size
    }

    /** Sets whether hidden children count for the size of the stack. By default they do not. */
    public void setMeasureAllChildren(boolean all) {
        nativeSetStackLayoutMeasureAllChildren(handle, all);
    }

    /** {@return what `setMeasureAllChildren` sets} */
    public boolean isMeasureAllChildren() {
        return nativeGetStackLayoutMeasureAllChildren(handle);
    }

    /** What a stack has to know of a child. */
    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private int alignment = Alignment.UNSET;

        /** Width and height are pixels, MATCH_PARENT or MATCH_CONTENT. */
        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /**
         * Sets where the child stands in the stack: {@link Alignment} constants. By default it is the start
         * and the top. Returns this config.
         */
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

        static native void nativeSetStackLayoutConfig(long component, int[] values, boolean relative);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetStackLayoutHandle();
    native void nativeSetStackLayoutMeasureAllChildren(long handle, boolean all);
    native boolean nativeGetStackLayoutMeasureAllChildren(long handle);
}
