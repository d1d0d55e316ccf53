/*
 * Answers common questions about the running game by reading the state of other services, without
 * changing anything.
 */
namespace RibbonRoom;

// Methods that return common information about the game's state.
public sealed partial class GameRoot
{
    public bool AreRewardsFlying() => RewardFlights.AreRewardsFlying;

    public bool IsEventSceneLoaded() => SceneData.BoardWeekId > 0;

    public BoardWeekThemeData? GetEventTheme(int boardWeekId) => FeatureManager.BoardWeekHandler?.GetEventTheme(boardWeekId);

    public static ShopOfferManager? GetShopOfferManager() => Instance?.IAPController.ShopOfferManager;

    public ContentDownloadStatus GetContentDownloadStatus() => ContentDownloader.StartupDownloadStatus;

    public static string GetDeviceUniqueIdentifier()
    {
        // A saved ID takes precedence. If any link in this chain is null or the text is blank, the
        // ID of the device is used.
        var savedId = AdsAndAnalyticsController.Instance?.AnalyticsSaveData?.IdentifierEntity?.DeviceID;
        return string.IsNullOrWhiteSpace(savedId) ? Device.Id : savedId;
    }

    /// <summary>
    /// The cast applies before the division, so the result is rounded down: 90,999 ms gives 90 s.
    /// </summary>
    public long GetSessionDurationSeconds() => (long)CurrentGame.ProgramSession.DurationMilliseconds / 1000;
}
