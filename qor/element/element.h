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

/// Describes something to paint inside a rectangle: a picture, a shape, or other elements, which
/// are then its parts. An ElementRenderer paints it.
///
/// The host owns the elements. The layers that show them, and the elements that have them as parts,
/// only point at them. Elements and layers may be destroyed in any order.
///
/// A setter stores its value and calls Invalidate, which calls the AttributesChangedCallbacks of
/// the element. The callback of a layer has the layer drawn again. The callback of an element that
/// contains this one invalidates the outer element in turn.
///
/// Elements belong to the UI thread. The renderer reads them while that thread waits.
class Element : public IElement {
    QOR_ROOT_TYPE(Element)

public:
    using HandleType = Element;  // the host's handles point to this base class

    /// The results of GetType. An ElementWrapper returns the type of the element inside it, so call
    /// Unwrap before you cast.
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

    /// Gets the invalidations of the elements that it was added to, except those of SetSize. It is
    /// also called when such an element is destroyed; links to that element are null by then.
    /// Callback and elements may be destroyed in any order.
    class AttributesChangedCallback {
    public:
        AttributesChangedCallback() = default;
        virtual ~AttributesChangedCallback();
        AttributesChangedCallback(const AttributesChangedCallback&) = delete;
        AttributesChangedCallback& operator=(const AttributesChangedCallback&) = delete;

        virtual void OnAttributeChanged() = 0;
        /// Returns whether the owner of this callback shows the element, and can itself be seen.
        virtual bool CanBeSeen() const { return false; }
        /// Returns whether an invalidation that this callback gets also invalidates `element`.
        virtual bool CanInvalidate(const Element& /*element*/) const { return false; }

    private:
        friend class Element;

        std::map<Element*, uint64_t> keys_;  // in the attrsChangedCallbacks_ of each element
    };

    /// The properties that several elements may share. Many kinds of elements have a subclass.
    class SharedProps {
    public:
        using HandleType = SharedProps;  // the host's handles point to this base class

        virtual ~SharedProps() = default;
        /// Sets whether the element is mirrored in a right-to-left layout.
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
    /// Returns the child that a container shows, or null. Any other element returns itself.
    const Element* GetCurrent() const override { return this; }
    /// Returns the element whose type GetType returns: this one or, for a plain ElementWrapper, the
    /// one inside it.
    virtual const Element* Unwrap() const { return this; }
    std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() override { return nullptr; }
    /// Returns the properties in use; never null.
    virtual SharedProps* GetElementProps() const { return &baseProps_; }

    // Changes. ------------------------------------------------------------------------------------

    /// Calls the callbacks in the order in which they were added, and then the host's listener.
    void Invalidate();
    /// Does nothing if the callback was added before. An element may have thousands of callbacks.
    void AddAttributesChangedCallBack(AttributesChangedCallback* callback);
    void RemoveAttributesChangedCallBack(AttributesChangedCallback* callback);
    /// Returns whether one of the callbacks shows the element. Also returns true if the host has a
    /// listener for invalidations, because the host may then show the element itself.
    bool CanBeSeen() const;
    /// Returns whether this is `element` or a part of it, at any depth.
    bool IsWithin(const Element& element) const;

    // State and tint. -----------------------------------------------------------------------------

    void UpdateState(UIComponentState state) override { SetTintList(state); }
    /// Returns whether the element shows different parts in different states.
    virtual bool IsStateful() const { return false; }
    /// Returns whether the element looks different while its component has the focus.
    virtual bool HasFocusStateSpecified() const;
    /// Copies the tint colours. They take effect with the next UpdateState.
    virtual void SetStateColor(const UIStateColor& color) { stateColor_ = color; }
    /// Sets how the tint is blended, by default source-in. Takes effect with the next UpdateState.
    virtual void SetBlendMode(SkBlendMode mode);
    /// Despite its name, tints with the colour of this state, or not at all if there is none.
    virtual void SetTintList(UIComponentState state);
    /// Despite its name, returns the filter of the last tint. It applies only while IsTintEnabled.
    virtual sk_sp<SkColorFilter> GetTintList() const { return tintFilter_; }
    virtual bool IsTintEnabled() const { return tint_.has_value(); }
    /// Copies a colour matrix of 4 rows of 5; null removes it.
    virtual void SetColorFilter(const float* matrix);
    /// Returns null if there is none.
    virtual const float* GetColorFilter() const;

    // Appearance. ---------------------------------------------------------------------------------

