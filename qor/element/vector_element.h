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

/// Draws a tree of nodes: groups and paths. Their coordinates are those of the viewport, which is
/// scaled to the size of the drawing.
///
/// DrawVector renders the tree into a picture, and draws that. It uses the same picture again until
/// no layer shows it any more, the size of the drawing changes, or SetElementSize or SetAntiAlias
/// changes something. Changed nodes or new shared properties alone leave the old picture. To show
/// them, set the redraw flag: then the tree is rendered for each drawing.
class VectorElement : public ElementWithPlugin {
    QOR_TYPE(VectorElement, ElementWithPlugin)

public:
    /// A node belongs to its group. The root group belongs to the shared properties.
    class Node {
    public:
        using HandleType = Node;  // the host's handles point to this base class

        enum Type : int { CLIP_PATH = 0, FULL_PATH = 1, GROUP = 2 };

        virtual ~Node() = default;
        virtual Type GetType() const = 0;
        virtual void SetAntiAlias(bool /*enabled*/) {}
        virtual void Draw(CanvasHolder& canvas) const = 0;
        /// Returns a deep copy. Only gradients are shared.
        virtual std::unique_ptr<Node> Clone() const = 0;
    };

    class Path : public Node {
    public:
        /// A parsed path string.
        struct Data {
            std::vector<char> commands;
            std::vector<float> arguments;        // arguments of all commands, one after the other
            std::vector<size_t> argumentCounts;  // one for each command

            bool operator==(const Data&) const = default;
        };

        /// Takes effect with the next UpdatePath.
        void SetData(Data data) { data_ = std::move(data); }
        const Data& GetData() const { return data_; }
        /// Builds the path from the data. GetPath returns that path.
        virtual void UpdatePath();
        const QORPath& GetPath() const { return *path_; }
        const SelfReference<Path>& GetSelfReference() const { return self_; }

    protected:
        Path();
        /// Copies only the data. UpdatePath has to build the path from them.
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

    /// A path that is filled, if it has a fill, and then stroked, if it has a stroke. Each of them
    /// has a gradient or a colour.
    ///
    /// A fill fades by `fillAlpha`, and a stroke by `strokeAlpha`. But a stroke with a gradient
    /// fades by the alphas of the fill: see GetStrokeColor.
    class FullPath : public Path {
    public:
        struct PropertyFields {
            uint32_t strokeColor = 0;  // ARGB; 0 for none
            uint32_t fillColor = 0;    // ARGB; 0 for none
            float strokeWidth = 0;     // 0 is a hairline
            float strokeAlpha = 1;
            float fillAlpha = 1;      // also fades a stroke gradient
            float trimPathStart = 0;  // the visible part of the first contour, as fractions
            float trimPathEnd = 1;
            float trimPathOffset = 0;  // moves both along the contour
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
        /// Sets a gradient, which is used instead of the colour; null removes it. The shader is
        /// shared, and not changed.
        void SetFillGradientShader(std::shared_ptr<QORShader> shader);
        void SetStrokeGradientShader(std::shared_ptr<QORShader> shader);

    private:
        /// Reduces `path_` to its visible part.
        void Trim();

        bool HasFill() const { return fillGradient_ != nullptr || fields_.fillColor != 0; }
        bool HasStroke() const { return strokeGradient_ != nullptr || fields_.strokeColor != 0; }
        /// Returns the colour of the fill. For a gradient, only the alpha counts: it fades the
        /// gradient.
        uint32_t GetFillColor() const;
        /// Returns the colour of the stroke. For a gradient, only the alpha counts here too.
        uint32_t GetStrokeColor() const;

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
        /// Copies the children, but not the transform of the group, which only Clone copies.
        Group(const Group& other);

        Type GetType() const override { return GROUP; }
        /// Sets the flag of the present children. Later ones keep their own.
        void SetAntiAlias(bool enabled) override;
        void Draw(CanvasHolder& canvas) const override;
        std::unique_ptr<Node> Clone() const override;

