namespace RibbonRoom;

/// <summary>The additional items that the player gets for merging two items on a mini board.</summary>
public sealed class MiniBoardMergeRewards(MiniBoardData boardData)
{
    /// <summary>Creates the rewards of one merge, presents last. Rewards that this version of the game cannot show are left out.</summary>
    public List<MiniBoardRewardEntity> CreateRewards(List<MiniBoardItemReward> configuredRewards)
    {
        var rewards = new List<MiniBoardRewardEntity>();
        foreach (var config in configuredRewards)
        {
            for (var i = 0; i < config.Quantity; i++)
            {
                var reward = CreateMergeReward(ItemKeyConverter.ParseItemInfo(config.SetIDLevel), config.Reward);
                if (IsValidMergeReward(reward))
                    rewards.Add(reward);
            }
        }
        var presentsLast = rewards.OrderBy(reward => reward.GameMainReward != null).ThenByDescending(reward => reward.Level);
        return [.. presentsLast];
    }

    private bool IsValidMergeReward(MiniBoardRewardEntity reward)
    {
        var data = boardData.GetItemData(reward.ToItemInfo());
        var isEmptyPresent = data is RewardDisplayBoardItem && !reward.GameMainReward.HasAnyReward();
        return data != null && !isEmptyPresent;
    }

    /// <summary>Creates the saved reward for a merge. An item that does not exist on this board is wrapped in a present.</summary>
    private MiniBoardRewardEntity CreateMergeReward(ItemInfo itemInfo, CombinedReward? reward)
    {
        var existsOnThisBoard = boardData.GetItemData(itemInfo.SetID, itemInfo.Level, skipWarning: true) != null;
        if (reward != null || existsOnThisBoard)
            return new(itemInfo, ReplaceItemsOfInactiveFeatures(reward));
        var present = boardData.GetItemData<RewardDisplayBoardItem>().ToItemInfo();
        return new(present, new() { Items = [new() { SetIDLevel = $"{itemInfo}" }] });
    }

    /// <summary>
    /// Returns the reward, with replacements for items whose event or feature is not running. The configuration itself is not changed.
    /// Rewards that contain boosters or ordinary items are returned unchanged.
    /// </summary>
    private static CombinedReward? ReplaceItemsOfInactiveFeatures(CombinedReward? reward)
    {
        var consistsOfItems = reward is { Items.Count: > 0, Boosters: null or { Count: 0 } };
        if (!consistsOfItems)
            return reward;
        List<ConfiguredItemReward> currentItems = [];
        foreach (var item in reward!.Items!)
        {
            var isFeatureItem = InactiveFeatureItemReplacer.TryGetFeatureItemOrPlaceholder(
                ItemKeyConverter.ParseItemInfo(item.SetIDLevel),
                out var currentItem
            );
            if (!isFeatureItem)
                return reward;
            currentItems.Add(new() { SetIDLevel = $"{currentItem}", Quantity = item.Quantity });
        }
        return new() { Items = currentItems };
    }
}
