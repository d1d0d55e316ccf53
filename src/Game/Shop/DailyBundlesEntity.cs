namespace VevazAzovaz.Shop;

/// <summary>The saved price tier of the daily bundles and the last days that led to it.</summary>
public partial class DailyBundlesEntity
{
    public int CurrentRealTier;
    public int CurrentActiveTier;
    public int CurrentTierVersion;
    public List<int> TierShownVersions = [];
    public List<DailyBundlesDay> Days = [];

    public DailyBundlesEntity()
    {
    }

    public DailyBundlesEntity(List<DailyBundlesDay> days)
    {
        Days = days;
        TierShownVersions = [0, 0, 0, 0, 0, 0];
        CurrentTierVersion = 1;
    }
}

/// <summary>One day of the daily bundles' history.</summary>
public partial class DailyBundlesDay
{
    public string Day = "";
    public int SessionCount;
    public PurchaseItemEntity? LargestPurchase;
}
