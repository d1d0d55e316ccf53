namespace RibbonRoom;

// The player buys chests with the stars of duplicate cards.
public sealed partial class CardAlbum
{
    /// <summary>True while the player can buy chests with stars, even after the end of the album.</summary>
    public bool IsStarStoreOpen => IsActive || (IsAlbumFinished && _albumEntity is { IsStarted: true, IsFinishedCompletely: false });

    /// <summary>The chests of the star store, without those that contain no reward.</summary>
    public IEnumerable<StarStoreChestConfig> StarStoreChests =>
        AlbumConfig.StarStoreConfig.ChestConfigs.Where(chest => chest.Reward.HasAnyReward());

    public bool CanAffordStarStoreChest() => StarStoreChests.Any(chest => chest.StarPrice <= AlbumEntity.StarCount);

    /// <returns>Null if the player does not have enough stars.</returns>
    public GrantedRewards? BuyStarStoreChest(StarStoreChestConfig chest) =>
        CurrentGame.ChangeSaveOrRestore<GrantedRewards?>(() =>
        {
            if (!IsStarStoreOpen || chest.Reward == null || chest.StarPrice > AlbumEntity.StarCount)
                return null;
            AlbumEntity.StarCount -= chest.StarPrice;
            var grantedRewards = chest.Reward.GrantReward($"{RewardReasonPrefixForAnalytics}starstore_{ID}_{chest.Reward.ID}");
            EventBus<CardAlbumEvents.StarCountChanged>.Raise(new(AlbumEntity.StarCount));
            EventBus<AnalyticsEvents.CardStarsSpent>.Raise(new(chest.StarPrice, $"star_chest_{chest.Reward.ID}", AlbumEntity.StarCount));
            return grantedRewards;
        });
}
