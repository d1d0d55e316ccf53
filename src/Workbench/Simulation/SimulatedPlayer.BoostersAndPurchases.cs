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
        var held = MovableItems.Select(item => item.ToItemInfo()).ToList();
        var (spare, missing) = (GetUnneededItems(), OpenTasks.SelectMany(task => GetMissingItems(task, held)).ToList());
        ItemController? Beside(int step) =>
            spare.Find(item =>
                missing.Exists(goal =>
                    goal.Level >= MinItemLevelForBooster && goal.SetID == item.Entity.SetID && goal.Level == item.Entity.Level + step
                )
            );
        return TryUseBooster(BoosterType.Wand, Beside(1))
            || TryUseBooster(BoosterType.Axe, Beside(-1))
            || TryUseBooster(
                BoosterType.Charger,
                MovableItems.FirstOrDefault(item =>
                    item.Entity.SpawnerState == SpawnerState.NO_CAPACITY && missing.Exists(goal => CanSpawnSet(item.Data, goal.SetID))
                )
            )
            || TryUseBooster(
                BoosterType.Dart,
                Board.Items.FirstOrDefault(item => item.Entity is { IsBubbled: true, Level: >= MinItemLevelForBooster })
            );
    }

    private bool TryUseBooster(BoosterType kind, ItemController? target)
    {
        if (target == null || BoosterButtons.FirstOrDefault(tool => tool.ID == (int)kind) is not { } tool)
            return false;
        if (
            tool.BoosterEntity is not { IsUnlocked: true, BoosterCount: > 0 }
            || tool.LockIcon.Active
            || tool.FindTargetPositions(out _)?.Exists(place => place.Item == target.Entity) != true
        )
            return false;
        Wait(SecondsToDecide);
        if (!CanPlayBoard)
            return true;
        Tap(GetScreenPosition(tool.Button.Node));
        Tap(GetScreenPosition(target), BoosterSeconds);
        // It was needed no longer, and is still in her hand.
        if (tool.IsChoosingTarget)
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
