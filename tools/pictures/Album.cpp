#include "tools/pictures/Album.hpp"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <functional>
#include <stdexcept>
#include <vector>

#include "base/Log.hpp"
#include "client/app/Game.hpp"
#include "client/app/LevelWords.hpp"
#include "client/app/LoadingScreenManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/helpers/Settings.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/running/Start.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/BuyButton.hpp"
#include "client/hud/menus/LevelIntro.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/hud/menus/StartLevelLoadoutMenu.hpp"
#include "client/hud/upgrades/OfferButton.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LevelScript.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/hints/LevelHints.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "client/report/LevelExcerpt.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "engine/input/Hand.hpp"
#include "tools/pictures/Exhibition.hpp"
#include "tools/scripted-player/ScriptedPlayer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

constexpr const char* Sizes[] = {"1920x1080", "1280x720", "2560x1080", "1440x1080"};
constexpr int Spring = 2000;  // a tick with rigs and wagons at work

// One language in one size.
class Album {
public:
    Album(const Pictures::AlbumOptions& wanted, const std::string& size, const std::string& language)
        : only(wanted.Only), folder(wanted.Folder / size / language), app(MakeOptions(size)), hand(app, 0.1f) {
        std::filesystem::create_directories(folder);
        Begin(app, {.Language = language});
    }

    void Fill() {
        ShowTowns();
        for (const std::string& province : GetProvinces()) ShowProvince(province);
        ShowProvince("deepmode");
        ShowObjects();
        ShowOffers();
        ShowHints();
        ShowDeals();
        ShowFullReport();
        ShowPopups();
        ShowLoading();
    }

private:
    static Engine::AppOptions MakeOptions(const std::string& size) {
        Engine::AppOptions options = GameOptions();
        if (std::sscanf(size.c_str(), "%dx%d", &options.Width, &options.Height) != 2)
            throw std::runtime_error("Bad --size");
        options.UserFolder = std::filesystem::temp_directory_path() / "gushmere-pictures";
        return options;
    }

    bool IsWanted(const std::string& name) const { return name.find(only) != std::string::npos; }

    // These need no level played before.
    bool IsOfOwnScene() const {
        return only.starts_with("offer") || only.starts_with("deals") || only.starts_with("hint") ||
               only.starts_with("objects") || only.starts_with("town") || only.starts_with("popup") ||
               only.starts_with("level") || only.starts_with("loading");
    }

    void Save(const std::string& name) {
        if (!IsWanted(name)) return;
        hand.Step(2);
        hand.Save(folder / (name + ".png"));
    }

    Engine::Scene& Play(const std::string& province, int untilTick = Spring,
                        const std::function<void(LevelConfig&)>& change = {}) {
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        const bool isDeep = province == "deepmode";
        scenes.LevelGenInput.reset();
        scenes.DeepModeLevelGenInput.reset();
        if (isDeep) {
            scenes.DeepModeLevelGenInput = MakeDeepModeInput(7);
        } else {
            scenes.LevelGenInput = MakeLevelInput(7, province);
            scenes.LevelGenInput->StartingMoney = 6000;
        }
        scenes.LevelConfig = GetUsualRules(isDeep);
        if (change) change(*scenes.LevelConfig);
        scenes.TenantLevelInput = TenantLevelInput{3};
        Engine::Scene& scene = scenes.LoadLevel();
        hand.Step(2);
        LevelScript& script = LevelScript::Of(scene);
        Level& level = *script.level;
        script.isReplaySkipping = true;
        PlayStyle style = *FindPlayStyle("sound");
        style.LeavesEarly = false;
        ScriptedPlayer player(level, style);
        while (level.Data().CurrentTick < untilTick && !level.Data().Done) {
            player.Play();
            level.DoTick();
        }
        script.isReplaySkipping = false;
        hand.Step(8);
        return scene;
    }

