namespace RibbonRoom;

/// <summary>The saved special offers.</summary>
public partial class PopupOffersEntity
{
    public List<SpecialOfferEntity> Offers = [];
    public SpecialOfferPackageConfig? LastClickedOfferPackage;
    public List<SpecialOfferPauseEntity> SpecialOfferIntervals = [];
    public Dictionary<string, int>? YearlyOfferShowCounts;
    public int YearlyOfferCountYear;
}

/// <summary>The time before which a feature's next offer can't start.</summary>
public class SpecialOfferPauseEntity
{
    public string? FeatureID;
    public long RefreshTime;
}

/// <summary>The state of an offer that has started.</summary>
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
