#include "qor/text/label/text_layout.h"
