/*
 * Holds the settings as one JSON object, built from defaults and then overlaid with the stored
 * record. A change marks the object dirty and asks for an update, which writes the file once,
 * however many changes came before it.
 */
#include "GameSetting.h"

#include <nlohmann/json.hpp>

#include "Setting.h"
#include "Util/Record.h"
#include "platform/Application.h"
#include "platform/Audio.h"
#include "platform/Files.h"
#include "platform/Log.h"

namespace {
constexpr const char* kFile = "GameSetting";
}  // namespace

GameSetting::GameSetting() : m_values(std::make_unique<nlohmann::json>()) {
    *m_values = {{"isOpenMusic", g_setting.isOpenMusic}, {"isOpenSound", g_setting.isOpenSound}};
    const auto stored = Files::loadRecord(kFile);
    for (const auto& [key, value] : stored.items()) {
        const auto known = m_values->find(key);
        // A stored value replaces a default only if both have the same JSON type. Keys without a
        // default are taken as they are.
        if (known == m_values->end() || known->type() == value.type()) (*m_values)[key] = value;
    }
    Audio::setMusicEnabled(getFlag("isOpenMusic"));
    Audio::setEffectsEnabled(getFlag("isOpenSound"));
}

GameSetting::~GameSetting() {
    Application::instance().removeFromUpdateList(*this);
    save();
}

bool GameSetting::getFlag(const std::string& key, bool otherwise) const {
    return Record::valueOr(*m_values, key, otherwise);
}
int GameSetting::getNumber(const std::string& key, int otherwise) const {
    return Record::valueOr(*m_values, key, otherwise);
}
std::string GameSetting::getText(const std::string& key) const {
    return Record::valueOr(*m_values, key, std::string());
}

void GameSetting::set(const std::string& key, const nlohmann::json& value) {
    const auto known = m_values->find(key);
    // Setting an equal value or removing an absent key changes nothing, so no write is scheduled.
    if (known == m_values->end() ? value.is_null() : *known == value) return;
    if (value.is_null())
        m_values->erase(key);
    else
        (*m_values)[key] = value;
    m_isDirty = true;
    Application::instance().addToUpdateList(*this);
}

void GameSetting::remove(const std::string& key) { set(key, nullptr); }

void GameSetting::update(float) {
    // One update is enough for a change. If the write fails, the object stays dirty until the next
    // save(), at the latest in the destructor.
    Application::instance().removeFromUpdateList(*this);
    save();
}

bool GameSetting::save() {
    if (!m_isDirty) return true;
    m_isDirty = !Files::saveRecord(kFile, *m_values);
    if (m_isDirty) logLine("the settings can't be saved");
    return !m_isDirty;
}
