namespace RibbonRoom;

public partial class PopupOffersEntity
{
    public List<SpecialOfferEntity> Offers = [];
    public SpecialOfferPackageConfig? LastClickedOfferPackage;
    public List<SpecialOfferPauseEntity> SpecialOfferIntervals = [];

    /// <summary>
    /// How often the calendar has planned each seasonal offer this year, and the start of the last counted run in Unix seconds.
    /// </summary>
    public Dictionary<string, int>? YearlyOfferShowCounts;
    public int YearlyOfferCountYear;

    /// <summary>Counts each run of a seasonal offer once.</summary>
    public void CountSeasonalOffer(ScheduledOffer offer, long nowMs)
    {
        if (!offer.IsSeasonal)
            return;
        var counts = GetOfferShowCountsThisYear(nowMs);
        var lastRunKey = "last_seasonal_" + offer.OfferID;
        var runStartSeconds = (int)(offer.StartMs / 1000);
        if (counts.TryGetValue(lastRunKey, out var lastCountedRun) && lastCountedRun == runStartSeconds)
            return;
        counts[offer.OfferID] = counts.GetValueOrDefault(offer.OfferID) + 1;
        counts[lastRunKey] = runStartSeconds;
    }

    /// <summary>Returns the counts of this year, which start empty.</summary>
    public Dictionary<string, int> GetOfferShowCountsThisYear(long nowMs)
    {
        var year = DateTime.UnixEpoch.AddMilliseconds(nowMs).Year;
        if (YearlyOfferCountYear != year)
        {
            YearlyOfferCountYear = year;
            YearlyOfferShowCounts = null;
        }
        return YearlyOfferShowCounts ??= [];
    }
}

/// <summary>The time before which a feature's next offer can't start.</summary>
public class SpecialOfferPauseEntity
{
    public string? FeatureID;

    [SavedTime(SavedTimeKind.Date)]
    public long RefreshTime;
}
