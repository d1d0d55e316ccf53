namespace RibbonRoom;

// Queries that are used all over the game.
public sealed partial class MasterController
{
    public bool AreRewardsFlying() => RewardFlights.AreRewardsFlying;

    public bool IsEventSceneLoaded() => SceneData.EventIndex > 0;

    public static ShopOfferManager? GetShopOfferManager() => Instance?.IAPController.ShopOfferManager;

    public ContentDownloadStatus GetContentDownloadStatus() => ContentDownloader.SplashDownloadStatus;

    public static string GetDeviceUniqueIdentifier()
    {
        var savedId = SDKController.Instance?.AnalyticsSaveData?.IdentifierEntity?.DeviceID;
        return string.IsNullOrWhiteSpace(savedId) ? Device.Id : savedId;
    }

    /// <summary>
    /// Returns the sprite that shows an item as a reward. If a newer generation has replaced the item in its item chain, the sprite of the
    /// new item is used.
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
