namespace RibbonRoom;

/// <summary>Decides when the starter pack, the daily bundles and the out-of-energy pack are offered.</summary>
public sealed partial class ShopOfferManager
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<TaskEvents.PlayerOrEventLevelUpFinished>
{
    public const int DefaultMinPlayerLevelForDailyBundles = 4;
    public const int MinPlayerLevelForStarterPack = 3;
    public const int MaxPlayerLevelForStarterPack = 6;

    /// <summary>
    /// The day and the shop data of the last update of the daily bundles. The bundles are updated again if another save replaces the shop
    /// data.
    /// </summary>
    private (long Day, ShopEntity? Shop) _lastDailyBundlesUpdate;

    public StarterPackConfig? StarterPackConfig { get; private set; }

    private static ShopPackagesConfig ShopPackagesConfig => CurrentGame.Balance.ShopPackagesConfig;
    private static IAPPackagesConfig Catalogue => IAPController.GetPackagesConfig();

    public static ShopEntity? GetShopEntity() => CurrentGame.Player?.GetShopEntity();

    /// <summary>
    /// Returns the player level from which the daily bundles are offered. They start one level later if the player first saw the shop at a
    /// level at which the starter pack is offered.
    /// </summary>
    public static int GetMinPlayerLevelForDailyBundles()
    {
        int? createdAtLevel = GetShopEntity()?.CreatedAtLevel;
        if (createdAtLevel is >= MinPlayerLevelForStarterPack and <= MaxPlayerLevelForStarterPack)
            return createdAtLevel.Value + 1;
        return DefaultMinPlayerLevelForDailyBundles;
    }

    public static int GetOutOfEnergyPacksLeftToday() =>
        ShopPackagesConfig.OutOfEnergyPackDailyCap - (GetShopEntity()?.OutOfEnergyPackEntity.DailyPacksPurchased ?? 0);

    public void Initialize()
    {
        StarterPackConfig = RemoteFeatures.StarterPack.Value;
    }

    public bool AreDailyBundlesActive() =>
        CurrentGame.Player?.User.Level >= GetMinPlayerLevelForDailyBundles() && RemoteFeatures.ShopVersion.Value > 0;

    /// <summary>
    /// True if the starter pack is on offer. It is not offered while the player cannot pay, because its countdown runs only once and would
    /// run out unused.
    /// </summary>
    public bool IsStarterPackActive()
    {
        bool canBeOffered =
            IAPController.CanTakePayments
            && CurrentGame.Player?.User.Level >= MinPlayerLevelForStarterPack
            && ShopPackagesConfig.NewShopActive;
        if (!canBeOffered)
            return false;
        long remaining = UpdateAndGetStarterPackRemainingMs();
        return remaining > 0;
    }

    public bool IsOutOfEnergyPackActive() =>
        !IsStarterPackActive()
        && CurrentGame.Player?.User.Level >= ShopPackagesConfig.OutOfEnergyPackLevel
        && GetOutOfEnergyPacksLeftToday() > 0
        && ShopPackagesConfig.NewShopActive;

    /// <summary>
    /// Returns the remaining time of the starter pack in milliseconds, or -1 if it is not offered. Ends the offer permanently if its time
    /// is over.
    /// </summary>
    public long UpdateAndGetStarterPackRemainingMs()
    {
        const long notOffered = -1;
        if (StarterPackConfig is null || GetShopEntity() is not { StarterPackEntity.StarterPackDisabled: false } shop)
            return notOffered;
        bool hasCountdownStarted = shop.StarterPackEntity.StarterPackFinishTime >= 1;
        long remaining = hasCountdownStarted ? shop.GetStarterPackRemainingMs() : StarterPackConfig.StarterPackDurationSecond * 1000L;
        bool canStillBeOffered = remaining >= 0 && shop.CreatedAtLevel <= MaxPlayerLevelForStarterPack;
        if (canStillBeOffered)
            return remaining;
        shop.DisableStarterPack();
        return notOffered;
    }

    public void DisableStarterPackInOldShop()
    {
        if (!ShopPackagesConfig.NewShopActive && CurrentGame.Player?.User.Level > MaxPlayerLevelForStarterPack)
            GetShopEntity()?.DisableStarterPack();
    }

    public void OnPackagePurchased(CompletedPurchaseEntity purchase)
    {
        if (AreDailyBundlesActive() && Catalogue.GetAllSegmentedDailyBundles().Exists(bundle => bundle.ID == purchase.ID))
            GetShopEntity()?.DailyBundlesEntity.Days.LastOrDefault()?.AddPurchase(purchase);
    }

    /// <summary>Adds an entry for the current UTC day to the saved days of the daily bundles, unless there is one already.</summary>
    public void StartNewDayOfDailyBundles()
    {
        if (!CurrentGame.ProgramSession.WasBoardOpened || CurrentGame.Player is not { } player)
            return;
        var shop = player.GetShopEntity();
        if (_lastDailyBundlesUpdate == (DaysSinceUnixEpoch, shop) || !AreDailyBundlesActive())
            return;
        _lastDailyBundlesUpdate = (DaysSinceUnixEpoch, shop);
        if (shop.DailyBundlesEntity.FindBundlesOfToday() is null)
            shop.AddTodayToDailyBundles(player, sessionCount: 0);
    }

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        if (!CurrentGame.ProgramSession.WasBoardOpened && AreDailyBundlesActive())
        {
            var shop = e.PlayerSave.GetShopEntity();
            _lastDailyBundlesUpdate = (DaysSinceUnixEpoch, shop);
            shop.CountSessionOfToday(e.PlayerSave);
        }

        CurrentGame.ProgramSession.WasBoardOpened = true;
        DisableStarterPackInOldShop();
    }

    public void OnEvent(TaskEvents.PlayerOrEventLevelUpFinished e)
    {
        if (!e.IsOnEventBoard)
            DisableStarterPackInOldShop();
    }

    private static long DaysSinceUnixEpoch => DateUtils.GetCurrentUnixMilliseconds() / DateUtils.MsPerDay;

    protected override void UpdateEveryFrame() => StartNewDayOfDailyBundles();
}
