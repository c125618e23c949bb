#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// What a road sees, as text. Each step "picture" has a section in the file:
//
//   gift
//     信件 | <chest:quality5> | <Item/101> | 500 | [领取]•
//     元宝 -20, 铜币 +500, 战力 13340
//
// [领取] is a button, (领取) a grey one, and <chest:quality5> a picture. • is a red dot, 500! a red text, and ▸ is
// before what is selected. The last line says what the player has gained and paid since the last section, and his new
// fight power.
class Transcript {
public:
    explicit Transcript(std::string file);

    // Returns the first line of the screen that differs from the file, or "". Remaining times can differ by some
    // seconds, and millions by a thousandth.
    std::string findChange(const std::string& picture) const;
    // Replaces the section if it differs.
    void accept(const std::string& picture);
    void endSection();
    void save() const;  // writes the accepted sections to the file

    // Returns what the section would be now.
    std::string readScreen() const;
    static bool isSame(const std::string& text, const std::string& other);

private:
    std::string m_file;
    std::map<std::string, std::string> m_sections;
    std::vector<std::string> m_pictures;  // in the order of the road
    std::map<int, int64_t> m_owned;       // item ids and counts at the end of the last section
    int64_t m_power = 0;
};
