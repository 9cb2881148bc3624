#include <algorithm>
#include <cmath>
#include <memory>
#include <numbers>
#include <string>
#include <utility>
#include <vector>

#include "client/campaign/TenantNames.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/AuctionScroll.hpp"
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/screens/FlyingCoins.hpp"
#include "client/screens/map/Bidder.hpp"
#include "client/screens/stocks/StockRoom.hpp"
#include "core/campaign/StockAuction.hpp"
#include "core/campaign/TenantData.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

using namespace Engine;

constexpr float GrowSeconds = 0.45f, Overshoot = 0.35f;
constexpr float Top = 90, CogTurn = 0.8f;
constexpr float Haste = 0.6f;  // towards the end, the clock ticks up to 60 % faster
constexpr float GavelSeconds = 0.4f;
constexpr int MostShares = 8, MoneyPerBundle = 3000;

static std::string GetDividerText(int startingPrice, int quarters) {
    return FormatPrice(startingPrice * 0.25 * quarters);
}

// A tenant's portrait at the edge of the auction clock. It marks the highest price that the tenant can afford.
class StockExchangeToken : public Component {
public:
    GUSHMERE_MEMBERS((Child<Image>, iconImage),
                     (Child<Node>, tip),  // the portrait's metal tip, which points at the auction clock
                     (Child<Node>, face), (float, enlargementFactor, 1.35f))

    void Setup(const Campaign::TenantData& tenant) {
        money = tenant.Money();
        if (const TenantMap* look = TenantMapping::Get().Find(tenant.Name)) iconImage->Picture = look->tokenSprite;
    }

    int GetMoney() const { return money; }  // the money at the beginning of the auction

    void Place(Vec2 position, float angle) {
        GetNode().SetPosition(position);
        tip->SetAngle(angle - 90);
    }

    // Enlarges the portrait once. Returns false if it was already enlarged.
    bool Enlarge() { return !std::exchange(isEnlarged, true); }

    void Update() override {
        if (!isEnlarged || grown >= 1) return;
        grown = std::min(1.f, grown + GetClock().Delta / GrowSeconds);
        const float bounce = std::sin(grown * std::numbers::pi_v<float>) * Overshoot;
        face->SetScale(1 + (enlargementFactor - 1) * grown + bounce);
    }

private:
    int money = 0;
    bool isEnlarged = false;
    float grown = 0;  // the progress of the enlargement, from 0 to 1
};
ENGINE_COMPONENT(StockExchangeToken);

// A share auction with a falling price, shown by the town's clock. The first tenant who accepts the price gets the
// shares.
class StockExchange : public StockRoom {
public:
    GUSHMERE_MEMBERS((std::vector<Handle<Node>>, bidderRoots),  // positions for the bidders' portraits
                     (std::string, bidderPrefab, "screens/map/bidder"),
                     (Child<Node>, tokenRoot),  // the parent of the tokens; as wide as the dial
                     (std::string, tokenPrefab, "screens/stocks/token"), (float, tokenWidth, 84),
                     (Child<Node>, handle),  // points to the right at an angle of 0
                     (Child<Image>, darkener), (Child<Button>, playerButton), (Handle<Label>, buttonText),
                     (Child<Button>, exitButton), (Child<Label>, threeQuartersText), (Child<Label>, halfText),
                     (Child<Label>, oneQuarterText), (Child<Label>, sharesText),
                     (Child<MoneyCounterDisplay>, moneyDisplay),
                     (std::vector<Handle<Node>>, cogs),                          // cogs that turn back and forth
                     (Child<ClipPlayer>, gavel), (Child<FlyingCoins>, bundles),  // the animated money and shares
                     (Child<FlyingCoins>, papers), (std::string, winnerPrefab, "screens/stocks/winner"),
                     (Child<AuctionScroll>, scroll))

    // Returns the angle for a price, in degrees anticlockwise from the right. The full price is at the top, and the
    // price falls clockwise.
    static float GetAngleOnBoard(int price, int startingPrice) {
        if (startingPrice <= 0) return Top;
        return static_cast<float>(std::max(0, price)) / static_cast<float>(startingPrice) * 360 + Top;
    }

    void PlayerButton();
    void HelpPressed();
    void Leave() override;

    void Created() override;
    void Update() override;
    void FixedStep() override;
    void Destroyed() override { StopClock(); }

private:
    void CreateAuction();
    void AddTenant(const Campaign::TenantData& tenant);
    void PlaceTokens();
    void MakeRoomForScroll();
    void ShowPrice();
    void ShowMessage(const std::string& text);
    void OnStarted();
    void OnStopped(Campaign::TenantData& winner);
    std::string DescribeNextBidder() const;
    Routine HandOver(Handle<Bidder> winner, int price);
    void StopClock();

