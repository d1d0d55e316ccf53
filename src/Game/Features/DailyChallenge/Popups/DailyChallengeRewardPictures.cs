namespace RibbonRoom;

/// <summary>How the challenge's popups show a reward.</summary>
public static class DailyChallengeRewardPictures
{
    /// <param name="reward">What is shown.</param>
    /// <param name="chests">The pictures of chests by their numbers.</param>
    public static List<RewardEntry> Read(this DailyChallengeRewardData? reward, IReadOnlyDictionary<int, string> chests) =>
        reward
            .Read()
            .ConvertAll(prize =>
                prize.Kind == GameRewardType.RangeBasedChest && chests.TryGetValue(prize.Id, out var picture)
                    ? prize with
                    {
                        Picture = Sprite.Get(picture),
                    }
                    : prize
            );

    /// <summary>Where there is room for one picture, several things lie in a chest that tells of them.</summary>
    public static RewardEntry? ReadAsOne(this DailyChallengeRewardData? reward, IReadOnlyDictionary<int, string> chests) =>
        reward.Read(chests) switch
        {
            [] => null,
            [var only] => only,
            var all => RewardEntry.Chest(0, all),
        };
}
