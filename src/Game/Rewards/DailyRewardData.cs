namespace VevazAzovaz.Rewards;

/// <summary>What one day of the calendar, or one chapter of the story, pays.</summary>
public class DailyRewardData
{
    public int ID;

    /// <summary>The day offers more for watching an ad.</summary>
    public bool Rewarded;
    public bool SurpriseBox;
    public List<DailyRewardCurrency> Currencies = [];
    public List<DailyRewardGameplayBooster> GameplayBoosters = [];
    public DailyRewardUnlimitedEnergy? UnlimitedEnergy;
    public DailyRewardItem? Item;
}

/// <summary>A currency of a day.</summary>
public class DailyRewardCurrency
{
    public int Id,
        Quantity,
        Sorting;
}

/// <summary>A booster of a day.</summary>
public class DailyRewardGameplayBooster
{
    public int Id,
        Quantity,
        Sorting;
}

/// <summary>Unlimited energy of a day; the duration is in minutes.</summary>
public class DailyRewardUnlimitedEnergy
{
    public int Duration,
        Sorting;
}

/// <summary>An item of a day.</summary>
public class DailyRewardItem
{
    public int Id,
        Level,
        Quantity,
        Sorting;
}
