#pragma once

#include <memory>
#include <vector>

namespace KIVO::QOR {

class GestureRecognizer;

/// The recognizers of one component, in the order in which they were added.
class GestureDetector {
public:
    using Recognizers = std::vector<std::shared_ptr<GestureRecognizer>>;

    GestureDetector() = default;
    virtual ~GestureDetector() = default;
    GestureDetector(const GestureDetector&) = delete;
    GestureDetector& operator=(const GestureDetector&) = delete;

    /// A recognizer that is there already moves to the end, with a line in the log.
    void AddGestureRecognizer(std::shared_ptr<GestureRecognizer> recognizer);
    /// Cancels the recognizer's gesture, and then empties its listener.
    void RemoveGestureRecognizer(std::shared_ptr<GestureRecognizer> recognizer);
    /// Removes all. For the component's destructor: its listeners hear nothing more.
    void Dispose();
    /// Call GestureRecognizer::Mute and Cancel for all recognizers.
    void MuteGestures();
    void CancelGestures();

    const Recognizers& GetRecognizers() const { return recognizers_; }

private:
    Recognizers recognizers_;
};

}  // namespace KIVO::QOR
