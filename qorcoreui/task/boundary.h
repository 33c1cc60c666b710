#pragma once

#include <memory>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class CanvasHolder;
class QORPath;

/// A shape to clip drawings with.
class Boundary {
public:
    /// Saves the canvas and clips it to the shape. The caller restores the canvas. If there is no
    /// shape, does nothing and returns false.
    virtual bool ClipBoundary(CanvasHolder& holder) = 0;
    virtual ~Boundary() = default;
};

class RectBoundary : public Boundary {
public:
    explicit RectBoundary(const Rect& rect) : rect_(rect) {}
    bool ClipBoundary(CanvasHolder& holder) override;

private:
    Rect rect_;
};

class CircleBoundary : public Boundary {
public:
    CircleBoundary(float cx, float cy, float radius) : cx_(cx), cy_(cy), radius_(radius) {}
    bool ClipBoundary(CanvasHolder& holder) override;

private:
    float cx_;
    float cy_;
    float radius_;
};

class RoundRectBoundary : public Boundary {
public:
    RoundRectBoundary(const Rect& rect, float rx, float ry) : rect_(rect), rx_(rx), ry_(ry) {}
    bool ClipBoundary(CanvasHolder& holder) override;

private:
    Rect rect_;
    float rx_;
    float ry_;
};

class PathBoundary : public Boundary {
public:
    explicit PathBoundary(std::shared_ptr<QORPath> path) : path_(std::move(path)) {}
    bool ClipBoundary(CanvasHolder& holder) override;

private:
    std::shared_ptr<QORPath> path_;
};

}  // namespace KIVO::QOR
