/*
 * Puts the player and the rivals behind one interface over their saved records. Neither class
 * copies that data; setters and methods write straight into the records. For a rival,
 * AdjustDifficulty draws a limit and a speed range, then AdvanceByInterval moves it until it meets
 * the limit or has a chest. MoveBackBeforeGoal instead puts it at a new limit short of the goal.
 * ResetProgress sets the limit to zero, so a rival stands still until another is drawn.
 */
namespace RibbonRoom;

/// <summary>Who runs in a race: the player or a rival.</summary>
public interface IRacer
{
    int ID { get; }
    int Progress { get; }

    /// <summary>Where the player last saw this racer.</summary>
    int LastSeenProgress { get; set; }

    /// <summary>The chest that was reached, 1 to 3; 0 for none.</summary>
    int ChestRank { get; }
    Race.RacerAppearance Appearance { get; }
    string DisplayName { get; }
    /// <summary>
    /// A rival's progress is set to goalPoints, but the player's comes from the event, so
    /// PlayerRacer stores only the rank.
    /// </summary>
    void FinishWithChest(int rank, int goalPoints);
}

/// <summary>The player, whose way is paved with coins.</summary>
public sealed class PlayerRacer(RecurringEventEntity eventEntity, RaceUserEntity record) : IRacer
{
    public RaceUserEntity SavedRacer => record;
    /// <summary>
    /// Rivals need ids above 0: the popup sorts by id to put the player first, and picks the
    /// portrait by it.
    /// </summary>
    public int ID => 0;
    public int Progress => eventEntity.Progress;
    public int LastSeenProgress
    {
        get => record.LastSeenProgress;
        set => record.LastSeenProgress = value;
    }
    public int ChestRank => record.SavedRank;
    public Race.RacerAppearance Appearance => Race.RacerAppearance.User;
    public string DisplayName => Localizer.GetText("key_you");

    public void FinishWithChest(int rank, int goalPoints) => record.SavedRank = rank;
}

/// <summary>A rival. It moves by what the player has lately gained, by luck, and until it tires.</summary>
public sealed class BotRacer(RaceBotEntityItem record, RaceBotConfigItem config) : IRacer
{
    public RaceBotEntityItem SavedRacer => record;
    public int ID => record.ID;
    public int Progress => record.Progress;
    public int LastSeenProgress
    {
        get => record.LastSeenProgress;
        set => record.LastSeenProgress = value;
    }
    public int ChestRank => record.Rank;
    public Race.RacerAppearance Appearance => record.VisualName;
    public string DisplayName => record.NameText ?? "";

    /// <summary>Back to the start.</summary>
    public void ResetProgress() =>
        (record.Progress, record.LastSeenProgress, record.SavedBotLimitPercentageForSprint, record.Rank, record.RankSaved) = (
            0,
            0,
            0,
            0,
            false
        );

    /// <summary>Draws how far the rival will come in the next sprint, and how fast.</summary>
    /// <param name="playersLastRank">The player's, in the last sprint.</param>
    /// <param name="rankFactor">The pace that goes with that rank: above 1 the rival gets faster than it was.</param>
    /// <param name="sprintFactor">The pace that is added with every sprint.</param>
    public void AdjustDifficulty(int playersLastRank, float rankFactor, float sprintFactor)
    {
        var (limits, (oldMin, oldMax)) = (config.BotLimitMultiplierRange, (record.Randomizer[0], record.Randomizer[1]));
        record.SavedBotLimitPercentageForSprint = Rng.PickInRange(limits[0], limits[1]);
        // Both factors multiply the saved range, so the pace builds up from call to call, and
        // ResetProgress leaves it as it is. With factors 1.1 and 1.05, a range of 0.8 to 1.2
        // becomes 0.924 to 1.386.
        var (newMin, newMax) = (MathF.Round(rankFactor * sprintFactor * oldMin, 3), MathF.Round(rankFactor * sprintFactor * oldMax, 3));
        record.Randomizer = [newMin, newMax];
        RaceTesterLog.AddEntry(ID, "Adjust Difficulty", () =>
            [
                $"-Bot Limit Range: [{limits[0]}][{limits[1]}]",
                $"-Saved Bot Limit: {record.SavedBotLimitPercentageForSprint}",
                $"-r: {rankFactor}, User Latest Rank: {playersLastRank}",
                "-Min Range: r x k x old_randomizer_min => new_randomizer_min",
                $"-Min Range: {rankFactor} x {sprintFactor} x {oldMin} => {newMin}",
                $"-Min Range: {rankFactor * sprintFactor * oldMin} => {newMin}",
                "-Max Range: r x k x old_randomizer_max => new_randomizer_max",
                $"-Max Range: {rankFactor} x {sprintFactor} x {oldMax} => {newMax}",
                $"-Max Range: {rankFactor * sprintFactor * oldMax} => {newMax}",
                $"-Saved Randomizer Range: [{newMin}][{newMax}]",
            ]
        );
    }

    public void SetAppearance(Race.RacerAppearance appearance)
    {
        RaceTesterLog.AddEntry(ID, "Change Visual", () => [$"{record.VisualName} => {appearance}"]);
        record.VisualName = appearance;
    }

