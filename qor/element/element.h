#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>

#include "base/destroy_notificator.h"
#include "base/id.h"
#include "base/shared_data_pointer.h"
#include "base/type_id.h"
#include "include/core/SkBlendMode.h"
#include "include/core/SkColorFilter.h"
#include "qor/element/ui_gravity.h"
#include "qor/element/ui_state_color.h"
#include "qorcoreui_adapter/canvas/i_element.h"

namespace KIVO::QOR {

class UIOutLine;

/// A drawable: the retained description of something to paint inside a rectangle. The host owns
/// elements; layers, containers, wrappers and stacks only point at them, and all of these may end
/// in any order.
///
/// Elements belong to the UI thread. The renderer reads them while that thread waits.
class Element : public IElement {
    QOR_ROOT_TYPE(Element)

public:
    using HandleType = Element;

    /// What GetType returns. A plain wrapper returns the kind of its element: Unwrap before a cast.
    enum Type : int {
        TYPE_NONE = 0,
        TYPE_PIXEL_MAP = 1,
        TYPE_FOCUS = 2,
        TYPE_SHAPE = 3,
        TYPE_STATE = 4,
        TYPE_LAYER = 5,
        TYPE_CONTAINER = 6,
        TYPE_VECTOR = 7,
        TYPE_FLEX = 8,
        TYPE_EMPTY_WRAPPER = 9,
        TYPE_CROP = 10,
        TYPE_SHADOW = 11,
        TYPE_INLAID = 12,
    };

    static const RectT<int> EMPTY_RECT;
    /// The bounds of an element that was given none.
    static const RectT<int> DEFAULT_BOUNDS_RECT;
    static constexpr int MAX_ALPHA = 255;
    static constexpr int MAX_RANK = 10000;
    static constexpr size_t COLOR_MATRIX_SIZE = 20;

    /// Hears every invalidation of the elements that it was added to, and their end, once nothing
    /// links to them any more. It may end before them.
    class AttributesChangedCallback {
    public:
        AttributesChangedCallback() = default;
        virtual ~AttributesChangedCallback();
        AttributesChangedCallback(const AttributesChangedCallback&) = delete;
        AttributesChangedCallback& operator=(const AttributesChangedCallback&) = delete;

        virtual void OnAttributeChanged() = 0;
        /// Whether it shows the element somewhere in view.
        virtual bool CanBeSeen() const { return false; }
        /// Returns whether this callback passes the invalidations that it gets on to `element`, a
        /// parent.
        virtual bool CanInvalidate(const Element& /*element*/) const { return false; }

    private:
        friend class Element;

        std::map<Element*, uint64_t> places_;  // in the lists of the elements
    };

    /// The part of an element's state that several elements may share. Each kind has its own.
    class SharedProps {
    public:
        using HandleType = SharedProps;

        virtual ~SharedProps() = default;
        /// Whether the element is mirrored in right-to-left layout.
        virtual void SetAutoMirror(bool value) { autoMirror_ = value; }
        virtual bool GetAutoMirror() const { return autoMirror_; }

        DestroyNotificator<SharedProps>& GetDestroyNotificator() { return notificator_; }

    private:
        DestroyNotificator<SharedProps> notificator_{this};
        bool autoMirror_ = false;
    };

    Element() = default;
    ~Element() override;
    Element(const Element&) = delete;
    Element& operator=(const Element&) = delete;

    uint64_t GetId() const { return id_.Get(); }
    const SelfReference<Element>& GetSelfReference() const { return self_; }
    DestroyNotificator<Element>& GetDestroyNotificator() { return notificator_; }

    // What is drawn. ------------------------------------------------------------------------------

    virtual int GetType() const { return TYPE_NONE; }
    /// The child that a container shows, or null; any other element returns itself.
    const Element* GetCurrent() const override { return this; }
    /// The element whose class GetType names: itself, or what is inside plain wrappers.
    virtual const Element* Unwrap() const { return this; }
    std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() override { return nullptr; }
    /// The properties in use; never null.
    virtual SharedProps* GetElementProps() const { return &baseProps_; }

    // Changes. ------------------------------------------------------------------------------------

    /// Tells the callbacks in their order, then the host.
    void Invalidate();
    /// A callback is listed once, however often it is added. An element may have thousands.
    void AddAttributesChangedCallBack(AttributesChangedCallback* callback);
    void RemoveAttributesChangedCallBack(AttributesChangedCallback* callback);
    /// Whether any of the callbacks shows it, or the host hears of its changes and may do so.
    bool CanBeSeen() const;
    /// Whether this is `element` or a part of it, at any depth.
    bool IsWithin(const Element& element) const;

    // State and tint. -----------------------------------------------------------------------------

    void UpdateState(UIComponentState state) override { SetTintList(state); }
    /// Whether the element chooses among others by the state.
    virtual bool IsStateful() const { return false; }
    /// Whether the element has a look of its own for the focus.
    virtual bool HasFocusStateSpecified() const;
    /// The tint colours, which are copied. They show from the next state update on.
    virtual void SetStateColor(const UIStateColor& color) { stateColor_ = color; }
    /// The mode of the tint, source-in at first. It too shows from the next state update on.
    virtual void SetBlendMode(SkBlendMode mode);
    /// Despite its name, tints with the colour of this state, or not at all if there is none.
    virtual void SetTintList(UIComponentState state);
    /// Despite its name, returns the filter of the last tint. It counts only while IsTintEnabled.
    virtual sk_sp<SkColorFilter> GetTintList() const { return tintFilter_; }
    virtual bool IsTintEnabled() const { return tint_.has_value(); }
    /// Copies a colour matrix of 4 rows of 5; null removes it.
    virtual void SetColorFilter(const float* matrix);
    /// Null when there is none.
    virtual const float* GetColorFilter() const;

