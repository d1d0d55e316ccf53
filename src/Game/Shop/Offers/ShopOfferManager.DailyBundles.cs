namespace RibbonRoom;

public sealed partial class ShopOfferManager
{
    public const int DailyBundleCount = 3;

    private static long DaysSinceUnixEpoch => DateUtils.GetCurrentUnixMilliseconds() / DateUtils.MsPerDay;

    /// <summary>
    /// Returns the player level from which the daily bundles are offered. They start one level later if the player first saw the shop at a
    /// level at which the starter pack is offered.
    /// </summary>
    public static int GetMinPlayerLevelForDailyBundles()
    {
        int? createdAtLevel = GetShopEntity()?.CreatedAtLevel;
        if (createdAtLevel is >= StarterPackConfig.MinPlayerLevel and <= StarterPackConfig.MaxPlayerLevel)
            return createdAtLevel.Value + 1;
        return DefaultMinPlayerLevelForDailyBundles;
    }

    public bool AreDailyBundlesActive() =>
        CurrentGame.Player?.User.Level >= GetMinPlayerLevelForDailyBundles() && RemoteFeatures.ShopVersion.Value > 0;

    /// <summary>Returns today's three daily bundles, or an empty list.</summary>
    public static List<ShopTieredPackage> GetTodaysDailyBundles()
    {
        if (GetShopEntity()?.DailyBundlesEntity is not { } record)
            return [];
        var bundles = Catalogue
            .GetDailyBundlesOfVersion(record.CurrentTierVersion == 1 ? 1 : 2)
            .FindAll(bundle => bundle.Today.TierNo == record.CurrentActiveTier);
        return bundles.Count < DailyBundleCount ? [] : bundles[..DailyBundleCount];
    }

    public void OnPackagePurchased(CompletedPurchaseEntity purchase)
    {
        if (AreDailyBundlesActive() && Catalogue.GetAllDailyBundles().Exists(bundle => bundle.ID == purchase.ID))
            GetShopEntity()?.DailyBundlesEntity.Days.LastOrDefault()?.AddPurchase(purchase);
    }

    /// <summary>Adds an entry for the current UTC day to the saved days of the daily bundles, unless there is one already.</summary>
    public void StartNewDayOfDailyBundles()
    {
        if (!CurrentGame.ProgramSession.PlayerSession.WasBoardOpened || CurrentGame.Player is not { } player)
            return;
        var shop = player.GetShopEntity();
        if (_lastDailyBundlesUpdate == (DaysSinceUnixEpoch, shop) || !AreDailyBundlesActive())
            return;
        _lastDailyBundlesUpdate = (DaysSinceUnixEpoch, shop);
        if (shop.DailyBundlesEntity.FindBundlesOfToday() is null)
            shop.StartNewDayForDailyBundles(player, sessionCount: 0, GetTierIncrementsByBundleId());
    }

    private static Dictionary<int, int> GetTierIncrementsByBundleId() =>
        IAPController
            .GetPackagesConfig()
            .GetAllDailyBundles()
            .DistinctBy(bundle => bundle.ID)
            .ToDictionary(bundle => bundle.ID, bundle => bundle.TierIncrementCount);
}
