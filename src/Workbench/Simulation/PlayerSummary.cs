namespace Workbench;

/// <summary>What the player owns, what she was promised and how far she is: a line for each.</summary>
public static class PlayerSummary
{
    public static Dictionary<string, string> Create(HeadlessGame game)
    {
        var (player, user, features) = (game.Master.BoardEntity, game.User, CurrentGame.Features!);
        var level = player.BoardTask.LevelData.GetCurrentLevelData(user);
        Dictionary<string, string> lines = new()
        {
            ["purse"] = $"{user.Coin} coins, {user.Gem} gems, {user.Energy} energy",
            ["level"] = $"{user.Level}, {user.LevelXP} of {level.TotalXP}",
            ["board"] = string.Join(' ', player.Positions.Select(place => place.Item?.ToString() ?? "-")),
            ["bag"] = string.Join(' ', player.Inventory.InventoryItems.Concat(player.Inventory.GetShelvedSpawners())),
            ["won"] = string.Join(' ', user.ActiveRewards.Select(won => won.ToItemInfo())),
            ["friends"] = $"{player.Meta.MetaLevel}, {player.Meta.CompletedMetaTaskItemEntities.Count} makeovers",
        };
        foreach (var booster in user.Boosters)
            lines[$"booster {booster.ID}"] = $"{booster.BoosterCount}";
        foreach (var task in player.BoardTask.ActiveTasks)
            lines[$"order {task.TaskNo}"] =
                $"{string.Join(' ', task.GetSingleItemGoals().Select(goal => $"{goal.Quantity}*{goal.ItemSet}_{goal.ItemLevel}"))} for {task.CoinReward} coins, "
                + $"{task.XP} XP, {task.GetMultipliedSeasonPoints()} season points, {task.FeatureExtraTaskInfo?.GetPointsOfFirstFeature()} event points "
                + string.Join(' ', task.ExtraItems?.Select(item => item.SetIDLevel) ?? []);

        if (CurrentGame.Season is { TrackConfig: var rules, SavedProgress: var season } track)
            lines[$"season {season.ID}"] =
                $"step {season.Phase}, {rules.GetPointsIntoPhase(season.Point)} of {rules.GetPhaseData(season.Phase)!.TotalPoint} for "
                + $"{DescribeRewards(rules.GetPhaseData(season.Phase)!.Reward)}; unclaimed {DescribeRewards([.. track.ClaimableRewards])}";
        foreach (
            var record in player.FeatureEntity!.RecurringEventEntities.Where(record =>
                record is { IsStarted: true, IsFinishedCompletely: false }
            )
        )
            if (features.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(record.ID) is { IsActive: true } running)
                lines[$"event {record.ID}"] =
                    $"until {record.EndUnix}, step {running.Step} of {running.Rewards.Count}, {running.Progress} of "
                    + $"{running.CurrentRewardData?.NeededPoint} for {DescribeRewards(running.CurrentRewardData)}";
        // The lives that are kept call a board week so.
        if (features.BoardWeekHandler is { } weeks && weeks.CurrentEventRun is { IsAllLevelsCompleted: false } turn)
            lines[$"party {turn.Index}"] =
                $"level {turn.Step}, {turn.Progress} of {weeks.FindWeek(turn.Index)!.Levels.GetCurrentLevelData(turn).TotalXP}, "
                + string.Join(' ', turn.Positions.Select(place => place.Item?.ToString() ?? "-"));
        if (features.GetHandler<DailyChallengeManager>()?.CurrentWeek is { Entity: { } week } challenge)
            lines["week"] =
                $"{week.Progress} of {challenge.GoalPoints}, step {week.Step} for {DescribeRewards([.. challenge.Rewards.Skip(week.Step - 1)])}";
        if (CardAlbumManager.Current?.CurrentAlbum?.AlbumEntity is { } album)
            lines[$"album {album.ID}"] = $"{album.GetTotalOwnedCardCount()} cards, {album.StarCount} stars, until {album.EndUnix}";
        foreach (var trade in player.Inventory.ArchiveTaskItems)
            lines[$"trade {trade.LinkId}"] =
                $"until {trade.EndTimeSeconds} for {DescribeRewards(CurrentGame.ItemChains.GetArchiveReward(trade.LinkId))}";
        return lines;
    }

    private static string DescribeRewards(params IReward?[] rewards) =>
        string.Join(", ", rewards.GetValidEntries().Select(prize => prize.GetDescription()));
}
