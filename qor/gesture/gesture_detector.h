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

    /// Adds the recognizer at the end. If it was added before, moves it there and logs an error.
    void AddGestureRecognizer(std::shared_ptr<GestureRecognizer> recognizer);
    /// Removes the recognizer, cancels its gesture, and then clears its listener's functions.
    void RemoveGestureRecognizer(std::shared_ptr<GestureRecognizer> recognizer);
    /// Removes all recognizers without a call to their listeners. For the component's destructor.
    void Dispose();
    /// Calls GestureRecognizer::Mute for all recognizers.
    void MuteGestures();
    /// Calls GestureRecognizer::Cancel for all recognizers.
    void CancelGestures();

    const Recognizers& GetRecognizers() const { return recognizers_; }

private:
    Recognizers recognizers_;
};

}  // namespace KIVO::QOR
