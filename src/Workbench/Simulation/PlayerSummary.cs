namespace Workbench;

/// <summary>What the player owns, what she was promised and how far she is: a line for each.</summary>
public static class PlayerSummary
{
    public static Dictionary<string, string> Of(HeadlessGame game)
    {
        var (player, user, features) = (game.Master.BoardEntity, game.User, CurrentGame.Features!);
        var level = player.BoardTask.LevelData.GetCurrentLevelData(user);
        Dictionary<string, string> lines = new()
        {
            ["purse"] = $"{user.Coin} coins, {user.Gem} gems, {user.Energy} energy",
            ["level"] = $"{user.Level}, {user.LevelXP} of {level.TotalXP}",
            ["board"] = string.Join(' ', player.Positions.Select(place => place.Item?.ToString() ?? "-")),
            ["bag"] = string.Join(' ', player.Inventory.InventoryItems.Concat(player.Inventory.GetSpawnerInventoryItemEntities())),
            ["won"] = string.Join(' ', user.ActiveRewards.Select(won => won.ToItemInfo())),
            ["friends"] = $"{player.Meta.MetaLevel}, {player.Meta.CompletedMetaTaskItemEntities.Count} makeovers",
        };
        foreach (var booster in user.Boosters)
            lines[$"booster {booster.ID}"] = $"{booster.BoosterCount}";
        foreach (var task in player.BoardTask.ActiveTasks)
            lines[$"order {task.TaskNo}"] =
                $"{string.Join(' ', task.GetGoals().Select(goal => $"{goal.Quantity}*{goal.ItemSet}_{goal.ItemLevel}"))} for {task.CoinReward} coins, "
                + $"{task.XP} XP, {task.GetSeasonPoint()} season points, {task.FeatureExtraTaskInfo?.GetTaskInfoItemPoint()} event points "
                + string.Join(' ', task.ExtraItems?.Select(item => item.SetIDLevel) ?? []);

        if (CurrentGame.Season is { Rules: var rules, Record: var season } track)
            lines[$"season {season.ID}"] =
                $"step {season.Phase}, {rules.FindPhasePoints(season.Point)} of {rules.GetPhaseData(season.Phase)!.TotalPoint} for "
                + $"{Text(rules.GetPhaseData(season.Phase)!.Reward)}; unclaimed {Text([.. track.Presents])}";
        foreach (
            var record in player.FeatureEntity!.RecurringEventEntities.Where(record =>
                record is { IsStarted: true, IsFinishedCompletely: false }
            )
        )
            if (features.GetHandlerWithoutCheck<RecurringEventHandlerBase>(record.ID) is { IsActive: true } running)
                lines[$"event {record.ID}"] =
                    $"until {record.EndUnix}, step {running.Step} of {running.Rewards.Count}, {running.Progress} of "
                    + $"{running.CurrentRewardData?.NeededPoint} for {Text(running.CurrentRewardData)}";
        // The lives that are kept call a board week so.
        if (features.BoardWeekHandler is { } weeks && weeks.CurrentTurn is { IsAllLevelsCompleted: false } turn)
            lines[$"party {turn.Index}"] =
                $"level {turn.Step}, {turn.Progress} of {weeks.Find(turn.Index)!.Levels.GetCurrentLevelData(turn).TotalXP}, "
                + string.Join(' ', turn.Positions.Select(place => place.Item?.ToString() ?? "-"));
        if (features.GetHandler<DailyChallengeHandlerManager>()?.Week is { Entity: { } week } challenge)
            lines["week"] = $"{week.Progress} of {challenge.Goal}, step {week.Step} for {Text([.. challenge.Rewards.Skip(week.Step - 1)])}";
        if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler?.AlbumEntity is { } album)
            lines[$"album {album.ID}"] = $"{album.GetTotalTakenCardCount()} cards, {album.StarCount} stars, until {album.EndUnix}";
        foreach (var trade in player.Inventory.ArchiveTaskItems)
            lines[$"trade {trade.LinkId}"] = $"until {trade.EndTimeSeconds} for {Text(CurrentGame.Chains.GetArchiveReward(trade.LinkId))}";
        return lines;
    }

    private static string Text(params IReward?[] rewards) => string.Join(", ", rewards.Read().Select(prize => prize.Describe()));
}