    /// <summary>One interval.</summary>
    public void AdvanceByInterval(int playerCoins, int linearAddition, int goalPoints)
    {
        var limit = GetMaxProgress(goalPoints);
        // Checked before the speed is drawn, so a rival that stands still uses up no random
        // numbers. After ResetProgress, limit and progress are both 0 and it stops here.
        if (record.RankSaved || record.Progress >= limit)
        {
            RaceTesterLog.AddEntry(ID, "Update Bot ReachedLimit", () => ["-Reach Limit Pass"]);
            return;
        }
        var (before, a) = (record.Progress, PickSpeedFactor());
        // The fraction is dropped: factor 1.5 with 10 coins and an addition of 5 gives 22. A
        // factor of 0 gives no step.
        var step = (int)MathF.Floor(a * (playerCoins + linearAddition));
        // From 90 with a step of 22 and a limit of 100, the rival lands on 100. The condition and
        // the logs below use the uncapped sum, 112.
        record.Progress = Math.Min(limit, before + step);
        if (before + step >= limit)
            RaceTesterLog.AddEntry(ID, "Update Bot On Limit", () =>
                [
                    "-(old_progress >= bot_limit) => result",
                    $"-({before + step} >= {limit}) => true",
                    "-Max(bot_limit, old_progress) => new_progress",
                    $"-Max({limit}, {before + step}) => {record.Progress}",
                ]
            );
        else
            RaceTesterLog.AddEntry(ID, "Update Bot Normal", () =>
                [
                    "-(old_progress >= bot_limit) => result",
                    $"-({before} >= {limit}) => false",
                    "-old_progress + (a x (player_currency + linear_addition)) => new_progress",
                    $"-{before} + ({a} x ({playerCoins} + {linearAddition})) => {before + step}",
                    $"-{before} + {step} => {before + step}",
                ]
            );
    }

    /// <summary>
    /// RankSaved makes AdvanceByInterval skip this rival until ResetProgress clears it.
    /// </summary>
    public void FinishWithChest(int rank, int goalPoints) => (record.Rank, record.RankSaved, record.Progress) = (rank, true, goalPoints);

    /// <summary>The last chest is not for rivals: this one gets a cramp just before it.</summary>
    public void MoveBackBeforeGoal(int goalPoints)
    {
        // Read before the new draw, because GetMaxProgress depends on the saved share that the
        // next line replaces.
        var (oldLimit, oldProgress, oldLastSeen) = (GetMaxProgress(goalPoints), record.Progress, record.LastSeenProgress);
        record.SavedBotLimitPercentageForSprint = Rng.PickInRange(0.85f, 0.95f);
        // Progress lands exactly on the new limit, so AdvanceByInterval leaves it there. With a
        // goal of 200 and a draw of 0.875, that is 175.
        record.Progress = GetMaxProgress(goalPoints);
        // Otherwise the popup would start the rival's move ahead of where it ends. With progress
        // at 175, a last seen 190 becomes 175, while 150 stays.
        record.LastSeenProgress = Math.Min(record.LastSeenProgress, record.Progress);
        RaceTesterLog.AddEntry(ID, "Update Bot On Fail", () =>
            [
                $"-old_bot_Limit => {oldLimit}",
                $"-new_bot_limit => {record.Progress}",
                $"-old_progress => {oldProgress}",
                $"-new_progress => {record.Progress}",
                $"-old_last_seen_progress => {oldLastSeen}",
                $"-new_last_seen_progress => {record.LastSeenProgress}",
            ]
        );
    }

    /// <summary>
    /// The saved limit is a share of the goal, and the result is rounded down: 0.75 of 150 gives
    /// 112.
    /// </summary>
    private int GetMaxProgress(int goalPoints) => (int)MathF.Floor(record.SavedBotLimitPercentageForSprint * goalPoints);

    private float PickSpeedFactor()
    {
        var luck = config.Randomizer;
        // The clamped ends serve this draw only; the saved range stays unclamped, and
        // AdjustDifficulty goes on from it. With a threshold of 0.5 to 2, a range of 0.3 to 2.4 is
        // drawn from as 0.5 to 2.
        var (slowest, fastest) = (ApplyThreshold(record.Randomizer[0]), ApplyThreshold(record.Randomizer[1]));
        var (value, roll) = (Rng.PickInRange(slowest, fastest), Rng.NextFloat);
        // Zero is decided after the clamp, so a rival can miss an interval even if the lowest
        // threshold is above 0.
        var isZero = roll < luck.BecomeZeroPossibility;
        var a = isZero ? 0 : value;
        RaceTesterLog.AddEntry(ID, "Get Randomizer Value", () =>
            [
                $"-Threshold in range: [{luck.ThresholdRange[0]}][{luck.ThresholdRange[1]}]",
                $"-Random Randomizer: {value} in range [{slowest}][{fastest}]",
                $"-Roll Random Value for Zero probability: {roll * 100}",
                $"-random_become_zero < become_zero_possibility => : {isZero}",
                $"-{roll * 100} < {luck.BecomeZeroPossibility * 100} => {isZero}",
                $"-Randomizer Value (a) => {a}",
            ]
        );
        return a;

        float ApplyThreshold(float end) => Math.Min(luck.ThresholdRange[1], Math.Max(end, luck.ThresholdRange[0]));
    }
}
