namespace RibbonRoom;

/// <summary>The saved price tier of the daily bundles and the last days that led to it.</summary>
public partial class DailyBundlesEntity
{
    public const int MaxSavedDays = 3,
        MaxTier = 6;

    public int CurrentRealTier;
    public int CurrentActiveTier;
    public int CurrentTierVersion;
    public List<int> TierShownVersions = [.. new int[MaxTier]];
    public List<DailyBundlesDay> Days = [];

    public DailyBundlesEntity() { }

    public DailyBundlesEntity(List<DailyBundlesDay> days)
    {
        Days = days;
        CurrentTierVersion = 1;
    }

    /// <summary>The record of this day, in UTC, once it has begun.</summary>
    public DailyBundlesDay? FindTodaysRecord()
    {
        string today = DateUtils.GetDateToken(DateUtils.GetCurrentMilliseconds());
        return Days.Find(day => day.Day == today);
    }

    /// <summary>
    /// A bundle bought lifts the tier. Without one the offer swings between the earned tier and the one below,
    /// and after three such days the earned tier sinks.
    /// </summary>
    public void UpdateTiers(BoardEntity boardEntity, bool isNewDay)
    {
        if (CurrentRealTier == 0 || CurrentActiveTier == 0)
        {
            CurrentRealTier = CurrentActiveTier = boardEntity.Meta.GetFirstDailyBundleTier();
            CurrentTierVersion = TierShownVersions[CurrentActiveTier - 1] = 1;
        }

        if (!isNewDay || Days.Count == 0)
            return;
        var bundles = IAPController.GetPackagesConfig().GetAllSegmentedDailyBundles();
        var dearest = Days.TakeLast(MaxSavedDays)
            .Reverse()
            .OrderByDescending(day => day.LargestPurchase?.PriceCent)
            .Select(day => bundles.Find(bundle => bundle.ID == day.LargestPurchase?.ID))
            .FirstOrDefault(bundle => bundle != null);
        int below = Math.Clamp(CurrentRealTier - 1, 1, MaxTier);
        if (dearest != null || Days.Count >= MaxSavedDays)
        {
            CurrentActiveTier = dearest is null ? below : Math.Clamp(CurrentActiveTier + dearest.TierIncrementCount, 1, MaxTier);
            CurrentRealTier = CurrentActiveTier;
            Days.Clear();
        }
        else
            CurrentActiveTier = CurrentActiveTier == CurrentRealTier ? below : CurrentRealTier;

        CurrentTierVersion = TierShownVersions[CurrentActiveTier - 1] = TierShownVersions[CurrentActiveTier - 1] == 1 ? 2 : 1;
    }
}

/// <summary>One day of the daily bundles' history.</summary>
public partial class DailyBundlesDay
{
    public string Day = "";
    public int SessionCount;
    public PurchaseItemEntity? LargestPurchase;

    public void AddPurchase(PurchaseItemEntity purchase)
    {
        if (LargestPurchase is null || purchase.PriceCent > LargestPurchase.PriceCent)
            LargestPurchase = purchase;
        EventBusRaiser.SaveBoard();
    }
}
