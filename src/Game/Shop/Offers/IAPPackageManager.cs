namespace RibbonRoom;

/// <summary>Decides which offers are running: the daily bundles, the starter pack and the out-of-energy pack.</summary>
public sealed partial class IAPPackageManager
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<TaskEvent.LevelUpDismissed>
{
    public const int MinimumDailyBundleLevel = 4;
    public const int MinimumStarterPackLevel = 3;
    public const int MaximumStarterPackLevelForUpdatedUsers = 6;

    /// <summary>The day that was seen to, and in whose record: at a start the server may bring another.</summary>
    private (long Day, ShopEntity? Shop) _booked;

    public StarterPackConfigModel? StarterPackConfig { get; private set; }

    private static BalanceShopConfigModel Balance => CurrentGame.Balance.BalanceShopConfig;
    private static IAPPackagesConfig Catalogue => IAPController.GetIAPConfig();

    public static ShopEntity? GetShopEntity() => CurrentGame.Player?.GetShopEntity();

    /// <summary>Those who met the shop late get a level of peace before the bundles begin.</summary>
    public static int GetDailyBundleMinimumLevel() =>
        GetShopEntity()?.CreatedAtLevel is >= MinimumStarterPackLevel and <= MaximumStarterPackLevelForUpdatedUsers and int level
            ? level + 1
            : MinimumDailyBundleLevel;

    public static int GetOutOfEnergyPacksLeft() =>
        Balance.OutOfEnergyPackDailyCap - (GetShopEntity()?.OutOfEnergyPackEntity.DailyPacksPurchased ?? 0);

    public void Initialize()
    {
        StarterPackConfig = RemoteFeatures.StarterPack.Value;
    }

    public bool DailyBundlesActive() => CurrentGame.Player?.User.Level >= GetDailyBundleMinimumLevel() && RemoteFeatures.ShopVersion.Value > 0;

    /// <summary>Its one showing and its clock are not spent on a player who cannot pay here.</summary>
    public bool StarterPackActive() =>
        IAPController.TakesPayments
        && CurrentGame.Player?.User.Level >= MinimumStarterPackLevel
        && Balance.NewShopActive
        && GetStarterPackRemainingTime() > 0;

    public bool OutOfEnergyPackActive() =>
        !StarterPackActive()
        && CurrentGame.Player?.User.Level >= Balance.OutOfEnergyPackLevel
        && GetOutOfEnergyPacksLeft() > 0
        && Balance.NewShopActive;

    /// <summary>In milliseconds, or -1. Finding that the time is up ends the offer for good.</summary>
    public long GetStarterPackRemainingTime()
    {
        if (StarterPackConfig is null || GetShopEntity() is not { StarterPackEntity.StarterPackDisabled: false } shop)
            return -1;
        long remaining =
            shop.StarterPackEntity.StarterPackFinishTime < 1
                ? StarterPackConfig.StarterPackDurationSecond * 1000L
                : shop.GetStarterPackRemainingTime();
        if (remaining >= 0 && shop.CreatedAtLevel <= MaximumStarterPackLevelForUpdatedUsers)
            return remaining;
        shop.SetStarterPackDisabled();
        return -1;
    }

    public void CheckStarterPackDisabledStatus()
    {
        if (!Balance.NewShopActive && CurrentGame.Player?.User.Level > MaximumStarterPackLevelForUpdatedUsers)
            GetShopEntity()?.SetStarterPackDisabled();
    }

    public void PurchaseSuccess(PurchaseItemEntity purchase)
    {
        if (DailyBundlesActive() && Catalogue.GetSegmentedDailyBundlesAll().Exists(bundle => bundle.ID == purchase.ID))
            GetShopEntity()?.DailyBundlesEntity.Days.LastOrDefault()?.AddPurchase(purchase);
    }

    /// <summary>Opens the day's record of the daily bundles when the day, in UTC, is a new one.</summary>
    public void ProcessDailyBundleUpdate()
    {
        if (!CurrentGame.Session.IsShopVisitCounted || CurrentGame.Player is not { } player)
            return;
        var shop = player.GetShopEntity();
        if (_booked == (Today, shop) || !DailyBundlesActive())
            return;
        _booked = (Today, shop);
        if (shop.DailyBundlesEntity.FindToday() is null)
            shop.ArrangeDaySessionAndPackageTiers(player, isFirstInit: false);
    }

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        if (!CurrentGame.Session.IsShopVisitCounted && DailyBundlesActive())
        {
            var shop = e.BoardEntity.GetShopEntity();
            _booked = (Today, shop);
            shop.ArrangeDaySessionAndPackageTiers(e.BoardEntity, isFirstInit: true);
        }

        CurrentGame.Session.IsShopVisitCounted = true;
        CheckStarterPackDisabledStatus();
    }

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        if (!e.IsEvent)
            CheckStarterPackDisabledStatus();
    }

    private static long Today => DateUtils.CurrentMillisecond() / DateUtils.OneDayInMilliSeconds;

    protected override void UpdateTick() => ProcessDailyBundleUpdate();
}
