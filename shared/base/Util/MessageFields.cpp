/*
 * Reads and writes Protobuf fields by name at run time, through descriptors and reflection.
 * getNumber() picks the getter that matches the field's type, while setNumber() and copyMissing()
 * go through Protobuf's text format. copyMissing() calls itself for nested messages, so their
 * types may differ between the two sides as well.
 */
#include "Util/MessageFields.h"

#include <google/protobuf/text_format.h>

#include <utility>
#include <vector>

using google::protobuf::FieldDescriptor, google::protobuf::Reflection, google::protobuf::TextFormat;

int64_t MessageFields::getNumber(const Message& message, const std::string& name) {
    const FieldDescriptor* field = message.GetDescriptor()->FindFieldByName(name);
    // Protobuf aborts the program if a getter for single values is used on a list.
    if (!field || field->is_repeated()) return 0;
    const Reflection& values = *message.GetReflection();
    switch (field->cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32: return values.GetInt32(message, field);
        case FieldDescriptor::CPPTYPE_INT64: return values.GetInt64(message, field);
        case FieldDescriptor::CPPTYPE_UINT32: return values.GetUInt32(message, field);
        case FieldDescriptor::CPPTYPE_UINT64: return static_cast<int64_t>(values.GetUInt64(message, field));
        default: return 0;
    }
}

// Values are written as text, because this converts between all types of numbers.
void MessageFields::setNumber(Message& message, const std::string& name, int64_t value) {
    // A number that the field can't hold, such as 5000000000 for an int32, isn't parsed, and the
    // field keeps its value.
    if (const FieldDescriptor* field = message.GetDescriptor()->FindFieldByName(name))
        TextFormat::ParseFieldValueFromString(std::to_string(value), field, &message);
}

void MessageFields::copyMissing(const Message& from, Message& to) {
    // Texts, records and numbers can't be converted to each other.
    const auto kindOf = [](const FieldDescriptor* field) {
        const auto type = field->cpp_type();
        const bool isNumber = type != FieldDescriptor::CPPTYPE_STRING && type != FieldDescriptor::CPPTYPE_MESSAGE;
        // All types of numbers count as one kind, so an int32 matches an int64, but a list never
        // matches a single value.
        return std::pair(field->is_repeated(), isNumber ? FieldDescriptor::CPPTYPE_INT64 : type);
    };
    const Reflection &source = *from.GetReflection(), &target = *to.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    source.ListFields(from, &fields);
    for (const FieldDescriptor* field : fields) {
        const FieldDescriptor* same = to.GetDescriptor()->FindFieldByName(field->name());
        if (!same || kindOf(same) != kindOf(field)) continue;
        const bool isList = field->is_repeated();
        // A nested message or list that is already set in `to` is left whole, not merged. In
        // proto3, a plain number with the value 0 counts as not set and is overwritten.
        if (isList ? target.FieldSize(to, same) > 0 : target.HasField(to, same)) continue;
        for (int i = 0; i < (isList ? source.FieldSize(from, field) : 1); ++i) {
            if (field->message_type()) {
                copyMissing(isList ? source.GetRepeatedMessage(from, field, i) : source.GetMessage(from, field),
                            isList ? *target.AddMessage(&to, same) : *target.MutableMessage(&to, same));
            } else {
                std::string value;
                // Single fields need the index -1. For lists, each parsed value is appended, so
                // the order stays the same.
                TextFormat::PrintFieldValueToString(from, field, isList ? i : -1, &value);
                TextFormat::ParseFieldValueFromString(value, same, &to);
            }
        }
    }
}
