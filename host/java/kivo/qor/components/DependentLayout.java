package kivo.qor.components;

/** Children that stand where their rules tie them: to siblings, by id, or to the layout. */
public class DependentLayout extends ComponentContainer {
    /** In the order of the engine's array. */
    public enum Rule {
        ABOVE, BELOW, LEFT_OF, RIGHT_OF,
        ALIGN_TOP, ALIGN_BOTTOM, ALIGN_LEFT, ALIGN_RIGHT, ALIGN_BASELINE,
        ALIGN_PARENT_TOP, ALIGN_PARENT_BOTTOM, ALIGN_PARENT_LEFT, ALIGN_PARENT_RIGHT,
        HORIZONTAL_CENTER, VERTICAL_CENTER, CENTER_IN_PARENT,
        START_OF, END_OF, ALIGN_START, ALIGN_END, ALIGN_PARENT_START, ALIGN_PARENT_END,
    }

    public DependentLayout() {
        super(self -> nativeGetHandle());
    }

    @Override
    ChildConfig<?> newLayoutConfig() {
        return new LayoutConfig(0, 0);
    }

    public static native long nativeGetHandle();

    /** Moves the children as one block. */
    public native void nativeSetAlignment(long handle, int alignment);
    public native int nativeGetAlignment(long handle);
    /** The child that the alignment does not move. */
    public native void nativeSetIgnoreAlignment(long handle, int childId);
    public native int nativeGetIgnoreAlignment(long handle);

    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private static final int TRUE = -1;

        private int[] rules = new int[Rule.values().length];

        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /** Adds a rule that ties the child to the layout. */
        public LayoutConfig rule(Rule rule) {
            return rule(rule, TRUE);
        }

        /** Adds a rule that ties the child to the sibling with this id. */
        public LayoutConfig rule(Rule rule, int anchorId) {
            rules[rule.ordinal()] = anchorId;
            return this;
        }

        @Override
        protected LayoutConfig clone() {
            LayoutConfig copy = super.clone();
            copy.rules = rules.clone();
            return copy;
        }

        @Override
        void applyPlace(StyledPlace place) {
            place.anchors.forEach(this::rule);
        }

        @Override
        void applyTo(long component) {
            nativeSetConfig(component, rules, values, relative);
        }

        /** A value for each rule, 0 where it is not set; width, height and four margins. */
        public static native void nativeSetConfig(
                long component, int[] rules, int[] values, boolean relative);
    }
}
