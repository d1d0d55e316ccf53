namespace RibbonRoom;

/// <summary>Converts configured rewards to the entries that are shown and granted.</summary>
public static class RewardListExtensions
{
    /// <summary>Returns the rewards that the player would get, in display order. This does not grant them.</summary>
    /// <param name="board">The event board that the rewards belong to, which has its own items and perhaps its own energy.</param>
    public static List<RewardEntry> GetValidRewards(this IReward? reward, BoardData? board = null) =>
        new[] { reward }.GetValidRewards(board);

    /// <inheritdoc cref="GetValidRewards(IReward?, BoardData?)"/>
    public static List<RewardEntry> GetValidRewards(this IEnumerable<IReward?> rewards, BoardData? board = null)
    {
        List<RewardEntry> validRewards = [];
        foreach (var configured in rewards.SelectMany(source => source?.GetAllRewards() ?? []))
        {
            var reward = configured.ReplaceUnavailableItemOrEnergy(board);
            if (reward.ChestContents is { } contents)
                reward = reward with { ChestContents = contents.GetValidRewards(board) };
            var error = reward.FindError(board);
            if (error != null)
                LogManager.LogWarningAlways($"A reward is granted without {reward.GetDebugDescription()}: {error}");
            else
                validRewards.Add(reward);
        }
        return [.. validRewards.OrderBy(valid => valid.SortOrder)];
    }

    /// <summary>Replaces each chest by its contents.</summary>
    public static IEnumerable<RewardEntry> ReplaceChestsWithContents(this IEnumerable<RewardEntry> entries) =>
        entries.SelectMany(reward => reward.Kind == RewardKind.RangeBasedChest ? reward.ChestContents! : [reward]);

    /// <summary>True if the player would get anything. Otherwise the reward should not be offered or shown.</summary>
    public static bool HasAnyReward(this IReward? reward) => reward?.GetAllRewards().Any(IsGrantable) == true;

    private static bool IsGrantable(RewardEntry entry)
    {
        if (entry.ReplaceUnavailableItemOrEnergy(null).FindError() != null)
            return false;
        return entry.Kind != RewardKind.RangeBasedChest || entry.ChestContents!.Any(content => content.HasAnyReward());
    }

    /// <summary>
    /// Returns the entries of several reward lists in one sequence, without checking whether they can be granted. Lists and rewards may be
    /// null.
    /// </summary>
    public static IEnumerable<RewardEntry> CombineRewardsWithoutValidation(params IEnumerable<IEnumerable<IReward?>?> rewardLists) =>
        rewardLists.SelectMany(list => list ?? []).SelectMany(record => record?.GetAllRewards() ?? []);

    /// <summary>
    /// Combines equal rewards into one entry with their total amount, at the position of the first one. Random amounts and chests stay
    /// separate.
    /// </summary>
    public static List<RewardEntry> CombineEqualRewards(this IEnumerable<RewardEntry> entries) =>
        [
            .. entries
                .GroupBy(reward =>
                    (
                        reward.Kind,
                        reward.Id,
                        reward.ItemLevel,
                        reward.AmountWeights,
                        reward.Kind == RewardKind.RangeBasedChest ? reward.ChestContents : null
                    )
                )
                .Select(same => same.First() with { Amount = same.Sum(reward => reward.Amount) }),
        ];
}
