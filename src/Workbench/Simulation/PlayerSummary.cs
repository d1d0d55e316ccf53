/*
 * Turns the state of a running game into short texts under stable keys, such as "purse" or
 * "level". DescribePlayer writes the basic lines itself and then passes the same dictionary to one
 * helper per feature. A helper adds nothing if its feature has no current state, so a missing key
 * means that there was nothing to describe. The helpers read from CurrentGame as well as from the
 * given game, so both must refer to the same running game.
 */
namespace Workbench;

/// <summary>Describes the player's items, balances, tasks, events and progress, each on its own line.</summary>
public static class PlayerSummary
{
    /// <summary>
    /// Reads the state only to format it. Keys with an ID or number in them keep several boosters,
    /// tasks or events apart; a repeated key would overwrite the earlier line.
    /// </summary>
    public static Dictionary<string, string> DescribePlayer(HeadlessGame game)
    {
        var player = game.GameRoot.PlayerSave;
        var user = game.User;
        // Needed for the XP total of the current level, the second number in the "level" line.
        var level = CurrentGame.Balance.LevelRewardsConfig.LevelData.GetCurrentLevelRow(user);
        Dictionary<string, string> lines = new()
        {
            ["purse"] = $"{user.Coin} coins, {user.Gem} gems, {user.Energy} energy",
            ["level"] = $"{user.Level}, {user.LevelXP} of {level.TotalXP}",
            ["board"] = DescribeItems(player.Positions),
            ["bag"] = string.Join(' ', player.Inventory.InventoryItems.Concat(player.Inventory.GetSpawnersOnShelf())),
            ["won"] = string.Join(' ', user.ActiveRewards.Select(reward => reward.ToItemInfo())),
            ["friends"] = $"{player.Meta.MetaLevel}, {player.Meta.CompletedMetaTaskItemEntities.Count} makeovers",
        };
        foreach (var booster in user.Boosters)
            lines[$"booster {booster.ID}"] = $"{booster.BoosterCount}";
        foreach (var task in player.BoardTask.ActiveTasks)
            lines[$"order {task.TaskNo}"] = DescribeTask(task);
        AddSeasonLine(lines);
        AddRecurringEventLines(lines, player);
        AddBoardWeekLine(lines);
        AddDailyChallengeLine(lines);
        AddAlbumLine(lines);
        AddArchivedItemChainLines(lines, player);
        return lines;
    }

    private static void AddAlbumLine(Dictionary<string, string> lines)
    {
        // The chain gives null if the manager, the current album or its entity is missing, and
        // then there is no album line.
        var album = CardAlbumManager.Current?.CurrentAlbum?.AlbumEntity;
        if (album != null)
            lines[$"album {album.ID}"] = $"{album.GetTotalOwnedCardCount()} cards, {album.StarCount} stars, until {album.EndUnix}";
    }

    private static void AddArchivedItemChainLines(Dictionary<string, string> lines, PlayerSave player)
    {
        // Each archived trade gets a line with its end time and the reward found through its
        // LinkId.
        foreach (var trade in player.Inventory.ArchiveTaskItems)
            lines[$"trade {trade.LinkId}"] =
                $"until {trade.EndTimeSeconds} for {DescribeRewards(CurrentGame.ItemChains.ArchivedItemExchange.FindReward(trade.LinkId))}";
    }

    private static void AddSeasonLine(Dictionary<string, string> lines)
    {
        var season = CurrentGame.Season;
        // Without saved progress there is no phase to look up, so this check has to come before
        // the track is read.
        if (season?.SavedSeasonProgress is not { } progress)
            return;
        var track = season.TrackConfig;
        var phase = track.GetPhaseData(progress.Phase)!;
        // The saved points are converted to points within the phase, so that they can be compared
        // with that phase's total.
        lines[$"season {progress.ID}"] =
            $"step {progress.Phase}, {track.GetPointsWithinPhase(progress.Point)} of {phase.TotalPoint} for "
            + $"{DescribeRewards(phase.Reward)}; unclaimed {DescribeRewards([.. season.ClaimableRewards])}";
    }

