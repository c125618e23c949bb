/*
 * Explicitly instantiates the default JSON class, so its member code is compiled here.
 */
#include <nlohmann/json.hpp>

template class nlohmann::basic_json<>;
