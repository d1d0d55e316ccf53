namespace RibbonRoom;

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

    [SavedTime(SavedTimeKind.Date)]
    public long RefreshTime;
}
