#pragma once

// FIELDS lists the fields of a struct, so that FieldReader can read them from JSON and FieldWriter can write them:
//
//   struct VigorConfig : Table<VigorConfig> {                 // the columns of a table
//       int id = 0;
//       int diamond = 0;
//       FIELDS(id, diamond);
//   };
//   struct Args { int heroId = 0; FIELDS(heroId); };          // arguments with which tables can open a dialog
//   struct Mail { int64_t id = 0; FIELDS(id); };              // a part of the data that the development server saves
//
// If a field has another name in the file, write FIELDS(id, named("item_id", item)). If the base struct has fields,
// too, write MORE_FIELDS(ActivityRow, level). A field can be a struct with its own FIELDS.
//
// A struct inside a function can't have FIELDS, because C++ allows no templates there.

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

// The preprocessor has no loops. Instead, each scan expands one more field, up to 86 in all.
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
