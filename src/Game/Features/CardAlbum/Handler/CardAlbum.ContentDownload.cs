namespace RibbonRoom;

// Requests the album's content before the album starts. If the player has already started the album, the game does not open without its
// content.
public sealed partial class CardAlbum
{
    private string ContentPackLabel => AlbumConfig.ContentLabel is { Length: > 0 } own ? own : ContentDownloader.GetFeaturePackLabel(ID);

    /// <summary>The table for texts that the album's own table does not contain.</summary>
    public string FallbackTextTableName => "Gossip";

    /// <summary>True if the next album has the same pages. The player must then collect all cards again.</summary>
    internal bool DoesNextAlbumHaveSamePages => _manager.DoAlbumsHaveSamePages(ID, ID + 1);

    /// <summary>True if the player has started an earlier album with the same pages.</summary>
    internal bool HasPlayerStartedOtherAlbumWithSamePages => _manager.HasPlayerStartedOtherAlbumWithSamePages(ID);

    internal void RequestContentDownload()
    {
        var (type, priority) = ContentDownloadRequest.GetDownloadTimingAndPriority(
            ContentDownloadPriority.CardCollectionFirst,
            _manager.Config.ContentDownloadLevel,
            AlbumConfig.UnlockLevel,
            hasPlayerStartedFeature: _manager.FindAlbumEntity(ID) is { IsStarted: true, IsFinishedCompletely: false },
            mayDownloadImmediately: true
        );
        LogContentRequest(type);
        CurrentGame.ContentDownloader.AddContentRequest(
            new(ID, ContentPackLabel)
            {
                DownloadTiming = type,
                Priority = priority,
                ContentNeededFromMs = AlbumConfig.StartTime,
                DownloadTrigger = ContentDownloader.CardAlbumDownloadTrigger,
                IsContentAvailable = () => _content.IsAvailable,
            }
        );
    }

    private void LogContentRequest(ContentDownloadTiming downloadTiming)
    {
        LogManager.LogAlways(
            $"CardCollection GetAddressableRequest ID: {ID} addressableLabel: {ContentPackLabel} userLevel: {_player.User.Level} "
                + $"AddressableDownloadLevel: {_manager.Config.ContentDownloadLevel} TeaserLevel: {AlbumConfig.TeaserLevel} "
                + $"UnlockLevel: {AlbumConfig.UnlockLevel} AddressableDownloadType: {downloadTiming}"
        );
    }
}
