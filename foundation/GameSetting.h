#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "Base/Singleton.h"
#include "platform/Application.h"

// The player's preferences on this machine. A change is written one frame later, or at once by save().
class GameSetting : public Singleton<GameSetting>, public Updatable {
public:
    GameSetting();
    ~GameSetting() override;

    bool getFlag(const std::string& key, bool otherwise = true) const;
    int getNumber(const std::string& key, int otherwise = 0) const;
    std::string getText(const std::string& key) const;
    void set(const std::string& key, const nlohmann::json& value);  // null removes the key
    void remove(const std::string& key);
    // False when the file can't be written; the change is then kept for the next save.
    bool save();

    void update(float dt) override;

private:
    std::unique_ptr<nlohmann::json> m_values;
    bool m_isDirty = false;
};
