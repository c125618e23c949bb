/*
 * Sets up what the map overlays share: the way home, the voice button, and panels that keep taps
 * from the map. The voice callback captures this overlay, so onExit() must remove it before the
 * overlay goes away.
 */
#include "World/WorldUI.h"

#include "Chat/VoiceChat.h"
#include "Home/MenuScene.h"
#include "Serialize.h"
#include "UI/EdgeStrips.h"

void WorldUI::init() {
    HomeUI::init();
    need("goto").onTap([] { switchScene<MenuScene>(); });
    keepEdgePanelFree(need("selectcity"));
}

// Removes the callback, but doesn't leave the voice room.
void WorldUI::onExit() {
    VoiceChat::instance().setJoinRoomCallback(nullptr);
    HomeUI::onExit();
}

void WorldUI::initVoice(int64_t mapId) {
    VoiceChat::instance().setJoinRoomCallback([this](int64_t memberId) {
        m_isInVoiceRoom = memberId > 0;
        need("smallmap.voice.icon2").setVisible(m_isInVoiceRoom);
        g_scene->showTipByKey(m_isInVoiceRoom ? "world_WorldUI_1" : "world_WorldUI_2");
    });
    Node& voice = need("smallmap.voice");
    voice.setVisible(VoiceChat::instance().isAvailable());
    // The flag changes only in the callback, so a tap before the answer still acts on the old
    // state. Without a valid map id, only leaving works.
    voice.onTap([this, mapId] {
        if (m_isInVoiceRoom)
            VoiceChat::instance().exitRoom();
        else if (mapId > 0)
            VoiceChat::instance().joinTeamRoom("map_" + std::to_string(mapId));
    });
}

void WorldUI::cover(std::initializer_list<const char*> panels) {
    for (const char* panel : panels) cover(need(panel));
}
