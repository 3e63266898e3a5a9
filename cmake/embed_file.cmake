# Writes FILE as a C++ source to OUTPUT; run by zelmora_embed().
file(READ ${FILE} bytes HEX)
string(REGEX REPLACE "(..)" "'\\\\x\\1'," bytes "${bytes}")
file(WRITE ${OUTPUT} "#include \"${NAME}.h\"
namespace app::embedded {
static constexpr char BYTES[] = {${bytes}'\\0'};
const std::string_view ${NAME}(BYTES, sizeof(BYTES) - 1);
}
")
