namespace RibbonRoom;

/// <summary>Schedules the configured albums for the seasons of the calendar.</summary>
public static class CardAlbumScheduler
{
    /// <returns>
    /// The album that the player has not finished yet, the current one and the next one. Without seasons, all configured albums. They are
    /// copies, which the running albums adapt to the player.
    /// </returns>
    public static List<CardAlbumConfig> GetScheduledAlbums(
        List<CardAlbumConfig> albums,
        SeasonalCycleConfig? cycle,
        List<CardCollectionAlbumEntity> savedAlbums,
        long nowMs
    )
    {
        if (albums.Count == 0)
            return [];
        var seasons = FeatureCalendar.UpdateSavedSeasonsAndGetSchedule(cycle, savedAlbums, nowMs);
        if (seasons.Count == 0)
            return InMemorySaveCopier.CreateCopy(albums);
        return seasons.ConvertAll(season => CreateScheduledAlbum(FindAlbum(season), season));

        // If a season has no album of its own, the newest album is used, or the first album of the config if the season is over.
        CardAlbumConfig FindAlbum(ScheduledSeason season)
        {
            var ownAlbum = albums.Find(album => album.ID == season.SeasonId);
            if (ownAlbum != null)
                return ownAlbum;
            var fallbackForEndedSeason = albums[0];
            var fallbackForOtherSeasons = albums.MaxBy(album => album.StartTime)!;
            var hasSeasonEnded = season.EndMs < nowMs;
            return hasSeasonEnded ? fallbackForEndedSeason : fallbackForOtherSeasons;
        }
    }

    private static CardAlbumConfig CreateScheduledAlbum(CardAlbumConfig configured, ScheduledSeason season)
    {
        var album = InMemorySaveCopier.CreateCopy(configured);
        long almostOverDurationMs = configured.EndTime - configured.AlmostEndTime;
        album.ID = season.SeasonId;
        album.StartTime = season.StartMs;
        album.AlmostEndTime = season.EndMs - almostOverDurationMs;
        album.EndTime = season.EndMs;
        if (!string.IsNullOrEmpty(season.ContentLabel))
            album.ContentLabel = season.ContentLabel;
        return album;
    }
}