    void ShowProvince(const std::string& province) {
        const bool isDeep = province == "deepmode", isFirst = province == GetProvinces().front();
        const bool showsAll = (isDeep || isFirst) && !IsOfOwnScene();
        if (!showsAll && !IsWanted("level-" + province)) return;
        Engine::Scene& scene = Play(province);
        Save("level-" + province);
        if (!showsAll) return;
        ShowMenus(scene, isDeep);
        if (isFirst) {
            ShowPlacing(scene);
            ShowIntros(scene);
            ShowLoadout(scene);
            ShowPeople(scene);
        }
        ShowReport(scene, isDeep ? "deep-report-" : "report-");
    }

    void ShowMenus(Engine::Scene& scene, bool isDeep) {
        MenuListener& menus = MenuListener::Of(scene);
        for (size_t i = 0; i < menus.GetNode().ChildCount(); ++i) {
            const std::string id = menus.GetNode().GetChild(i).GetId();
            if (isDeep != (id == "depthMenu")) continue;  // the others look the same there
            menus.OpenMenu(id);
            Save("menu-" + id);
            menus.CloseAll();
        }
    }

    // Each thing that is bought by placing it, under a finger.
    void ShowPlacing(Engine::Scene& scene) {
        for (const BuyButton* button : scene.GetRoot().GetAllBelow<BuyButton>()) {
            const std::string& id = button->GetNode().GetId();
            if (!button->GetNode().IsActiveInScene() || !button->IsAvailable() || !IsWanted("placing-" + id)) continue;
            const Engine::PixelPoint at = hand.ToPixels({12, button->IsUnderground() ? -10.f : 2.f});
            hand.Click(id);
            hand.Press(at);
            hand.Wait(0.5f);
            Save("placing-" + id);
            PlacementMode::Of(scene).End();
            hand.Release(at);
        }
    }

    void ShowIntros(Engine::Scene& scene) {
        LevelIntro& intro = LevelIntro::Of(scene);
        for (const bool isOnline : {false, true}) {
            isOnline ? intro.ShowMpSingleGame(true) : intro.ShowChallenge();
            Save(isOnline ? "intro-online" : "intro-challenge");
            intro.StartLevel();
        }
    }

    void ShowLoadout(Engine::Scene& scene) {
        LevelConfig rules = *SceneSwitcher::Instance()->LevelConfig;
        auto& menu = scene.Find("hud")->AddTemplate<StartLevelLoadoutMenu>("hud/loadout");
        menu.GetNode().SetLayer("menu");
        menu.Init(MakeDeepModeInput(7), rules);
        Save("loadout");
        menu.GetNode().Destroy();
        hand.Step();
    }

    void ShowDeals() {
        if (!IsWanted("deals")) return;
        Engine::Scene& scene = Play(GetProvinces().front(), Spring, [](LevelConfig& rules) {
            rules.CompanyDealStart = Fix32(1200);
            rules.CompanyDealReduction = Fix32(100);
        });
        Save("deals");
        hand.Click("deal");
        hand.Wait(4);
        Save("deals-offer");
        Level& level = *LevelScript::Of(scene).level;
        level.CompanyTakeDeal(level.Data().Companies[0]);
        hand.Wait(4);
        Save("deals-taken");
    }

    // All that a level can show, at its usual look and in snow.
    void ShowObjects() {
        Pictures::Exhibition exhibition(
            hand,
            [this](const std::string& province, const auto& change) -> Engine::Scene& {
                return Play(province, 0, change);
            },
            [this](const std::string& name) { Save(name); });
        for (const char* province : {"fertile", "snow"})
            exhibition.Show(province,
                            [this](const std::string& name) { return IsWanted(name) || only.starts_with(name); });
    }

