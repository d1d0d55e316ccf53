namespace RibbonRoom;

/// <summary>The saved price tier of the daily bundles, and the player's purchases on recent days, which determine the tier.</summary>
public partial class DailyBundlesEntity
{
    public const int MaxSavedDays = 3,
        MaxPriceTier = 6;

    public int CurrentRealTier;
    public int CurrentActiveTier;
    public int CurrentTierVersion;
    public List<int> TierShownVersions = [.. new int[MaxPriceTier]];
    public List<DailyBundlesDay> Days = [];

    public DailyBundlesEntity() { }

    public DailyBundlesEntity(List<DailyBundlesDay> days)
    {
        Days = days;
        CurrentTierVersion = 1;
    }

    /// <summary>Returns the entry of the current UTC day, or null.</summary>
    public DailyBundlesDay? FindBundlesOfToday()
    {
        string today = DateUtils.GetUtcDateText(DateUtils.GetCurrentUnixMilliseconds());
        return Days.Find(day => day.Day == today);
    }

    /// <summary>
    /// The tier rises if the player has bought a bundle on one of the last days. Otherwise the offered tier alternates each day between the
    /// player's tier and the tier below. After three days without a purchase, the player's tier drops by one.
    /// </summary>
    /// <param name="tierIncrementsByBundleId">By how many tiers the price rises after a bundle was bought.</param>
    public void UpdatePriceTierAndBundleVersion(
        PlayerSave playerSave,
        bool isNewDay,
        IReadOnlyDictionary<int, int> tierIncrementsByBundleId
    )
    {
        bool hasPriceTier = CurrentRealTier != 0 && CurrentActiveTier != 0;
        if (!hasPriceTier)
            InitializePriceTier(playerSave.Meta.GetLowestPriceTierOfDailyBundles());
        if (!isNewDay || Days.Count == 0)
            return;
        UpdatePriceTierForNewDay(
            CurrentRealTier,
            CurrentActiveTier,
            FindTierIncrementOfMostExpensiveRecentBundle(tierIncrementsByBundleId)
        );
        SwitchToOtherBundleVersion();
    }

    private void UpdatePriceTierForNewDay(int earnedTier, int lastOfferedTier, int? tierIncrement)
    {
        int tierBelowEarned = Math.Clamp(earnedTier - 1, 1, MaxPriceTier);
        int tierNotOfferedLastTime = lastOfferedTier == earnedTier ? tierBelowEarned : earnedTier;
        if (tierIncrement is { } increment)
        {
            SetPriceTierAndClearDayHistory(Math.Clamp(lastOfferedTier + increment, 1, MaxPriceTier));
            return;
        }
        bool hasBoughtNothingForDays = Days.Count >= MaxSavedDays;
        if (hasBoughtNothingForDays)
            SetPriceTierAndClearDayHistory(tierBelowEarned);
        else
            CurrentActiveTier = tierNotOfferedLastTime;
    }

    private void InitializePriceTier(int tier)
    {
        CurrentRealTier = tier;
        CurrentActiveTier = tier;
        CurrentTierVersion = 1;
        TierShownVersions[tier - 1] = 1;
    }

    private void SwitchToOtherBundleVersion()
    {
        int lastShownVersion = TierShownVersions[CurrentActiveTier - 1];
        CurrentTierVersion = lastShownVersion == 1 ? 2 : 1;
        TierShownVersions[CurrentActiveTier - 1] = CurrentTierVersion;
    }

    private void SetPriceTierAndClearDayHistory(int tier)
    {
        CurrentRealTier = tier;
        CurrentActiveTier = tier;
        Days.Clear();
    }

    private int? FindTierIncrementOfMostExpensiveRecentBundle(IReadOnlyDictionary<int, int> tierIncrementsByBundleId)
    {
        var latestDaysFirst = Days.TakeLast(MaxSavedDays).Reverse();
        var latestPurchasesFirst = latestDaysFirst.Select(day => day.LargestPurchase).OfType<CompletedPurchaseEntity>();
        var highestPriceThenLatestFirst = latestPurchasesFirst.OrderByDescending(purchase => purchase.PriceCent);
        foreach (var purchase in highestPriceThenLatestFirst)
        {
            if (tierIncrementsByBundleId.TryGetValue(purchase.ID, out int increment))
                return increment;
        }
        return null;
    }
}

/// <summary>One day in the history of the daily bundles.</summary>
public partial class DailyBundlesDay
{
    public string Day = "";
    public int SessionCount;
    public CompletedPurchaseEntity? LargestPurchase;

    public void AddPurchase(CompletedPurchaseEntity purchase)
    {
        if (LargestPurchase is null || purchase.PriceCent > LargestPurchase.PriceCent)
            LargestPurchase = purchase;
        EventRaiser.RequestPlayerDataSave();
    }
}
