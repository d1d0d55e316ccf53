using VevazAzovaz.DailyChallenge;
using UIInfo = VevazAzovaz.RewardFx.BaseRewardImage.UIInfo;

namespace VevazAzovaz.TimedFeatures;

/// <summary>How the challenge's popups show a reward.</summary>
public static class DailyChallengeRewardPictures
{
    private const string PlainChest = "chest-closed";

    /// <summary>One picture for each part. A chest is one part, and tells on a tap what it holds.</summary>
    /// <param name="reward">What is shown.</param>
    /// <param name="chests">The pictures of chests by their numbers.</param>
    public static List<UIInfo> GetRewardImageInfos(this DailyChallengeRewardData reward, IReadOnlyDictionary<int, string>? chests = null) =>
        [
            .. reward.RangeBasedItems.Select(chest => Chest(chest, chests)),
            .. reward.RewardBoxItems.Select(Box).Concat(Parts(reward.Items, reward.Collectables, reward.Boosters)).Select(Single),
        ];

    /// <summary>One picture for the whole reward: that of its grandest part.</summary>
    public static UIInfo GetRewardImageInfo(this DailyChallengeRewardData reward, IReadOnlyDictionary<int, string>? chests = null) =>
        reward
            .RewardBoxItems.Select(box => Single(Box(box)))
            .Concat(reward.RangeBasedItems.Select(chest => Chest(chest, chests)))
            .Concat(Parts([], [], reward.Boosters).Select(Single))
            .Concat(Parts([], reward.Collectables, []).Select(Single))
            .Concat(Parts(reward.Items, [], []).Select(Single))
            .FirstOrDefault();

    /// <summary>A range such as 20-40 where the amount is drawn; nothing for a single thing.</summary>
    private static UIInfo Single(IReward reward)
    {
        var info = reward.GetRewardImageInfoForSingle();
        return reward is ICountedReward { QuantityWeightList: [var only] }
            ? info with
            {
                AmountString = reward.GetAmountString(only.Amount),
            }
            : info;
    }

    private static UIInfo Chest(RangeBasedChestReward chest, IReadOnlyDictionary<int, string>? pictures) =>
        new()
        {
            Reward = RewardDataConverter.Convert(chest),
            SpriteAsset = Sprite.Get(pictures?.GetValueOrDefault(chest.ID) ?? PlainChest),
            CustomRewardInfo = new ItemBubbleInfo
            {
                UIInfoList = [.. Parts(chest.Items, chest.Collectables, chest.Boosters).OrderBy(part => part.Sorting).Select(Single)],
                OpenInfoIcon = true,
            },
        };

    private static IReward Box(RewardBoxReward box) =>
        RewardDataConverter.Convert(
            new ItemReward
            {
                SetId = box.SetId,
                Level = box.Level,
                QuantityWeightList = box.QuantityWeightList,
            }
        );

    private static IEnumerable<ISortedReward> Parts(
        List<ItemReward> items,
        List<CollectableReward> currencies,
        List<DailyChallenge.BoosterReward> boosters
    ) =>
        [
            .. items.Select(RewardDataConverter.Convert),
            .. currencies.Select(RewardDataConverter.Convert),
            .. boosters.Select(RewardDataConverter.Convert),
        ];
}
