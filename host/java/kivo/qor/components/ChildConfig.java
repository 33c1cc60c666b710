package kivo.qor.components;

import java.util.Arrays;
import kivo.qor.styles.Style;

/**
 * The base of all LayoutConfig classes: the size of a child, in pixels, MATCH_PARENT or MATCH_CONTENT, and
 * its margins. A component that is given a config keeps a copy.
 */
public abstract class ChildConfig<Self extends ChildConfig<Self>> implements Cloneable {
    // Indexes into `values`. If the margins are relative, LEFT is the start and RIGHT is the end.
    static final int WIDTH = 0;
    static final int HEIGHT = 1;
    private static final int LEFT = 2;
    private static final int TOP = 3;
    private static final int RIGHT = 4;
    private static final int BOTTOM = 5;

    /** Width, height and the four margins, as the natives take them. */
    int[] values;
    /** Set while the margins at LEFT and RIGHT are those at the start and at the end. */
    boolean relative;
    /** The alignment, the weight and the rules that styles have set; null if none has set any. */
    StyledPlace place;

    ChildConfig(int width, int height) {
        values = new int[] {width, height, 0, 0, 0, 0};
    }

    /** Sets the free space on all four sides of the child, in pixels. By default it is 0. Returns this config. */
    public Self margins(int all) {
        return margins(all, all, all, all);
    }

    /** Sets the free space around the child, in pixels. Returns this config. */
    public Self margins(int left, int top, int right, int bottom) {
        System.arraycopy(new int[] {left, top, right, bottom}, 0, values, LEFT, 4);
        relative = false;
        return self();
    }

    /** Like `margins`. Start and end follow the layout direction: from left to right, the start is on the left. */
    public Self marginsRelative(int start, int top, int end, int bottom) {
        margins(start, top, end, bottom);
        relative = true;
        return self();
    }

    /** Gives the native component with this handle a copy of the config. */
    abstract void applyTo(long component);

    @Override
    @SuppressWarnings("unchecked")
    protected Self clone() {
        try {
            Self copy = (Self) super.clone();
            copy.values = values.clone();
            return copy;
        } catch (CloneNotSupportedException impossible) {
            throw new AssertionError(impossible);
        }
    }

    /**
     * Returns a copy with the style's values, or null if the style has none for a config.
     * `rightToLeft` is the layout direction of the component.
     */
    ChildConfig<?> withStyle(Style style, boolean rightToLeft) {
        ChildConfig<?> copy = clone();
        boolean changed = copy.applyMargins(style, rightToLeft);
        StyledPlace mergedPlace = StyledPlace.merge(place, style);
        if (mergedPlace != null) {
            copy.place = mergedPlace;
            copy.applyPlace(mergedPlace);
        }
        return changed || mergedPlace != null ? copy : null;
    }

    /**
     * Copies the size, the margins and what styles have set into `other`, a new config of another
     * layout's class. Returns `other`.
     */
    ChildConfig<?> convertTo(ChildConfig<?> other) {
        other.values = values.clone();
        other.relative = relative;
        other.place = place;
        if (place != null) {
            other.applyPlace(place);
        }
        return other;
    }

    /** Takes from `place` the values that this kind of layout has. */
    void applyPlace(StyledPlace place) {}

    /** Takes the margins from the style, and returns whether it has any. */
    private boolean applyMargins(Style style, boolean rightToLeft) {
        // `|` and not `||`, because each call takes another property.
        return style.takeInt("margin", this::margins)
                | style.takeInt("left_margin",
                        margin -> setSide(LEFT, margin, /*relative=*/false, rightToLeft))
                | style.takeInt("top_margin", margin -> values[TOP] = margin)
                | style.takeInt("right_margin",
                        margin -> setSide(RIGHT, margin, /*relative=*/false, rightToLeft))
                | style.takeInt("bottom_margin", margin -> values[BOTTOM] = margin)
                | style.takeInt("start_margin",
                        margin -> setSide(LEFT, margin, /*relative=*/true, rightToLeft))
                | style.takeInt("end_margin",
                        margin -> setSide(RIGHT, margin, /*relative=*/true, rightToLeft));
    }

    /** Sets one margin. With `relative`, LEFT stands for the start and RIGHT for the end. */
    private void setSide(int side, int margin, boolean relative, boolean rightToLeft) {
        convertMargins(relative, rightToLeft);
        values[side] = margin;
    }

    /** Makes the margins relative, or absolute. Each stays on its side of the child. */
    private void convertMargins(boolean toRelative, boolean rightToLeft) {
        if (toRelative != relative && rightToLeft) {  // else the start is on the left anyway
            int left = values[LEFT];
            values[LEFT] = values[RIGHT];
            values[RIGHT] = left;
        }
        relative = toRelative;
    }

    /** Returns an array of `values` and then `more`, for a native that takes them together. */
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
