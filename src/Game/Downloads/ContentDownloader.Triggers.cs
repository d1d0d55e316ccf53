namespace RibbonRoom;

// Changes of screen are the moments at which content is fetched while the game runs.
public sealed partial class ContentDownloader : IEventReceiver<CameraEvents.CameraChangedRequest>
{
    /// <summary>Triggers that wait until the player is far enough: for any event, for an album, for the daily challenge.</summary>
    public const string Level2GreaterCameraRequest = nameof(Level2GreaterCameraRequest),
        CardCollectionCameraRequest = nameof(CardCollectionCameraRequest),
        DailyChallengeCameraRequest = nameof(DailyChallengeCameraRequest);

    public void OnEvent(CameraEvents.CameraChangedRequest e)
    {
        if (Packs.HasHost)
            DownloadForTrigger(nameof(CameraEvents.CameraChangedRequest));
        if (CurrentGame.PlayerLevel >= 2)
            DownloadForTrigger(Level2GreaterCameraRequest);
        if (DailyChallengeManager.Current?.Config.ContentDownloadLevel <= CurrentGame.PlayerLevel)
            DownloadForTrigger(DailyChallengeCameraRequest);
        if (CardAlbumManager.Current?.Config.ContentDownloadLevel <= CurrentGame.PlayerLevel)
            DownloadForTrigger(CardCollectionCameraRequest);
    }

    /// <summary>Fetches what waits for this trigger.</summary>
    public void DownloadForTrigger(string trigger) =>
        DownloadRequests([.. _requestsByTrigger.GetValueOrDefault(trigger) ?? []], trigger).FireAndForget();
}
