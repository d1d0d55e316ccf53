namespace RibbonRoom;

// Downloads content while the game runs, whenever the screen changes.
public sealed partial class ContentDownloader : IEventReceiver<ScreenChangeEvents.CameraChangedRequest>
{
    /// <summary>
    /// The triggers for downloading an event, a card album or the daily challenge. Each one is used when the screen changes and the player
    /// has reached a minimum level.
    /// </summary>
    public const string Level2GreaterCameraRequest = nameof(Level2GreaterCameraRequest),
        CardCollectionCameraRequest = nameof(CardCollectionCameraRequest),
        DailyChallengeCameraRequest = nameof(DailyChallengeCameraRequest);

    public void OnEvent(ScreenChangeEvents.CameraChangedRequest e)
    {
        if (ContentPacks.HasDownloadHost)
            DownloadContentForTrigger(nameof(ScreenChangeEvents.CameraChangedRequest));
        if (CurrentGame.PlayerLevel >= 2)
            DownloadContentForTrigger(Level2GreaterCameraRequest);
        if (DailyChallengeManager.Current?.Config.ContentDownloadLevel <= CurrentGame.PlayerLevel)
            DownloadContentForTrigger(DailyChallengeCameraRequest);
        if (CardAlbumManager.Current?.Config.ContentDownloadLevel <= CurrentGame.PlayerLevel)
            DownloadContentForTrigger(CardCollectionCameraRequest);
    }

    /// <summary>Downloads all content that was requested for this trigger.</summary>
    public void DownloadContentForTrigger(string trigger) =>
        DownloadRequestedContent([.. _requestsByDownloadTrigger.GetValueOrDefault(trigger) ?? []], trigger).FireAndForget();
}
