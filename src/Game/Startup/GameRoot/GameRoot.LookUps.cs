namespace RibbonRoom;

// Methods that return common information about the game's state.
public sealed partial class GameRoot
{
    public bool AreRewardsFlying() => RewardFlights.AreRewardsFlying;

    public bool IsEventSceneLoaded() => SceneData.BoardWeekId > 0;

    public static ShopOfferManager? GetShopOfferManager() => Instance?.IAPController.ShopOfferManager;

    public ContentDownloadStatus GetContentDownloadStatus() => ContentDownloader.StartupDownloadStatus;

    public static string GetDeviceUniqueIdentifier()
    {
        var savedId = AdsAndAnalyticsController.Instance?.AnalyticsSaveData?.IdentifierEntity?.DeviceID;
        return string.IsNullOrWhiteSpace(savedId) ? Device.Id : savedId;
    }

    /// <summary>
    /// Returns the sprite that shows an item as a reward. If a newer item set has replaced the item's set for this player, returns the
    /// sprite of the new item.
    /// </summary>
    public Sprite? GetBoardItemSprite(int itemSetId, int level)
    {
        var activeSet = FeatureManager.ItemChainManager.GetSetIdInCurrentChainVersion(itemSetId);
        var rewardSprite = RewardSpriteOverrides.FindItemSprite(activeSet, level);
        if (rewardSprite != null)
            return rewardSprite;
        var item = CurrentGame.ShownBoardData.GetItemInCurrentChainVersion(itemSetId, level, skipWarning: true)
            ?? MainBoardData.GetItemInCurrentChainVersion(itemSetId, level);
        return item?.Image;
    }

    public Sprite? GetBoosterSprite(int id) =>
        RewardSpriteOverrides.FindBoosterSprite(id) ?? MainBoardData.GetBoosterData(id)?.BoosterImage;

    public long GetSessionDurationSeconds() => (long)CurrentGame.ProgramSession.DurationMilliseconds / 1000;
}