    // Each kind of offer once.
    void ShowOffers() {
        if (!only.empty() && only.find("offer") == std::string::npos) return;
        Engine::Scene& scene = Play(GetProvinces().front(), 0, Pictures::WithOffers);
        Level& level = *LevelScript::Of(scene).level;
        level.Data().Money = Fix64(30000);
        const auto build = [](int from, auto fits, auto buy) {
            while (!fits(Fix32(from))) ++from;
            return buy(Fix32(from));
        };
        const auto buildSilo = [&](int from) {
            return build(
                from, [&](Fix32 i) { return level.SiloFits(i); }, [&](Fix32 i) { return level.BuySilo(i); });
        };
        build(
            -250, [&](Fix32 i) { return level.RigFits(i); }, [&](Fix32 i) { return level.BuyRig(i); });
        buildSilo(-100);
        for (int i = 0; i < 2; ++i) {
            Silo* silo = buildSilo(50);
            while (silo && !level.SiloIsMaxTier(*silo) && level.UpgradeSilo(*silo)) continue;
        }
        hand.Step(20);
        std::vector<std::string> shown;
        for (OfferButton* offer : scene.GetRoot().GetAllBelow<OfferButton>()) {
            const std::string id = offer->GetNode().GetId();
            if (!offer->GetNode().IsActiveInScene() || std::find(shown.begin(), shown.end(), id) != shown.end())
                continue;
            shown.push_back(id);
            UpgradeButtonUI::Of(scene).Show({.Description = [offer] { return offer->Description(); },
                                             .Price = [offer] { return offer->Price(); },
                                             .BuyCallback = [] { return false; },
                                             .IsOffered = [] { return true; },
                                             .Owner = &offer->GetNode()});
            Save("offer-" + id);
            UpgradeButtonUI::Of(scene).Hide();
        }
    }

    void ShowHints() {
        if (!only.empty() && only.find("hint") == std::string::npos) return;
        Engine::Scene& scene = Play(GetProvinces().front());
        Level& level = *LevelScript::Of(scene).level;
        HintBalloon& balloon = HintBalloon::Of(scene);
        Elbow &foot = level.Data().Rigs[level.Data().Rigs.Count() - 1].Elbow(), &inlet = level.Data().Elbows[0];
        LevelHints::Of(scene).Explain(foot);
        hand.Wait(0.8f);
        Save("hint-drag");
        LevelHints::Of(scene).Explain(inlet);
        Save("hint-inlet");
        balloon.SayUnder("hint_fast_forward", *scene.Find("hud/fastForward"));
        Save("hint-fast-forward");
        const Well& well = level.Data().Wells[0];
        const GushmereHelper& places = GushmereHelper::Of(scene);
        for (const char* key : {"hint_well_passed", "hint_well_waits"}) {
            balloon.SayAt(key, places.ToWorldPosition(well.Position), well.Radius.Float() * places.WorldScale());
            Save(key);
        }
        for (const char* key : {"hint_broke", "hint_broke_without_loan"}) {
            balloon.SayInSky(key);
            Save(key);
        }
        balloon.Hide();
        for (Elbow& joint : level.Data().Elbows) {
            const PipePlan plan = PipePlan::Make(level, joint, inlet.Position);
            if (joint.Destroyed || plan.Refusal) continue;
            PipePlanner::Of(scene).Show(plan, joint);
            break;
        }
        Save("hint-to-inlet");
        PipePlanner::Of(scene).Hide();
    }

    void ShowPeople(Engine::Scene& scene) {
        GuyManager& guys = GuyManager::Of(scene);
        for (const GuyMap& guy : GuyMapping::Get().guyMaps) {
            if (!IsWanted("person-" + guy.guyID)) continue;
            GuyDialog dialog(guy.guyID, {-20, 0}, {-20, 0});
            dialog.Dialog = Localization::GetString(
                "company_deal_offer", {"price", "¥1'250", "company", Localization::GetString("right_inc")});
            dialog.HasOkButton = dialog.HasCancelButton = dialog.PauseGame = true;
            dialog.WalkGuy = false;
            guys.QueueGuyDialog(std::move(dialog));
            hand.Wait(0.5f);
            Save("person-" + guy.guyID);
            guys.EmptyQueueAndClosePanel();
            hand.Wait(0.2f);
        }
    }

