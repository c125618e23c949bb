# cmake -DPROTO=... -DOUTPUT=... -P Names.cmake: writes a header that declares the messages of a .proto file. It changes only
# if a message is added or removed, so a new field doesn't recompile the files that include it.
file(STRINGS ${PROTO} names REGEX "^message ")
list(TRANSFORM names REPLACE "^message ([A-Za-z0-9_]+).*" "class \\1;")
string(REPLACE ";;" ";\n" names "${names}")
file(CONFIGURE OUTPUT ${OUTPUT} CONTENT "#pragma once\n\nnamespace msg {\n${names}\n}  // namespace msg\n" @ONLY)