    std::unique_ptr<Campaign::StockAuction> auction;
    std::vector<Handle<StockExchangeToken>> tokens;
    std::vector<Handle<Bidder>> bidders;
    VoiceId clockSound = 0;
    bool isTicking = true;
};
ENGINE_COMPONENT(StockExchange);

// ---- Setting up the room

void StockExchange::Created() {
    Listen(playerButton->Clicked, &StockExchange::PlayerButton);
    Listen(exitButton->Clicked, [this] { Close(); });
    Listen(scroll->labelOpenClicked, &StockExchange::HelpPressed);
    Listen(scroll->labelCloseClicked, [this] { scroll->Close(); });
    CreateAuction();
    for (const Campaign::TenantData& tenant : Data().Tenants) {
        if (!tenant.Away) AddTenant(tenant);
    }
    PlaceTokens();
    buttonText->Text = Localization::GetString("stockexchange_start");
    const std::string share = std::to_string(auction->Stocks());
    sharesText->Text = Localization::GetString("stockexchange_stocks", {"share", share});
    threeQuartersText->Text = GetDividerText(auction->StartingPrice(), 3);
    halfText->Text = GetDividerText(auction->StartingPrice(), 2);
    oneQuarterText->Text = GetDividerText(auction->StartingPrice(), 1);
    ShowPrice();
    const char* lot = Data().IsEndGame() ? "narrative_stockexchange_buy_endgame" : "narrative_stockexchange_buy";
    ShowMessage(Localization::GetString("narrative_stockexchange_start") + "\n\n" +
                Localization::GetString(lot, {"share", share}) +
                (Data().HasLoans() || Data().IsEndGame() ? "" : "\n\n" + Localization::GetString("fest_purse")));
    BeginSale();
}

void StockExchange::CreateAuction() {
    using namespace Campaign;
    auction = std::make_unique<StockAuction>(StockAuctionConfig::ForHumanPlayers(), StockAuctionAIConfig::Classic(),
                                             Data(), Player(), static_cast<uint64_t>(GetSeed()));
    Listen(auction->Started, &StockExchange::OnStarted);
    Listen(auction->Stopped, [this](auto&, const StockAuctionEventArgs& end) { OnStopped(*end.Winner); });
}

void StockExchange::AddTenant(const Campaign::TenantData& tenant) {
    auto& bidder = bidderRoots.at(bidders.size() % bidderRoots.size())->AddTemplate<Bidder>(bidderPrefab);
    bidder.Setup(tenant, &tenant == &Player(), BidType::STOCKEXCHANGE);
    bidders.emplace_back(bidder);
    auto& token = tokenRoot->AddTemplate<StockExchangeToken>(tokenPrefab);
    token.Setup(tenant);
    tokens.emplace_back(token);
}

// Places the bidders' tokens on the board, and moves those with similar amounts apart.
void StockExchange::PlaceTokens() {
    const float rim = tokenRoot->GetSize().X / 2, step = tokenWidth / rim;
    for (size_t i = 0; i < tokens.size(); ++i) {
        const float angle = GetAngleOnBoard(tokens[i]->GetMoney(), auction->StartingPrice());
        const auto getPlace = [&](int shift) {
            const float turn = angle * std::numbers::pi_v<float> / 180 + static_cast<float>(shift) * step;
            return Vec2{std::cos(turn), std::sin(turn)} * rim;
        };
        const auto isFree = [&](Vec2 place) {
            return std::all_of(tokens.begin(), tokens.begin() + static_cast<std::ptrdiff_t>(i), [&](const auto& other) {
                return Distance(other->GetNode().GetPosition(), place) > tokenWidth * 0.9f;
            });
        };
        int shift = 0;
        while (!isFree(getPlace(shift))) shift = shift > 0 ? -shift : 1 - shift;
        tokens[i]->Place(getPlace(shift), angle + static_cast<float>(shift) * step * 180 / std::numbers::pi_v<float>);
    }
}

// ---- The falling price

void StockExchange::PlayerButton() {
    scroll->Close();
    if (auction->Done()) return Close();
    auction->Running() ? auction->MakePlayerBid() : auction->Start();
}

void StockExchange::OnStarted() {
    exitButton->GetNode().SetActive(false);
    buttonText->Text = Localization::GetString("stockexchange_buy");
    clockSound = GetApp().Audio.Play(GetApp().Audio.GetSound("auction/loop"));
}

// Silences the clock while a help text or a pause holds the price.
void StockExchange::Update() {
    const bool ticks = GetClock().Scale > 0 && !GetScene().IsPaused();
    if (std::exchange(isTicking, ticks) != ticks) GetApp().Audio.SetVolume(clockSound, ticks ? 1.f : 0.f, 0.1f);
    MakeRoomForScroll();
}

