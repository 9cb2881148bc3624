#pragma once
#include <span>

#include "core/level/ConfigModifiers.hpp"
#include "core/level/LevelConfig.hpp"

namespace Gushmere::Campaign {

// Applies the edits in their order, which matters.
inline void ApplyEdits(EditableRecord record, std::span<const SerializableModifier> edits) {
    for (const SerializableModifier& edit : edits) edit.Deserialize()->Apply(record);
}

// The same for the saloon's deals, after all inventions: a price that is better without a deal stays as it is.
void ApplyDeals(LevelConfig& rules, std::span<const SerializableModifier> edits);

// The number in the rules that an edit changes; null if it changes none.
const Fix32* FindValue(LevelConfig& rules, const SerializableModifier& edit);

}  // namespace Gushmere::Campaign
