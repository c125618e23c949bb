#pragma once

#include "NodeView.h"

// Holding the button to talk.
enum class VoiceState {
    kNone = 0,
    kRecording = 1,
    kCancel = 2  // the finger has left the button: letting go sends nothing
};

class VoiceStateView : public NodeView {
public:
    VoiceStateView() { fileName = "Common/NodeUI/VoiceStateView"; }
    void setState(VoiceState state);

private:
    VoiceState m_state = VoiceState::kNone;
};
