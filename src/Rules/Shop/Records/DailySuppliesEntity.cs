namespace RibbonRoom;

/// <summary>
/// The saved stock of the daily supplies. Each entry contains the stock for one period, and its key is the end of that period.
/// </summary>
public partial class DailySuppliesEntity
{
    [SavedTime(SavedTimeKind.Date)]
    public Dictionary<DateTime, ShelfStockPeriod> DailySupplies = [];
}

/// <summary>The daily supplies in the save format of older versions.</summary>
public partial class OldDailySuppliesEntity
{
    public List<OldDailySuppliesDayEntity> DayDetails = [];
}

/// <summary>One day of the daily supplies in the save format of older versions.</summary>
public partial class OldDailySuppliesDayEntity
{
    public string Day = "";
    public bool DailySupplyFreeClaimed;
    public bool DailySupplyRewardedClaimed;
}
