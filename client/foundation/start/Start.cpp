#include "client/foundation/start/Start.hpp"

#include "base/Options.hpp"
#include "client/foundation/running/AudioSettings.hpp"
#include "client/foundation/running/DeveloperMode.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"

namespace Gushmere::Client {

StartOptions ReadStartOptions(std::vector<std::string>& words) {
    StartOptions options;
    options.IsDeveloper = std::erase(words, "--developer") > 0;
    options.Language = Base::TakeOption(words, "--language").value_or("");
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
