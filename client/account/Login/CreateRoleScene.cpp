/*
 * Lets a new player pick a portrait and a name, and sends both to LoginManager. A selection in the
 * carousel calls selectRole(), which stores the position and rebuilds the figure in showRole().
 * The name goes from the input through submit() and findFault() to onRegisterRoleRequest(). A
 * refusal comes back as onRoleRefused(), which swaps the input for a label with the refused words
 * marked; showInput() swaps them back. m_position counts from 1 and must be set before showRole()
 * reads kRoleList.
 */
#include "Login/CreateRoleScene.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Login/IconBtnView.h"
#include "Looks/LookPictures.h"
#include "Looks/PlayerPictures.h"
#include "Serialize.h"
#include "UI/DragSelectContainer.h"
#include "Util/Text.h"
#include "Util/TextCheck.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "platform/Files.h"
#include "platform/Layout.h"
#include "platform/Random.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/lord/AppearanceTables.h"

REGISTER_SCENE(CreateRoleScene, "Login.CreateRoleScene");

namespace {

// Joins one random entry from each of the three lists, in this order.
std::string randomName() {
    static FileCache<nlohmann::json> lists(
        [] { return Files::parse(Files::read("tables/PlayerName.json").value_or("{}")); });
    std::string name;
    for (const char* part : {"first", "second", "thirdly"}) {
        const nlohmann::json& list = lists->at(part);
        name += randomOf(list).get<std::string>();
    }
    return name;
}

// Adds soldiers and riders on both sides of the lord.
void addHost(Node& holder, const std::string& tones) {
    constexpr Vec kFoot[] = {{236, 0}, {196, -4}, {156, -8}, {276, -14}, {226, -20}, {186, -24}, {146, -30}};
    constexpr Vec kRiders[] = {{92, -18}, {118, -40}};
    for (const float side : {-1.f, 1.f}) {
        const auto add = [&](const char* art, float scale, Vec place) {
            auto& man = holder.add(std::make_shared<Art>(Art::Picture{art, tones, scale}));
            man.setMirrored(side > 0);
            // The tables hold places for one side; the sign mirrors them. {236, 0} becomes x =
            // -236 and x = 236, both at y = -162.
            man.setPosition(side * place.x, place.y - 162);
        };
        for (const Vec place : kFoot) add("soldier-foot", 1.15f, place);
        for (const Vec place : kRiders) add("soldier-horse", 1.25f, place);
    }
}

}  // namespace

void CreateRoleScene::init() {
    Scene::init();
    // The id is kept here because a new sign-in rebuilds the server list and resets the manager's
    // choice to the stored account's server.
    if (const auto server = LoginManager::instance().getLoginServer()) m_server = server->getId();
    auto& backdrop = add(std::make_shared<Sprite>("MenuScene/createbg.jpg"), -1);
    backdrop.cover(getContentSize());
    backdrop.fillScreen();

    Node& layout = loadLayout("MenuScene/NodeUI/CreateRoleScene1");
    layout.setOpacity(0);
    layout.runAction(fadeIn(0.3f));
    layout.need("bg").setVisible(false);

    const Rect place = layout.need("juanzhou2").getBoundingBox();
    m_carousel = &layout.add(create<DragSelectContainer>(DragSelectContainer::Info{
        .width = place.width + 10, .height = place.height + 34, .space = 50, .isRound = true, .initSpeed = 300}));
    // Centres the carousel vertically on "juanzhou2": with a centre at 300 and a height of 134,
    // the bottom is at 233.
    m_carousel->setPlacement({.bottom = place.getCenterXY().y - m_carousel->getContentSize().height / 2});
    for (int i = 1; i <= static_cast<int>(std::size(kRoleList)); ++i) {
        auto view = create<IconBtnView>(kRoleList[i - 1]);
        view->setSelectHandler([this, i] { selectRole(i); });
        m_carousel->addItemNode(view);
    }
    // Through the select handler set above, this puts 1 into m_position. The scene isn't running
    // yet, so selectRole() stops there and showRole() has to be called directly.
    m_carousel->setItemToCenter(1);
    showRole();
    showInput();
    setPlayerIconNodeImage(layout.need<Sprite>("player1.touxiang1"), 2, "", IconBtnView::qualityOf(2));
    setPlayerIconNodeImage(layout.need<Sprite>("player2.touxiang1"), 3, "", IconBtnView::qualityOf(3));

    auto& name = need<TextInput>("name");
    name.setChangeHandler([this](const std::string&) {
        showInput();  // shows the input again instead of the refused name
        showSurname();
    });
    name.setReturnHandler([this] { submit(); });
    layout.need("random").onTap([this] {
        need<TextInput>("name").setString(randomName());
        showSurname();
        showInput();
    });
    layout.need("contentBg").setTouch({.onEnded = [this](const Touch&) { showInput(); }, .isScale = false});
    layout.need("button").onTap([this] { submit(); });
}

void CreateRoleScene::onEnter() {
    Audio::playMusic("Bg_Main.mp3");
    observe(LoginManager::instance());
    // The carousel stays hidden during the "start" animation. Then "player1" and "player2"
    // disappear and the carousel takes their place.
    m_carousel->showItem(false);
    Layout::play(*m_csNode, "start", [this] {
        for (const char* child : {"player1", "player2"}) need(child).setVisible(false);
        m_carousel->showItem(true);
    });
}