    // Appearance. ---------------------------------------------------------------------------------

    virtual void SetAlpha(int alpha);
    virtual int GetAlpha() const { return alpha_; }
    /// Whether the alpha was ever changed. Until then the renderer does not apply it.
    virtual bool GetAlphaEnable() const { return alphaEnable_; }
    /// Returns whether the flag changed. It pauses and resumes animations, which `restart` sends
    /// back to their beginning; a hidden element is drawn all the same.
    virtual bool SetVisible(bool visible, bool restart);
    bool IsVisible() const { return visible_; }
    /// Ends a running fade at once.
    virtual void SkipAnimation() {}
    /// False for the present rank and for one outside 0..MAX_RANK; else what OnRankChange returns.
    bool SetRank(int rank);
    int GetRank() const { return rank_; }

    // Geometry. -----------------------------------------------------------------------------------

    virtual void SetBounds(const RectT<int>& bounds);
    /// Sets the bounds to (0, 0) and this size without telling the callbacks, which may belong to
    /// components of other sizes. A component that the element fills calls this before it asks for
    /// padding and outline.
    virtual void SetSize(SizeT<int> size);
    /// Whether SetBounds was the last to place it: a size may be that of another component.
    bool HasOwnBounds() const { return !boundsFromSetSize_ && bounds_ != DEFAULT_BOUNDS_RECT; }
    RectT<int> GetBounds() const override { return bounds_; }
    /// -1 for an element without a size of its own.
    int GetOptimalWidth() const override { return -1; }
    int GetOptimalHeight() const override { return -1; }
    /// Writes {left, top, right - left, bottom - top} and returns whether a side is not 0.
    virtual bool GetPadding(RectT<int>& padding) const;
    virtual void GetOutLine(UIOutLine& outline) const;
    /// Returns whether that invalidated the element. An unknown direction is logged and refused.
    bool SetLayoutDirection(int direction) final;
    int GetLayoutDirection() const { return layoutDirection_; }
    bool IsLayoutRtl() const { return layoutDirection_ == LAYOUT_DIRECTION_RTL; }
    virtual void SetAutoMirror(bool value);
    virtual bool GetAutoMirror() const { return GetElementProps()->GetAutoMirror(); }
    /// Laid out right to left, and auto-mirrored.
    bool IsMirrored() const { return IsLayoutRtl() && GetAutoMirror(); }

    // The host's listeners. An empty function removes one. ----------------------------------------

    void SetInvalidateCallback(std::function<void()> callback);
    void SetBoundsCallback(std::function<void(const Element*, const RectT<int>&)> callback) {
        boundsCallback_ = std::move(callback);
    }
    /// Returning true invalidates the element.
    void SetLayoutDirectionCallback(std::function<bool(const Element*, int)> callback) {
        layoutDirectionCallback_ = std::move(callback);
    }
    void SetRankCallback(std::function<bool(int)> callback) { onRankChange_ = std::move(callback); }

protected:
    /// Returns whether the element is to be invalidated.
    virtual bool OnLayoutDirectionChanged(int /*direction*/) { return true; }
    virtual void OnBoundsChange(const RectT<int>& /*bounds*/) {}
    /// What the host's listener returns; false without one.
    virtual bool OnRankChange(int rank);

    /// The setter of most properties: a new value is stored and invalidates the element.
    template <typename T>
    void Change(T& property, const std::type_identity_t<T>& value) {
        if (!(property == value)) {
            property = value;
            Invalidate();
        }
    }
    /// Writes four sides as GetPadding does, and returns as it does.
    static bool PackSides(int64_t left, int64_t top, int64_t right, int64_t bottom,
                          RectT<int>& packed);

    int alpha_ = MAX_ALPHA;
    RectT<int> bounds_ = DEFAULT_BOUNDS_RECT;

private:
    struct Tint {
        int color;
        SkBlendMode mode;
        bool operator==(const Tint&) const = default;
    };

    void NotifyAttributeCallbacks();

    ID id_;
    SelfReference<Element> self_{this};
    DestroyNotificator<Element> notificator_{this};
    mutable SharedProps baseProps_;
    int layoutDirection_ = LAYOUT_DIRECTION_LTR;
    int rank_ = 0;
    bool alphaEnable_ = false;
    bool visible_ = true;
    bool inSetSize_ = false;          // SetSize calls SetBounds: do not notify the callbacks
    bool boundsFromSetSize_ = false;  // SetBounds was last called by SetSize
    bool colorMatrixEnabled_ = false;
    SkBlendMode blendMode_ = SkBlendMode::kSrcIn;
    UIStateColor stateColor_;
    std::optional<Tint> tint_;
    sk_sp<SkColorFilter> tintFilter_;
    std::array<float, COLOR_MATRIX_SIZE> colorMatrix_{};
    std::map<uint64_t, AttributesChangedCallback*> attrsChangedCallbacks_;  // by their places
    std::function<void()> invalidateCallback_;
    std::function<void(const Element*, const RectT<int>&)> boundsCallback_;
    std::function<bool(const Element*, int)> layoutDirectionCallback_;
    std::function<bool(int)> onRankChange_;
};

/// The base of all kinds that the ElementRenderer draws.
class ElementWithPlugin : public Element {
    QOR_TYPE(ElementWithPlugin, Element)

public:
    ~ElementWithPlugin() override;

    /// A new renderer at each call.
    std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() override;
};

}  // namespace KIVO::QOR
