/*
 * Lets calls reach the input service only while registered_ is true, and only QORSetCallback can
 * make it so. The needed order is therefore token, callback, subscriptions; a subscription before
 * that returns false without reaching the service.
 */
#include "qorwindow/multimodal/qor_window_multi_model.h"

#include <utility>

namespace KIVO::QOR {

QORWindowMultiModel::QORWindowMultiModel(std::shared_ptr<IInputManager> inputManager)
    : inputManager_(std::move(inputManager)) {}

QORWindowMultiModel::~QORWindowMultiModel() {
    // registered_ is true only after Register was called through inputManager_, so no null check
    // is needed here or in the functions below.
    if (registered_) {
        inputManager_->Unregister(*this);
    }
}

void QORWindowMultiModel::QORSetWindowtoken(const std::shared_ptr<WindowToken>& token) {
    if (token != nullptr) {
        windowToken_ = token;
    }
}

bool QORWindowMultiModel::QORSetCallback(std::shared_ptr<IInputEventCallback>& callback) {
    if (inputManager_ == nullptr || windowToken_ == nullptr) {
        return false;
    }
    // Stored before the callback is set: if Register succeeds but SetCallback fails, this returns
    // false, yet the destructor still unregisters the model.
    registered_ = inputManager_->Register(*this);
    return registered_ && inputManager_->SetCallback(*this, callback);
}

bool QORWindowMultiModel::QORSubscribeVoiceEvents(const IInputManager::VoiceEvents& records) {
    return registered_ && inputManager_->SubscribeVoiceEvents(*this, records);
}

bool QORWindowMultiModel::QORUnSubscribeVoiceEvents(const IInputManager::VoiceEvents& records) {
    return registered_ && inputManager_->UnsubscribeVoiceEvents(*this, records);
}

bool QORWindowMultiModel::QORSubscribeGestureEvents(const IInputManager::GestureEvents& records) {
    return registered_ && inputManager_->SubscribeGestureEvents(*this, records);
}

bool QORWindowMultiModel::QORUnSubscribeGestureEvents(const IInputManager::GestureEvents& records) {
    return registered_ && inputManager_->UnsubscribeGestureEvents(*this, records);
}

void QORWindowMultiModel::QORUnSubscribeAllEvents() {
    if (registered_) {
        inputManager_->UnsubscribeAllEvents(*this);
    }
}

}  // namespace KIVO::QOR
