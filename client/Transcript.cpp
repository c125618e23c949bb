#include "Transcript.h"

#include <fmt/format.h>

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <regex>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "Item/Owned.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "WarMap/LegionMarchPathView.h"
#include "World/MarchTimeView.h"
#include "platform/Art.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/items/ItemConfig.h"
#include "shared/legion/FamilyTypes.h"

namespace {

constexpr std::string_view kIndent = "  ";
constexpr std::string_view kEffect = "animation";  // soldiers and other figures have other actions

// Joins texts to lines. Texts of several lines stay as they are.
class Lines {
public:
    void add(const std::string& text) {
        constexpr size_t kWidth = 120;  // in bytes
        if (text.empty()) return;
        if (text.find('\n') != std::string::npos) {
            endLine();
            m_text += text + (text.ends_with('\n') ? "" : "\n");
            return;
        }
        if (m_line.size() + text.size() > kWidth) endLine();
        const auto isStar = [](std::string_view sign) { return sign == "★" || sign == "☆"; };
        m_line += (m_line.empty() || (isStar(m_last) && isStar(text)) ? "" : " | ") + text;
        m_last = text;
    }
    // Returns all texts. They have no "\n" at their end if they fit into one line.
    std::string take() {
        if (!m_text.empty()) endLine();
        return m_text + m_line;
    }

private:
    void endLine() {
        if (!m_line.empty()) m_text += std::exchange(m_line, {}) + "\n";
    }
    std::string m_text, m_line, m_last;
};

// "MenuScene/Icons/Item/101.png" becomes "Item/101".
std::string nameOf(const std::string& picture) {
    static const std::regex kRest("^(MenuScene/|Icons/)*|\\.[a-z]+$");
    return std::regex_replace(picture, kRest, "");
}

std::string signOf(Look look) {
    switch (look) {
        case Look::TabLight:
        case Look::SideTabLight:
        case Look::SegmentLight:
        case Look::ListRowSelected:
        case Look::SelectedFrame: return "▸";
        case Look::CheckBoxOn: return "✓";
        case Look::StarOn:
        case Look::StepOn: return "★";
        case Look::StarOff:
        case Look::StepOff: return "☆";
        case Look::RaiseMark: return "↑";
        case Look::Padlock: return "<padlock>";
        default: return "";
    }
}

std::string wordOf(const Node& node) {
    if (const auto* label = dynamic_cast<const Label*>(&node)) {
        const std::string text = label->getShownText();
        return !text.empty() && label->getStyle().color == "R0" ? text + "!" : text;
    }
    if (const auto* bar = dynamic_cast<const ProgressBar*>(&node)) return fmt::format("{:.0f} %", bar->getPercent());
    if (const auto* box = dynamic_cast<const ThemeBox*>(&node)) return signOf(box->getLook());
    std::string picture;
    if (const auto* figure = dynamic_cast<const Skeleton*>(&node); figure && figure->getAction() == kEffect)
        picture = figure->getFile();
    const Texture* texture = nullptr;
    if (const auto* art = dynamic_cast<const Art*>(&node)) texture = art->getTexture().get();
    if (const auto* sprite = dynamic_cast<const Sprite*>(&node)) {
        picture = nameOf(sprite->getImage());
        texture = sprite->getTexture().get();
    }
    if (picture.empty() && texture) picture = texture->name;
    return picture.empty() ? "" : "<" + picture + ">";
}

std::string describe(const Node& node) {
    if (!node.isVisible() || node.getOpacity() == 0) return "";
    // A merchant on the war maps says something else from time to time, and the marches of others begin at any time.
    if (node.getName() == "speech") return "";
    if (dynamic_cast<const MarchPaoTuView*>(&node) || dynamic_cast<const MarchTimeView*>(&node)) return "";
    Lines lines;
    lines.add(wordOf(node));
    if (dynamic_cast<const Skeleton*>(&node)) return lines.take();
    for (const auto& child : node.getChildren()) lines.add(describe(*child));
    const auto* button = dynamic_cast<const Button*>(&node);
    const bool isGray = node.isGray() || (button && !button->looksEnabled());
    std::string text = lines.take();
    if (isGray || button) text = (isGray ? "(" : "[") + text + (isGray ? ")" : "]");
    if (hasRedDot(node)) text += "•";
    const bool isRow = dynamic_cast<const View*>(&node) && text.find(" | ") != std::string::npos && text.back() != '\n';
    return isRow ? text + "\n" : text;
}

// Splits a text into the numbers that depend on the second, and the rest: remaining times, in their smallest unit, and
// millions, such as gold that the territory brings.
std::pair<std::string, std::vector<int64_t>> splitNumbers(const std::string& text) {
    static const std::regex kNumbers(
        "(\\d+(天|小时|时|分钟|分|:)){1,3}\\d+(秒|分钟|分|小时)?|\\d+秒|\\d+(,\\d{3}){2,}|\\d{7,}"),
        kPart("[\\d,]+(天)?");
    std::vector<int64_t> numbers;
    for (std::sregex_iterator number(text.begin(), text.end(), kNumbers), end; number != end; ++number) {
        const std::string whole = number->str();
        int64_t value = 0, factor = 1;
        for (std::sregex_iterator part(whole.begin(), whole.end(), kPart); part != end; ++part) {
            std::string digits = part->str();
            std::erase(digits, ',');
            value = value * factor + std::stoll(digits);
            factor = (*part)[1].matched ? 24 : 60;
        }
        numbers.push_back(value);
    }
    return {std::regex_replace(text, kNumbers, "#"), numbers};
}

std::map<int, int64_t> readOwned() {
    std::map<int, int64_t> owned;
    for (const ItemConfig& item : ItemConfig::rows()) {
        if (item.id == kFamilyFunds) continue;  // other members change them, too
        if (const int64_t count = Owned::count(item.id)) owned[item.id] = count;
    }
    return owned;
}

}  // namespace

