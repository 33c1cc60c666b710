#pragma once

#include <array>
#include <cmath>
#include <cstdio>
#include <iterator>
#include <list>
#include <memory>
#include <string>
#include <vector>

#include "qor/event/touch_event_dispatcher.h"
#include "qor/event/touch_event_manager.h"
#include "qor/gesture/double_tap_gesture_recognizer.h"
#include "qor/gesture/drag_gesture_recognizer.h"
#include "qor/gesture/gesture_detector.h"
#include "qor/gesture/long_press_gesture_recognizer.h"
#include "qor/gesture/scale_gesture_recognizer.h"
#include "qor/gesture/tap_gesture_recognizer.h"
#include "testing/engine_fixture.h"
#include "testing/host_owned.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {

/// Tests recognizers without a component tree. Boxes stand for components: a finger that goes down
/// touches all boxes at that point, and the newest of them counts as the innermost. The density is
/// 1, so slops are 8 pixels: a finger moves that far before a drag starts.
class GestureFixture : public EngineFixture {
protected:
    using Lines = std::vector<std::string>;

    /// Stands for a component. Its listeners write to the log of the fixture, after its name.
    struct Box : GestureOwner {
        Box(std::string name, const RectT<int>& rect) : name(std::move(name)), rect(rect) {}
        ~Box() override { detector.Dispose(); }

        UIComponent* GetComponent() const override { return nullptr; }
        const char* GetDescription() const override { return name.c_str(); }
        float GetDensity() const override { return 1; }
        bool IsInWindow() const override { return isInWindow; }
        bool IsVisible() const override { return true; }
        bool IsTooUnsettledToTap() const override { return false; }
        bool IsEnabled() const override { return enabled; }
        bool HasShortDragSlop() const override { return shortDragSlop; }
        int GetGestureResponsePriority(GestureType) const override { return priority; }
        Vector2<int> GetLocationOnScreen() const override { return {rect.x, rect.y}; }
        RectT<int> GetClipRect() const override { return rect; }
        Vector2<float> UndoRotation(const Vector2<float>& point) const override {
            return isOnItsSide ? Vector2(point.y, static_cast<float>(rect.width) - point.x) : point;
        }
        SeenTouch GetLastSeenTouch() const override { return {}; }
        bool TryInterceptTouch() override { return mayIntercept; }

        std::string name;
        RectT<int> rect;
        int priority = 0;
        bool isOnItsSide = false;  // turned by 90 degrees
        bool shortDragSlop = false;
        bool mayIntercept = true;
        bool isInWindow = true;
        bool enabled = true;
        GestureDetector detector;
    };

    ~GestureFixture() override {
        boxes_.clear();
        RunTasks();
    }

    Box& AddBox(std::string name, const RectT<int>& rect = {0, 0, 1000, 1000}) {
        return *boxes_.emplace_front(MakeHostOwned<Box>(std::move(name), rect));
    }
    /// Destroys the box during the next RunTasks, as with a component that the host releases.
    void Release(const Box& box) {
        boxes_.remove_if([&box](const auto& each) { return each.get() == &box; });
    }

    std::shared_ptr<TapGestureRecognizer> AddTap(Box& box) {
        const auto withPoint = [&](const char* what) {
            return [this, &box, what](const TapUpDownInfo& info) {
                Note(box, what + Text(info.localPoint));
            };
        };
        return Install<TapGestureRecognizer>(box,
                                             OnTapListener{.onCancel = Noting(box, "tap cancel"),
                                                           .onDown = withPoint("tap down "),
                                                           .onUp = withPoint("tap up "),
                                                           .onTap = Noting(box, "tap")});
    }

    std::shared_ptr<DoubleTapGestureRecognizer> AddDoubleTap(Box& box) {
        return Install<DoubleTapGestureRecognizer>(box,
                                                   OnDoubleTapListener{Noting(box, "double tap")});
    }

    /// Logs the local point, the start point and the offset of each event.
    std::shared_ptr<LongPressGestureRecognizer> AddLongPress(Box& box) {
        const auto withInfo = [&](const char* what) {
            return [this, &box, what](const LongPressInfo& info) {
                Note(box, what + Text(info.localPoint) + " from " +
                              Text(Vector2(info.startX, info.startY)) + " by " + Text(info.offset));
            };
        };
        return Install<LongPressGestureRecognizer>(
            box, OnLongPressListener{.onLongPress = Noting(box, "press"),
                                     .onStart = withInfo("press start "),
                                     .onMotion = withInfo("press motion "),
                                     .onEnd = withInfo("press end "),
                                     .onUp = Noting(box, "press up"),
                                     .onPreAccept = nullptr});
    }

