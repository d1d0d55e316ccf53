namespace VevazAzovaz.BoardEvents;

/// <summary>What one level of a board event pays, side by side.</summary>
public class BoardEventRewardRow : Component
{
    public float ScaleFactor = 1;

    /// <param name="boardData">The board whose pictures the currencies and items have.</param>
    public void InstantiateRewards(LevelUpReward reward, BoardData boardData)
    {
        AddCurrency(CollectableType.Gem, reward.MinGemCount, reward.MaxGemCount);
        AddCurrency(CollectableType.Coin, reward.MinCoinCount, reward.MaxCoinCount);
        AddCurrency(CollectableType.Energy, reward.MinEnergyCount, reward.MaxEnergyCount);
        foreach (var booster in reward.Boosters)
            Add(new GameBoosterReward { Id = booster.ID, Quantity = booster.Amount }, null);
        foreach (var item in reward.Rewards)
        {
            Add(
                new GameItemReward { SetIDLevel = $"{item.ItemSet}_{item.ItemLevel}", Quantity = item.Amount },
                boardData.GetBoardItemData(item.ItemSet, item.ItemLevel, true)?.Image
            );
        }

        void AddCurrency(CollectableType type, int min, int max)
        {
            if (min > 0 && max > 0)
                Add(new GameCollectableReward { Id = (int)type, Quantity = max }, boardData.GetCollectableUISprite(type));
        }
    }

    private void Add(IReward reward, Sprite? sprite)
    {
        var info = reward.GetRewardImageInfoForSingle();
        var image = Views.Create<BaseRewardImage>(nameof(BaseRewardImage), Node);
        image.Node.SizeDelta *= ScaleFactor;
        image.Init(info with { SpriteAsset = sprite ?? info.SpriteAsset, UseForceXAmount = true, IsPreventPosUpdate = true });
    }
}
