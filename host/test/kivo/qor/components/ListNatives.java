package kivo.qor.components;

import kivo.qor.animation.Animator.TimelineCurve;
import kivo.qor.utils.Rect;

/** Calls natives of {@link ListComponent} for tests in other packages. */
public final class ListNatives {
    private ListNatives() {}

    public static void setProvider(ListComponent list, long provider) {
        list.nativeSetProvider(list.getHandle(), provider);
    }

    public static void setListCachedPool(ListComponent list, long pool) {
        list.nativeSetListCachedPool(list.getHandle(), pool);
    }

    public static void addListAdornment(ListComponent list, long adornment) {
        list.nativeAddListAdornment(list.getHandle(), adornment, /*index=*/-1);
    }

    public static void removeListAdornmentAt(ListComponent list, int index) {
        list.nativeRemoveListAdornmentAt(list.getHandle(), index);
    }

    public static void setCanvas(ListComponent list, long overCanvas, long underCanvas) {
        list.nativeSetCanvas(list.getHandle(), overCanvas, underCanvas);
    }

    public static void setItemAnimation(ListComponent list, long animation, int kind) {
        list.nativeSetItemAnimation(list.getHandle(), animation, kind);
    }

    public static long getItemAnimation(ListComponent list) {
        return list.nativeGetItemAnimation(list.getHandle());
    }

    public static long findComponentOwnerForPosition(ListComponent list, int position) {
        return list.nativeFindComponentOwnerForPosition(list.getHandle(), position);
    }

    public static long getChildComponentOwner(ListComponent list, long item) {
        return list.nativeGetChildComponentOwner(list.getHandle(), item);
    }

    public static long findContainingChildView(ListComponent list, long component) {
        return list.nativeFindContainingChildView(list.getHandle(), component);
    }

    public static void getAdornedBoundsWithMargins(ListComponent list, long item, Rect bounds) {
        list.nativeGetAdornedBoundsWithMargins(list.getHandle(), item, bounds);
    }

    public static void getReboundEffectParams(ListComponent list, ReboundEffectParams params) {
        list.nativeGetReboundEffectParams(list.getHandle(), params);
    }

    public static void scrollTo(ListComponent list, int x, int y) {
        list.nativeScrollTo(list.getHandle(), x, y);
    }

    public static void smoothScrollBy(ListComponent list, int dx, int dy, TimelineCurve curve) {
        list.nativeSmoothScrollBy(list.getHandle(), dx, dy, curve);
    }

    public static void offsetChildren(ListComponent list, int dx, int dy) {
        list.nativeOffsetChildrenHorizontal(list.getHandle(), dx);
        list.nativeOffsetChildrenVertical(list.getHandle(), dy);
    }

    public static void setClipToPadding(ListComponent list, boolean clip) {
        list.nativeSetClipToPadding(list.getHandle(), clip);
    }

    public static boolean getClipToPadding(ListComponent list) {
        return list.nativeGetClipToPadding(list.getHandle());
    }

    public static boolean setLayoutConfig(long item, int[] values, boolean relative, boolean fullLane) {
        return ListComponent.ListLayoutConfig.nativeSetListComponentListLayoutConfig(item, values, relative, fullLane);
    }
}