    /// Adds a drag recognizer and returns its listener.
    template <typename Recognizer>
    std::shared_ptr<OnDragListener> AddDrag(Box& box) {
        const auto listener = std::make_shared<OnDragListener>();
        listener->onDown = [this, &box](const DragInfo& info) {
            Note(box, "drag down " + Text(info.downPoint));
        };
        listener->onStart = [this, &box](const DragInfo& info) {
            Note(box, "drag start " + Text(info.startPoint));
        };
        listener->onUpdate = [this, &box](const DragInfo& info) {
            Note(box, "drag to " + Text(info.updatePoint) + " by " +
                          Text(Vector2(info.deltaX, info.deltaY)));
        };
        listener->onEnd = [this, &box](const DragInfo& info) {
            Note(box, "drag end " + Text(info.updatePoint) + " at " + Text(info.velocity));
        };
        listener->onCancel = [this, &box](const DragInfo&) { Note(box, "drag cancel"); };
        box.detector.AddGestureRecognizer(std::make_shared<Recognizer>(&box, listener));
        return listener;
    }

    std::shared_ptr<ScaleGestureRecognizer> AddScale(Box& box) {
        const auto start = [this, &box](const ScaleInfo& info) {
            Note(box, "pinch start " + Text(info.firstPoint) + " " + Text(info.secondPoint));
        };
        const auto update = [this, &box](const ScaleInfo& info) {
            Note(box, "pinch " + Text(info.scale) + " axes " +
                          Text(Vector2(info.scaleX, info.scaleY)) + " turn " + Text(info.rotation));
        };
        const auto end = [this, &box](const ScaleInfo& info) {
            Note(box, "pinch end " + Text(info.firstVelocity) + " " + Text(info.secondVelocity));
        };
        return Install<ScaleGestureRecognizer>(box, OnScaleListener{start, update, end});
    }

    /// Returns what the listeners have logged since the last call.
    Lines TakeEvents() { return std::exchange(log_, {}); }
    /// Moves the clock forward, and returns what the listeners have logged meanwhile.
    Lines TakeEventsAfter(std::chrono::nanoseconds time) {
        log_.clear();
        Advance(time);
        return TakeEvents();
    }

    void Note(const Box& box, const std::string& what) { log_.push_back(box.name + " " + what); }

    TouchEventManager manager;  // gives the events to the recognizers
    // Moves the fingers.
    TouchPlayer touch{[this](const TouchEvent& event) { return Send(event); }};

private:
    /// Rounds to two digits. Adding 0.0 turns -0 into 0.
    static std::string Text(double value) {
        std::array<char, 32> text;
        std::snprintf(text.data(), text.size(), "%g", std::round(value * 100) / 100 + 0.0);
        return text.data();
    }
    template <typename T>
    static std::string Text(const Vector2<T>& point) {
        return Text(point.x) + "," + Text(point.y);
    }

    /// Returns a listener that logs `what`.
    std::function<void()> Noting(const Box& box, const char* what) {
        return [this, &box, what] { Note(box, what); };
    }

    template <typename Recognizer, typename Listener>
    static std::shared_ptr<Recognizer> Install(Box& box, Listener listener) {
        const auto recognizer =
            std::make_shared<Recognizer>(&box, std::make_shared<Listener>(std::move(listener)));
        box.detector.AddGestureRecognizer(recognizer);
        return recognizer;
    }

    /// Does what the dispatch does in a window: a finger that goes down chooses the recognizers of
    /// the boxes under it, and later events go to these.
    bool Send(const TouchEvent& event) {
        if (!IsDown(event.action)) {
            // An empty dispatcher will do: a cancel names all fingers, and a down is handled below.
            manager.CompeteForGesture(event, TouchEventDispatcher());
            return true;
        }
        // For a down, the split leaves only the finger that has come down.
        const TouchPointerEvent down = TouchEventManager::SplitTouchEvent(event).at(0);
        GestureDetector::Recognizers touched;
        for (const auto& box : boxes_) {
            if (box->rect.ToRect().Intersect(down.position.x, down.position.y)) {
                std::ranges::copy(box->detector.GetRecognizers(), std::back_inserter(touched));
            }
        }
        manager.HandleTouchDown(down, std::move(touched));
        return true;
    }

    Lines log_;
    std::list<HostOwned<Box>> boxes_;
};

}  // namespace KIVO::QOR
