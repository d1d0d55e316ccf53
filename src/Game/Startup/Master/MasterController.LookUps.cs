namespace RibbonRoom;

// Methods that return common information about the game's state.
public sealed partial class MasterController
{
    public bool AreRewardsFlying() => RewardFlights.AreRewardsFlying;

    public bool IsEventSceneLoaded() => SceneData.BoardWeekIndex > 0;

    public static ShopOfferManager? GetShopOfferManager() => Instance?.IAPController.ShopOfferManager;

    public ContentDownloadStatus GetContentDownloadStatus() => ContentDownloader.SplashDownloadStatus;

    public static string GetDeviceUniqueIdentifier()
    {
        var savedId = SDKController.Instance?.AnalyticsSaveData?.IdentifierEntity?.DeviceID;
        return string.IsNullOrWhiteSpace(savedId) ? Device.Id : savedId;
    }

    /// <summary>
    /// Returns the sprite that shows an item as a reward. If a newer item set has replaced the item's set for this player, returns the
    /// sprite of the new item.
    /// </summary>
    public Sprite? GetBoardItemSprite(int setId, int level)
    {
        var activeSet = FeatureManager.ItemChainManager.GetSetIdInCurrentGeneration(setId);
        var rewardSprite = RewardSpriteOverrides.FindItemSprite(activeSet, level);
        if (rewardSprite != null)
            return rewardSprite;
        var item = CurrentGame.ShownBoardData.GetItemInCurrentGeneration(setId, level, skipWarning: true)
            ?? MainBoardData.GetItemInCurrentGeneration(setId, level);
        return item?.Image;
    }

    public Sprite? GetBoosterSprite(int id) =>
        RewardSpriteOverrides.FindBoosterSprite(id) ?? MainBoardData.GetBoosterData(id)?.BoosterImage;
}
