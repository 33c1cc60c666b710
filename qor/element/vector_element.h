#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "include/core/SkBitmap.h"
#include "include/core/SkPaint.h"
#include "qor/element/element.h"
#include "qor/element/shared_props_slot.h"
#include "qorcoreui_adapter/paint/qor_path.h"

namespace KIVO::QOR {

class Brush;
class QORShader;

/// A tree of groups and paths, described in a viewport and drawn at any size.
///
/// The tree is rendered once, into a texture that lasts for as long as some layer shows it. It is
/// rendered again for a new size, after SetElementSize or SetAntiAlias changed something, and
/// always while the redraw flag is set: changed nodes or other shared properties alone leave the
/// old picture.
class VectorElement : public ElementWithPlugin {
    QOR_TYPE(VectorElement, ElementWithPlugin)

public:
    /// A node belongs to its group, and the whole tree to the shared properties.
    class Node {
    public:
        using HandleType = Node;

        enum Type : int { CLIP_PATH = 0, FULL_PATH = 1, GROUP = 2 };

        virtual ~Node() = default;
        virtual Type GetType() const = 0;
        virtual void SetAntiAlias(bool /*enabled*/) {}
        virtual void Draw(CanvasHolder& canvas) const = 0;
        /// A deep copy; gradients are shared.
        virtual std::unique_ptr<Node> Clone() const = 0;
    };

    class Path : public Node {
    public:
        /// A parsed path string.
        struct Data {
            std::vector<char> commands;
            std::vector<float> arguments;        // of all commands, one after the other
            std::vector<size_t> argumentCounts;  // one for each command

            bool operator==(const Data&) const = default;
        };

        /// Takes effect with UpdatePath.
        void SetData(Data data) { data_ = std::move(data); }
        const Data& GetData() const { return data_; }
        /// Builds the outline from the data.
        virtual void UpdatePath();
        const QORPath& GetPath() const { return *path_; }
        const SelfReference<Path>& GetSelfReference() const { return self_; }

    protected:
        Path();
        Path(const Path& other);

        std::unique_ptr<QORPath> path_;

    private:
        Data data_;
        SelfReference<Path> self_{this};
    };

    /// Clips the nodes after it in its group.
    class ClipPath : public Path {
    public:
        Type GetType() const override { return CLIP_PATH; }
        void Draw(CanvasHolder& canvas) const override;
        std::unique_ptr<Node> Clone() const override;
    };

    /// A path that is filled and then stroked.
    class FullPath : public Path {
    public:
        struct PropertyFields {
            uint32_t strokeColor = 0;  // ARGB; 0 for none
            uint32_t fillColor = 0;
            float strokeWidth = 0;  // 0 is a hairline
            float strokeAlpha = 1;
            float fillAlpha = 1;      // also that of a stroke gradient
            float trimPathStart = 0;  // the part of the first contour that shows, as fractions
            float trimPathEnd = 1;
            float trimPathOffset = 0;
            float strokeMiterLimit = 4;
            SkPaint::Cap strokeLineCap = SkPaint::kButt_Cap;
            SkPaint::Join strokeLineJoin = SkPaint::kMiter_Join;
            QORPath::FillType fillType = QORPath::FillType::WINDING;
        };

        Type GetType() const override { return FULL_PATH; }
        void SetAntiAlias(bool enabled) override { antiAlias_ = enabled; }
        void Draw(CanvasHolder& canvas) const override;
        std::unique_ptr<Node> Clone() const override;
        void UpdatePath() override;

        void SetProperty(const PropertyFields& fields);
        const PropertyFields& GetProperty() const { return fields_; }
        /// A gradient takes the place of the colour; null removes it. It is shared, and not
        /// changed.
        void SetFillGradientShader(std::shared_ptr<QORShader> shader);
        void SetStrokeGradientShader(std::shared_ptr<QORShader> shader);

    private:
        void Trim();
        /// Sets the gradient, if there is one, or else the colour. A gradient always fades by the
        /// fill alpha, even for the stroke. Returns false if there is no gradient and the colour is
        /// 0.
        bool ApplyColor(Brush& paint, const QORShader* gradient, uint32_t color, float alpha) const;

        bool antiAlias_ = true;
        std::shared_ptr<QORShader> fillGradient_;
        std::shared_ptr<QORShader> strokeGradient_;
        PropertyFields fields_;
    };

    /// Draws its children in their order: scaled and turned about the pivot, then moved.
    class Group : public Node {
    public:
        struct PropertyFields {
            float rotation = 0;  // degrees
            float scaleX = 1;
            float scaleY = 1;
            float pivotX = 0;
            float pivotY = 0;
            float translateX = 0;
            float translateY = 0;
        };

