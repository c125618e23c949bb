#pragma once

#include <google/protobuf/message.h>

#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "proto/Player.pb.h"
#include "shared/lord/PlayerAttr.h"

// The fields of msgs10200, the message with the lord's values. If a numeric field has an id in PlayerAttr, both have
// the same name, so the fields are found by name and need no list.

using PlayerField = google::protobuf::FieldDescriptor;

template <PlayerAttr kAttr>
const PlayerField* fieldNamedLike() {
    const std::string_view text = __PRETTY_FUNCTION__;  // "... [kAttr = PlayerAttr::gold]"
    const size_t name = text.rfind(':') + 1;
    const auto* field =
        msg::msgs10200::descriptor()->FindFieldByName(std::string(text.substr(name, text.size() - 1 - name)));
    const bool isNumber = field && !field->is_repeated() && field->cpp_type() != PlayerField::CPPTYPE_STRING;
    return isNumber ? field : nullptr;
}

inline const std::map<PlayerAttr, const PlayerField*>& playerFields() {
    static const auto all = []<int... kIds>(std::integer_sequence<int, kIds...>) {
        std::map<PlayerAttr, const PlayerField*> fields{
            {static_cast<PlayerAttr>(kIds), fieldNamedLike<static_cast<PlayerAttr>(kIds)>()}...};
        std::erase_if(fields, [](const auto& entry) { return !entry.second; });
        return fields;
    }(std::make_integer_sequence<int, 100>());
    return all;
}

inline int64_t valueOf(const msg::msgs10200& info, const PlayerField& field) {
    const auto& values = *info.GetReflection();
    return field.cpp_type() == PlayerField::CPPTYPE_INT64 ? values.GetInt64(info, &field)
                                                          : values.GetInt32(info, &field);
}
