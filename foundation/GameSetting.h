#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "Base/Singleton.h"
#include "platform/Application.h"

// The player's settings on this device, such as music and sound. A change is saved at the latest in the next frame.
// save() saves it immediately.
class GameSetting : public Singleton<GameSetting>, public Updatable {
public:
    GameSetting();
    ~GameSetting() override;

    bool getFlag(const std::string& key, bool otherwise = true) const;
    int getNumber(const std::string& key, int otherwise = 0) const;
    std::string getText(const std::string& key) const;
    void set(const std::string& key, const nlohmann::json& value);  // null removes the key
    void remove(const std::string& key);
    // Returns false if the file can't be written. The next call then tries again.
    bool save();

    void update(float dt) override;

private:
    std::unique_ptr<nlohmann::json> m_values;
    bool m_isDirty = false;
};