Transcript::Transcript(std::string file) : m_file(std::move(file)), m_owned(readOwned()) {
    std::ifstream stream(m_file);
    std::string* section = nullptr;
    for (std::string line; std::getline(stream, line);) {
        if (!line.starts_with(kIndent))
            section = &m_sections[line];
        else if (section)
            *section += line + "\n";
    }
}

std::string Transcript::readScreen() const {
    const Dialog* top = g_scene->getTopDialog();
    std::istringstream lines(describe(top ? static_cast<const Node&>(*top) : *g_scene));
    std::string text;
    for (std::string line; std::getline(lines, line);) text += std::string(kIndent) + line + "\n";

    std::string paid, gained;
    auto owned = readOwned();
    for (const auto& [id, count] : m_owned) owned.try_emplace(id, 0);
    for (const auto& [id, count] : owned) {
        const int64_t change = count - valueIn(m_owned, id);
        if (change != 0) (change < 0 ? paid : gained) += fmt::format("{} {:+}, ", ItemConfig::find(id)->name, change);
    }
    std::string changes = paid + gained;
    const int64_t power = HeroManager::instance().getStrongestPower();
    if (power != m_power) changes += fmt::format("战力 {}, ", power);
    if (!changes.empty()) text += std::string(kIndent) + changes.substr(0, changes.size() - 2) + "\n";
    return text;
}

bool Transcript::isSame(const std::string& text, const std::string& other) {
    if (text == other) return true;
    const auto [rest, numbers] = splitNumbers(text);
    const auto [otherRest, otherNumbers] = splitNumbers(other);
    return rest == otherRest && std::ranges::equal(numbers, otherNumbers, [](int64_t number, int64_t other) {
               constexpr int64_t kSeconds = 30, kPart = 1000;
               return std::abs(number - other) <= std::max(kSeconds, number / kPart);
           });
}

std::string Transcript::findChange(const std::string& picture) const {
    std::istringstream seen(readScreen()), stored(valueIn(m_sections, picture));
    for (std::string now, before;;) {
        const bool hasNow = static_cast<bool>(std::getline(seen, now));
        const bool hadBefore = static_cast<bool>(std::getline(stored, before));
        if (!hasNow && !hadBefore) return "";
        if (!hasNow) now.clear();
        if (!hadBefore) before.clear();
        if (!isSame(now, before))
            return fmt::format(
                "{} says\n    {}\n    but the screen shows\n    {}\n    If this is right, start the test with ACCEPT=1",
                m_file, before, now);
    }
}

void Transcript::accept(const std::string& picture) {
    m_pictures.push_back(picture);
    if (!findChange(picture).empty()) m_sections[picture] = readScreen();
}

void Transcript::endSection() {
    m_owned = readOwned();
    m_power = HeroManager::instance().getStrongestPower();
}

void Transcript::save() const {
    if (m_pictures.empty()) return;
    std::string text;
    for (const std::string& picture : m_pictures) text += picture + "\n" + m_sections.at(picture);
    if (!Files::replace(m_file, text)) throw std::runtime_error(m_file + " can't be written");
}
