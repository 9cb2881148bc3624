#pragma once
#include "client/hud/upgrades/OfferButton.hpp"

// The upgrades that rigs and silos offer.
namespace Gushmere::Client {

class RigUpgradeDrillButton : public OfferButton {
public:
    bool IsOffered() const override { return RigDrillUpgradeAvailable(GetLevel().Config(), GetRig()); }
    std::string Description() const override;
    double Price() const override { return RigDrillUpgradePrice(GetLevel().Config()).Double(); }
    bool Buy() override { return GetLevel().UpgradeRigDrill(GetRig(), false); }

private:
    Rig& GetRig() const;
};

class RigUpgradeSpeedButton : public OfferButton {
public:
    bool IsOffered() const override { return !RigIsMaxSpeedTier(GetLevel().Config(), GetRig()); }
    std::string Description() const override;
    double Price() const override { return GetRigSpeedUpgradePrice(GetLevel().Config(), GetRig()).Double(); }
    bool Buy() override { return GetLevel().UpgradeRigSpeed(GetRig()); }

private:
    Rig& GetRig() const;
};

class SiloUpgradeButton : public OfferButton {
public:
    bool IsOffered() const override { return !SiloIsMaxTier(GetLevel().Config(), GetSilo()); }
    std::string Description() const override;
    double Price() const override { return GetSiloUpgradePrice(GetLevel().Config(), GetSilo()).Double(); }
    bool Buy() override { return GetLevel().UpgradeSilo(GetSilo()); }
    bool IsSilo() const override { return true; }

private:
    Silo& GetSilo() const;
};

// Offers to convert a silo into a refinery, if the silo holds no more oil than a refinery can store.
class SiloConvertButton : public OfferButton {
public:
    bool IsOffered() const override { return Gushmere::IsOffered(GetLevel().Config(), CommandIDs::SILOTOREFINERY); }
    std::string Description() const override;
    double Price() const override;
    bool Buy() override { return GetLevel().ConvertSiloToRefinery(GetSilo()); }
    bool IsSilo() const override { return true; }

private:
    Silo& GetSilo() const;
};

// Appears between two silos that can be merged into a super silo.
class SiloMergeButton : public OfferButton {
public:
    void RegisterButton(Silo& left, Silo& right);

    bool IsOffered() const override { return CanCombineSilos(GetLevel().Config(), *leftSilo, *rightSilo); }
    std::string Description() const override;
    double Price() const override { return GetLevel().Config().SuperSiloPrice.Double(); }
    bool Buy() override { return GetLevel().BuySuperSilo(*leftSilo, *rightSilo); }
    bool IsSilo() const override { return true; }
    bool IsReportedByLevel() const override { return true; }

private:
    Silo *leftSilo = nullptr, *rightSilo = nullptr;
};

// Adds a merge button between two neighbouring silos if one of them has its maximum size.
class SiloMergeManager : public LevelComponent {
public:
    void Update() override;

private:
    struct Merge {
        int Left, Right;
        Engine::Handle<Engine::Node> Button;
    };
    std::vector<Merge> merges;
};

}  // namespace Gushmere::Client