    void ShowReport(Engine::Scene& scene, const std::string& prefix) {
        if (!only.empty() && prefix.find(only) == std::string::npos && only.find("report") == std::string::npos) return;
        Level& level = *LevelScript::Of(scene).level;
        if (!level.Data().Done) level.EndNow();
        while (!level.Data().Done) level.DoTick();
        hand.Step(5);
        ShowPages(prefix);
    }

    // A campaign's level with every line, slice and price that there can be.
    void ShowFullReport() {
        if (!only.empty() && only.find("report") == std::string::npos) return;
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        const auto rules = GetLevelRules("underground");
        LevelStats stats(rules, 365);
        stats.LastDayStatsTracked = 364;
        for (size_t day = 0; day < 365; ++day) {
            const auto wave = [day](double size, double days) {
                return Fix64(size * (1 + std::sin(double(day) / days)));
            };
            stats.DayProfit[day] = wave(20000, 60);
            stats.DayOilSupply[day] = wave(900, 12);
            for (size_t buyer = 0; buyer < 2; ++buyer) {
                stats.DayOilCompanyPrices[buyer][day] = Fix32(1 + 0.4 * std::sin(double(day) / 20 + double(buyer)));
                stats.DayPetrolCompanyPrices[buyer][day] = Fix32(3 + std::sin(double(day) / 30 + double(buyer)));
            }
        }
        int amount = 300;
        for (Fix64* one :
             {&stats.Interest, &stats.LandLeasePayback, &stats.EarlyWithdrawalBonus, &stats.OilDepletedBonus,
              &stats.GasDepletedBonus, &stats.WaterDepletedBonus, &stats.AllOilSoldBonus, &stats.NoSpillageBonus,
              &stats.SpillageFine, &stats.SpentOnWagon, &stats.SpentOnScanner, &stats.SpentOnDowser, &stats.SpentOnMole,
              &stats.SpentOnSilo, &stats.SpentOnSuperSilo, &stats.SpentOnDrillUpgrade, &stats.SpentOnRig,
              &stats.SpentOnElbowClose})
            *one = Fix64(amount += 170);
        for (auto* tiers : {&stats.SpentOnSpeedUpgrade, &stats.SpentOnSiloUpgrade, &stats.SpentOnPipe,
                            &stats.SpentOnWagonUpgrade, &stats.DealWithCompany})
            for (Fix64& one : *tiers) one = Fix64(amount += 110);
        for (auto* sold : {&stats.OilSoldToCompany, &stats.PetrolSoldToCompany, &stats.EarnedFromOilCompany,
                           &stats.EarnedFromPetrolCompany})
            for (Fix64& one : *sold) one = Fix64(amount += 11234);
        stats.CalcSpendings();
        scenes.Reset();
        scenes.LevelStats = stats;
        scenes.DeepModeLevelStats.reset();
        scenes.IsCampaign = true;
        CampaignManager::Instance()->LastOccasionDebt = 1200;
        scenes.LoadExcerpt(false);
        hand.Step(2);
        ShowPages("full-report-");
        scenes.Reset();
    }

    void ShowPages(const std::string& prefix) {
        for (Engine::Scene* open : app.GetScenes()) {
            for (const LevelExcerpt* report : open->GetRoot().GetAllBelow<LevelExcerpt>()) {
                Engine::Node& tabs = *report->summaryTab->GetNode().GetParent();
                for (size_t i = 0; i < tabs.ChildCount(); ++i) {
                    const Engine::Node& tab = tabs.GetChild(i);
                    if (!tab.IsActive()) continue;
                    hand.Click(tab.GetId());
                    Save(prefix + tab.GetId());
                    if (tab.GetId() != "graphsTab" || prefix.starts_with("deep")) continue;
                    report->graphs->ToggleGraph(0);  // barrels beside money
                    Save(prefix + "graphs-mixed");
                }
            }
        }
    }

