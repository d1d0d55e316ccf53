namespace RibbonRoom;

/// <summary>Gives the configured album the seasons of the calendar.</summary>
public static class CardAlbumSeasons
{
    /// <returns>The album that the player has not put away yet, the present one and the next.</returns>
    public static List<CardAlbumConfig> Resolve(
        List<CardAlbumConfig> albums,
        SeasonalCycleConfig? cycle,
        List<CardCollectionAlbumEntity> records,
        long nowMs
    )
    {
        if (albums.Count == 0)
            return albums;
        var seasons = FeatureCalendarResolver.ResolveSeasons(cycle, records, nowMs);
        return seasons.Count == 0 ? albums : seasons.ConvertAll(season => Schedule(FindAlbum(season), season));

        // One without cards of its own is filled with the newest, and what is left of an old one with the oldest.
        CardAlbumConfig FindAlbum(ResolvedMonthlyFeature season) =>
            albums.Find(album => album.ID == season.ContentID)
            ?? (season.EndTime < nowMs ? albums[0] : albums.MaxBy(album => album.StartTime)!);
    }

    // The configuration is shared, and the same album may come again.
    private static CardAlbumConfig Schedule(CardAlbumConfig configured, ResolvedMonthlyFeature season)
    {
        var album = JsonConvert.DeserializeObject<CardAlbumConfig>(JsonConvert.SerializeObject(configured))!;
        long lead = configured.EndTime - configured.AlmostEndTime;
        (album.ID, album.StartTime, album.AlmostEndTime, album.EndTime) = (
            season.ContentID,
            season.StartTime,
            season.EndTime - lead,
            season.EndTime
        );
        if (!string.IsNullOrEmpty(season.ContentLabel))
            album.ContentLabel = season.ContentLabel;
        return album;
    }
}
