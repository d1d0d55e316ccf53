namespace RibbonRoom;

/// <summary>Prepares rewards for the popups of the daily challenge.</summary>
public static class DailyChallengeRewardExtensions
{
    /// <param name="chestPicturesById">The pictures of the chests, by the id of the chest.</param>
    public static List<RewardEntry> GetRewardsWithChestPictures(
        this DailyChallengeRewardData? reward,
        IReadOnlyDictionary<int, string> chestPicturesById
    )
    {
        return reward.GetValidRewards().ConvertAll(AddChestPicture);

        RewardEntry AddChestPicture(RewardEntry entry)
        {
            if (entry.Kind != RewardKind.RangeBasedChest || !chestPicturesById.TryGetValue(entry.Id, out var picture))
                return entry;
            return entry with { Sprite = Sprite.Get(picture) };
        }
    }

    /// <summary>Returns a single entry for views with one picture. Several rewards become a chest.</summary>
    public static RewardEntry? CombineRewardsIntoSingleEntry(
        this DailyChallengeRewardData? reward,
        IReadOnlyDictionary<int, string> chestPicturesById
    ) =>
        reward.GetRewardsWithChestPictures(chestPicturesById) switch
        {
            [] => null,
            [var only] => only,
            var all => RewardEntry.CreateForChest(0, all),
        };
}
