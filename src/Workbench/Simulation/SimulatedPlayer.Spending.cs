using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Workbench;

// What she pays for her pleasure: gems with care, tools where they finish something, money if she has any to spare.
public sealed partial class SimulatedPlayer
{
    /// <summary>She refills only at the day's first price, and only while so many refills' worth would be left.</summary>
    private const int RefillsKeptInReserve = 8;

    /// <summary>A tool is not wasted on less.</summary>
    private const int LowestLevelWorthATool = 5;

    private const float SecondsOfATool = 3;

    /// <summary>Whether she refills her energy and uses tools.</summary>
    public bool SpendsGems { get; init; }

    /// <summary>Whether she buys the starter pack, and the Gold Pass of each season.</summary>
    public bool Pays { get; init; }

    private int _refillsTried;

    private static IEnumerable<BoosterItemController> Tools =>
        Node.Root.GetInChildren<BoosterListController>()?.BoosterItemControllers ?? [];

    private bool WantsRefill =>
        SpendsGems
        && Board.EventEntity == null
        && _refillsTried < 3
        && !HasEnergy
        && User.CurrentEnergyPriceIndex == 0
        && User.Gem > RefillsKeptInReserve * CurrentGame.Balance.BalanceEnergyRefillCost.InitialCost;

    private bool Refill()
    {
        if (!WantsRefill)
            return false;
        _refillsTried++;
        if (game.PopupName != nameof(EnergyPopup))
            TapIfVisible("EnergyPanelBackground/Pill");
        Wait(SecondsToRead);
        TapIfVisible("EnergyPopup/GemRefillBtn");
        Wait(SecondsToRead);
        return true;
    }

    /// <summary>One tool that makes what an order still lacks, wakes a spawner that it waits for, or frees something fine from its bubble.</summary>
    private bool UseTool()
    {
        if (!SpendsGems || Board.EventEntity != null)
            return false;
        var held = Loose.Select(item => item.ToItemInfo()).ToList();
        var (spare, missing) = (Spare(), OpenTasks.SelectMany(task => Missing(task, held)).ToList());
        ItemController? Beside(int step) =>
            spare.Find(item =>
                missing.Exists(goal =>
                    goal.Level >= LowestLevelWorthATool && goal.SetID == item.Entity.SetID && goal.Level == item.Entity.Level + step
                )
            );
        return Aim(BoosterType.Wand, Beside(1))
            || Aim(BoosterType.Axe, Beside(-1))
            || Aim(
                BoosterType.Charger,
                Loose.FirstOrDefault(item =>
                    item.Entity.SpawnerState == SpawnerState.NO_CAPACITY && missing.Exists(goal => Gives(item.Data, goal.SetID))
                )
            )
            || Aim(
                BoosterType.Dart,
                Board.Items.FirstOrDefault(item => item.Entity is { IsBubbled: true, Level: >= LowestLevelWorthATool })
            );
    }

    private bool Aim(BoosterType kind, ItemController? target)
    {
        if (target == null || Tools.FirstOrDefault(tool => tool.ID == (int)kind) is not { } tool)
            return false;
        if (
            tool.BoosterEntity is not { IsUnlocked: true, BoosterCount: > 0 }
            || tool.BoosterLockItemParent.Active
            || tool.GetTargets(out _)?.Exists(place => place.Item == target.Entity) != true
        )
            return false;
        Wait(SecondsToDecide);
        if (!IsAtBoard)
            return true;
        Tap(PlaceOf(tool.Button.Node));
        Tap(PlaceOf(target), SecondsOfATool);
        // It was needed no longer, and is still in her hand.
        if (tool.IsActive)
            game.PressKey(Key.Escape);
        return true;
    }

    /// <summary>At home, with nothing open.</summary>
    private void BuyWhatIsWorthIt()
    {
        if (!Pays || game.PopupName != "none" || IsInLesson)
            return;
        var offers = IAPController.Instance!.IAPPackageManager;
        if (offers.StarterPackActive())
            Buy(IAPController.GetIAPConfig().GetStarterPackPackage());
        if (CurrentGame.Season is { IsOver: false, Record: { IsOpenedBefore: true, IsPaid: false } } season)
            Buy(season.GetPackage(PassType.GoldPass));
    }

    private void Buy(ShopBasePackage? package)
    {
        if (package == null)
            return;
        PurchaseButton.Buy(package);
        game.TakeFromStore();
        Wait(SecondsToRead);
    }
}
