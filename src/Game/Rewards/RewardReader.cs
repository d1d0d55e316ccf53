namespace RibbonRoom;

/// <summary>The one place where rewards are read, whether they are then shown or paid.</summary>
public static class RewardReader
{
    /// <summary>What the player gets, in the order of showing. Reading prizes again changes nothing.</summary>
    /// <param name="board">An event's board, which has items and perhaps energy of its own.</param>
    public static List<RewardEntry> Read(this IReward? record, BoardData? board = null) => new[] { record }.Read(board);

    /// <inheritdoc cref="Read(IReward?, BoardData?)"/>
    public static List<RewardEntry> Read(this IEnumerable<IReward?> records, BoardData? board = null)
    {
        List<RewardEntry> prizes = [];
        foreach (var part in records.SelectMany(record => record?.Parts() ?? []))
        {
            var prize = part.On(board);
            if (prize.Contents is { } contents)
                prize = prize with { Contents = contents.Read(board) };
            if (prize.FindFault(board) is { } fault)
                LogManager.LogWarningToAll($"A reward leaves out {prize.Describe()}: {fault}");
            else
                prizes.Add(prize);
        }
        return [.. prizes.OrderBy(prize => prize.Place)];
    }

    /// <summary>What lies in chests, in their place.</summary>
    public static IEnumerable<RewardEntry> Unpack(this IEnumerable<RewardEntry> prizes) =>
        prizes.SelectMany(prize => prize.Kind == GameRewardType.RangeBasedChest ? prize.Contents! : [prize]);

    /// <summary>Whether the player would get anything. What is nothing has no slot, no price and no show.</summary>
    public static bool HoldsAnything(this IReward? record) =>
        record
            ?.Parts()
            .Any(part =>
                part.On(null).FindFault() == null
                && (part.Kind != GameRewardType.RangeBasedChest || part.Contents!.Any(content => content.HoldsAnything()))
            ) == true;

    /// <summary>For the <see cref="IReward.Parts"/> of a record that holds others. Lists and entries may be missing.</summary>
    public static IEnumerable<RewardEntry> In(params IEnumerable<IEnumerable<IReward?>?> lists) =>
        lists.SelectMany(list => list ?? []).SelectMany(record => record?.Parts() ?? []);

    /// <summary>
    /// Equal things become one, in the place of the first. What has yet to be drawn or opened stays apart: no two of them need be equal.
    /// </summary>
    public static List<RewardEntry> AddUp(this IEnumerable<RewardEntry> prizes) =>
        [
            .. prizes
                .GroupBy(prize =>
                    (prize.Kind, prize.Id, prize.Level, prize.Odds, prize.Kind == GameRewardType.RangeBasedChest ? prize.Contents : null)
                )
                .Select(same => same.First() with { Amount = same.Sum(prize => prize.Amount) }),
        ];
}
