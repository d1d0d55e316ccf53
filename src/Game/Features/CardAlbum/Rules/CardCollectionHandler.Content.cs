namespace RibbonRoom;

// An album is not due before its pictures have come. They are fetched ahead, and a book that the player writes in is waited for.
public sealed partial class CardCollectionHandler
{
    private string Label => Album.ContentLabel is { Length: > 0 } own ? own : ContentDownloader.FeatureLabel(ID);

    /// <summary>Texts that the book does not word in its own way.</summary>
    public string UsualTextTable => "Gossip";

    /// <summary>The next album has the same pages, all empty again.</summary>
    internal bool BeginsAnew => _manager.IsSameBook(ID, ID + 1);

    /// <summary>The player has written in an earlier copy.</summary>
    internal bool IsKnownBook => _manager.HasMetBook(ID);

    internal void RequestContent()
    {
        var (type, priority) = ContentRequest.Plan(
            ContentDownloadPriority.CardCollectionFirst,
            _manager.Config.ContentDownloadLevel,
            Album.UnlockLevel,
            _manager.FindRecord(ID) is { IsStarted: true, IsFinishedCompletely: false },
            isTime: true
        );
        LogManager.LogToAll(
            $"CardCollection GetAddressableRequest ID: {ID} addressableLabel: {Label} userLevel: {_player.User.Level} "
                + $"AddressableDownloadLevel: {_manager.Config.ContentDownloadLevel} TeaserLevel: {Album.TeaserLevel} "
                + $"UnlockLevel: {Album.UnlockLevel} AddressableDownloadType: {type}"
        );
        MasterController.Instance.ContentDownloader.AddRequest(
            new(ID, Label)
            {
                ContentDownloadType = type,
                Priority = priority,
                ContentNeededTime = Album.StartTime,
                IEventTrigger = ContentDownloader.CardCollectionCameraRequest,
                IsHere = () => _content.IsHere,
            }
        );
    }
}
