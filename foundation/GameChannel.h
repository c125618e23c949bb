#pragma once

#include <string>

// Ids of the publisher's channels, of the game's editions and of the platforms. Together, they identify a package of
// the game.
enum class ChannelMainId {
    kBelmora = 1001,
    kTessarin = 1002,
    kKelvaro = 1003,
    kOstrel = 1004
};
enum class ChannelGameId {
    kVarkel = 1,
    kDintor = 2,
    kQuillon = 3
};
enum class ChannelPFId {
    kKelvaroIos = 38,
    kKelvaroIos1 = 39,
    kKelvaroIos2 = 40
};

// The ids of the installed package. They are read when the client starts.
class GameChannel {
public:
    static void init();
    static const std::string& getFormatId() { return m_formatId; }
    static bool checkFormatId(const std::string& id) { return m_formatId == id; }
    static bool checkMainId(int id) { return m_mainId == std::to_string(id); }
    static bool checkGameId(int id) { return m_gameId == std::to_string(id); }
    static bool checkPfId(int id) { return m_pfId == std::to_string(id); }
    static const std::string& getMainId() { return m_mainId; }
    static const std::string& getGameId() { return m_gameId; }
    static const std::string& getPfId() { return m_pfId; }

    // Joins the three ids: "1003-2-38". A platform of "0" is left out.
    static std::string format(const std::string& mainId, const std::string& gameId, const std::string& pfId);

private:
    inline static std::string m_mainId, m_gameId, m_pfId = "0", m_formatId;
};

// The iOS packages of the channel kKelvaro and the edition kDintor.
namespace ChannelFormatId {
inline constexpr const char *kKelvaroIos = "1003-2-38", *kKelvaroIos1 = "1003-2-39", *kKelvaroIos2 = "1003-2-40";
}  // namespace ChannelFormatId
