#pragma once

#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "Registry.h"

// Records that inherit from each other: a record takes its missing fields from the record whose id is in `baseID`.
// Without a `baseID`, this is record 0.
//
//   Template units("Units", {{"0", {{"speed", 1}}}, {"1", {{"type", "Archer"}, {"range", 7}}}}, "Battle");
//   units.get(1)->fields->value("speed", 0);                  // 1
//   units.get(1)->type->make(nullptr);                        // creates a Battle.Archer
class Template {
public:
    struct Record {
        int id = 0;
        std::unique_ptr<nlohmann::json> fields;
        const Record* super = nullptr;
        // The registered class with the name in `type`. Null if the record has no `type` of its own.
        const Registry::Entry* type = nullptr;
        bool isInit = false;
    };

    // `folder` is the module folder of the classes in `type`.
    Template(std::string name, const nlohmann::json& templates, std::string folder = {});
    virtual ~Template();

    // Returns null and reports an error if the id doesn't exist.
    const Record* get(int id);
    const Record& getOrCreateTemplate(int id);
    // Returns the class in this folder or, if there is none, a class with this name in another folder. Returns null if
    // neither is registered.
    const Registry::Entry* getClass(const std::string& type) const;

protected:
    // Called before a record takes fields from its base.
    virtual void initTemplate(Record&) {}

private:
    void throwError(int id) const;
    void init(Record& record);
    void initAll();

    std::string m_name, m_folder;
    std::map<int, Record> m_templates;
    bool m_init = false;
};
