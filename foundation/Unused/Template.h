#pragma once

#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "Registry.h"

// Records by id, each of which takes over what it lacks from its base (`baseID`, 0 if absent). The record 0 is the root
// of all.
//
//   Template units("Units", {{"0", {{"speed", 1}}}, {"1", {{"type", "Archer"}, {"range", 7}}}}, "Battle");
//   units.get(1)->fields->value("speed", 0);                  // 1
//   units.get(1)->type->make(nullptr);                        // a Battle.Archer, from the registry
class Template {
public:
    struct Record {
        int id = 0;
        std::unique_ptr<nlohmann::json> fields;
        const Record* super = nullptr;
        const Registry::Entry* type = nullptr;  // the class that `type` names
        bool isInit = false;
    };

    // `folder` is the module folder of the classes.
    Template(std::string name, const nlohmann::json& templates, std::string folder = {});
    virtual ~Template();

    // Null, after a report, for an unknown id.
    const Record* get(int id);
    const Record& getOrCreateTemplate(int id);
    // A class of the folder; null for an unknown one.
    const Registry::Entry* getClass(const std::string& type) const;

protected:
    // Before a template takes over anything.
    virtual void initTemplate(Record&) {}

private:
    void throwError(int id) const;
    void init(Record& record);
    void initAll();

    std::string m_name, m_folder;
    std::map<int, Record> m_templates;
    bool m_init = false;
};
