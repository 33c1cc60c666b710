package kivo.qor.components;

/**
 * A grid. The children fill its cells row by row, unless their LayoutConfig names a cell. Call
 * `setColumnCount`: without it the grid has one column.
 */
public class TableLayout extends ComponentContainer {
    /** In a Spec: the child takes the next free cells. */
    public static final int UNDEFINED = Integer.MIN_VALUE;

    /** The children fill the table row by row, as by default. */
    public static final int HORIZONTAL = 0;
    /** The children fill the table column by column. */
    public static final int VERTICAL = 1;

    /** Where a child stands in its cells. */
    public enum CellAlignment {
        /** The default: like FILL if the Spec has a weight, and otherwise like LEADING. */
        NONE,
        /** At the start or the top. */
        LEADING,
        /** At the end or the bottom. */
        TRAILING,
        /** Despite its name, at the top. */
        BASELINE,
        /** The child fills the cells. */
        FILL
    }

    /**
     * Which columns, or rows, a child takes. `Spec.span(2).at(1)` takes two cells, beginning with the second;
     * without `at`, the next free ones. `weight` is the share of the free space that they get.
     */
    public record Spec(int start, int size, CellAlignment alignment, float weight) {
        /** Returns a Spec for this many cells, by default the next free ones. */
        public static Spec span(int size) {
            return new Spec(UNDEFINED, size, CellAlignment.NONE, 0);
        }

        /** Returns a copy that begins with this column or row, counted from 0. */
        public Spec at(int start) {
            return new Spec(start, size, alignment, weight);
        }

        /** Returns a copy in which the child stands like this in its cells. */
        public Spec align(CellAlignment alignment) {
            return new Spec(start, size, alignment, weight);
        }

        /** Returns a copy that gets this share of the table's free space; 0, the default, means none. */
        public Spec weight(float weight) {
            return new Spec(start, size, alignment, weight);
        }

        /** Returns the numbers of a spec as `nativeSetTableLayoutConfig` takes them. */
        private int[] values() {
            return new int[] {start != UNDEFINED ? 1 : 0, start, start + size, alignment.ordinal()};
        }
    }

    /** Creates a table without children. */
    public TableLayout() {
        super(self -> nativeGetTableLayoutHandle());
    }

    /** Sets how many columns the children fill, up to 100,000. More are added if a child needs them. */
    public void setColumnCount(int count) {
        nativeSetTableLayoutColumnCount(handle, count);
    }

    /** {@return how many columns there are, with those that the children need} */
    public int getColumnCount() {
        return nativeGetTableLayoutColumnCount(handle);
    }

    /**
     * Sets how many rows the children fill, up to 100,000. More are added if a child needs them. It matters for a table
     * that is filled column by column.
     */
    public void setRowCount(int count) {
        nativeSetTableLayoutRowCount(handle, count);
    }

    /** {@return how many rows there are, with those that the children need} */
    public int getRowCount() {
        return nativeGetTableLayoutRowCount(handle);
    }

    /** Sets how the children fill the table: HORIZONTAL, row by row, or VERTICAL, column by column. */
    public void setOrientation(int orientation) {
        nativeSetTableLayoutOrientation(handle, orientation);
    }

    /** {@return what `setOrientation` sets} */
    public int getOrientation() {
        return nativeGetTableLayoutOrientation(handle);
    }

    /**
     * Sets whether children that begin at the same grid line all get the largest margin that one of them has there, and
     * so for children that end at the same line. By default each child has its own margins.
     */
    public void setMarginsShared(boolean shared) {
        nativeSetTableLayoutAlignmentMode(handle, shared ? 0 : 1);
    }

    /** {@return what `setMarginsShared` sets} */
    public boolean isMarginsShared() {
        return nativeGetTableLayoutAlignmentMode(handle) != 1;
    }

    /** What a table has to know of a child. By default a child takes the next free cell. */
    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private Spec column = Spec.span(1);
        private Spec row = Spec.span(1);

        /** Width and height are pixels, MATCH_PARENT or MATCH_CONTENT. */
        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /** Sets the columns that the child takes. Returns this config. */
        public LayoutConfig column(Spec spec) {
            column = spec;
            return this;
        }

        /** Sets the rows that the child takes. Returns this config. */
        public LayoutConfig row(Spec spec) {
            row = spec;
            return this;
        }

        @Override
        void applyTo(long component) {
            nativeSetTableLayoutConfig(component, values, relative, column.values(), row.values(),
                    new float[] {column.weight(), row.weight()});
        }

        static native void nativeSetTableLayoutConfig(long component, int[] values, boolean relative,
                int[] columnSpec, int[] rowSpec, float[] weights);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTableLayoutHandle();
    native void nativeSetTableLayoutColumnCount(long handle, int count);
    native int nativeGetTableLayoutColumnCount(long handle);
    native void nativeSetTableLayoutRowCount(long handle, int count);
    native int nativeGetTableLayoutRowCount(long handle);
    native int nativeGetTableLayoutConfiguredColumnCount(long handle);
    native int nativeGetTableLayoutConfiguredRowCount(long handle);
    native void nativeSetTableLayoutOrientation(long handle, int orientation);
    native int nativeGetTableLayoutOrientation(long handle);
    /** Despite its name, sets which margins count: with 1, the default, each child has its own. */
    native void nativeSetTableLayoutAlignmentMode(long handle, int mode);
    native int nativeGetTableLayoutAlignmentMode(long handle);
    /** Despite its name, only asks for a layout: the default margins are 0 in any case. */
    native void nativeSetTableLayoutUseDefaultMargins(long handle, boolean use);
    native boolean nativeGetTableLayoutUseDefaultMargins(long handle);
}
