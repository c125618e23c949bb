/*
 * Runs the real client frame by frame on a frozen clock, with a fake connection in place of the
 * network. SetUp() opens the game and puts a FakeLink into the Socket, which turns each request
 * into readable text and queues it for nextSent(). Messages of the server go the other way, from
 * protobuf text through arrive() into the link's events. Taps and drags are pushed into the input
 * as phases, each followed by a frame in which the game handles it. Errors are collected during
 * the test and judged in TearDown().
 */
#include "support/GameTest.h"

#include <google/protobuf/text_format.h>
#include <unistd.h>

#include <filesystem>
#include <memory>
#include <stdexcept>

#include "Main.h"
#include "Net/Socket.h"
#include "Setting.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/Log.h"
#include "proto/Bag.pb.h"

using google::protobuf::Message;

namespace {
constexpr float kFrame = 1 / 60.f;
// The same moment as kNow, in milliseconds.
constexpr int64_t kStart = 1'700'000'000'000;

// Looks the type up by its name among the messages that are linked into the program. Returns null
// if there is none.
std::unique_ptr<Message> messageOf(const std::string& name) {
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName("msg." + name);
    if (!type) return nullptr;
    return std::unique_ptr<Message>(google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

class EmptyScene : public Scene {};

bool isIgnored(Vec place) { return Application::instance().input().isIgnored(*g_scene, place); }

// A folder for the files that a test writes. Each process has its own, because several processes run tests at the same
// time.
std::filesystem::path ownFolder() {
    return std::filesystem::temp_directory_path() / ("warlords-test-" + std::to_string(getpid()));
}
}  // namespace

// Raises no event. The client remains unconnected until the test calls answer().
void FakeLink::connect(const std::string& host, int port, Mode) {
    address = host + ":" + std::to_string(port);
    m_connected = false;
}

void FakeLink::answer(bool succeeded) {
    m_connected = succeeded;
    if (succeeded)
        m_events.onConnected();
    else
        m_events.onFailed();
}

// Command 11003 is stored as "msgc11003". If no such message type exists, the request is still
// recorded, but with an empty text.
void FakeLink::send(int command, std::string_view bytes) {
    const std::string name = "msgc" + std::to_string(command);
    std::string text;
    if (const auto message = messageOf(name)) {
        message->ParseFromArray(bytes.data(), static_cast<int>(bytes.size()));
        text = message->ShortDebugString();
    }
    sent.push_back({command, name, text});
}

void FakeLink::lose() {
    // Set before the event, so that a listener that asks isConnected() already gets false.
    m_connected = false;
    m_events.onLost();
}

void GameTest::SetUp() {
    std::filesystem::remove_all(ownFolder());
    Files::setWritablePath(ownFolder().string());
    Clock::freeze(kStart);
    g_setting = {.isDebug = true};
    // The error message follows the call stack.
    Device::setCrashReporter([this](const std::string&, const std::string& content) {
        // Keeps what follows the last line break with a tab: "a\n\tb\n\tboom" becomes "boom".
        m_errors.push_back(content.substr(content.rfind("\n\t") + 2));
    });
    Application::instance().open(
        {.window = false, .draws = false},
        [this] {
            startClient();
            auto fake = std::make_unique<FakeLink>();
            // The Socket becomes the owner. This plain pointer is valid only as long as the Socket
            // keeps the link.
            m_link = fake.get();
            Socket::instance().setLink(std::move(fake));
        },
        stopClient);
    switchScene<EmptyScene>();
    frame();
}

void GameTest::TearDown() {
    // The reporter is still set here, so errors while the game closes also fail the test. It must
    // be reset afterwards, because it refers to this fixture.
    Application::instance().close();
    Clock::unfreeze();
    std::filesystem::remove_all(ownFolder());
    Device::setCrashReporter(nullptr);
    if (!m_expectsErrors) {
        for (const std::string& error : m_errors) ADD_FAILURE() << "the game reported an error: " << error;
    }
}

// Returns the list itself, not a copy, so a reference to it also shows errors that come later.
std::vector<std::string>& GameTest::expectErrors() {
    m_expectsErrors = true;
    return m_errors;
}

// The last step is shorter if the time isn't a multiple of a frame: wait(0.02f) runs one frame of
// 1/60 second and one of about 0.0033. A rest below 1e-4 counts as a rounding error. The clock
// advances first, so that the frame sees the new time.
void GameTest::wait(float seconds) {
    for (; seconds > 1e-4f; seconds -= kFrame) {
        const float step = std::min(seconds, kFrame);
        Clock::advance(step);
        Application::instance().frame(step);
    }
}

// If the text can't be parsed, the test fails and the client receives nothing.
void GameTest::arrive(Message& message, const std::string& text) {
    if (!google::protobuf::TextFormat::ParseFromString(text, &message)) {
        ADD_FAILURE() << "not a " << message.GetTypeName() << ": " << text;
        return;
    }
    m_link->arrive(commandOf(message), message.SerializePartialAsString());
}

Dialog& GameTest::needDialog(std::string_view className) {
    Dialog* dialog = scene().getDialog(className);
    if (!dialog) throwMissingDialog(className);
    return *dialog;
}

void GameTest::throwMissingDialog(std::string_view className) {
    std::string open;
    for (const auto& dialog : scene().getAllDialogs()) open += " " + dialog->getName();
    throw std::runtime_error("the dialog " + std::string(className) + " isn't open; open are:" + open);
}

void GameTest::tap(Node& owner, std::string_view path) {
    const auto place = [&] { return (path.empty() ? owner : owner.need(path)).worldBox().getCenterXY(); };
    while (isIgnored(place())) frame();  // the node can move meanwhile
    tapAt(place());
}

void GameTest::tapAt(Vec point) {
    while (isIgnored(point)) frame();
    // Checked after the loop, because its frames run the client, which can send requests
    // meanwhile.
    if (const auto& waiting = Socket::instance().getWaiting(); !waiting.empty())
        throw std::runtime_error("the client ignores this tap, because it waits for the reply " +
                                 waiting[0].toString());
    m_lastTap = point;
    clickAgain();
}

void GameTest::aimAt(Node& owner, std::string_view path) {
    wait(1.5f);
    Application::instance().input().push(Input::Phase::Moved, Touch::kMouse, owner.need(path).worldBox().getCenterXY());
    frame();
}

// Press and release get a frame each, so a click takes two frames. The place is the one of the
// last tapAt(), which tap() uses as well.
void GameTest::clickAgain() {
    for (const auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
        Application::instance().input().push(phase, 0, m_lastTap);
        frame();
    }
}

void GameTest::setItems(int itemId, int count, int id) {
    push<msg::msgs10600>("bag_item_list { id: " + std::to_string(id) + " type_id: " + std::to_string(itemId) +
                         " num: " + std::to_string(count) + " }");
}

// Moves in equal steps, one per frame: 0.11 seconds give 6 steps, as 6.6 is cut off. At least one
// move is made, even if `time` is 0. Unlike tapAt(), this doesn't check whether the client waits
// for a reply.
void GameTest::drag(Vec from, Vec to, float time) {
    while (isIgnored(from)) frame();
    Input& input = Application::instance().input();
    input.push(Input::Phase::Began, 0, from);
    frame();
    const int steps = std::max(1, static_cast<int>(time / kFrame));
    for (int i = 1; i <= steps; ++i) {
        input.push(Input::Phase::Moved, 0, from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)));
        frame();
    }
    input.push(Input::Phase::Ended, 0, to);
    frame();
}

std::string GameTest::textOf(const Node& owner, std::string_view path) { return owner.need<Label>(path).getString(); }

// A node counts as shown only if all its ancestors are visible, too. Opacity and position don't
// matter.
bool GameTest::isShown(const Node& owner, std::string_view path) {
    for (const Node* node = &owner.need(path); node; node = node->getParent()) {
        if (!node->isVisible()) return false;
    }
    return true;
}

// Finds only direct children of the scene that are named "Tips", in the order of the children.
std::vector<std::string> GameTest::tips() {
    std::vector<std::string> texts;
    for (const auto& child : scene().getChildren()) {
        if (child->getName() == "Tips") texts.push_back(textOf(*child, "content"));
    }
    return texts;
}

// Returns an empty string if nothing is left, while a request without fields gives "msgc11003 {}".
// Callers can therefore loop until the result is empty.
std::string GameTest::nextSent() {
    if (m_link->sent.empty()) return "";
    // Must be a copy, because pop_front() destroys the element.
    const FakeLink::Sent sent = m_link->sent.front();
    m_link->sent.pop_front();
    return sent.name + " {" + sent.text + "}";
}
