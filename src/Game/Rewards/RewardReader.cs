namespace RibbonRoom;

/// <summary>Reads configured rewards, both to show and to grant them.</summary>
public static class RewardReader
{
    /// <summary>Returns what the player gets, in display order. Reading rewards changes nothing.</summary>
    /// <param name="board">The event board that the rewards belong to, which has its own items and perhaps its own energy.</param>
    public static List<RewardEntry> GetValidEntries(this IReward? reward, BoardData? board = null) =>
        new[] { reward }.GetValidEntries(board);

    /// <inheritdoc cref="GetValidEntries(IReward?, BoardData?)"/>
    public static List<RewardEntry> GetValidEntries(this IEnumerable<IReward?> rewards, BoardData? board = null)
    {
        List<RewardEntry> prizes = [];
        foreach (var part in rewards.SelectMany(record => record?.GetUnvalidatedEntries() ?? []))
        {
            var prize = part.ConvertForBoard(board);
            if (prize.Contents is { } contents)
                prize = prize with { Contents = contents.GetValidEntries(board) };
            var error = prize.FindError(board);
            if (error != null)
                LogManager.LogWarningAlways($"A reward is granted without {prize.GetDescription()}: {error}");
            else
                prizes.Add(prize);
        }
        return [.. prizes.OrderBy(prize => prize.SortOrder)];
    }

    /// <summary>Replaces each chest by its contents.</summary>
    public static IEnumerable<RewardEntry> ReplaceChestsByContents(this IEnumerable<RewardEntry> entries) =>
        entries.SelectMany(prize => prize.Kind == GameRewardType.RangeBasedChest ? prize.Contents! : [prize]);

    /// <summary>True if the player would get anything. Otherwise the reward should not be offered or shown.</summary>
    public static bool HasAnyReward(this IReward? reward) => reward?.GetUnvalidatedEntries().Any(GrantsAnything) == true;

    private static bool GrantsAnything(RewardEntry entry)
    {
        if (entry.ConvertForBoard(null).FindError() != null)
            return false;
        return entry.Kind != GameRewardType.RangeBasedChest || entry.Contents!.Any(content => content.HasAnyReward());
    }

    /// <summary>Returns the entries of several lists, for a reward that contains others. Lists and entries may be null.</summary>
    public static IEnumerable<RewardEntry> GetUnvalidatedEntriesOfAll(params IEnumerable<IEnumerable<IReward?>?> lists) =>
        lists.SelectMany(list => list ?? []).SelectMany(record => record?.GetUnvalidatedEntries() ?? []);

    /// <summary>
    /// Adds up the amounts of equal rewards, at the position of the first one. Random amounts and chests stay separate, because their
    /// contents may differ.
    /// </summary>
    public static List<RewardEntry> MergeEqualEntries(this IEnumerable<RewardEntry> entries) =>
        [
            .. entries
                .GroupBy(prize =>
                    (
                        prize.Kind,
                        prize.Id,
                        prize.Level,
                        prize.AmountWeights,
                        prize.Kind == GameRewardType.RangeBasedChest ? prize.Contents : null
                    )
                )
                .Select(same => same.First() with { Amount = same.Sum(prize => prize.Amount) }),
        ];
}
