#pragma once

// The fields of a struct, named once: FieldReader.h reads them from JSON, FieldWriter.h writes them.
//
//   struct VigorConfig : Table<VigorConfig> {                 // the columns of a table
//       int id = 0, price = 0;
//       std::vector<std::pair<int, int>> reward;
//       FIELDS(id, price, reward);
//   };
//   struct Args { int heroId = 0; FIELDS(heroId); };          // what tables and queues open a dialog with
//   struct Mailbox { std::map<int, Mail> mails; FIELDS(mails); };   // what the stand-in keeps of a lord
//
// One that has another name in the file: FIELDS(id, named("item_id", item)). A struct that adds to its base:
// MORE_FIELDS(ActivityRow, level). A field may be a struct with fields of its own.
//
// A struct inside a function can't have them: it may have no templates.

template <class Value>
struct NamedField {
    const char* name;
    Value& value;
};
template <class Value>
NamedField<Value> named(const char* name, Value& value) {
    return {name, value};
}

template <class Visitor, class Value>
void visitField(Visitor& visitor, const char* name, Value& value) {
    visitor(name, value);
}
template <class Visitor, class Value>
void visitField(Visitor& visitor, const char*, NamedField<Value>&& field) {
    visitor(field.name, field.value);
}

#define FIELDS(...)                         \
    template <class Visitor>                \
    void eachField(Visitor& fieldVisitor) { \
        FIELDS_EACH(__VA_ARGS__)            \
    }
#define MORE_FIELDS(Base, ...)              \
    template <class Visitor>                \
    void eachField(Visitor& fieldVisitor) { \
        Base::eachField(fieldVisitor);      \
        FIELDS_EACH(__VA_ARGS__)            \
    }

// The preprocessor has no loops: each scan expands one field more, up to 85.
#define FIELDS_EACH(...) FIELDS_SCAN3(FIELDS_NEXT(__VA_ARGS__))
#define FIELDS_NEXT(field, ...)              \
    visitField(fieldVisitor, #field, field); \
    __VA_OPT__(FIELDS_AGAIN FIELDS_PARENS(__VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_NEXT
#define FIELDS_PARENS ()
#define FIELDS_SCAN3(...) FIELDS_SCAN2(FIELDS_SCAN2(FIELDS_SCAN2(FIELDS_SCAN2(__VA_ARGS__))))
#define FIELDS_SCAN2(...) FIELDS_SCAN1(FIELDS_SCAN1(FIELDS_SCAN1(FIELDS_SCAN1(__VA_ARGS__))))
#define FIELDS_SCAN1(...) FIELDS_SCAN0(FIELDS_SCAN0(FIELDS_SCAN0(FIELDS_SCAN0(__VA_ARGS__))))
#define FIELDS_SCAN0(...) __VA_ARGS__
