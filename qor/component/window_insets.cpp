/*
 * Reads a flat array into the ten records in order, and compares each record with a zeroed one to
 * tell when nothing is left.
 */
#include "qor/component/window_insets.h"

#include <algorithm>

namespace KIVO::QOR {

WindowInsets::WindowInsets(const uint32_t* values) {
    for (Record& record : records_) {
        std::copy_n(values, record.size(), record.begin());
        values += record.size();
    }
}

bool WindowInsets::IsAllConsumed() const {
    return std::ranges::all_of(records_, [](const Record& record) { return record == Record(); });
}

}  // namespace KIVO::QOR
