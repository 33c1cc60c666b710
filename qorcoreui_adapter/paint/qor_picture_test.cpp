/*
 * Checks how long a recorded picture, its canvas and the recording flag last. The tests take a
 * QORPicture through its states: no recording yet, open, ended, replaced by another recording and
 * destroyed. The reference count of a shader shows from outside whether the recording still
 * exists.
 */
#include "qorcoreui_adapter/paint/qor_picture.h"

#include "gtest/gtest.h"
#include "include/core/SkShader.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

// A new picture already holds a recording that is not open, so EndRecording returns before it uses
// the null recorder.
TEST(QORPicture, EndRecordingDoesNothingBeforeFirstRecording) {
    QORPicture picture;
    picture.EndRecording();
    EXPECT_EQ(picture.GetSkPicture(), nullptr);
}

TEST(QORPicture, PictureLastsUntilNextRecordingBegins) {
    QORPicture picture;
    picture.BeginRecording(20, 10)->drawColor(SK_ColorRED);
    EXPECT_EQ(picture.GetSkPicture(), nullptr);
    picture.EndRecording();
    picture.EndRecording();  // does nothing: the picture stays
    EXPECT_EQ(picture.GetWidth(), 20);
    EXPECT_EQ(picture.GetHeight(), 10);
    Testing::Raster raster(30, 30);
    raster->drawPicture(picture.GetSkPicture());
    // This is the last pixel inside the 20 x 10 picture.
    EXPECT_EQ(raster.At(19, 9), SK_ColorRED);

    picture.BeginRecording(1, 1);
    EXPECT_EQ(picture.GetSkPicture(), nullptr);
}

TEST(QORPicture, FlagIsTrueWhileCanvasMayBeUsed) {
    auto picture = std::make_unique<QORPicture>();
    EXPECT_FALSE(*picture->GetRecordingFlag());

    picture->BeginRecording(1, 1);
    const auto first = picture->GetRecordingFlag();
    EXPECT_TRUE(*first);

    // Another recording ends the first, and has a flag of its own.
    picture->BeginRecording(1, 1);
    const auto second = picture->GetRecordingFlag();
    EXPECT_FALSE(*first);
    EXPECT_TRUE(*second);

    picture->EndRecording();
    EXPECT_FALSE(*second);

    picture->BeginRecording(1, 1);
    const auto third = picture->GetRecordingFlag();
    picture.reset();
    EXPECT_FALSE(*third);
}

TEST(QORPicture, FlagKeepsCanvasOfDestroyedPictureAlive) {
    auto picture = std::make_unique<QORPicture>();
    SkCanvas* canvas = picture->BeginRecording(1, 1);
    SkPaint paint;
    paint.setShader(SkShaders::Color(SK_ColorRED));
    canvas->drawPaint(paint);

    auto flag = picture->GetRecordingFlag();
    picture.reset();
    // The recording still exists: `paint` is not the only owner of the shader.
    ASSERT_FALSE(paint.getShader()->unique());
    canvas->drawPaint(paint);  // still allowed

    // The flag shares ownership of the whole recording, so releasing its last copy destroys the
    // recorder, the canvas and the recorded reference to the shader.
    flag.reset();
    EXPECT_TRUE(paint.getShader()->unique());
}

}  // namespace
}  // namespace KIVO::QOR
