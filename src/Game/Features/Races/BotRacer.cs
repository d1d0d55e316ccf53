/*
 * Simulates a rival on top of its saved record: progress, rank, stopping fraction and speed range
 * are all written straight to that record. PickSpeedForNextSprint chooses the stopping fraction
 * and scales the speed range, then each MoveForInterval adds a random step up to the stopping
 * point. WinChest puts the rival on the goal and freezes it, while MoveBackFromGoal parks it short
 * of the goal. ResetProgress clears the sprint's state but keeps the speed range, so changes to
 * that range add up from sprint to sprint.
 */
namespace RibbonRoom;

/// <summary>A rival. Its speed depends on chance and on the player's recent coins. It stops at a random point of the sprint.</summary>
public sealed class BotRacer(RaceBotEntity saved, RaceBotConfigItem config) : IRacer
{
    public RaceBotEntity SavedRacer => saved;
    public int ID => saved.ID;
    public int Points => saved.Progress;
    public int LastSeenPoints
    {
        get => saved.LastSeenProgress;
        set => saved.LastSeenProgress = value;
    }
    /// <summary>
    /// 0 after ResetProgress, until WinChest stores a rank.
    /// </summary>
    public int RankThatWonChest => saved.Rank;
    public RacerAppearance Appearance => saved.VisualName;
    public string DisplayName => saved.NameText ?? "";

    /// <summary>Puts the rival back to the start.</summary>
    public void ResetProgress()
    {
        saved.Progress = 0;
        saved.LastSeenProgress = 0;
        // A fraction of 0 puts the stopping point at 0, so the rival stands still until
        // PickSpeedForNextSprint picks a new one. Resetting after that pick would erase it.
        saved.SavedBotLimitPercentageForSprint = 0;
        saved.Rank = 0;
        // While this is true, MoveForInterval returns early, so a former chest winner could not
        // race again without clearing it.
        saved.RankSaved = false;
    }

    /// <summary>Picks where the rival stops in the next sprint, and adjusts the range of its random speed.</summary>
    /// <param name="rankSpeedFactor">
    /// The factor by which the rival's speed changes because of the player's rank. Above 1, the rival gets faster.
    /// </param>
    /// <param name="sprintSpeedFactor">The factor by which the rival's speed changes with every sprint.</param>
    public void PickSpeedForNextSprint(int previousPlayerRank, float rankSpeedFactor, float sprintSpeedFactor)
    {
        var limits = config.BotLimitMultiplierRange;
        var oldMin = saved.Randomizer[0];
        var oldMax = saved.Randomizer[1];
        saved.SavedBotLimitPercentageForSprint = Rng.PickInRange(limits[0], limits[1]);
        // Scales the range saved last time, so the factors compound. A range of 0.2 to 0.4 with
        // factors 1.1 and 1.05 becomes 0.231 to 0.462. The result is saved without limits;
        // PickSpeedFactor clamps it on use.
        var newMin = MathF.Round(rankSpeedFactor * sprintSpeedFactor * oldMin, 3);
        var newMax = MathF.Round(rankSpeedFactor * sprintSpeedFactor * oldMax, 3);
        saved.Randomizer = [newMin, newMax];
        // Must follow the assignments above, because it reads the new values back from the saved
        // record. The old ends are passed in, since the record no longer holds them.
        LogNewSpeedRange(previousPlayerRank, rankSpeedFactor, sprintSpeedFactor, oldMin, oldMax);
    }

    private void LogNewSpeedRange(int previousPlayerRank, float rankSpeedFactor, float sprintSpeedFactor, float oldMin, float oldMax)
    {
        var limits = config.BotLimitMultiplierRange;
        var newMin = saved.Randomizer[0];
        var newMax = saved.Randomizer[1];
        RaceTesterLog.AddLogEntry(ID, "Adjust Difficulty", () =>
            [
                $"-Bot Limit Range: [{limits[0]}][{limits[1]}]",
                $"-Saved Bot Limit: {saved.SavedBotLimitPercentageForSprint}",
                $"-r: {rankSpeedFactor}, User Latest Rank: {previousPlayerRank}",
                "-Min Range: r x k x old_randomizer_min => new_randomizer_min",
                $"-Min Range: {rankSpeedFactor} x {sprintSpeedFactor} x {oldMin} => {newMin}",
                $"-Min Range: {rankSpeedFactor * sprintSpeedFactor * oldMin} => {newMin}",
                "-Max Range: r x k x old_randomizer_max => new_randomizer_max",
                $"-Max Range: {rankSpeedFactor} x {sprintSpeedFactor} x {oldMax} => {newMax}",
                $"-Max Range: {rankSpeedFactor * sprintSpeedFactor * oldMax} => {newMax}",
                $"-Saved Randomizer Range: [{newMin}][{newMax}]",
            ]
        );
    }

    public void SetAppearance(RacerAppearance appearance)
    {
        RaceTesterLog.AddLogEntry(ID, "Change Visual", () => [$"{saved.VisualName} => {appearance}"]);
        saved.VisualName = appearance;
    }

