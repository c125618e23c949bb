#include "NodeView.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Label.h"

// The state while the player holds the button for a voice message. This version has no such button.
enum class VoiceState {
    kNone = 0,
    kRecording = 1,
    kCancel = 2  // the finger has left the button, so releasing it sends nothing
};

class VoiceStateView : public NodeView {
public:
    VoiceStateView() { fileName = "Common/NodeUI/VoiceStateView"; }
    void setState(VoiceState state);

private:
    VoiceState m_state = VoiceState::kNone;
};

void VoiceStateView::setState(VoiceState state) {
    if (std::exchange(m_state, state) == state) return;
    const bool isRecording = state == VoiceState::kRecording;
    need("recording").setVisible(isRecording);
    need("cancel").setVisible(!isRecording);
    need<Label>("text").setString(Serialize::text(isRecording ? "chat_VoiceState_1" : "chat_VoiceState_2"));
    for (int i = 1; Node* level = find("recording.level" + std::to_string(i)); ++i) {
        level->stopAllActions();
        // Enough rounds for any voice message. An endless animation would be drawn in fewer frames, too few for these
        // short fades.
        constexpr int kRounds = 1000;
        if (isRecording)
            level->runAction(repeat(sequence(delay(0.15f * static_cast<float>(i)), fadeTo(0.1f, 255),
                                             delay(0.5f - 0.1f * static_cast<float>(i)), fadeTo(0.1f, 60)),
                                    kRounds));
    }
}

static const bool voiceRegistered = (
    Scene::views().voiceState =
        [](std::shared_ptr<Node> sign, int state) {
            if (!sign) sign = create<VoiceStateView>();
            static_cast<VoiceStateView&>(*sign).setState(static_cast<VoiceState>(state));
            return sign;
        },
    true);