        void SetProperty(const PropertyFields& fields);
        const PropertyFields& GetProperty() const { return fields_; }
        void GetMatrix(SkMatrix& matrix) const;

        /// Despite its name, appends a new path and returns it.
        FullPath* GetFullPath() { return Append<FullPath>(); }
        /// Despite its name, appends a new clip and returns it.
        ClipPath* GetClipPath() { return Append<ClipPath>(); }
        /// Despite its name, appends a new group and returns it.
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
        /// Copies the tree and all values. Call this only for new properties.
        void CopyFrom(const VectorSharedProps& other);

    private:
        friend class VectorElement;

        /// If a side is 0, the scale stays as it is.
        void SetSize(const SizeT<int>& viewport, const SizeT<int>& optimalSize);
        /// Returns the scale from the viewport to a picture of the given size.
        Vector2<float> GetScaleTo(const SizeT<int>& picture) const;

        bool antiAlias_ = true;
        SizeT<int> optimalSize_;
        SizeT<int> viewport_;
        float scaleX_ = 1;  // scale from the viewport to the optimal size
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
    /// Uses `props` from now on, or a copy of them if `copy` is set. Null stands for new defaults.
    /// Returns the properties in use. The caller has to delete what this call creates.
    ///
    /// The element keeps its own properties, and uses them again when those in use are destroyed.
    /// If `props` are these own properties, this does nothing, even while others are in use. Hosts
    /// may rely on that.
    VectorSharedProps* SetSharedProps(VectorSharedProps* props, bool copy);

    // The tree. -----------------------------------------------------------------------------------

    // Despite their names, the functions of this section append a new node to `parent`, or to the
    // root for null, and return it.

    FullPath* GetFullPath(Group* parent) { return OrRoot(parent).GetFullPath(); }
    ClipPath* GetClipPath(Group* parent) { return OrRoot(parent).GetClipPath(); }
    Group* GetGroup(Group* parent) { return OrRoot(parent).GetGroup(); }

    // Geometry. -----------------------------------------------------------------------------------

    /// Sets the size of the viewport, and the optimal size of the element in pixels.
    void SetElementSize(int viewportWidth, int viewportHeight, int width, int height);
    int GetViewportWidth() const { return props_->viewport_.width; }
    int GetViewportHeight() const { return props_->viewport_.height; }
    int GetOptimalWidth() const override { return props_->optimalSize_.width; }
    int GetOptimalHeight() const override { return props_->optimalSize_.height; }
    void SetBounds(const RectT<int>& bounds) override;
    RectT<int> GetBounds() const override { return props_->bounds_; }
    /// Writes a rectangle at the origin of the bounds. It has the size of the viewport, not that of
    /// the bounds. Hosts may rely on that.
    void GetOutLine(UIOutLine& outline) const override;

    // Drawing. ------------------------------------------------------------------------------------

    void SetAlpha(int alpha) override;
    int GetAlpha() const override { return props_->alpha_; }
    bool GetAlphaEnable() const override { return props_->alphaEnable_; }
    /// Sets the flag of the present paths. Later ones keep their own.
    void SetAntiAlias(bool enabled);
    bool GetAntiAlias() const { return props_->antiAlias_; }
    /// While the flag is set, the tree is rendered for each drawing. Set it to animate nodes.
    void SetRedrawFlag(bool redraw) { redraw_ = redraw; }
    /// Draws the picture into `place`. The paint applies to the picture as a whole.
    void DrawVector(CanvasHolder& canvas, const Brush& paint, const RectT<int>& place) const;

private:
    Group& OrRoot(Group* parent) const { return parent != nullptr ? *parent : *props_->root_; }
    std::shared_ptr<const SkBitmap> Render(const SizeT<int>& size) const;

    SharedPropsSlot<VectorSharedProps> props_{SharedPropsSlot<VectorSharedProps>::Own::KEEP};
    const VectorSharedProps* const ownProps_ = props_.Get();  // those that the element keeps
    bool redraw_ = false;
    mutable std::weak_ptr<const SkBitmap> rendered_;  // the picture; recordings keep it alive
};

}  // namespace KIVO::QOR
