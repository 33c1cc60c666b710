// Measures showing one large picture in 100 small images against showing it in one image, from the
// encoded bytes to the frame that shows it.
#include <memory>
#include <sstream>
#include <string>
#include <vector>

#include "base/logger.h"
#include "bench/components.h"
#include "bench/output.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "platform/image/test_pictures.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/widget/image/ui_image.h"
#include "qorcoreui_adapter/thread/thread_looper.h"
#include "testing/decode_queue.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

constexpr int COLUMNS = 10;
constexpr int IMAGE_WIDTH = 96;
constexpr int IMAGE_HEIGHT = 64;
constexpr int WIDTH = COLUMNS * IMAGE_WIDTH;
constexpr int HEIGHT = COLUMNS * IMAGE_HEIGHT;
constexpr int RESOURCE_ID = 1;

SkColor firstPixel = 0;  // of the last frame

void KeepFirstPixel(const uint8_t* pixels, int, int, int, int, int, int) {
    firstPixel = *reinterpret_cast<const SkColor*>(pixels);
}

/// Returns a PNG picture of 3000 x 2000 pixels. Its blue is 200 everywhere, so that the first pixel
/// of a frame tells whether the picture is shown.
std::string EncodeResource() {
    SkBitmap bitmap;
    bitmap.allocN32Pixels(3000, 2000);
    for (int y = 0; y < bitmap.height(); ++y) {
        for (int x = 0; x < bitmap.width(); ++x) {
            *bitmap.getAddr32(x, y) = SkColorSetRGB(x / 12, y / 8, 200);
        }
    }
    return Media::EncodePng(bitmap);
}

struct Screen {
    explicit Screen(Bench::Output& output) : output(output) {
        Bench::FillParent(root);
        manager = Bench::CreateScene(root, output);
    }

    /// Adds an image in the next free cell. Like the host, passes the encoded bytes to the cache
    /// only if the cache does not have the picture yet.
    void AddImage(const std::stringstream& encoded) {
        const int index = static_cast<int>(images.size());
        UIImage& image = *images.emplace_back(std::make_unique<UIImage>());
        Bench::Place(image, {index % COLUMNS * IMAGE_WIDTH, index / COLUMNS * IMAGE_HEIGHT,
                             IMAGE_WIDTH, IMAGE_HEIGHT});
        image.SetScaleMode(ScaleModeCalculater::FIT_CENTER);
        root.AddComponent(&image);

        ImageCache& cache = *ImageCache::GetInstance();
        ImageCache::CacheHandle resource{cache.FindImage(RESOURCE_ID), RESOURCE_ID};
        if (resource.data == nullptr) {
            resource.data = cache.AddImageCache(RESOURCE_ID, &encoded, &image);
        }
        image.SetResourceCache(&resource);
    }

    void DrawFrame() { Bench::DrawFrame(*manager, output); }

    Bench::Output& output;
    UIComponentContainer root;
    WindowSceneManager* manager;
    std::vector<std::unique_ptr<UIImage>> images;
};

void SharedResource(benchmark::State& state) {
    const std::stringstream encoded(EncodeResource());
    const auto looper = ThreadLooper::Create();
    Bench::Output output(WIDTH, HEIGHT, &KeepFirstPixel);

    const auto show = [&](Times& times, int count) {
        Screen screen(output);
        times.Add([&] {
            for (int i = 0; i < count; ++i) {
                screen.AddImage(encoded);
            }
            screen.DrawFrame();  // starts the decode
            Testing::FinishDecoding();
            Bench::RunDueTasks(*looper);  // one of them shows the decoded picture
            screen.DrawFrame();
        });
        const size_t cachedPictures = ImageCache::GetInstance()->Clear();
        if (SkColorGetB(firstPixel) != 200 || cachedPictures != 1) {
            state.SkipWithError("the resource was not shown");
        }
    };
    Times one, hundred;
    for (auto _ : state) {
        show(one, 1);
        show(hundred, 100);
    }
    state.counters["100/1"] = Ratio(hundred, one);
}
BENCHMARK(SharedResource)->Unit(benchmark::kMillisecond)->Iterations(9);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::SetGlobalLogLevel(KIVO::QOR::Logger::WARN);
    KIVO::QOR::Bench::Run(argc, argv);
}