        Group() = default;
        /// Copies the children, but not the group's own transform.
        Group(const Group& other);

        Type GetType() const override { return GROUP; }
        /// For the children that there are now.
        void SetAntiAlias(bool enabled) override;
        void Draw(CanvasHolder& canvas) const override;
        std::unique_ptr<Node> Clone() const override;

        void SetProperty(const PropertyFields& fields);
        const PropertyFields& GetProperty() const { return fields_; }
        void GetMatrix(SkMatrix& matrix) const;

        /// Despite their names, these three append a new child, and return it.
        FullPath* GetFullPath() { return Append<FullPath>(); }
        ClipPath* GetClipPath() { return Append<ClipPath>(); }
        Group* GetGroup() { return Append<Group>(); }

    private:
        template <typename Child>
        Child* Append() {
            return static_cast<Child*>(children_.emplace_back(std::make_unique<Child>()).get());
        }

        std::vector<std::unique_ptr<Node>> children_;
        PropertyFields fields_;
    };

    class VectorSharedProps : public SharedProps {
    public:
        /// For new properties.
        void CopyFrom(const VectorSharedProps& other);

    private:
        friend class VectorElement;

        /// With a side of 0 the scale stays as it is.
        void SetSize(const SizeT<int>& viewport, const SizeT<int>& size);

        bool antiAlias_ = true;
        SizeT<int> size_;
        SizeT<int> viewport_;
        float scaleX_ = 1;  // from the viewport to the size
        float scaleY_ = 1;
        RectT<int> bounds_ = DEFAULT_BOUNDS_RECT;
        int alpha_ = MAX_ALPHA;
        bool alphaEnable_ = false;
        std::unique_ptr<Group> root_ = std::make_unique<Group>();
    };

    VectorElement();
    ~VectorElement() override;

    int GetType() const override { return TYPE_VECTOR; }
    SharedProps* GetElementProps() const override { return props_.Get(); }
    /// Uses `props`, a copy of them, or for null fresh ones, and returns those now in use. What is
    /// made here belongs to the caller; when it ends, the element's own properties, which it always
    /// keeps, are back in use. Handing those over changes nothing.
    VectorSharedProps* SetSharedProps(VectorSharedProps* props, bool copy);

    // The tree. -----------------------------------------------------------------------------------

    // Despite their names, these three append a new node to `parent`, or to the root for null, and
    // return it.

    FullPath* GetFullPath(Group* parent) { return OrRoot(parent).GetFullPath(); }
    ClipPath* GetClipPath(Group* parent) { return OrRoot(parent).GetClipPath(); }
    Group* GetGroup(Group* parent) { return OrRoot(parent).GetGroup(); }

    // Geometry. -----------------------------------------------------------------------------------

    /// The size in which the tree is described, and the optimal size in pixels.
    void SetElementSize(int viewportWidth, int viewportHeight, int width, int height);
    int GetViewportWidth() const { return props_->viewport_.width; }
    int GetViewportHeight() const { return props_->viewport_.height; }
    int GetOptimalWidth() const override { return props_->size_.width; }
    int GetOptimalHeight() const override { return props_->size_.height; }
    void SetBounds(const RectT<int>& bounds) override;
    RectT<int> GetBounds() const override { return props_->bounds_; }
    /// The viewport's size at the origin of the bounds.
    void GetOutLine(UIOutLine& outline) const override;

    // Drawing. ------------------------------------------------------------------------------------

    void SetAlpha(int alpha) override;
    int GetAlpha() const override { return props_->alpha_; }
    bool GetAlphaEnable() const override { return props_->alphaEnable_; }
    /// For the paths that there are now.
    void SetAntiAlias(bool enabled);
    bool GetAntiAlias() const { return props_->antiAlias_; }
    /// While it is set, each draw renders the tree again. Needed by whoever animates the nodes.
    void SetRedrawFlag(bool redraw) { redraw_ = redraw; }
    /// The paint applies to the picture as a whole.
    void DrawVector(CanvasHolder& canvas, const Brush& paint, const RectT<int>& place) const;

private:
    Group& OrRoot(Group* parent) const { return parent != nullptr ? *parent : *props_->root_; }
    std::shared_ptr<const SkBitmap> Render(const SizeT<int>& size) const;

    SharedPropsSlot<VectorSharedProps> props_{SharedPropsSlot<VectorSharedProps>::Own::KEEP};
    const VectorSharedProps* const ownProps_ = props_.Get();
    bool redraw_ = false;
    mutable std::weak_ptr<const SkBitmap> rendered_;  // the recordings that show it own it
};

}  // namespace KIVO::QOR
