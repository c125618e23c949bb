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

// Creates scenes, dialogs and views by their module path, such as "UI.RewardPanel". Tables and pop-ups refer to them by
// these paths.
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
        // Creates an object. The argument sets the fields of its Args; null leaves them at their defaults.
        std::function<std::shared_ptr<Node>(const nlohmann::json& argument)> make;
        const char* file = "";  // the source file that registers the class
    };

    static void add(Entry entry);
    // Accepts "Folder.Class", "Folder/Class" and the name of the class alone. Returns null for an unknown class. If
    // there is no such class in the folder, the function looks for its name in all folders.
    static const Entry* find(std::string_view path);
    // Returns the name of the class in a path: "RewardPanel" for "UI.RewardPanel". The class needn't be registered.
    static std::string nameOf(std::string_view path) { return std::string(path.substr(path.find_last_of("./") + 1)); }
    static std::string nameOf(const std::type_info& type);
    static std::vector<const Entry*> all(Kind kind);
    // Returns the source file of the nearest registered class around a node, for example
    // "client/items/Bag/DepotMainUI.cpp", or "" if there is none.
    static std::string fileOf(const Node& node);
};

// Creates an object with its arguments. A class with arguments has a struct Args, in which every field has a default.
// Tables can set those fields that Args lists in FIELDS or that its from_json() reads.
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
                               FieldReader(path, true).readArguments(argument, arguments);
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
