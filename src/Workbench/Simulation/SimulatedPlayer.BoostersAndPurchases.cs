namespace Workbench;

public sealed partial class SimulatedPlayer
{
    /// <summary>The player refills energy only with enough gems for this many refills.</summary>
    private const int MinGemBudgetInEnergyRefills = 8;

    /// <summary>True if the player refills energy with gems, and uses boosters.</summary>
    public bool SpendsGems { get; init; }

    /// <summary>True if the player buys the starter pack, and the Gold Pass of each season.</summary>
    public bool BuysPackages { get; init; }

    private int _energyRefillAttemptCount;

    private bool ShouldRefillEnergy =>
        SpendsGems
        && Board.EventEntity == null
        && _energyRefillAttemptCount < 3
        && !_overview.HasEnergy
        && User.CurrentEnergyPriceIndex == 0
        && User.Gem > MinGemBudgetInEnergyRefills * CurrentGame.Balance.EnergyRefillPriceConfig.InitialCost;

    private bool TryRefillEnergy()
    {
        if (!ShouldRefillEnergy)
            return false;
        _energyRefillAttemptCount++;
        if (_game.PopupName != nameof(EnergyPopup))
            _pointer.TapIfVisible("EnergyPanel/Pill");
        _pointer.Wait(SimulatedPointer.SecondsToReadScreen);
        _pointer.TapIfVisible("EnergyPopup/GemRefillButton");
        _pointer.Wait(SimulatedPointer.SecondsToReadScreen);
        return true;
    }

    /// <summary>Called on the home screen. Buys nothing while a popup or a tutorial is open.</summary>
    private void BuyStarterPackAndGoldPass()
    {
        if (!BuysPackages || _game.PopupName != "none" || PopupMoves.IsInTutorial)
            return;
        var offers = IAPController.Instance!.ShopOfferManager;
        if (offers.IsStarterPackActive())
            BuyPackage(IAPController.GetPackagesConfig().FindStarterPack());
        if (CurrentGame.Season is { HasSeasonEnded: false, SavedSeasonProgress: { IsOpenedBefore: true, IsPaid: false } } season)
            BuyPackage(season.GetPassPackage(SeasonPassType.GoldPass));
    }

    private void BuyPackage(ShopPackage? package)
    {
        if (package == null)
            return;
        PurchaseButton.StartPurchase(package);
        _game.ConfirmPurchase();
        _pointer.Wait(SimulatedPointer.SecondsToReadScreen);
    }
}
