#pragma once

#include <google/protobuf/message.h>

#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "Util/MessageFields.h"
#include "proto/Player.pb.h"
#include "shared/lord/PlayerAttr.h"

// The numeric fields of msgs10200, the message with the lord's values. If such a field has an id in PlayerAttr, both
// have the same name, so no list is needed.

// Returns the name of the field, or "" if there is none.
template <PlayerAttr kAttr>
std::string fieldNamedLike() {
    std::string_view name = __PRETTY_FUNCTION__;  // "... [kAttr = PlayerAttr::gold]"
    name.remove_prefix(name.rfind(':') + 1);
    name.remove_suffix(1);
    using Field = google::protobuf::FieldDescriptor;
    const Field* field = msg::msgs10200::descriptor()->FindFieldByName(std::string(name));
    const bool isNumber = field && !field->is_repeated() && field->cpp_type() != Field::CPPTYPE_STRING;
    return isNumber ? field->name() : "";
}

inline const std::map<PlayerAttr, std::string>& playerFields() {
    static const auto all = []<int... kIds>(std::integer_sequence<int, kIds...>) {
        std::map<PlayerAttr, std::string> names{
            {static_cast<PlayerAttr>(kIds), fieldNamedLike<static_cast<PlayerAttr>(kIds)>()}...};
        std::erase_if(names, [](const auto& entry) { return entry.second.empty(); });
        return names;
    }(std::make_integer_sequence<int, 100>());
    return all;
}