    /// <summary>
    /// Ties the rival's step to the player's coins; the added coins can keep it moving when the
    /// player has none. With goal 1000, fraction 0.8, progress 700, factor 0.5 and 200 + 50 coins,
    /// the step is 125, and 825 is capped to 800.
    /// </summary>
    public void MoveForInterval(int playerCoins, int coinsAddedPerInterval, int goalPoints)
    {
        var limit = GetPointsWhereBotStops(saved.SavedBotLimitPercentageForSprint, goalPoints);
        // A chest winner stands on the goal, which can lie beyond its stopping point. Without this
        // check, the Math.Min below would pull it back.
        if (saved.RankSaved || saved.Progress >= limit)
        {
            RaceTesterLog.AddLogEntry(ID, "Update Bot ReachedLimit", () => ["-Reach Limit Pass"]);
            return;
        }
        var before = saved.Progress;
        var speedFactor = PickSpeedFactor();
        // Rounds down, so a small factor or few coins can give a step of 0.
        var step = (int)MathF.Floor(speedFactor * (playerCoins + coinsAddedPerInterval));
        var uncappedProgress = before + step;
        saved.Progress = Math.Min(limit, uncappedProgress);
        if (uncappedProgress >= limit)
            LogLimitReached();
        else
            LogAdvance();

        void LogLimitReached() =>
            RaceTesterLog.AddLogEntry(ID, "Update Bot On Limit", () =>
                [
                    "-(old_progress >= bot_limit) => result",
                    $"-({uncappedProgress} >= {limit}) => true",
                    "-Max(bot_limit, old_progress) => new_progress",
                    $"-Max({limit}, {uncappedProgress}) => {saved.Progress}",
                ]
            );

        void LogAdvance() =>
            RaceTesterLog.AddLogEntry(ID, "Update Bot Normal", () =>
                [
                    "-(old_progress >= bot_limit) => result",
                    $"-({before} >= {limit}) => false",
                    "-old_progress + (a x (player_currency + linear_addition)) => new_progress",
                    $"-{before} + ({speedFactor} x ({playerCoins} + {coinsAddedPerInterval})) => {uncappedProgress}",
                    $"-{before} + {step} => {uncappedProgress}",
                ]
            );
    }

    /// <summary>
    /// Sets progress to the goal even if the stopping point is lower. RankSaved then keeps
    /// MoveForInterval from changing it until ResetProgress.
    /// </summary>
    public void WinChest(int chestRank, int goalPoints)
    {
        saved.Rank = chestRank;
        saved.RankSaved = true;
        saved.Progress = goalPoints;
    }

    /// <summary>Moves the rival back to just before the goal, because the last free chest is reserved for the player.</summary>
    public void MoveBackFromGoal(int goalPoints)
    {
        // The old values are read before they are overwritten, only for the log entry.
        var oldLimit = GetPointsWhereBotStops(saved.SavedBotLimitPercentageForSprint, goalPoints);
        var oldProgress = saved.Progress;
        var oldLastSeen = saved.LastSeenProgress;
        var newLimitFraction = Rng.PickInRange(0.85f, 0.95f);
        // Saving the fraction as the new limit also holds the rival there: its progress now equals
        // its stopping point, so MoveForInterval leaves it alone for the same goal. With goal 1000
        // it waits somewhere from 850 to 950.
        saved.SavedBotLimitPercentageForSprint = newLimitFraction;
        saved.Progress = GetPointsWhereBotStops(newLimitFraction, goalPoints);
        // Keeps the last seen points from exceeding the current ones, or the rival would appear to
        // move backwards. With progress 900, a last seen 980 becomes 900, while 600 stays.
        saved.LastSeenProgress = Math.Min(saved.LastSeenProgress, saved.Progress);
        RaceTesterLog.AddLogEntry(ID, "Update Bot On Fail", () =>
            [
                $"-old_bot_Limit => {oldLimit}",
                $"-new_bot_limit => {saved.Progress}",
                $"-old_progress => {oldProgress}",
                $"-new_progress => {saved.Progress}",
                $"-old_last_seen_progress => {oldLastSeen}",
                $"-new_last_seen_progress => {saved.LastSeenProgress}",
            ]
        );
    }

    private static int GetPointsWhereBotStops(float limitFraction, int goalPoints) => (int)MathF.Floor(limitFraction * goalPoints);

    /// <summary>
    /// Picks a random factor between the saved ends after clamping both to the configured
    /// thresholds. With thresholds 0.1 to 0.5, a saved range of 0.05 to 0.7 is used as 0.1 to 0.5.
    /// </summary>
    private float PickSpeedFactor()
    {
        var randomizerConfig = config.Randomizer;
        var slowest = ClampToThresholdRange(saved.Randomizer[0]);
        var fastest = ClampToThresholdRange(saved.Randomizer[1]);
        var pickedFactor = Rng.PickInRange(slowest, fastest);
        var roll = Rng.NextFloat;
        var isZero = roll < randomizerConfig.BecomeZeroPossibility;
        // Standing still bypasses the lower threshold: the factor is exactly 0 for this interval,
        // even if the threshold is higher.
        var speedFactor = isZero ? 0 : pickedFactor;
        LogPickedFactor();
        return speedFactor;

        void LogPickedFactor() =>
            RaceTesterLog.AddLogEntry(ID, "Get Randomizer Value", () =>
                [
                    $"-Threshold in range: [{randomizerConfig.ThresholdRange[0]}][{randomizerConfig.ThresholdRange[1]}]",
                    $"-Random Randomizer: {pickedFactor} in range [{slowest}][{fastest}]",
                    $"-Roll Random Value for Zero probability: {roll * 100}",
                    $"-random_become_zero < become_zero_possibility => : {isZero}",
                    $"-{roll * 100} < {randomizerConfig.BecomeZeroPossibility * 100} => {isZero}",
                    $"-Randomizer Value (a) => {speedFactor}",
                ]
            );

        // If both saved ends lie beyond the same threshold, they collapse to it and the pick has
        // no spread left.
        float ClampToThresholdRange(float end) =>
            Math.Min(randomizerConfig.ThresholdRange[1], Math.Max(end, randomizerConfig.ThresholdRange[0]));
    }
}
