#pragma once

#include <any>
#include <cstdint>
#include <deque>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <typeinfo>

#include "FieldReader.h"
#include "FieldWriter.h"
#include "MessageJson.h"

// What features keep of a lord or of the world, each in a struct of its own. One that names its FIELDS is there again
// when the server has been started anew; what can't be read begins anew, alone.
class States {
public:
    template <class State>
    State& get() {
        const size_t number = numberOf<State>();
        if (number >= m_all.size()) m_all.resize(number + 1);
        std::any& place = m_all[number];
        if (place.has_value()) return std::any_cast<State&>(place);
        State& state = place.emplace<State>();
        if constexpr (FieldReader::kHasFields<State>) {
            if (const auto saved = m_saved.find(Kept<State>::name); saved != m_saved.end()) {
                FieldReader reader("what was saved as " + saved->first);
                reader.read(saved->second, state);
                if (!reader.isSound()) state = State();
            }
        }
        return state;
    }

    // Both with all that were saved earlier and not asked for since.
    nlohmann::json write() const;
    void read(const nlohmann::json& saved) { m_saved = saved.get<std::map<std::string, nlohmann::json>>(); }
    // Asks for each that any feature keeps, for tests.
    void getAll();

private:
    struct Kind {
        void (*get)(States&);
        nlohmann::json (*write)(const std::any&);
        size_t number;
    };
    // Rules ask for their states all the time, so each kind has its place.
    static size_t nextNumber();
    template <class State>
    static size_t numberOf() {
        static const size_t number = nextNumber();
        return number;
    }
    // Known from the program's start. Two of a name are an error then.
    template <class State>
    struct Kept {
        static const std::string name;
    };
    static std::string add(const std::type_info& type, Kind kind);
    static std::map<std::string, Kind>& kinds();

    std::deque<std::any> m_all;  // which stay where they are when more come
    std::map<std::string, nlohmann::json> m_saved;
};

template <class State>
const std::string States::Kept<State>::name =
    States::add(typeid(State), {[](States& states) { states.get<State>(); },
                                [](const std::any& state) { return writeFields(std::any_cast<const State&>(state)); },
                                numberOf<State>()});

// What begins anew with each period: a day, a week.
template <class State>
struct Renewed {
    int64_t period = 0;
    State kept;

    State& in(int64_t current) {
        if (period != current) {
            period = current;
            kept = State();
        }
        return kept;
    }
    template <class Visitor>
    requires requires(State& state, Visitor& visitor) { state.eachField(visitor); }
    void eachField(Visitor& visitor) {
        visitor("period", period);
        visitor("kept", kept);
    }
};
template <class State>
struct Daily : Renewed<State> {};
template <class State>
struct Weekly : Renewed<State> {};
