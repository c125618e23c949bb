# cmake -DPROTO=... -DOUTPUT=... -P Names.cmake: declares a file's messages, for headers that only mention them.
# Names that stay the same leave the file as it is, so that a new field compiles none of those headers again.
file(STRINGS ${PROTO} names REGEX "^message ")
list(TRANSFORM names REPLACE "^message ([A-Za-z0-9_]+).*" "class \\1;")
string(REPLACE ";;" ";\n" names "${names}")
file(CONFIGURE OUTPUT ${OUTPUT} CONTENT "#pragma once\n\nnamespace msg {\n${names}\n}  // namespace msg\n" @ONLY)
