namespace RibbonRoom;

// Changes of screen are the moments at which content is fetched while the game runs.
public sealed partial class ContentDownloader : IEventReceiver<CameraEvent.CameraChangedRequest>
{
    /// <summary>Triggers that wait until the player is far enough: for any event, for an album, for the daily challenge.</summary>
    public const string Level2GreaterCameraRequest = nameof(Level2GreaterCameraRequest),
        CardCollectionCameraRequest = nameof(CardCollectionCameraRequest),
        DailyChallengeCameraRequest = nameof(DailyChallengeCameraRequest);

    public void OnEvent(CameraEvent.CameraChangedRequest e)
    {
        if (Packs.HasHost)
            Trigger(nameof(CameraEvent.CameraChangedRequest));
        if (CurrentGame.PlayerLevel >= 2)
            Trigger(Level2GreaterCameraRequest);
        if (DailyChallengeHandlerManager.Current?.Config.ContentDownloadLevel <= CurrentGame.PlayerLevel)
            Trigger(DailyChallengeCameraRequest);
        if (CardCollectionHandlerManager.Current?.Config.ContentDownloadLevel <= CurrentGame.PlayerLevel)
            Trigger(CardCollectionCameraRequest);
    }

    /// <summary>Fetches what waits for this trigger.</summary>
    public void Trigger(string name) => RunPass([.. _triggers.GetValueOrDefault(name) ?? []], name).Forget();
}
