#pragma once

#include "data/RecordStyle.h"

// How a file is read that may hold passwords: no value gets into messages, and with them into logs.
//
//     readRecord<Settings>(text, "settings.json", {.context = &secretFile});
struct SecretFile : ReadContext {};
inline const SecretFile secretFile;
