#pragma once

// Builds the client, up to its first scene; and takes it all down again. The application calls them at its start, at
// its end and around a restart. False when a step failed, which is then reported and ends the start.
bool startClient();
void stopClient();
