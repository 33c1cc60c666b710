#pragma once

#include <cstddef>
#include <string>
#include <tuple>

#include "qor/element/vector_element.h"

/// Functions for path strings in the style of SVG, such as "M10,10 L20,20 Z".
namespace KIVO::QOR::VectorElementUtils {

/// Parses the first `length` characters of `text`, and appends their commands to `data`. Returns
/// {false, ""} on success. After a failure, returns {true, reason}, and `data` has the commands
/// before the faulty one.
///
/// Numbers are separated by spaces and commas. A minus sign or a second decimal point also starts
/// the next number. The locale of the process has no effect.
std::tuple<bool, std::string> GetPathDataFromString(VectorElement::Path::Data& data,
                                                    const std::string& text, size_t length);

/// Replaces the content of `path` by the outline that `data` describes. An unknown command is
/// logged and skipped.
void VectorPathDataToEnginePath(QORPath& path, const VectorElement::Path::Data& data);

/// Logs one line for each command, and one with all arguments.
void DumpPathData(const VectorElement::Path::Data& data);

}  // namespace KIVO::QOR::VectorElementUtils
