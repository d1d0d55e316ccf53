namespace RibbonRoom;

/// <summary>The saved stock of the daily supplies, by the end of each period.</summary>
public partial class DailySuppliesEntity
{
    public Dictionary<DateTime, StockPeriod> DailySupplies = [];
}

/// <summary>The daily supplies as older versions saved them.</summary>
public partial class DayDetailsEntity
{
    public List<DayDetailEntity> DayDetails = [];
}

/// <summary>One day of the older daily supplies.</summary>
public partial class DayDetailEntity
{
    public string Day = "";
    public bool DailySupplyFreeClaimed;
    public bool DailySupplyRewardedClaimed;
}
