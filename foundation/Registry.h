#pragma once

#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <source_location>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "FieldReader.h"
#include "platform/Node.h"

// Classes that tables, queues and the tutorial name by their module path ("UI.RewardPanel"), and the names of
// all scenes, dialogs and views: those of their classes.
class Registry {
public:
    enum class Kind {
        Scene,
        Dialog,
        View
    };
    struct Entry {
        std::string path, className;
        Kind kind;
        // Makes one from a JSON argument; null gives the default argument.
        std::function<std::shared_ptr<Node>(const nlohmann::json& argument)> make;
        const char* file = "";  // in which it is registered
    };

    static void add(Entry entry);
    // "Folder.Class", "Folder/Class" or the class alone; null for an unknown one. Tables know some classes by a folder
    // that they have left: where the folder has no such class, its name is enough.
    static const Entry* find(std::string_view path);
    // "RewardPanel", for a path as for a class, registered or not.
    static std::string nameOf(std::string_view path) { return std::string(path.substr(path.find_last_of("./") + 1)); }
    static std::string nameOf(const std::type_info& type);
    static std::vector<const Entry*> all(Kind kind);
    // "client/items/Bag/DepotMainUI.cpp": of the nearest registered class around a node. Empty without one.
    static std::string fileOf(const Node& node);
};

// A class with arguments has a struct Args with a default for everything; tables can open it with those that the
// struct names as its FIELDS.
template <class T>
std::shared_ptr<T> createWith(typename T::Args arguments) {
    if constexpr (std::is_constructible_v<T, typename T::Args>)
        return create<T>(std::move(arguments));
    else
        return create<T>();
}

bool isEmptyArgument(const nlohmann::json& argument);
void reportUnreadArgument(std::string_view path);

template <class T>
struct Registration {
    Registration(Registry::Kind kind, const char* path,
                 const std::source_location& place = std::source_location::current()) {
        Registry::add({path,
                       {},
                       kind,
                       [=](const nlohmann::json& argument) -> std::shared_ptr<Node> {
                           typename T::Args arguments{};
                           if (isEmptyArgument(argument)) return createWith<T>(std::move(arguments));
                           if constexpr (requires { from_json(argument, arguments); })
                               from_json(argument, arguments);
                           else if constexpr (FieldReader::kHasFields<typename T::Args>)
                               FieldReader(path).readArguments(argument, arguments);
                           else
                               reportUnreadArgument(path);
                           return createWith<T>(std::move(arguments));
                       },
                       place.file_name()});
    }
};

#define REGISTER_SCENE(Class, path) static const Registration<Class> registered##Class(Registry::Kind::Scene, path)
#define REGISTER_DIALOG(Class, path) static const Registration<Class> registered##Class(Registry::Kind::Dialog, path)
#define REGISTER_VIEW(Class, path) static const Registration<Class> registered##Class(Registry::Kind::View, path)
