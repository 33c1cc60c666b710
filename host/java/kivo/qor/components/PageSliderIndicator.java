package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;

/** The dots that follow a page slider. */
public class PageSliderIndicator extends Component {
    private PageSlider slider;
    private Element[] elements = new Element[2];

    public PageSliderIndicator() {
        super(self -> nativeGetHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("normal_element", normal -> setItemElements(normal, elements[1]));
        style.takeElement("selected_element", selected -> setItemElements(elements[0], selected));
    }

    /** Null removes it. */
    public void setPageSlider(PageSlider slider) {
        nativeSetPageSlider(handle, handleOf(slider));
        this.slider = slider;
    }

    /** Each dot has the size of its element's bounds; `gap` lies between two. */
    public void setItems(Element normal, Element selected, int gap) {
        setItemElements(normal, selected);
        nativeSetItemOffset(handle, gap);
    }

    private void setItemElements(Element normal, Element selected) {
        elements = new Element[] {withOwnStates(normal), withOwnStates(selected)};
        nativeSetItemElements(handle, new long[] {handleOf(elements[0]), handleOf(elements[1])});
    }

    public static native long nativeGetHandle();

    /** A negative slider counts as none. */
    public native void nativeSetPageSlider(long handle, long slider);
    /** The normal one and the selected one. */
    public native void nativeSetItemElements(long handle, long[] elements);
    public native void nativeSetSelected(long handle, int position);
    public native int nativeGetCount(long handle);
    public native int nativeGetSelected(long handle);
    public native void nativeSetItemOffset(long handle, int offset);
    public native int nativeGetItemOffset(long handle);
    public native void nativeSetAnimationEnable(long handle, boolean enabled);
    public native void nativeSetContentWidthHeight(long handle, int width, int height);
}
