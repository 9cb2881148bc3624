#include "tools/pictures/Album.hpp"

#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <stdexcept>
#include <vector>

#include "base/Log.hpp"
#include "client/app/Game.hpp"
#include "client/foundation/start/DisplaySettings.hpp"
#include "client/foundation/start/Start.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Renderer.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/Inspector.hpp"

using namespace Gushmere::Client;

namespace {

constexpr const char* Sizes[] = {"1920x1080", "1280x720", "2560x1080", "1440x1080"};

// Creates an empty user folder for each run, so that the pictures don't depend on earlier saves and settings.
class EmptyFolder {
public:
    EmptyFolder() { std::filesystem::remove_all(Path); }
    ~EmptyFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(Path, ignored);
    }
    EmptyFolder(const EmptyFolder&) = delete;

    const std::filesystem::path Path =
        std::filesystem::temp_directory_path() / ("gushmere-pictures-" + std::to_string(getpid()));
};

void FillAlbum(const Pictures::AlbumOptions& wanted, const std::string& size, const std::string& language) {
    Engine::AppOptions options = GameOptions();
    if (std::sscanf(size.c_str(), "%dx%d", &options.Width, &options.Height) != 2)
        throw std::runtime_error("Bad --size");
    const EmptyFolder own;
    options.UserFolder = own.Path;
    Engine::App app(options);
    app.Renderer.WaitsForCapture = true;
    Begin(app, {.Language = language});
    if (wanted.HasReadableFont) DisplaySettings::SetReadableFont(true);
    const std::filesystem::path folder = wanted.Folder / size / language;
    std::filesystem::create_directories(folder);
    Engine::Hand hand(app, 0.1f);
    Gallery::Inspector inspector(app);
    bool isPage = false;
    const auto save = [&](const std::string& name) {
        hand.Save(folder / (name + ".png"));
        if (isPage) return;  // pages deliberately contain texts that are too long
        for (const auto& [what, more] : inspector.Look()) Base::Log("Pictures").Warn("{}: {}: {}", name, what, more);
    };
    Gallery::Stage stage(app, hand, save, wanted.Only);
    for (const Gallery::Exhibit& exhibit : Gallery::GetExhibits(wanted.Only)) {
        isPage = exhibit.IsPage;
        Gallery::Show(stage, exhibit);
    }
}

std::vector<std::string> GetLanguages() {
    Engine::AppOptions options = GameOptions();
    options.HasWindow = false;
    const EmptyFolder own;
    options.UserFolder = own.Path;
    Engine::App app(options);
    Begin(app);
    std::vector<std::string> names;
    constexpr std::string_view ending = "_mobile";
    for (const auto& [name, folder] : LanguageSettings::Instance()->localizationMap)
        if (name.ends_with(ending)) names.push_back(name.substr(0, name.size() - ending.size()));
    return names;
}

}  // namespace

void Pictures::MakeAlbum(const AlbumOptions& options) {
    int complaints = 0;
    Base::ConfigureLogging(
        [&](auto, std::string_view line) {
            ++complaints;
            std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
        },
        Base::LogLevel::Warn);
    const auto languages = options.Language.empty() ? GetLanguages() : std::vector{options.Language};
    const auto sizes =
        options.Size.empty() ? std::vector<std::string>(std::begin(Sizes), std::end(Sizes)) : std::vector{options.Size};
    for (const std::string& size : sizes) {
        for (const std::string& language : languages) FillAlbum(options, size, language);
    }
    Base::ConfigureLogging([](auto, std::string_view) {}, Base::LogLevel::Off);
    if (complaints > 0) throw std::runtime_error("The game complained " + std::to_string(complaints) + " times");
}
