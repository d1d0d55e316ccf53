using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>The seasons that the player has met, in the order in which she met them.</summary>
public class SeasonPassEntity
{
    public List<SeasonPassItemEntity> Seasons = [];
    public bool IsSeasonPassScrollableSeen;

    /// <summary>Paid for, and waiting for a season without one.</summary>
    public List<PassType> OwedPasses = [];

    public SeasonPassItemEntity AddOrUpdateSeason(SeasonPassConfigItem item)
    {
        var season = GetSeason(item.ID);
        if (season == null)
        {
            Seasons.FindAll(earlier => earlier.Removed).ForEach(earlier => earlier.ClearSavedPhases());
            season = new(item.ID);
            Seasons.Add(season);
        }
        season.SetDatesAndContent(item.StartTime, item.EndTime, item.ContentLabel);
        return season;
    }

    /// <summary>The one that the player last took part in, for as long as it lasts.</summary>
    public SeasonPassItemEntity? GetLatestJoinedSeason() =>
        Seasons.FindAll(season => season is { Removed: false, IsOpenedBefore: true }).MaxBy(season => (season.StartUnix, season.ID));

    public SeasonPassItemEntity? GetSeason(int id) => Seasons.Find(season => season.ID == id);
}
