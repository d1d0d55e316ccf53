/*
 * Checks the plan of the daily challenge for mistakes that would leave players without a reachable
 * or usable reward. FindDailyChallengeErrors applies the rules for weeks, item sets and rewards to
 * the configuration of each profile. FindImpossibleTasks instead reads the configurations active
 * at the time, because it compares the tasks with other features. FindDaysWithoutScenePicture
 * reads the challenge files themselves, so it can also run for single packs.
 */
namespace Workbench;

/// <summary>Checks that each week of the daily challenge has seven days that can be completed.</summary>
internal static class DailyChallengeChecks
{
    private const int DaysInWeek = 7;

    public static IEnumerable<BoardItemSetData> DailyChallengeItemSets =>
        DailyChallengeContent.ReadAllChallenges().Values.SelectMany(concept => concept.ItemSets.Values);

    [ContentCheck]
    internal static IEnumerable<string> FindDailyChallengeErrors() =>
        ContentCheckRunner.FindErrorsInEachConfigProfile<DailyChallengeConfig>("daily_challenge", config =>
            FindErrorsInAllWeeks(config).Concat(FindRewardErrors(config))
        );

    private static IEnumerable<string> FindErrorsInAllWeeks(DailyChallengeConfig config)
    {
        // Sorting makes the order irrelevant, but duplicates still count: 1, 1, 2 does not equal
        // 1, 2.
        if (!config.BoardItemSetIDList.Order().SequenceEqual(DailyChallengeItemSets.Select(set => set.SetID).Order()))
            yield return "BoardItemSetIDList must contain exactly the item sets of all daily challenges";
        foreach (var (number, days) in config.DayConfigDictionary)
        foreach (var error in days is null ? [] : FindErrorsInWeek(number, days, config.WeekConfigs))
            yield return error;
    }

    private static IEnumerable<string> FindErrorsInWeek(
        int weekNumber,
        DailyChallengeDayConfig?[] days,
        IEnumerable<DailyChallengeWeekConfig> rewardTracks
    )
    {
        // A null entry counts as a day here, so a week with gaps still needs seven entries. The
        // rules below skip the gaps.
        if (days.Length != DaysInWeek)
            yield return $"week {weekNumber} must have {DaysInWeek} days, not {days.Length}";
        var plannedDays = days.OfType<DailyChallengeDayConfig>().ToList();
        if (plannedDays.DistinctBy(day => day.ConceptID).Count() != plannedDays.Count)
            yield return $"week {weekNumber} has the same challenge on two days: check ConceptID";
        // Adds up all tasks of the week, which is the most that a player can earn. If seven days
        // give 100 points each, a last reward at 750 is out of reach.
        var pointsToWin = plannedDays.SelectMany(day => day.GetAllTasks()).Sum(task => task.WeeklyPoint);
        // Each track is compared with each week. An empty track is reported as well. Only the last
        // reward is tested, which relies on the rewards being in ascending order of points.
        foreach (var track in rewardTracks)
            if (track.RewardList is not [.., var lastReward] || lastReward.NeededPoint > pointsToWin)
                yield return $"players cannot reach the last reward of track {track.WeekID}: week {weekNumber} gives only {pointsToWin} points";
        // A TaskID must be unique within its day; other days may use it again.
        foreach (var day in plannedDays)
            if (day.GetAllTasks().DistinctBy(task => task.TaskID).Count() != day.GetAllTasks().Count())
                yield return $"challenge {day.ConceptID} has two tasks with the same TaskID";
        // FindSpawnersWithoutConfig uses the challenge without a null check, so days whose
        // challenge is not installed must be left out first.
        var playableDays = plannedDays.Where(day => DailyChallengeContent.IsChallengeInstalled(day.ConceptID));
        foreach (var spawner in playableDays.SelectMany(FindSpawnersWithoutConfig))
            yield return $"{spawner} has no contents: add it to PerishableSpawnerList of its day";
    }