    void ShowPopups() {
        if (!only.empty() && only.find("popup") == std::string::npos) return;
        const auto show = [&](const std::string& name, const std::function<void()>& open) {
            open();
            Save("popup-" + name);
            Engine::Node& overlay = app.GetOverlay().GetRoot();
            for (size_t i = overlay.ChildCount(); i > 0; --i) overlay.GetChild(i - 1).Destroy();
            hand.Step();
        };
        Play(GetProvinces().front());
        show("quit", [] { CloseApplicationDialog::DisplayPopup(); });
        show("no-connection", [] { NoConnectionPopup::Display(); });
        for (const char* key : {"level_save_failed", "progress_load_error_body", "level_broken"})
            show(key, [&] { GlobalPopup::Display(Localization::GetString(key)); });
        show("loan", [] {
            GlobalPopupConfig config;
            config.BodyText = Localization::GetString("loan_confirmation", {"amount", "¥1'000"});
            config.HasOkButton = config.HasCancelButton = config.HasCloseButton = true;
            config.OkButtonText = Localization::GetString("ok");
            config.CancelButtonText = Localization::GetString("cancel");
            GlobalPopup::Display(std::move(config));
        });
    }

    // Each town early, in the middle and full, and behind every door of the full one.
    void ShowTowns() {
        for (const char* town : {"gushmere", "vantrel", "underground"}) {
            for (const auto& [when, occasion] : {std::pair{"early", 1}, {"middle", 3}, {"full", 9}}) {
                const std::string name = std::string("town-") + town + "-";
                if (!IsWanted(name + when) && !only.starts_with(name)) continue;
                MainStreet& street = OpenTown(town, occasion);
                Save(name + when);
                if (occasion == 9) ShowBuildings(street, name);
            }
        }
        SceneSwitcher::Instance()->Reset();
    }

    MainStreet& OpenTown(const char* town, int occasion) {
        CampaignManager& campaigns = *CampaignManager::Instance();
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        SetBool("Settings.ShowTutorials", false);
        campaigns.CurrentSaveName = "album";
        campaigns.StartCampaign(campaigns.FindCampaign(town), 77, "");
        campaigns.CampaignData()->Occasion = occasion;
        scenes.Reset();
        scenes.IsCampaign = true;
        Engine::Scene& scene = scenes.LoadScene("town");
        hand.Wait(4);
        return MainStreet::Of(scene);
    }

    void ShowBuildings(MainStreet& street, const std::string& prefix) {
        for (int i = 1; i <= static_cast<int>(BuildingType::SALOON3); ++i) {
            const auto type = static_cast<BuildingType>(i);
            if (type == BuildingType::UNDERGROUND) continue;  // a screen of its own
            const MainStreetBuilding* building = street.FindBuilding(type);
            if (!building || !building->GetNode().IsActiveInScene() || !IsWanted(prefix + NameOf(type))) continue;
            street.guyManager->EmptyQueueAndClosePanel();
            street.BuildingClicked(BuildingType::NONE);
            hand.Step(2);
            street.BuildingClicked(type);
            hand.Wait(3);
            Save(prefix + NameOf(type));
        }
    }

    void ShowLoading() {
        if (!only.empty() && !only.starts_with("loading")) return;
        LoadingScreenManager& screen = LoadingScreenManager::Instance();
        Engine::Promise<> answer;
        screen.AddLoadingPromise([answer] { return answer; });
        SceneSwitcher::Instance()->LoadMenu(MenuState::START);
        for (const Tip& tip : TipList::Get()) {
            screen.ShowTip(&tip);
            Save("loading-" + tip.NameLocalizationKey);
        }
        answer.Resolve();
        Save("loading-continue");
        LoadingScreenManager::Deactivate();
    }

    std::string only;
    std::filesystem::path folder;
    Engine::App app;
    Engine::Hand hand;
};

std::vector<std::string> GetLanguages() {
    Engine::AppOptions options = GameOptions();
    options.HasWindow = false;
    options.UserFolder = std::filesystem::temp_directory_path() / "gushmere-pictures";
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
        for (const std::string& language : languages) Album(options, size, language).Fill();
    }
    Base::ConfigureLogging([](auto, std::string_view) {}, Base::LogLevel::Off);
    if (complaints > 0) throw std::runtime_error("The game complained " + std::to_string(complaints) + " times");
}
