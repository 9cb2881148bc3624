#include "client/foundation/start/Start.hpp"

#include <algorithm>
#include <stdexcept>

#include "client/foundation/running/AudioSettings.hpp"
#include "client/foundation/running/DeveloperMode.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"

namespace Gushmere::Client {

StartOptions ReadStartOptions(std::vector<std::string>& words) {
    StartOptions options;
    options.IsDeveloper = std::erase(words, "--developer") > 0;
    const auto found = std::find(words.begin(), words.end(), "--language");
    if (found == words.end()) return options;
    if (found + 1 == words.end()) throw std::runtime_error("--language needs a language, like english");
    options.Language = found[1];
    words.erase(found, found + 2);
    return options;
}

void Begin(Engine::App& app, const StartOptions& options) {
    SetRunningApp(app);
    DeveloperMode::Instance()->IsOn = options.IsDeveloper;
    LanguageSettings::Instance()->ChooseAtStart(options.Language, options.SystemLanguages);
    InputManager::Instance();  // creates the input actions, which must exist before the first frame
    AudioSettings::Instance()->Apply();
}

}  // namespace Gushmere::Client
