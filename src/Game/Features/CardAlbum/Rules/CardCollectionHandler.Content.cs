namespace VevazAzovaz.TimedFeatures;

// An album is not due before its pictures have come. They are fetched ahead, and a book that the player writes in is waited for.
public sealed partial class CardCollectionHandler
{
    private string Label => Album.AddressableLabel is { Length: > 0 } own ? own : AddressableDownloader.FeatureLabel(ID);

    /// <summary>Texts that the book does not word in its own way.</summary>
    public string UsualTextTable => "Gossip";

    /// <summary>The next album has the same pages, all empty again.</summary>
    internal bool BeginsAnew => _manager.IsSameBook(ID, ID + 1);

    /// <summary>The player has written in an earlier copy.</summary>
    internal bool IsKnownBook => _manager.HasMetBook(ID);

    internal void RequestContent()
    {
        var (type, priority) = FeatureAddressableRequest.Plan(
            AddressableDownloadPriority.CardCollectionFirst,
            _manager.Config.AddressableDownloadLevel,
            Album.UnlockLevel,
            _manager.FindRecord(ID) is { IsStarted: true, IsFinishedCompletely: false },
            isTime: true
        );
        LogManager.LogAll(
            $"CardCollection GetAddressableRequest ID: {ID} addressableLabel: {Label} userLevel: {_player.User.Level} "
                + $"AddressableDownloadLevel: {_manager.Config.AddressableDownloadLevel} TeaserLevel: {Album.TeaserLevel} "
                + $"UnlockLevel: {Album.UnlockLevel} AddressableDownloadType: {type}"
        );
        MasterController.Instance.AddressableDownloader.AddRequest(
            new(ID, Label)
            {
                AddressableDownloadType = type,
                Priority = priority,
                AddressableNeededTime = Album.StartTime,
                IEventTrigger = AddressableDownloader.CardCollectionCameraRequest,
                IsHere = () => _content.IsHere,
            }
        );
    }
}
