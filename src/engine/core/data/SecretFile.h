#pragma once

#include "data/RecordStyle.h"

// For reading files that may hold passwords: messages, which get into logs, then quote no value:
//
//     readRecord<Settings>(text, "settings.json", {.context = &secretFile});
struct SecretFile : ReadContext {};
inline const SecretFile secretFile;
