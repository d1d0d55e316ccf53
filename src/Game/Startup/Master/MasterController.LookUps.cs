namespace RibbonRoom;

// Queries that are used all over the game.
public sealed partial class MasterController
{
    public bool AreRewardsFlying() => RewardFlights.AreRewardsFlying;

    public bool IsEventScene() => SceneData.EventIndex > 0;

    public static ShopOfferManager? GetShopOfferManager() => Instance?.IAPController.ShopOfferManager;

    public ContentStatus GetContentStatus() => ContentDownloader.ContentDownloadStatus;

    public static string GetDeviceUniqueIdentifier()
    {
        var savedId = SDKController.Instance?.AnalyticsEntity?.IdentifierEntity?.DeviceID;
        return string.IsNullOrWhiteSpace(savedId) ? Device.Id : savedId;
    }

    /// <summary>Returns an item's sprite as a reward. Archived and linked chains use the sprites of the active link.</summary>
    public Sprite? GetBoardItemSprite(int set, int level)
    {
        var activeSet = MasterFeatureHandler.ItemChainManager.GetActiveLinkSetID(set);
        var rewardSprite = RewardSpriteOverrides.FindItemSprite(activeSet, level);
        if (rewardSprite != null)
            return rewardSprite;
        var item = CurrentGame.ShownBoardData.GetBoardItemData(set, level, skipWarning: true) ?? MainBoardData.GetBoardItemData(set, level);
        return item?.Image;
    }

    public Sprite? GetBoosterSprite(int id) =>
        RewardSpriteOverrides.FindBoosterSprite(id) ?? MainBoardData.GetBoosterItemData(id)?.BoosterImage;
}
