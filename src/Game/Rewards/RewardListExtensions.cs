namespace RibbonRoom;

/// <summary>Reads configured rewards, both to show and to grant them.</summary>
public static class RewardListExtensions
{
    /// <summary>Returns what the player gets, in display order. Reading rewards changes nothing.</summary>
    /// <param name="board">The event board that the rewards belong to, which has its own items and perhaps its own energy.</param>
    public static List<RewardEntry> GetValidRewards(this IReward? reward, BoardData? board = null) =>
        new[] { reward }.GetValidRewards(board);

    /// <inheritdoc cref="GetValidRewards(IReward?, BoardData?)"/>
    public static List<RewardEntry> GetValidRewards(this IEnumerable<IReward?> rewards, BoardData? board = null)
    {
        List<RewardEntry> prizes = [];
        foreach (var part in rewards.SelectMany(record => record?.GetUnvalidatedRewards() ?? []))
        {
            var prize = part.AdaptToBoard(board);
            if (prize.ChestContents is { } contents)
                prize = prize with { ChestContents = contents.GetValidRewards(board) };
            var error = prize.FindError(board);
            if (error != null)
                LogManager.LogWarningAlways($"A reward is granted without {prize.GetDescription()}: {error}");
            else
                prizes.Add(prize);
        }
        return [.. prizes.OrderBy(prize => prize.SortOrder)];
    }

    /// <summary>Replaces each chest by its contents.</summary>
    public static IEnumerable<RewardEntry> ReplaceChestsWithContents(this IEnumerable<RewardEntry> entries) =>
        entries.SelectMany(prize => prize.Kind == GameRewardType.RangeBasedChest ? prize.ChestContents! : [prize]);

    /// <summary>True if the player would get anything. Otherwise the reward should not be offered or shown.</summary>
    public static bool HasAnyReward(this IReward? reward) => reward?.GetUnvalidatedRewards().Any(IsGrantable) == true;

    private static bool IsGrantable(RewardEntry entry)
    {
        if (entry.AdaptToBoard(null).FindError() != null)
            return false;
        return entry.Kind != GameRewardType.RangeBasedChest || entry.ChestContents!.Any(content => content.HasAnyReward());
    }

    /// <summary>Returns the entries of several lists, for a reward that contains others. Lists and entries may be null.</summary>
    public static IEnumerable<RewardEntry> GetUnvalidatedRewardsOfAll(params IEnumerable<IEnumerable<IReward?>?> lists) =>
        lists.SelectMany(list => list ?? []).SelectMany(record => record?.GetUnvalidatedRewards() ?? []);

    /// <summary>
    /// Adds up the amounts of equal rewards, at the position of the first one. Random amounts and chests stay separate, because their
    /// contents may differ.
    /// </summary>
    public static List<RewardEntry> CombineEqualRewards(this IEnumerable<RewardEntry> entries) =>
        [
            .. entries
                .GroupBy(prize =>
                    (
                        prize.Kind,
                        prize.Id,
                        prize.Level,
                        prize.AmountWeights,
                        prize.Kind == GameRewardType.RangeBasedChest ? prize.ChestContents : null
                    )
                )
                .Select(same => same.First() with { Amount = same.Sum(prize => prize.Amount) }),
        ];
}
