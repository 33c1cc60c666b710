# Writes the known top-level domains, from the public suffix list, as the string literals that the
# link recognizer is compiled with. The library needs no file at run time.

set(_list /usr/share/publicsuffix/public_suffix_list.dat)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${_list})
# Keeps the last label of each line that is a domain such as "co.uk", and not a comment.
file(STRINGS ${_list} _names ENCODING UTF-8 REGEX "^[^/ ]+$")
list(TRANSFORM _names REPLACE "^.*\\." "")
list(REMOVE_DUPLICATES _names)
list(SORT _names)
list(JOIN _names "\",\nu\"" _names)
file(CONFIGURE OUTPUT generated/top_level_domains.inc CONTENT "u\"${_names}\",\n" @ONLY)
set_source_files_properties(qor/text/link/link_patterns.cpp PROPERTIES
    INCLUDE_DIRECTORIES "${CMAKE_BINARY_DIR}/generated")
