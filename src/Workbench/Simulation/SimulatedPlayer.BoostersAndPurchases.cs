using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Workbench;

// What she pays for her pleasure: gems with care, tools where they finish something, money if she has any to spare.
public sealed partial class SimulatedPlayer
{
    /// <summary>She refills only at the day's first price, and only while so many refills' worth would be left.</summary>
    private const int MinRefillsInReserve = 8;

    /// <summary>A tool is not wasted on less.</summary>
    private const int MinItemLevelForBooster = 5;

    private const float BoosterSeconds = 3;

    /// <summary>Whether she refills her energy and uses tools.</summary>
    public bool SpendsGems { get; init; }

    /// <summary>Whether she buys the starter pack, and the Gold Pass of each season.</summary>
    public bool BuysPackages { get; init; }

    private int _refillAttemptCount;

    private static IEnumerable<BoosterButton> BoosterButtons => Node.Root.GetComponentInChildren<BoosterTray>()?.BoosterButtons ?? [];

    private bool ShouldRefillEnergy =>
        SpendsGems
        && Board.EventEntity == null
        && _refillAttemptCount < 3
        && !HasEnergy
        && User.CurrentEnergyPriceIndex == 0
        && User.Gem > MinRefillsInReserve * CurrentGame.Balance.BalanceEnergyRefillCost.InitialCost;

    private bool TryRefillEnergy()
    {
        if (!ShouldRefillEnergy)
            return false;
        _refillAttemptCount++;
        if (game.PopupName != nameof(EnergyPopup))
            TapIfVisible("EnergyPanel/Pill");
        Wait(SecondsToRead);
        TapIfVisible("EnergyPopup/GemRefillButton");
        Wait(SecondsToRead);
        return true;
    }

    /// <summary>One tool that makes what an order still lacks, wakes a spawner that it waits for, or frees something fine from its bubble.</summary>
    private bool TryUseAnyBooster()
    {
        if (!SpendsGems || Board.EventEntity != null)
            return false;
        var ownedItems = MovableItems.Select(item => item.ToItemInfo()).ToList();
        var unneededItems = GetUnneededItems();
        var missingItems = OpenTasks.SelectMany(task => GetMissingItems(task, ownedItems)).ToList();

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
            item.Entity.SpawnerState == SpawnerState.NO_CAPACITY && missingItems.Exists(missing => CanSpawnSet(item.Data, missing.SetID))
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
        Wait(SecondsToDecide);
        if (!CanPlayBoard)
            return true;
        Tap(GetScreenPosition(booster.Button.Node));
        Tap(GetScreenPosition(target), BoosterSeconds);
        // It was needed no longer, and is still in her hand.
        if (booster.IsChoosingTarget)
            game.PressKey(Key.Escape);
        return true;
    }

    /// <summary>At home, with nothing open.</summary>
    private void BuyWorthwhileOffers()
    {
        if (!BuysPackages || game.PopupName != "none" || IsInTutorial)
            return;
        var offers = IAPController.Instance!.ShopOfferManager;
        if (offers.IsStarterPackActive())
            BuyPackage(IAPController.GetPackagesConfig().FindStarterPack());
        if (CurrentGame.Season is { IsOver: false, SavedProgress: { IsOpenedBefore: true, IsPaid: false } } season)
            BuyPackage(season.GetPackage(PassType.GoldPass));
    }

    private void BuyPackage(ShopBasePackage? package)
    {
        if (package == null)
            return;
        PurchaseButton.StartPurchase(package);
        game.ConfirmPurchase();
        Wait(SecondsToRead);
    }
}
