namespace RibbonRoom;

// An album is not due before its pictures have come. They are fetched ahead, and a book that the player writes in is waited for.
public sealed partial class CardAlbumHandler
{
    private string ContentLabel => AlbumConfig.ContentLabel is { Length: > 0 } own ? own : ContentDownloader.GetFeatureLabel(ID);

    /// <summary>Texts that the book does not word in its own way.</summary>
    public string FallbackTextTable => "Gossip";

    /// <summary>The next album has the same pages, all empty again.</summary>
    internal bool WillNextAlbumRepeat => _manager.HaveSamePages(ID, ID + 1);

    /// <summary>The player has written in an earlier copy.</summary>
    internal bool HasStartedSameAlbumBefore => _manager.HasStartedSameAlbum(ID);

    internal void RequestContent()
    {
        var (type, priority) = ContentRequest.PlanDownload(
            ContentDownloadPriority.CardCollectionFirst,
            _manager.Config.ContentDownloadLevel,
            AlbumConfig.UnlockLevel,
            _manager.FindAlbumEntity(ID) is { IsStarted: true, IsFinishedCompletely: false },
            isWithinEventTime: true
        );
        LogManager.LogAlways(
            $"CardCollection GetAddressableRequest ID: {ID} addressableLabel: {ContentLabel} userLevel: {_player.User.Level} "
                + $"AddressableDownloadLevel: {_manager.Config.ContentDownloadLevel} TeaserLevel: {AlbumConfig.TeaserLevel} "
                + $"UnlockLevel: {AlbumConfig.UnlockLevel} AddressableDownloadType: {type}"
        );
        MasterController.Instance.ContentDownloader.AddRequest(
            new(ID, ContentLabel)
            {
                ContentDownloadType = type,
                Priority = priority,
                ContentNeededTime = AlbumConfig.StartTime,
                DownloadTrigger = ContentDownloader.CardCollectionCameraRequest,
                IsContentAvailable = () => _content.IsAvailable,
            }
        );
    }
}
