#pragma once
#include <span>

#include "core/level/ConfigModifiers.hpp"

namespace Gushmere::Campaign {

// Front to back: edits don't commute.
inline void ApplyEdits(EditableRecord record, std::span<const SerializableModifier> edits) {
    for (const SerializableModifier& edit : edits) edit.Deserialize()->Apply(record);
}

}  // namespace Gushmere::Campaign
