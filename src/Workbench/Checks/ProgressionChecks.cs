/*
 * Judges from config data whether players progress at a sensible pace, and yields a message for
 * each broken goal. Four independent checks, marked with ContentCheck, cover the XP of player
 * levels, the gaps between new item chains, the length of seasons and the energy of board weeks.
 * The energy check adds up the initial, refilled and reward energy of a week and divides it by the
 * number of level-one items that its tasks need: 300 energy for 500 items gives 60%, which passes.
 */
namespace Workbench;

/// <summary>
/// Checks the goals for the first four weeks of play, calculated from the balance. <c>./dev live --days 28</c> simulates the real progress.
/// </summary>
internal static class ProgressionChecks
{
    /// <summary>
    /// The XP limit applies to the lower level of a pair, so the step up from level 13 is the first
    /// that can be compared. The other two limits are inclusive: a gap of 5 levels and a last
    /// unlock at level 27 both pass.
    /// </summary>
    private const int FirstPlayerLevelWithRisingXpRequirement = 13,
        MinUnlockLevelOfLastItemChain = 27,
        MaxPlayerLevelsWithoutNewItems = 5;

    /// <summary>
    /// A double, so that dividing by the fill time in the energy check keeps the fraction.
    /// </summary>
    private const double SecondsPerWeek = 7 * 24 * 3600;

    private const double ExpectedTasksPerDay = 12;
    private const int ExpectedCoinsPerTask = 80;

    private static BalanceValues Balance => CurrentGame.Balance;

    [ContentCheck]
    private static IEnumerable<string> FindPlayerLevelXpErrors()
    {
        var levels = Balance.LevelRewardsConfig.LevelData.LevelItems;
        // Levels of a type other than "default" count as hard. They are kept out of this list so
        // that their raised XP does not upset the comparison of neighbours.
        var normalLevels = levels.FindAll(level => level.LevelType == "default");
        var hardLevels = levels.Except(normalLevels);
        return FindUnevenXpIncreasesBetweenLevels(normalLevels)
            .Concat(hardLevels.SelectMany(hard => FindErrorsInHardPlayerLevel(hard, normalLevels)));
    }

    private static IEnumerable<string> FindUnevenXpIncreasesBetweenLevels(List<LevelTableRow> normalLevels)
    {
        // Pairs neighbours in list order without sorting, so the levels must be listed in
        // ascending order. If level 15 is hard, level 14 is compared with 16. After 1000 XP, the
        // next level may need 1001 to 2000.
        foreach (
            var (earlier, later) in normalLevels
                .Zip(normalLevels.Skip(1))
                .Where(pair => pair.First.Level >= FirstPlayerLevelWithRisingXpRequirement)
        )
            if (later.TotalXP <= earlier.TotalXP || later.TotalXP > 2 * earlier.TotalXP)
                yield return $"Level {later.Level} has a TotalXP of {later.TotalXP}: it must be more than the {earlier.TotalXP} of level {earlier.Level}, but at most twice as much";
    }

    private static IEnumerable<string> FindErrorsInHardPlayerLevel(LevelTableRow hardLevel, List<LevelTableRow> normalLevels)
    {
        // After a normal level with 1000 XP, a superhard level needs 1200, and a hard level of
        // another type 1100.
        var requiredFactor = hardLevel.LevelType == "superhard" ? 1.2 : 1.1;
        // Takes the nearest normal level before the hard one, relying on the list order. One must
        // exist, because Last throws if nothing matches.
        var normalLevel = normalLevels.Last(level => level.Level < hardLevel.Level);
        var hasEnoughXp = hardLevel.TotalXP >= requiredFactor * normalLevel.TotalXP;
        var givesMoreGems = hardLevel.LevelUpReward.MinGemCount > normalLevel.LevelUpReward.MinGemCount;
        if (!hasEnoughXp || !givesMoreGems)
            yield return $"Level {hardLevel.Level} is {hardLevel.LevelType}, so it needs at least {requiredFactor} times the TotalXP of level {normalLevel.Level}, and more gems as a reward";
    }

