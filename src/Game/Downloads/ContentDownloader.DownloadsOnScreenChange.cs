namespace RibbonRoom;

// Downloads content while the game runs, whenever the screen changes.
public sealed partial class ContentDownloader : IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>
{
    /// <summary>
    /// The triggers for downloading content when the screen changes. Events, the card album and the daily challenge have a minimum player
    /// level. The values appear in the log.
    /// </summary>
    public const string ScreenChangeDownloadTrigger = "CameraChangedRequest",
        PlayerLevel2DownloadTrigger = "Level2GreaterCameraRequest",
        CardAlbumDownloadTrigger = "CardCollectionCameraRequest",
        DailyChallengeDownloadTrigger = "DailyChallengeCameraRequest";

    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e)
    {
        if (ContentPacks.HasDownloadHost)
            DownloadContentForTrigger(ScreenChangeDownloadTrigger);
        if (CurrentGame.PlayerLevel >= 2)
            DownloadContentForTrigger(PlayerLevel2DownloadTrigger);
        if (DailyChallengeManager.Current?.Config.ContentDownloadLevel <= CurrentGame.PlayerLevel)
            DownloadContentForTrigger(DailyChallengeDownloadTrigger);
        if (CardAlbumManager.Current?.Config.ContentDownloadLevel <= CurrentGame.PlayerLevel)
            DownloadContentForTrigger(CardAlbumDownloadTrigger);
    }

    /// <summary>Downloads all content that was requested for this trigger.</summary>
    public void DownloadContentForTrigger(string trigger) =>
        DownloadRequestedContent([.. _requestsByDownloadTrigger.GetValueOrDefault(trigger) ?? []], trigger).FireAndForget();
}