void CreateRoleScene::selectRole(int position) {
    // The position is stored even if the method returns here. Selecting the same portrait again
    // doesn't restart the animation.
    if (std::exchange(m_position, position) == position || !isRunning()) return;
    showRole();
    Layout::play(*m_csNode, "Start", [this] { Layout::play(*m_csNode, "Start2", nullptr, true); });
}

void CreateRoleScene::showRole() {
    constexpr float kBeside = 76, kGround = -205, kHeight = 162;  // kBeside: the place of the flag
    Node& layout = *m_csNode;
    const int id = kRoleList[m_position - 1];
    if (const Node* head = layout.find("head" + std::to_string(id)))
        layout.need("choose").setPosition(head->getPosition());
    Node& holder = layout.need("effect");
    // This removes the old flag, too, so m_flag must be set again before showSurname() uses it.
    holder.removeAllChildren();
    // The skeleton is chosen by position, while the head, the tones and the figure go by the id
    // from kRoleList.
    const auto flag = std::make_shared<Skeleton>("XuanRen" + std::to_string(m_position));
    const bool isLord = flag->hasFrames();  // the final figure is the lord himself
    if (!isLord) addHost(holder, "country" + std::to_string(id));
    m_flag = &holder.add(flag);
    m_flag->setPosition(isLord ? 0 : kBeside, kGround);
    if (!isLord) addPlayerFigure(holder, {0, kGround}, id, kHeight);
    showSurname();
    setPlayerIconNodeImage(layout.need<Sprite>("chosen.icon"), id, "", IconBtnView::qualityOf(id));
    m_flag->play("animation", true);
    layout.need("win_1").setVisible(false);
}

// The flag shows the first character of the name.
void CreateRoleScene::showSurname() { m_flag->setBanner(Text::getChar(need<TextInput>("name").getString(), 1)); }

void CreateRoleScene::showInput() {
    need("name").setVisible(true);
    need("nameText").setVisible(false);
}

std::string CreateRoleScene::findFault(const std::string& name) {
    // Without a default case, a compiler can warn when a new TextFault isn't handled. kInvalid
    // leaves the switch for the return at the end.
    switch (findNameFault(name)) {
        case TextFault::kNone: return "";
        case TextFault::kEmpty: return Serialize::text("Login_role_nil");
        case TextFault::kShort: return Serialize::text("Login_role_short");
        case TextFault::kLong: return Serialize::text("Login_role_long");
        case TextFault::kInvalid: break;
    }
    return Serialize::text("Login_role_invalid");
}

// Called when the player had to sign in again on this scene. The client then returns to the server that he had chosen.
void CreateRoleScene::onLoginLoginServer(int errorCode) {
    if (errorCode == 0) LoginManager::instance().onLoginGameServerRequest(m_server);
}

void CreateRoleScene::submit() {
    LoginManager& login = LoginManager::instance();
    // If the role has been created but its login was refused, only the login is repeated.
    if (const auto server = login.getLoginServer(); server && server->hasRole())
        return login.onLoginGameServerRequest(server->getId());
    const std::string name = need<TextInput>("name").getString();
    if (const std::string fault = findFault(name); !fault.empty()) {
        showTips(fault);
        showInput();  // shows the input again if the server has refused a name before
        return;
    }
    // No server is passed, so LoginManager uses its current login server. On success it goes on to
    // the role login by itself.
    login.onRegisterRoleRequest(name, kRoleList[m_position - 1]);
}

// Marks every byte that a found word covers, then cuts the name into runs of equal marks, so
// overlapping words share one pair of tags. For "abcd" with "ab" and "bc", bytes 0 to 2 are
// marked, and the result is "<R0>abc<A0>d".
std::string CreateRoleScene::markWords(const std::string& name, const std::vector<std::string>& words) {
    // The words are searched in the plain name, so that a match inside a colour tag is impossible.
    std::vector<bool> isMarked(name.size());
    for (const std::string& word : words) {
        // An empty word would be found at the same place again and again, and the loop below
        // wouldn't end.
        if (word.empty()) continue;
        for (size_t at = name.find(word); at != std::string::npos; at = name.find(word, at + word.size()))
            std::fill_n(isMarked.begin() + static_cast<ptrdiff_t>(at), word.size(), true);
    }
    std::string marked;
    for (size_t i = 0; i < name.size();) {
        size_t end = i;
        while (end < name.size() && isMarked[end] == isMarked[i]) ++end;
        // Escaping comes after the search, because it can change the length of the text and shift
        // the marked positions.
        const std::string piece = Label::escape(name.substr(i, end - i));
        marked += isMarked[i] ? "<R0>" + piece + "<A0>" : piece;
        i = end;
    }
    return marked;
}

void CreateRoleScene::onRoleRefused(const std::vector<std::string>& words) {
    auto& input = need<TextInput>("name");
    auto& text = need<Label>("nameText");
    // The name must be read before the input is emptied below; after that, just the label shows
    // it.
    text.setRichText(markWords(input.getString(), words));
    text.setVisible(true);
    input.setString("");
    input.setVisible(false);
}
