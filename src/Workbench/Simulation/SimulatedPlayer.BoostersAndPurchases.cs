namespace Workbench;

public sealed partial class SimulatedPlayer
{
    /// <summary>The player refills energy only with enough gems for this many refills.</summary>
    private const int MinGemBudgetInEnergyRefills = 8;

    /// <summary>The player uses boosters only for items of this level or higher.</summary>
    private const int MinItemLevelForBooster = 5;

    private const float SecondsToWaitAfterBooster = 3;

    /// <summary>True if the player refills energy with gems, and uses boosters.</summary>
    public bool SpendsGems { get; init; }

    /// <summary>True if the player buys the starter pack, and the Gold Pass of each season.</summary>
    public bool BuysPackages { get; init; }

    private int _energyRefillAttemptCount;

    private static IEnumerable<BoosterButton> BoosterButtons => Node.Root.GetComponentInChildren<BoosterTray>()?.BoosterButtons ?? [];

    private bool ShouldRefillEnergy =>
        SpendsGems
        && Board.EventEntity == null
        && _energyRefillAttemptCount < 3
        && !HasEnergy
        && User.CurrentEnergyPriceIndex == 0
        && User.Gem > MinGemBudgetInEnergyRefills * CurrentGame.Balance.EnergyRefillPriceConfig.InitialCost;

    private bool TryRefillEnergy()
    {
        if (!ShouldRefillEnergy)
            return false;
        _energyRefillAttemptCount++;
        if (game.PopupName != nameof(EnergyPopup))
            TapIfVisible("EnergyPanel/Pill");
        Wait(SecondsToReadScreen);
        TapIfVisible("EnergyPopup/GemRefillButton");
        Wait(SecondsToReadScreen);
        return true;
    }

    /// <summary>Uses one booster for an item or spawner that a task needs, or for a valuable item in a bubble.</summary>
    private bool TryUseAnyBooster()
    {
        if (!SpendsGems || Board.EventEntity != null)
            return false;
        var ownedItems = MovableItems.Select(item => item.ToItemInfo()).ToList();
        var unneededItems = GetUnneededItems();
        var missingItems = UncompletedTasks.SelectMany(task => GetMissingItems(task, ownedItems)).ToList();

        ItemController? FindUnneededItem(int levelsBelowMissingItem) =>
            unneededItems.Find(item =>
                missingItems.Exists(missing =>
                    missing.Level >= MinItemLevelForBooster
                    && missing.SetID == item.Entity.SetID
                    && missing.Level == item.Entity.Level + levelsBelowMissingItem
                )
            );

        var itemToUpgrade = FindUnneededItem(levelsBelowMissingItem: 1);
        var itemToSplit = FindUnneededItem(levelsBelowMissingItem: -1);
        var emptySpawner = MovableItems.FirstOrDefault(item =>
            item.Entity.SpawnerState == SpawnerState.NO_CAPACITY
            && missingItems.Exists(missing => CanSpawnItemSet(item.Data, missing.SetID))
        );
        var bubbledItem = Board.Items.FirstOrDefault(item => item.Entity is { IsBubbled: true, Level: >= MinItemLevelForBooster });
        return TryUseBooster(BoosterType.Wand, itemToUpgrade)
            || TryUseBooster(BoosterType.Axe, itemToSplit)
            || TryUseBooster(BoosterType.Charger, emptySpawner)
            || TryUseBooster(BoosterType.Dart, bubbledItem);
    }

    private bool TryUseBooster(BoosterType boosterType, ItemController? target)
    {
        if (target == null)
            return false;
        var booster = BoosterButtons.FirstOrDefault(button => button.ID == (int)boosterType);
        if (booster?.BoosterEntity is not { IsUnlocked: true, BoosterCount: > 0 } || booster.LockIcon.Active)
            return false;
        var possibleTargets = booster.FindTargetPositions(out _);
        if (possibleTargets?.Exists(position => position.Item == target.Entity) != true)
            return false;
        UseBoosterIfStillPossible(booster, target);
        return true;
    }

    private void UseBoosterIfStillPossible(BoosterButton booster, ItemController target)
    {
        Wait(SecondsToDecide);
        if (!CanPlayOnBoard)
            return;
        Tap(GetScreenPosition(booster.Button.Node));
        Tap(GetScreenPosition(target), SecondsToWaitAfterBooster);
        // The booster found no target and is still selected, so Escape cancels it.
        if (booster.IsChoosingTarget)
            game.PressKey(Key.Escape);
    }

    /// <summary>Called on the home screen. Buys nothing while a popup or a tutorial is open.</summary>
    private void BuyStarterPackAndGoldPass()
    {
        if (!BuysPackages || game.PopupName != "none" || IsInTutorial)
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
        game.ConfirmPurchase();
        Wait(SecondsToReadScreen);
    }
}
