/*
 * Defines the static settings and gives them their initial values.
 */
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {

uint64_t AppConfig::framePerSecond_ = 60;
bool AppConfig::isTouchGestureBound_ = true;

}  // namespace KIVO::QOR
