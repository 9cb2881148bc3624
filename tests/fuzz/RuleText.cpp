#include "base/Files.hpp"
#include "base/Log.hpp"
#include "core/level/ConfigModifiers.hpp"
#include "core/level/Level.hpp"
#include "core/level/PlayableRules.hpp"
#include "core/records/Json.hpp"
#include "tests/folders/Folders.hpp"
#include "tests/fuzz/Damage.hpp"

// Any text must either be refused or become a record that can be written and read again. Any rules must either be
// refused or result in a level.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere;
    static const std::string rules = Base::ReadText(SourceFolder + "/data/rules/Configs/level/classic.json");
    static const std::string edits =
        R"([{"Type": "additive", "Name": "RigPrice", "Value": {"m_rawValue": 1}, "Tier": 2}])";
    static const bool quiet = (Base::ConfigureLogging([](auto, std::string_view) {}), true);
    if (!quiet || size == 0) return 0;
    const std::string& sound = data[0] % 2 ? rules : edits;
    const Base::Bytes bytes = Testing::Damage({sound.begin(), sound.end()}, data + 1, size - 1);
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    try {
        if (data[0] % 2) {
            const auto read = FromJson<LevelConfig>(text);
            const std::string written = ToJson(read);
            if (ToJson(FromJsonStrictly<LevelConfig>(written)) != written) __builtin_trap();
            const auto level = TryRules(read);
            for (int i = 0; i < 20 && !level->Data().Done; ++i) level->DoTick();
        } else {
            auto config = FromJson<LevelConfig>(rules);
            for (const auto& edit : FromJson<std::vector<SerializableModifier>>(text))
                edit.Deserialize()->Apply(config);
            TryRules(config);
        }
    } catch (const JsonError&) {
    } catch (const std::logic_error&) {  // expected for unplayable rules and edits of an unknown type
    }
    return 0;
}
