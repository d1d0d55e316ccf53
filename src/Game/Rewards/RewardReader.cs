namespace RibbonRoom;

/// <summary>The one place where rewards are read, whether they are then shown or paid.</summary>
public static class RewardReader
{
    /// <summary>What the player gets, in the order of showing. Reading prizes again changes nothing.</summary>
    /// <param name="board">An event's board, which has items and perhaps energy of its own.</param>
    public static List<RewardEntry> GetValidEntries(this IReward? reward, BoardData? board = null) =>
        new[] { reward }.GetValidEntries(board);

    /// <inheritdoc cref="GetValidEntries(IReward?, BoardData?)"/>
    public static List<RewardEntry> GetValidEntries(this IEnumerable<IReward?> rewards, BoardData? board = null)
    {
        List<RewardEntry> prizes = [];
        foreach (var part in rewards.SelectMany(record => record?.GetUncheckedEntries() ?? []))
        {
            var prize = part.ConvertForBoard(board);
            if (prize.Contents is { } contents)
                prize = prize with { Contents = contents.GetValidEntries(board) };
            if (prize.FindError(board) is { } fault)
                LogManager.LogWarningAlways($"A reward is granted without {prize.GetDescription()}: {fault}");
            else
                prizes.Add(prize);
        }
        return [.. prizes.OrderBy(prize => prize.SortOrder)];
    }

    /// <summary>What lies in chests, in their place.</summary>
    public static IEnumerable<RewardEntry> UnpackChests(this IEnumerable<RewardEntry> entries) =>
        entries.SelectMany(prize => prize.Kind == GameRewardType.RangeBasedChest ? prize.Contents! : [prize]);

    /// <summary>Whether the player would get anything. What is nothing has no slot, no price and no show.</summary>
    public static bool HasAnyReward(this IReward? reward) =>
        reward
            ?.GetUncheckedEntries()
            .Any(part =>
                part.ConvertForBoard(null).FindError() == null
                && (part.Kind != GameRewardType.RangeBasedChest || part.Contents!.Any(content => content.HasAnyReward()))
            ) == true;

    /// <summary>For the <see cref="IReward.GetUncheckedEntries"/> of a record that holds others. Lists and entries may be missing.</summary>
    public static IEnumerable<RewardEntry> GetUncheckedEntriesOfAll(params IEnumerable<IEnumerable<IReward?>?> lists) =>
        lists.SelectMany(list => list ?? []).SelectMany(record => record?.GetUncheckedEntries() ?? []);

    /// <summary>
    /// Equal things become one, in the place of the first. What has yet to be drawn or opened stays apart: no two of them need be equal.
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
