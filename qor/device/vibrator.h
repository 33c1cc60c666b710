#pragma once

/// The vibrator. The desktop has none: nothing vibrates, and both return 0, which is success.
extern "C" {
int StartVibrator(const char* effect);
int StartVibratorOnce(int milliseconds);
}
