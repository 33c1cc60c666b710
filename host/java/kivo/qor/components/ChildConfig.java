package kivo.qor.components;

import java.util.Arrays;

/**
 * What the LayoutConfig of every layout has: a size, in pixels, MATCH_PARENT or MATCH_CONTENT, and
 * margins. The engine copies it when it is given to a component.
 */
public abstract class ChildConfig<Self extends ChildConfig<Self>> {
    /** Width, height and the four margins, as the natives take them. */
    final int[] values;
    boolean relative;

    ChildConfig(int width, int height) {
        values = new int[] {width, height, 0, 0, 0, 0};
    }

    public Self margins(int all) {
        return margins(all, all, all, all);
    }

    public Self margins(int left, int top, int right, int bottom) {
        System.arraycopy(new int[] {left, top, right, bottom}, 0, values, 2, 4);
        relative = false;
        return self();
    }

    /** Start and end follow the layout direction. */
    public Self marginsRelative(int start, int top, int end, int bottom) {
        margins(start, top, end, bottom);
        relative = true;
        return self();
    }

    abstract void applyTo(long component);

    final int[] valuesWith(int... more) {
        int[] all = Arrays.copyOf(values, values.length + more.length);
        System.arraycopy(more, 0, all, values.length, more.length);
        return all;
    }

    @SuppressWarnings("unchecked")
    private Self self() {
        return (Self) this;
    }
}
