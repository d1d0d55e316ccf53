namespace RibbonRoom;

/// <summary>How the challenge's popups show a reward.</summary>
public static class DailyChallengeRewardExtensions
{
    /// <param name="reward">What is shown.</param>
    /// <param name="chestPicturesById">The pictures of chests by their numbers.</param>
    public static List<RewardEntry> GetEntriesWithChestPictures(
        this DailyChallengeRewardData? reward,
        IReadOnlyDictionary<int, string> chestPicturesById
    )
    {
        return reward.GetValidEntries().ConvertAll(AddChestPicture);

        RewardEntry AddChestPicture(RewardEntry entry)
        {
            if (entry.Kind != GameRewardType.RangeBasedChest || !chestPicturesById.TryGetValue(entry.Id, out var picture))
                return entry;
            return entry with { Sprite = Sprite.Get(picture) };
        }
    }

    /// <summary>Where there is room for one picture, several things lie in a chest that tells of them.</summary>
    public static RewardEntry? GetSingleEntry(this DailyChallengeRewardData? reward, IReadOnlyDictionary<int, string> chestPicturesById) =>
        reward.GetEntriesWithChestPictures(chestPicturesById) switch
        {
            [] => null,
            [var only] => only,
            var all => RewardEntry.CreateChest(0, all),
        };
}
