package kivo.qor.components;

/**
 * Places each child by rules, relative to the layout or to siblings: `new LayoutConfig(width,
 * height).rule(Rule.BELOW, TITLE_ID)`. Give the sibling that id with `setId`.
 */
public class DependentLayout extends ComponentContainer {
    /**
     * The rules:
     *
     * <ul>
     * <li>ABOVE, BELOW, LEFT_OF, RIGHT_OF, START_OF, END_OF: the child stands on that side of a sibling;
     * <li>ALIGN_TOP, ALIGN_BOTTOM, ALIGN_LEFT, ALIGN_RIGHT, ALIGN_START, ALIGN_END, ALIGN_BASELINE: it has that
     * edge, or the baseline of its text, in common with a sibling;
     * <li>ALIGN_PARENT_TOP and so on: it stands at that edge of the layout;
     * <li>HORIZONTAL_CENTER, VERTICAL_CENTER, CENTER_IN_PARENT: it stands in the middle of the layout.
     * </ul>
     */
    public enum Rule {  // in the order of the engine's array
        ABOVE, BELOW, LEFT_OF, RIGHT_OF,
        ALIGN_TOP, ALIGN_BOTTOM, ALIGN_LEFT, ALIGN_RIGHT, ALIGN_BASELINE,
        ALIGN_PARENT_TOP, ALIGN_PARENT_BOTTOM, ALIGN_PARENT_LEFT, ALIGN_PARENT_RIGHT,
        HORIZONTAL_CENTER, VERTICAL_CENTER, CENTER_IN_PARENT,
        START_OF, END_OF, ALIGN_START, ALIGN_END, ALIGN_PARENT_START, ALIGN_PARENT_END,
    }

    /** Creates a layout without children. */
    public DependentLayout() {
        super(self -> nativeGetHandle());
    }

    @Override
    ChildConfig<?> newLayoutConfig() {
        return new LayoutConfig(0, 0);  // the caller sets the size
    }

    /**
     * Sets where the layout shows its children, which move as one block: {@link Alignment} constants. The default is
     * the start and the top.
     */
    public void setAlignment(int alignment) {
        nativeSetAlignment(handle, alignment);
    }

    /** {@return what `setAlignment` sets} */
    public int getAlignment() {
        return nativeGetAlignment(handle);
    }

    /** Sets the id of the child that stays in its place when `setAlignment` moves the others. */
    public void setUnalignedId(int id) {
        nativeSetIgnoreAlignment(handle, id);
    }

    /** {@return what `setUnalignedId` sets} */
    public int getUnalignedId() {
        return nativeGetIgnoreAlignment(handle);
    }

    /** What the layout has to know of a child. A child without rules stands at the start and the top. */
    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        /** Takes the place of a sibling's id in a rule that refers to the layout. */
        private static final int LAYOUT = -1;

        /** For each rule, the id of the sibling, LAYOUT, or 0 if the rule is not set. */
        private int[] rules = new int[Rule.values().length];

        /** Width and height are pixels, MATCH_PARENT or MATCH_CONTENT. */
        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /** Adds a rule that refers to the layout, such as ALIGN_PARENT_END. Returns this config. */
        public LayoutConfig rule(Rule rule) {
            return rule(rule, LAYOUT);
        }

        /** Adds a rule that refers to the sibling with this id. 0 removes the rule. Returns this config. */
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
            place.anchors.forEach(this::rule);  // the rules that styles have set
        }

        @Override
        void applyTo(long component) {
            nativeSetConfig(component, rules, values, relative);
        }

        static native void nativeSetConfig(long component, int[] rules, int[] values, boolean relative);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetAlignment(long handle, int alignment);
    native int nativeGetAlignment(long handle);
    native void nativeSetIgnoreAlignment(long handle, int childId);
    native int nativeGetIgnoreAlignment(long handle);
}
