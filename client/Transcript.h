#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

// What a road sees, as text. Each step "picture" has a section in the file:
//
//   gift
//     信件 | <chest:quality5> | <Item/101> | 500 | [领取]•
//     元宝 -20, 铜币 +500, 战力 13340
//
// [领取] is a button, (领取) a grey one, and <chest:quality5> a picture. <pine> ×3 stands for three equal pictures
// beside each other. • is a red dot, 500! a red text, and ▸ is before what is selected. The last line says what the
// player has gained and paid since the last section, and his new fight power.
class Transcript {
public:
    explicit Transcript(std::string file);

    // Returns what the section would be now. It describes the topmost dialog or, without a dialog, the scene. With
    // `path`, it describes only this node.
    std::string readScreen(const std::string& path) const;
    std::string getSection(const std::string& picture) const;
    // Replaces the section. Texts that isSame() accepts remain as they were.
    void accept(const std::string& picture, const std::string& screen);
    void endSection();
    void save() const;  // writes the accepted sections to the file

    // Calls `change` and doesn't count what the player gains and pays meanwhile.
    void leaveOut(const std::function<void()>& change);

    // Compares two sections. Remaining times can differ by 30 seconds or, if they have no seconds, by one unit.
    // Percentages can differ by 1, or by what they change in 30 seconds if they follow a countdown. Millions can differ
    // by a thousandth.
    static bool isSame(const std::string& section, const std::string& other);
    // Returns the differences between a section and the screen, with the text before each of them:
    //
    //   - 十次招募 | 6,000
    //   + 十次招募 | 5,700
    static std::string findChanges(const std::string& section, const std::string& screen);

private:
    std::string m_file;
    std::map<std::string, std::string> m_sections;
    std::vector<std::string> m_pictures;  // in the order of the road
    std::map<int, int64_t> m_owned;       // item ids and counts at the end of the last section
    int64_t m_power;
};
