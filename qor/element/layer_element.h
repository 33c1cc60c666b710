#pragma once

#include <utility>
#include <vector>

#include "qor/element/element.h"
#include "qor/element/part_callback.h"
#include "qor/element/shared_props_slot.h"

namespace KIVO::QOR {

/// A stack of elements, the first at the bottom, each with its own size, gravity and inlays. It
/// does not own them: the layer of one that has ended stays, and shows nothing.
///
/// An index beyond the layers is logged; the function then returns false, null or -1.
class LayerElement : public ElementWithPlugin {
    QOR_TYPE(LayerElement, ElementWithPlugin)

public:
    /// For a size, an inlay or a padding that is not given.
    static constexpr int UNSET = -1;
    static constexpr uint64_t NO_ALIGNMENT = 0xFFFFFFFF;

    enum PaddingMode : int {
        DEPENDENT = 0,    // each layer stands within the paddings of those below it
        INDEPENDENT = 1,  // the largest padding of each side counts
    };

    /// Inlays or paddings. Start and end, where set, go before left and right.
    struct Sides {
        int left = 0;
        int top = 0;
        int right = 0;
        int bottom = 0;
        int start = UNSET;
        int end = UNSET;
    };

    /// One layer.
    struct Child {
        /// The element's.
        Sides GetPadding() const;

        SharedDataPointer<Element> element;
        Sides inlay{};
        int width = UNSET;
        int height = UNSET;
        uint64_t gravity = 0;
    };

    /// A layer in its place within the drawing size. The element is null when it has ended.
    struct RendererDataItem {
        RectT<int> rect;
        const Element* element;
    };

    class LayerSharedProps : public SharedProps {
    public:
        /// Takes the other's paddings, padding mode and mirror flag, and is left without layers.
        void CloneFrom(const LayerSharedProps& other);
        /// Takes all of one layer but its element. Logs when either has no such layer.
        void CloneItemFrom(const LayerSharedProps& other, size_t index);
        void CopyFrom(const LayerSharedProps& other) { CloneFrom(other); }

    private:
        friend class LayerElement;

        /// Stops listening to an element that no layer shows any more.
        void Release(Element* element);

        std::vector<Child> children_;
        int paddingMode_ = INDEPENDENT;
        Sides padding_;
        PartCallback childCallback_;
    };

    LayerElement();
    ~LayerElement() override;

    /// Shares the properties, which stay with the caller. Null changes nothing; layers that contain
    /// this stack are logged and refused.
    void SetSharedProps(LayerSharedProps* props);
    SharedProps* GetElementProps() const override { return props_.Get(); }

    // Layers. Null, and an element that contains the stack, are logged and refused. ---------------

    /// Returns the index, or -1.
    int AddElement(Element* element);
    /// Skips null without a word.
    void AddElements(const std::vector<Element*>& elements);
    /// The layer starts over with the defaults. Returns the index, or -1.
    int ReplaceElement(size_t index, Element* element);
    Element* GetElement(size_t index) const;
    Element* GetTop() const;
    size_t GetCount() const { return props_->children_.size(); }

    /// UNSET takes all the room there is; less is refused. As soon as one layer has a size, no
    /// element is asked for its own.
    bool SetElementSize(size_t index, int width, int height);
    bool SetElementWidth(size_t index, int width);
    bool SetElementHeight(size_t index, int height);
    int GetElementWidth(size_t index) const;
    int GetElementHeight(size_t index) const;
    bool SetElementAlignment(size_t index, uint64_t gravity);
    /// NO_ALIGNMENT for a bad index.
    uint64_t GetElementAlignment(size_t index) const;
    /// Each unsets the two sides that the other takes.
    bool SetElementInlay(size_t index, int left, int top, int right, int bottom);
    bool SetElementInlayRtl(size_t index, int start, int top, int end, int bottom);
    int GetElementInlayLeft(size_t index) const { return GetInlay(index, &Sides::left); }
    int GetElementInlayTop(size_t index) const { return GetInlay(index, &Sides::top); }
    int GetElementInlayRight(size_t index) const { return GetInlay(index, &Sides::right); }
    int GetElementInlayBottom(size_t index) const { return GetInlay(index, &Sides::bottom); }
    int GetElementInlayStart(size_t index) const { return GetInlay(index, &Sides::start); }
    int GetElementInlayEnd(size_t index) const { return GetInlay(index, &Sides::end); }

    // Padding. ------------------------------------------------------------------------------------

    /// Anything but a PaddingMode is logged and refused.
    void SetPaddingMode(int mode);
    int GetPaddingMode() const { return props_->paddingMode_; }
    /// The stack's own padding, 0 at first. A negative side lets that of the layers through.
    void SetPadding(int left, int top, int right, int bottom);
    void SetPaddingRtl(int start, int top, int end, int bottom);
    int GetPaddingLeft() const { return props_->padding_.left; }
    int GetPaddingTop() const { return props_->padding_.top; }
    int GetPaddingRight() const { return props_->padding_.right; }
    int GetPaddingBottom() const { return props_->padding_.bottom; }
    int GetPaddingStart() const { return props_->padding_.start; }
    int GetPaddingEnd() const { return props_->padding_.end; }
    bool GetPadding(RectT<int>& padding) const override;

    /// Where each layer is drawn when the stack has this size. With `scaled` they are laid out in
    /// the size that they ask for, which is then fitted into this one.
    std::vector<RendererDataItem> GetItems(SizeT<int> drawSize, bool scaled) const;

    // As an element. ------------------------------------------------------------------------------

    int GetType() const override { return TYPE_LAYER; }
    void UpdateState(UIComponentState state) override;
    // Alpha and visibility go to the layers alone.
    void SetAlpha(int alpha) override;
    bool SetVisible(bool visible, bool restart) override;
    /// The union of those of the layers.
    RectT<int> GetBounds() const override;
    /// The flag for the layers, also for those added later, which GetAutoMirrorInternal returns.
    void SetAutoMirror(bool value) override;
    bool GetAutoMirrorInternal() const { return props_->GetAutoMirror(); }
    /// Despite its name, returns whether a start or end padding is set.
    bool GetAutoMirror() const override;

protected:
    bool OnLayoutDirectionChanged(int direction) override;

private:
    /// Null, with a log line, for a bad index.
    Child* FindChild(size_t index) const;
    int GetInlay(size_t index, int Sides::*side) const;
    bool SetInlay(size_t index, const Sides& inlay);
    /// False when the element is refused.
    bool AppendChild(Element& element);
    /// A call may change the layers.
    template <typename Function>
    void ForEachElement(Function function) const;
    /// Call it when the element has got other properties. Changes of their layers then invalidate
    /// the element.
    void AttachToProps();

    SharedPropsSlot<LayerSharedProps> props_;
};

}  // namespace KIVO::QOR