    [ContentCheck]
    private static IEnumerable<string> FindLongGapsBetweenNewItems()
    {
        var unlockLevels = new ItemChainManager(BuiltInConfigFiles.Load<ItemChainsConfig>("default_new_spawner_config"), playerSave: null)
            .GetChainVersionsSortedByUnlockLevel()
            .ConvertAll(link => link.UnlockedAtPlayerLevel);
        foreach (
            var (earlier, later) in unlockLevels
                .Zip(unlockLevels.Skip(1))
                .Where(pair => pair.Second - pair.First > MaxPlayerLevelsWithoutNewItems)
        )
            yield return $"Players unlock no new items between level {earlier} and {later}: at most {MaxPlayerLevelsWithoutNewItems} levels are allowed";
        // The list is sorted, so its last entry is the latest unlock. The index needs at least one
        // chain.
        if (unlockLevels[^1] < MinUnlockLevelOfLastItemChain)
            yield return $"Players unlock no new items after level {unlockLevels[^1]}: the last new chain must come at level {MinUnlockLevelOfLastItemChain} or later";
    }

    /// <summary>
    /// Finds seasons with too many or too few points for their length. The calculation assumes the number of tasks and coins that is usual
    /// in later weeks.
    /// </summary>
    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindSeasonLengthErrors()
    {
        // Without a season cycle the length becomes 0, and the guard in the loop then skips every
        // season.
        var seasonDays = RemoteFeatures.FeatureCalendar.Value.SeasonPassCycle?.SeasonDurationDays ?? 0;
        foreach (var season in SeasonPassFeature.RemoteConfig.Value.SeasonPasses)
        {
            var track = season.JsonData;
            // If 80 coins give 5 points and the multiplier is 1, a player earns 12 * 5 = 60 points
            // a day, and a season of 1800 points takes 30 days.
            var pointsPerDay = ExpectedTasksPerDay * season.GetSeasonPointsForCoins(ExpectedCoinsPerTask) * track.DefaultPointMultiplier;
            if (!season.Enabled || pointsPerDay <= 0 || seasonDays <= 0)
                continue;
            var totalPoints = track.GetTotalTrackPoints();
            var neededDays = totalPoints / pointsPerDay;
            if (DoesSeasonLengthFitNeededDays(seasonDays, neededDays))
                continue;
            // If the points were entered as running totals, the last phase contains the total of the season.
            var lastPhasePoints = track.Phases.LastOrDefault()?.TotalPoint ?? 0;
            // Without phases the points are 0, the ratio falls below 0.7, and the message gives
            // the general reason.
            var areRunningTotals = DoesSeasonLengthFitNeededDays(seasonDays, lastPhasePoints / pointsPerDay);
            var reason = areRunningTotals
                ? "TotalPoint is the number of points from one phase to the next, not from the start"
                : $"its phases need {totalPoints} points, but players earn about {seasonDays * pointsPerDay:0} in {seasonDays} days";
            yield return $"players need {neededDays:0} days to complete season {season.ID}, which lasts {seasonDays}: {reason}";
        }
    }

    /// <summary>
    /// The length must be above 0, which the caller's guard ensures. A season of 30 days may need
    /// 21 to 54 days of play.
    /// </summary>
    private static bool DoesSeasonLengthFitNeededDays(int seasonDays, double neededDays) => neededDays / seasonDays is >= 0.7 and <= 1.8;

    /// <summary>Compares the energy that a player gets during a board week with the energy that its tasks need.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindBoardWeekEnergyErrors() =>
        ContentCheckRunner.FindErrorsInEachConfigProfile<BoardWeeksConfig>("fashion_show_config", config =>
            from week in config.Events
            where !week.Disabled
            let availableEnergy = week.SpecialEnergyInitialCount
                + week.MaxUserEnergy * SecondsPerWeek / week.TotalEnergyFillTime
                + week.Levels.LevelItems.Sum(level => level.LevelUpReward.MinEnergyCount)
            let neededEnergy = week.Tasks.TaskList.Sum(task =>
                task.SplitIntoSingleItemGoals().Sum(goal => goal.Quantity * MergeRules.CountLevelOneItems(goal.ItemLevel))
            )
            let possibleShareOfTasks = availableEnergy / (double)neededEnergy
            where possibleShareOfTasks is < 0.4 or > 1
            select $"the energy of board week {week.Index} is enough for {possibleShareOfTasks:P0} of its tasks: it should be 40% to 100%"
        );
}