    virtual void SetAlpha(int alpha);
    virtual int GetAlpha() const { return alpha_; }
    /// Returns whether the alpha was ever changed. Until then, the renderer does not apply it.
    virtual bool GetAlphaEnable() const { return alphaEnable_; }
    /// Despite its name, does not hide the element, but pauses and resumes its animations. With
    /// `restart`, they begin again. Returns whether the flag has changed.
    virtual bool SetVisible(bool visible, bool restart);
    bool IsVisible() const { return visible_; }
    /// Ends running fades at once.
    virtual void SkipAnimation() {}
    /// Sets a number from 0 to MAX_RANK, for example how much a CropElement shows. Returns false,
    /// and changes nothing, for the present rank and for a number outside that range. Otherwise
    /// returns what OnRankChange returns.
    bool SetRank(int rank);
    int GetRank() const { return rank_; }

    // Geometry. -----------------------------------------------------------------------------------

    virtual void SetBounds(const RectT<int>& bounds);
    /// Sets the bounds to (0, 0) and this size without calling the callbacks, which may belong to
    /// components of other sizes. A component that the element fills calls this before it asks for
    /// padding and outline.
    virtual void SetSize(SizeT<int> size);
    /// Returns whether the bounds were last set with SetBounds. Those of SetSize are only the size
    /// of a component, and another component may show the element too.
    bool HasOwnBounds() const { return !boundsFromSetSize_ && bounds_ != DEFAULT_BOUNDS_RECT; }
    RectT<int> GetBounds() const override { return bounds_; }
    // These return -1 for an element without a size of its own.
    int GetOptimalWidth() const override { return -1; }
    int GetOptimalHeight() const override { return -1; }
    /// Writes the padding of the four sides as the edges of a rectangle: {left, top, right - left,
    /// bottom - top}. Returns whether a side is not 0.
    virtual bool GetPadding(RectT<int>& padding) const;
    virtual void GetOutLine(UIOutLine& outline) const;
    /// Returns whether this has invalidated the element. An unknown direction is only logged.
    bool SetLayoutDirection(int direction) final;
    int GetLayoutDirection() const { return layoutDirection_; }
    bool IsLayoutRtl() const { return layoutDirection_ == LAYOUT_DIRECTION_RTL; }
    virtual void SetAutoMirror(bool value);
    virtual bool GetAutoMirror() const { return GetElementProps()->GetAutoMirror(); }
    /// Returns whether the element is drawn mirrored: it is laid out right to left, and
    /// auto-mirrored.
    bool IsMirrored() const { return IsLayoutRtl() && GetAutoMirror(); }

    // The host's listeners. -----------------------------------------------------------------------

    // An empty function removes a listener.

    void SetInvalidateCallback(std::function<void()> callback);
    void SetBoundsCallback(std::function<void(const Element*, const RectT<int>&)> callback) {
        boundsCallback_ = std::move(callback);
    }
    /// If the listener returns true, the element is invalidated.
    void SetLayoutDirectionCallback(std::function<bool(const Element*, int)> callback) {
        layoutDirectionCallback_ = std::move(callback);
    }
    void SetRankCallback(std::function<bool(int)> callback) { onRankChange_ = std::move(callback); }

protected:
    /// Returns whether the element is to be invalidated.
    virtual bool OnLayoutDirectionChanged(int /*direction*/) { return true; }
    virtual void OnBoundsChange(const RectT<int>& /*bounds*/) {}
    /// Called when the rank has changed. Returns what the host's listener returns, or false without
    /// one.
    virtual bool OnRankChange(int rank);

    /// Sets a property. Invalidates the element if that changes the value.
    template <typename T>
    void Change(T& property, const std::type_identity_t<T>& value) {
        if (!(property == value)) {
            property = value;
            Invalidate();
        }
    }
    /// Writes the sides in the form of GetPadding, and returns whether one of them is not 0.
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
    /// The keys ascend in the order in which the callbacks were added.
    std::map<uint64_t, AttributesChangedCallback*> attrsChangedCallbacks_;
    std::function<void()> invalidateCallback_;
    std::function<void(const Element*, const RectT<int>&)> boundsCallback_;
    std::function<bool(const Element*, int)> layoutDirectionCallback_;
    std::function<bool(int)> onRankChange_;
};

/// The base class of all elements that an ElementRenderer draws.
class ElementWithPlugin : public Element {
    QOR_TYPE(ElementWithPlugin, Element)

public:
    ~ElementWithPlugin() override;

    /// Returns a new ElementRenderer at each call.
    std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() override;
};

}  // namespace KIVO::QOR