    private static void AddRecurringEventLines(Dictionary<string, string> lines, PlayerSave player)
    {
        foreach (var entity in player.FeatureEntity!.RecurringEventEntities)
        {
            // The saved entity is checked first, then its handler. An event needs both a started,
            // unfinished entity and an active handler to get a line.
            if (!entity.IsStarted || entity.IsFinishedCompletely)
                continue;
            var handler = CurrentGame.Features!.FindRecurringEvent<RecurringEventHandlerBase>(entity.ID);
            if (handler is { IsActive: true })
                lines[$"event {entity.ID}"] =
                    $"until {entity.EndUnix}, step {handler.Progress.CurrentStepNumber} of {handler.Progress.Steps.Count}, {handler.Progress.PointsInCurrentStep} of "
                    + $"{handler.Progress.CurrentStep?.NeededPoint} for {DescribeRewards(handler.Progress.CurrentStep)}";
        }
    }

    private static void AddBoardWeekLine(Dictionary<string, string> lines)
    {
        var weeks = CurrentGame.Features!.BoardWeekHandler;
        // The pattern fails for a missing handler, a missing week and a week whose levels are all
        // completed.
        if (weeks?.ShownOrRunningWeekEntity is not { IsAllLevelsCompleted: false } eventRun)
            return;
        var level = weeks.FindWeekConfig(eventRun.Index)!.Levels.GetCurrentLevelRow(eventRun);
        // A board week is called "party" here, because the stored summaries of earlier versions use this word.
        lines[$"party {eventRun.Index}"] =
            $"level {eventRun.Step}, {eventRun.Progress} of {level.TotalXP}, {DescribeItems(eventRun.Positions)}";
    }

    private static void AddDailyChallengeLine(Dictionary<string, string> lines)
    {
        var week = CurrentGame.Features!.GetHandler<DailyChallengeManager>()?.CurrentWeekHandler;
        if (week?.SavedWeek is not { } entity)
            return;
        // Steps count from 1: at step 3 the first two rewards are skipped, and the third and all
        // later ones are listed.
        var nextRewards = DescribeRewards([.. week.Rewards.Skip(entity.Step - 1)]);
        lines["week"] = $"{entity.Progress} of {week.PointsForFinalReward}, step {entity.Step} for {nextRewards}";
    }

    /// <summary>
    /// An empty position becomes "-", so the order of the texts still shows where each item lies:
    /// an item, a gap and an item give three parts.
    /// </summary>
    private static string DescribeItems(IEnumerable<BoardPositionEntity> positions) =>
        string.Join(' ', positions.Select(position => position.Item?.ToString() ?? "-"));

    private static string DescribeTask(CustomerTask task)
    {
        var goals = string.Join(' ', task.SplitIntoSingleItemGoals().Select(goal => $"{goal.Quantity}*{goal.ItemSet}_{goal.ItemLevel}"));
        // A task without extra items gives an empty text here instead of failing.
        var extraItems = string.Join(' ', task.ExtraItems?.Select(item => item.SetIDLevel) ?? []);
        // Without extra task info, the number before "event points" is simply left out.
        return $"{goals} for {task.CoinReward} coins, {task.XP} XP, {task.GetSeasonPointsWithMultiplier()} season points, "
            + $"{task.FeatureExtraTaskInfo?.GetPointsOfFirstFeatureWithPoints()} event points {extraItems}";
    }

    /// <summary>
    /// Callers pass a single reward or spread a collection into the array. It goes through
    /// GetValidRewards before the descriptions are joined.
    /// </summary>
    private static string DescribeRewards(params IReward?[] rewards) =>
        string.Join(", ", rewards.GetValidRewards().Select(prize => prize.GetDebugDescription()));
}