    private static IEnumerable<BoardItemData> FindSpawnersWithoutConfig(DailyChallengeDayConfig day)
    {
        var items = DailyChallengeContent.FindChallenge(day.ConceptID)!.ItemSets.Values.SelectMany(set => set.Items);
        var rewardBoxes = day.GetAllRewards().SelectMany(reward => reward.RewardBoxItems).Select(box => $"{box.SetId}_{box.Level}");
        var spawners = day.PerishableSpawnerList.Select(spawner => spawner.SetIDLevel);
        // Both sources use the same form, set and level as in "12_3", so an item is covered by
        // either of them.
        var configuredItems = spawners.Concat(rewardBoxes).ToHashSet();
        return items.Where(item => !configuredItems.Contains($"{item}"));
    }

    private static IEnumerable<string> FindRewardErrors(DailyChallengeConfig config)
    {
        var weekRewards = config.WeekConfigs.SelectMany(week => week.RewardList).ToList();
        var taskRewards = config.DayConfigs.SelectMany(day => day.GetAllTasks()).Select(task => task.RewardData);
        var rewardsForPoints = taskRewards.Concat(weekRewards);
        foreach (var reward in rewardsForPoints)
            if (reward.NeededPoint < 1)
                yield return $"reward {reward.Id} needs a NeededPoint of at least 1";
        // Unlike the rule for points above, this one covers all rewards of a day and not just
        // those of its tasks.
        var rewardsIncludingBigRewards = config.DayConfigs.SelectMany(day => day.GetAllRewards()).Concat(weekRewards);
        foreach (var reward in rewardsIncludingBigRewards)
        {
            // With weighted amounts, the lowest possible amount counts: a choice between 0 and 5
            // is reported, however unlikely the 0 is. A reward without entries counts as 0 and is
            // reported too.
            var minAmounts = reward.GetAllRewards().Select(entry => entry.AmountWeights?.Min(odds => odds.Amount) ?? entry.Amount);
            var canBeEmpty = minAmounts.DefaultIfEmpty(0).Min() < 1;
            if (canBeEmpty)
                yield return $"reward {reward.Id} can turn out empty: all its amounts must be at least 1";
        }
    }

    /// <summary>Finds tasks that need another feature although that feature is disabled.</summary>
    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindImpossibleTasks()
    {
        var config = DailyChallengeFeature.RemoteConfig.Value;
        // A disabled daily challenge has no tasks to complete, so it gives no errors. A task type
        // that depends on another feature needs an arm in the switch; all others give null and are
        // dropped.
        return from day in config.Disable ? [] : config.DayConfigs
            from task in day.GetAllTasks()
            let missingFeature = task.DailyChallengeTaskType switch
            {
                DailyChallengeTaskType.SpinJackpot when PrizeWheelFeature.RemoteConfig.Value.SpinDataList.Count == 0 => "prize wheel",
                DailyChallengeTaskType.BuyBubble when CurrentGame.Balance.BubblesConfigOfMainBoard.BubbleGroupList.Count == 0 => "bubble",
                _ => null,
            }
            where missingFeature != null
            select $"Players cannot complete task {task.TaskID} of challenge {day.ConceptID}: there is no {missingFeature}";
    }

    /// <summary>
    /// Either a view or a picture is enough. The wording matters: FindReferencesToOtherContentPacks
    /// cuts the error at " (see " and removes "there is no ", which leaves the path and "picture"
    /// with its name.
    /// </summary>
    [ContentCheck(RunsForEachContentPack = true)]
    private static IEnumerable<string> FindDaysWithoutScenePicture() =>
        from file in Assets.ListFiles("challenge", "*concepts.json")
        from party in DailyChallengeContent.ParseChallenges(Assets.ReadText(file)).Values
        where !ViewFactory.Exists(party.SceneView) && !Sprite.Exists(party.Scene)
        select $"{ContentCheckRunner.GetPathInProject(file)}: there is no picture {party.Scene} (see docs/PACKS.md), and no view {party.SceneView}";
}
