#pragma once

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <vector>

// Base class of a manager whose data the server can change one value at a time.
class DataManager {
public:
    using Json = nlohmann::json;
    using Path = std::vector<std::string>;

    explicit DataManager(std::string name);
    DataManager(const DataManager&) = delete;
    DataManager& operator=(const DataManager&) = delete;

    virtual Json* getData() = 0;  // null if the data hasn't been loaded
    virtual void loadData(const Json& record) = 0;
    // Called after a change. If it returns false, an event is sent whose name is "common_data_" and the manager's name.
    virtual bool callMsgOnDataUpdate(const Path& path, const Json& value, const Json& oldValue) = 0;

protected:
    ~DataManager();

private:
    std::string m_name;
};
DataManager* getDataManager(const std::string& name);

// Changes single values in the data of a manager. The target is a path such as "hero.cards.3.level": the name of the
// manager, and then the names of the fields. Missing records on the path are created.
namespace MessageConvertor {

// The new value. If several members are set, the first one counts.
struct UnionValue {
    std::optional<std::string> table;  // a record as text, see Record::read()
    std::optional<int64_t> number;
    std::optional<std::string> str;
    std::optional<bool> flag;
};
void common_data_multi(const std::string& subcmd, const UnionValue& data);
// `message` contains the data in a field with the manager's name. If `subcmd` has no path, the manager loads all of it.
void common_typedata_multi(const std::string& subcmd, const nlohmann::json& message);

}  // namespace MessageConvertor
