namespace RibbonRoom;

/// <summary>The special offers that the player has been made.</summary>
public partial class PopupOffersEntity
{
    public List<SpecialOfferEntity> Offers = [];
    public SpecialOfferPackage? LastClickedOfferPackage;
    public List<SpecialOfferInterval> SpecialOfferIntervals = [];
    public Dictionary<string, int>? YearlyOfferShowCounts;
    public int YearlyOfferCountYear;
}

/// <summary>Until when a feature makes no new offer.</summary>
public class SpecialOfferInterval
{
    public string? FeatureID;
    public long RefreshTime;
}

/// <summary>One offer that has begun.</summary>
public partial class SpecialOfferEntity
{
    public string? Type;
    public string? OfferID;
    public string? FeatureID;
    public int WeekOfYear;
    public long FirstSeenTime;
    public long CalculatedEndTimeMillis;
    public string? TimeStart;
    public string? TimeEnd;
    public long TimeEndNonWeekly;
    public int Cap;
    public int ShownCount;
    public bool Ended;
    public List<bool> PackageClaimed = [];
    public int OfferClaimCount;
    public bool IsSpecialOffer;
    public bool UsesNonWeeklySchedule;
    public bool UseFeatureTime;
}
