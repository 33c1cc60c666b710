#include "qorwindow/multimodal/qor_window_multi_model.h"

#include "gmock/gmock.h"
#include "qorwindow/multimodal/multi_mode_sinks.h"
#include "qorwindow/qor_window.h"

namespace KIVO {
class WindowToken {};  // only declared by the engine, since the desktop has no tokens
}  // namespace KIVO

namespace KIVO::QOR {
namespace {

using testing::Return;

struct Service : IInputManager {
    MOCK_METHOD(bool, Register, (Model&));
    MOCK_METHOD(void, Unregister, (Model&));
    MOCK_METHOD(bool, SetCallback, (Model&, std::shared_ptr<IInputEventCallback>&));
    MOCK_METHOD(bool, SubscribeVoiceEvents, (Model&, const VoiceEvents&));
    MOCK_METHOD(bool, UnsubscribeVoiceEvents, (Model&, const VoiceEvents&));
    MOCK_METHOD(bool, SubscribeGestureEvents, (Model&, const GestureEvents&));
    MOCK_METHOD(bool, UnsubscribeGestureEvents, (Model&, const GestureEvents&));
    MOCK_METHOD(void, UnsubscribeAllEvents, (Model&));
};

TEST(QORWindowMultiModel, CannotSubscribeOnTheDesktop) {
    std::shared_ptr<IInputEventCallback> callback;
    QORWindowMultiModel model;
    model.QORSetWindowtoken(std::make_shared<WindowToken>());
    EXPECT_FALSE(model.QORSetCallback(callback));
    EXPECT_FALSE(model.QORSubscribeVoiceEvents({}));

    QORWindow window(/*density=*/3, /*windowType=*/0);
    window.SetMultiModel(&model);  // has no effect on the desktop
    EXPECT_FALSE(MultiModeSubscribe(&window).SubscribeGestureEvents({}, /*subscribe=*/false));
    EXPECT_FALSE(MultiModeSubscribe(nullptr).SubscribeVoiceEvents({}, /*subscribe=*/true));
}

// A strict mock fails the test at each call that it does not expect.
TEST(QORWindowMultiModel, UsesServiceOnlyWhileRegistered) {
    const auto service = std::make_shared<testing::StrictMock<Service>>();
    std::shared_ptr<IInputEventCallback> callback;
    QORWindowMultiModel model(service);
    EXPECT_FALSE(model.QORSetCallback(callback)) << "there is no token yet";
    model.QORSetWindowtoken(std::make_shared<WindowToken>());
    model.QORSetWindowtoken(nullptr);  // is ignored

    // QORSetCallback registers the model. The service refuses that at first.
    EXPECT_CALL(*service, Register).WillOnce(Return(false)).WillOnce(Return(true));
    EXPECT_FALSE(model.QORSetCallback(callback));
    EXPECT_FALSE(model.QORSubscribeGestureEvents({}));

    // It accepts the second registration.
    EXPECT_CALL(*service, SetCallback).WillOnce(Return(true));
    EXPECT_CALL(*service, SubscribeGestureEvents).WillOnce(Return(true));
    EXPECT_TRUE(model.QORSetCallback(callback));
    EXPECT_TRUE(model.QORSubscribeGestureEvents({}));

    EXPECT_CALL(*service, Unregister);  // by the destructor of the model
}

}  // namespace
}  // namespace KIVO::QOR
