namespace RibbonRoom;

/// <summary>The saved stock of the daily supplies. The key of each entry is the end of its period.</summary>
public partial class DailySuppliesEntity
{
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
