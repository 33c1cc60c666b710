package kivo.qor.components;

/** A grid. Children that name no cell flow into the next free ones. */
public class TableLayout extends ComponentContainer {
    /** For a start or a count that is not set. */
    public static final int UNDEFINED = Integer.MIN_VALUE;

    /** How a child sits in its cells, in the order of the engine's numbers. */
    public enum CellAlignment { NONE, LEADING, TRAILING, BASELINE, FILL }

    /** A child's cells on one axis, and its share of the free space there. */
    public record Spec(int start, int size, CellAlignment alignment, float weight) {
        /** So many cells, where the table finds room. */
        public static Spec span(int size) {
            return new Spec(UNDEFINED, size, CellAlignment.NONE, 0);
        }

        public Spec at(int start) {
            return new Spec(start, size, alignment, weight);
        }

        public Spec align(CellAlignment alignment) {
            return new Spec(start, size, alignment, weight);
        }

        public Spec weight(float weight) {
            return new Spec(start, size, alignment, weight);
        }

        private int[] values() {
            return new int[] {start != UNDEFINED ? 1 : 0, start, start + size, alignment.ordinal()};
        }
    }

    public TableLayout() {
        super(self -> nativeGetTableLayoutHandle());
    }

    public void setColumnCount(int count) {
        nativeSetTableLayoutColumnCount(handle, count);
    }

    public static native long nativeGetTableLayoutHandle();

    /** At most 100000; negative for none. The getters return more when the children need more. */
    public native void nativeSetTableLayoutColumnCount(long handle, int count);
    public native int nativeGetTableLayoutColumnCount(long handle);
    public native void nativeSetTableLayoutRowCount(long handle, int count);
    public native int nativeGetTableLayoutRowCount(long handle);
    public native int nativeGetTableLayoutConfiguredColumnCount(long handle);
    public native int nativeGetTableLayoutConfiguredRowCount(long handle);
    /** Children flow along the rows with 0, down the columns with 1. */
    public native void nativeSetTableLayoutOrientation(long handle, int orientation);
    public native int nativeGetTableLayoutOrientation(long handle);
    /** With 1 each child has its own margins, else the largest of its grid lines. */
    public native void nativeSetTableLayoutAlignmentMode(long handle, int mode);
    public native int nativeGetTableLayoutAlignmentMode(long handle);
    public native void nativeSetTableLayoutUseDefaultMargins(long handle, boolean use);
    public native boolean nativeGetTableLayoutUseDefaultMargins(long handle);

    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private Spec column = Spec.span(1);
        private Spec row = Spec.span(1);

        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        public LayoutConfig column(Spec spec) {
            column = spec;
            return this;
        }

        public LayoutConfig row(Spec spec) {
            row = spec;
            return this;
        }

        @Override
        void applyTo(long component) {
            nativeSetTableLayoutConfig(component, values, relative, column.values(), row.values(),
                    new float[] {column.weight(), row.weight()});
        }

        /**
         * Width, height and four margins. A spec: whether its start is defined, its first and its
         * last grid line, its alignment. The weights of the column and of the row.
         */
        public static native void nativeSetTableLayoutConfig(long component, int[] values,
                boolean relative, int[] columnSpec, int[] rowSpec, float[] weights);
    }
}
