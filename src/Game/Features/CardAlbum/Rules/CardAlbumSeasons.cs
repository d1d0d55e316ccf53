namespace VevazAzovaz.TimedFeatures;

/// <summary>Gives the configured album the seasons of the calendar.</summary>
public static class CardAlbumSeasons
{
    /// <returns>The last album if the player has not put it away yet, the present one and the next.</returns>
    public static List<VeskCardCollectionAlbumConfig> Resolve(
        List<VeskCardCollectionAlbumConfig> albums,
        SeasonalCycleConfig? cycle,
        IEnumerable<CardCollectionAlbumEntity> records,
        long nowMs
    )
    {
        if (cycle == null || albums.Count == 0 || FeatureCalendarResolver.ResolveSeasonalCycle(cycle, nowMs) is not { } current)
            return albums;
        long step = (cycle.EndGapSeconds + 1) * 1000L;
        var previous = FeatureCalendarResolver.ResolveSeasonalCycle(cycle, current.StartTime - step);
        var next = FeatureCalendarResolver.ResolveSeasonalCycle(cycle, current.EndTime + step);
        bool isUnfinished = records.Any(record => record.ID == previous?.ContentID && !record.IsFinishedCompletely);
        return
        [
            .. new[] { isUnfinished ? previous : null, current, next }
                .OfType<ResolvedMonthlyFeature>()
                .DistinctBy(season => season.ContentID)
                .Select(season => Schedule(FindAlbum(season), season)),
        ];

        // One without cards of its own is filled with the newest, and what is left of an old one with the oldest.
        VeskCardCollectionAlbumConfig FindAlbum(ResolvedMonthlyFeature season) =>
            albums.Find(album => album.ID == season.ContentID)
            ?? (season.ContentID < current.ContentID ? albums[0] : albums.MaxBy(album => album.StartTime)!);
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