// Makes the clock smaller while the scroll is open, so that all faces at its rim are visible. Tall windows already have
// some or all of the room.
void StockExchange::MakeRoomForScroll() {
    constexpr float Size = 0.9f, Small = 0.64f, Height = 16, Low = -136, LeastWindow = 1080, Room = 274;
    const float spare = (GetNode().GetRect().Height() - LeastWindow) / 2;
    const float open = scroll->content->GetSize().Y / scroll->openHeight * std::clamp(1 - spare / Room, 0.f, 1.f);
    Node& dial = *tokenRoot->GetParent();
    dial.SetScale(Lerp(Size, Small, open));
    dial.SetPosition({0, Lerp(Height, Low, open)});
}

void StockExchange::FixedStep() {
    if (!auction || !auction->Running() || GetScene().IsPaused()) return;
    auction->DoTick();
    ShowPrice();
    float turn = CogTurn;
    for (const auto& cog : cogs) cog->SetAngle(cog->GetAngle() + (turn *= -1.5f));
}

void StockExchange::ShowPrice() {
    const int price = auction->CurrentPrice(), start = auction->StartingPrice();
    const float fallen = start > 0 ? 1 - static_cast<float>(price) / static_cast<float>(start) : 0;
    handle->SetAngle(GetAngleOnBoard(price, start));
    darkener->Fill = fallen;
    moneyDisplay->DisplayValue(static_cast<float>(price), false);
    playerButton->Interactable =
        !auction->Running() || (!Player().Away && price <= std::max(0, Data().ActivePlayerSpendableMoney()));
    GetApp().Audio.SetPitch(clockSound, 1 + fallen * fallen * Haste);
    bool isAnyEnlarged = false;
    for (const auto& token : tokens) isAnyEnlarged |= token->GetMoney() > price && token->Enlarge();
    if (isAnyEnlarged) PlaySound(*this, "auction/raised", {.Volume = 0.6f});
}

// ---- The end

void StockExchange::OnStopped(Campaign::TenantData& winner) {
    RecordSale();
    StopClock();
    PlaySound(*this, "auction/closed");
    gavel->Play("strike");
    for (const auto& bidder : bidders) {
        bidder->SetExchangeTexts(&winner);
        if (bidder->GetTenant() == &winner) StartRoutine(HandOver(bidder, auction->CurrentPrice()));
    }
    const std::string name = GetTenantName(winner.Name);
    ShowMessage(Localization::GetString("narrative_stockexchange_end", {"tenant", name}) +
                (&winner == &Player() ? DescribeNextBidder() : ""));
    buttonText->Text = Localization::GetString("stockauction_return");
    StartRoutine(ShowExit({playerButton->GetNode()}));
}

// Returns a text with the next bidder and their price, so that players learn what shares are worth.
std::string StockExchange::DescribeNextBidder() const {
    const auto& bids = auction->RivalBids();
    const auto next = std::ranges::max_element(bids, {}, [](const auto& bid) { return bid.second; });
    if (next == bids.end() || next->second <= 0) return "";
    return "\n\n" + Localization::GetString("narrative_stockexchange_next", {"tenant", GetTenantName(next->first->Name),
                                                                             "price", FormatPrice(next->second)});
}

// Animates the payment and the share certificates.
Routine StockExchange::HandOver(Handle<Bidder> winner, int price) {
    co_await Seconds{GavelSeconds};
    bundles->Throw(*winner->frame, gavel->GetNode(), price > 0 ? std::clamp(price / MoneyPerBundle, 3, 16) : 0);
    winner->UpdateMoney();
    co_await Until{[&] { return !bundles->AreFlying(); }};
    papers->Throw(moneyDisplay->GetNode(), *winner->frame, std::clamp(auction->Stocks(), 1, MostShares));
    co_await Until{[&] { return !papers->AreFlying(); }};
    winner->ShowAmount(std::to_string(winner->GetTenant()->Stocks) + "%");
    winner->GetNode().AddTemplate(winnerPrefab).SetIndex(0);
    AnimateWinner(*winner->GetTenant());
}

void StockExchange::StopClock() { GetApp().Audio.Stop(clockSound); }

// ---- Messages

void StockExchange::ShowMessage(const std::string& text) {
    scroll->pauseGameWhenOpen = auction->Running();  // help texts only pause an auction that is running
    scroll->text->Text = text;
    scroll->Open();
}

void StockExchange::HelpPressed() { ShowMessage(Localization::GetString("help_stockexchange")); }

// Closes the screen. During the auction, which takes half a minute at most, only closes the open text.
void StockExchange::Leave() { auction->Running() ? scroll->Close() : Close(); }

}  // namespace Gushmere::Client
