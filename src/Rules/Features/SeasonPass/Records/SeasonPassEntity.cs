namespace RibbonRoom;

/// <summary>The seasons that the player has seen, oldest first.</summary>
public class SeasonPassEntity
{
    public List<SavedSeasonEntity> Seasons = [];
    public bool IsSeasonPassScrollableSeen;

    /// <summary>Paid passes that do not belong to a season yet. Each is used for a season without a pass.</summary>
    public List<SeasonPassType> OwedPasses = [];

    public SavedSeasonEntity AddOrUpdateSeason(SeasonConfig seasonConfig)
    {
        var season = FindSavedSeason(seasonConfig.ID) ?? AddSeasonAndDeletePastPhases(seasonConfig.ID);
        season.SetDatesAndContentLabel(seasonConfig.StartTime, seasonConfig.EndTime, seasonConfig.ContentLabel);
        return season;
    }

    private SavedSeasonEntity AddSeasonAndDeletePastPhases(int seasonId)
    {
        Seasons.FindAll(earlier => earlier.Removed).ForEach(earlier => earlier.DeleteSavedPhases());
        var season = new SavedSeasonEntity(seasonId);
        Seasons.Add(season);
        return season;
    }

    /// <summary>Returns the last season that the player has opened and that is not closed yet.</summary>
    public SavedSeasonEntity? GetLatestJoinedSeason() =>
        Seasons.FindAll(season => season is { Removed: false, IsOpenedBefore: true }).MaxBy(season => (season.StartUnix, season.ID));

    public SavedSeasonEntity? FindSavedSeason(int seasonId) => Seasons.Find(season => season.ID == seasonId);
}
