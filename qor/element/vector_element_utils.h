#pragma once

#include <cstddef>
#include <string>
#include <tuple>

#include "qor/element/vector_element.h"

/// Path strings in the style of SVG, such as "M10,10 L20,20 Z".
namespace KIVO::QOR::VectorElementUtils {

/// Appends the commands of the first `length` characters to `data`. Returns whether that FAILED,
/// and why; `data` then has the commands before the faulty one. Numbers are parted by spaces,
/// commas, a minus or a second point, and are read the same in every locale.
std::tuple<bool, std::string> GetPathDataFromString(VectorElement::Path::Data& data,
                                                    const std::string& text, size_t length);

/// Replaces what `path` held. An unknown command is logged and skipped.
void VectorPathDataToEnginePath(QORPath& path, const VectorElement::Path::Data& data);

/// Logs one line for each command, and one with all arguments.
void DumpPathData(const VectorElement::Path::Data& data);

}  // namespace KIVO::QOR::VectorElementUtils
