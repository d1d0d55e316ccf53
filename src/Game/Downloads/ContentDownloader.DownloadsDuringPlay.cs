namespace RibbonRoom;

// Downloads content while the game runs, whenever the screen changes.
public sealed partial class ContentDownloader : IEventReceiver<ScreenChangeEvents.CameraChangedRequest>
{
    /// <summary>
    /// Names of triggers that start downloads when the screen changes from a minimum level on: for any event, for a card album and for the
    /// daily challenge.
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
