#pragma once

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <vector>

// What a feature offers to have single values of its data changed by the server.
class DataManager {
public:
    using Json = nlohmann::json;
    using Path = std::vector<std::string>;

    explicit DataManager(std::string name);
    DataManager(const DataManager&) = delete;
    DataManager& operator=(const DataManager&) = delete;

    virtual Json* getData() = 0;  // null before it was loaded
    virtual void loadData(const Json& record) = 0;
    // False when nobody took the change: the event "common_data_" and the name is then sent in the next frame.
    virtual bool callMsgOnDataUpdate(const Path& path, const Json& value, const Json& oldValue) = 0;

protected:
    ~DataManager();

private:
    std::string m_name;
};
DataManager* getDataManager(const std::string& name);

// Changes of a feature's data that need no message of their own. The target is a path: the manager's name, then the
// fields down to the value, "hero.cards.3.level". What is missing on the way is made.
namespace MessageConvertor {

// The one member that is set counts, the first of several.
struct UnionValue {
    std::optional<std::string> table;  // a record as text, read as data only
    std::optional<int64_t> number;
    std::optional<std::string> str;
    std::optional<bool> flag;
};
void common_data_multi(const std::string& subcmd, const UnionValue& data);
// `message` holds the manager's data in a field of its name; without a path it is taken whole.
void common_typedata_multi(const std::string& subcmd, const nlohmann::json& message);

}  // namespace MessageConvertor
