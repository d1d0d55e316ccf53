namespace RibbonRoom;

/// <summary>Gives the configured album the seasons of the calendar.</summary>
public static class CardAlbumSeasons
{
    /// <returns>The album that the player has not put away yet, the present one and the next.</returns>
    public static List<CardAlbumConfig> GetScheduledAlbums(
        List<CardAlbumConfig> albums,
        SeasonalCycleConfig? cycle,
        List<CardCollectionAlbumEntity> savedAlbums,
        long nowMs
    )
    {
        if (albums.Count == 0)
            return albums;
        var seasons = FeatureCalendarResolver.ResolveSeasons(cycle, savedAlbums, nowMs);
        if (seasons.Count == 0)
            return albums;
        return seasons.ConvertAll(season => CreateScheduledAlbum(FindAlbum(season), season));

        // One without cards of its own is filled with the newest, and what is left of an old one with the oldest.
        CardAlbumConfig FindAlbum(ScheduledSeason season)
        {
            var ownAlbum = albums.Find(album => album.ID == season.SeasonId);
            if (ownAlbum != null)
                return ownAlbum;
            return season.EndTime < nowMs ? albums[0] : albums.MaxBy(album => album.StartTime)!;
        }
    }

    // The configuration is shared, and the same album may come again.
    private static CardAlbumConfig CreateScheduledAlbum(CardAlbumConfig configured, ScheduledSeason season)
    {
        var album = JsonConvert.DeserializeObject<CardAlbumConfig>(JsonConvert.SerializeObject(configured))!;
        long lastCallMs = configured.EndTime - configured.AlmostEndTime;
        album.ID = season.SeasonId;
        album.StartTime = season.StartTime;
        album.AlmostEndTime = season.EndTime - lastCallMs;
        album.EndTime = season.EndTime;
        if (!string.IsNullOrEmpty(season.ContentLabel))
            album.ContentLabel = season.ContentLabel;
        return album;
    }
}
