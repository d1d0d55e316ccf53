namespace VevazAzovaz.TimedFeatures;

/// <summary>Gives the configured album the seasons of the calendar.</summary>
public static class CardAlbumSeasons
{
    /// <returns>The album that the player has not put away yet, the present one and the next.</returns>
    public static List<VeskCardCollectionAlbumConfig> Resolve(
        List<VeskCardCollectionAlbumConfig> albums,
        SeasonalCycleConfig? cycle,
        List<CardCollectionAlbumEntity> records,
        long nowMs
    )
    {
        if (cycle == null || albums.Count == 0)
            return albums;
        var seasons = FeatureCalendarResolver.ResolveSeasons(cycle, records, nowMs);
        return seasons.Count == 0 ? albums : seasons.ConvertAll(season => Schedule(FindAlbum(season), season));

        // One without cards of its own is filled with the newest, and what is left of an old one with the oldest.
        VeskCardCollectionAlbumConfig FindAlbum(ResolvedMonthlyFeature season) =>
            albums.Find(album => album.ID == season.ContentID)
            ?? (season.EndTime < nowMs ? albums[0] : albums.MaxBy(album => album.StartTime)!);
    }

    // The configuration is shared, and the same album may come again.
    private static VeskCardCollectionAlbumConfig Schedule(VeskCardCollectionAlbumConfig configured, ResolvedMonthlyFeature season)
    {
        var album = JsonConvert.DeserializeObject<VeskCardCollectionAlbumConfig>(JsonConvert.SerializeObject(configured))!;
        long lead = configured.EndTime - configured.AlmostEndTime;
        (album.ID, album.StartTime, album.AlmostEndTime, album.EndTime) = (
            season.ContentID,
            season.StartTime,
            season.EndTime - lead,
            season.EndTime
        );
        if (!string.IsNullOrEmpty(season.AddressableLabel))
            album.AddressableLabel = season.AddressableLabel;
        return album;
    }
}
