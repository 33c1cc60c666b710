#pragma once

// The vibrator. The desktop has none: both functions do nothing and return 0, which means success.
extern "C" {
int StartVibrator(const char* effect);
int StartVibratorOnce(int milliseconds);
}
