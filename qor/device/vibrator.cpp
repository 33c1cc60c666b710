#include "qor/device/vibrator.h"

int StartVibrator(const char*) {
    return 0;
}

int StartVibratorOnce(int) {
    return 0;
}
