namespace RibbonRoom;

/// <summary>Who runs in a race: the player or a rival.</summary>
public interface IRacer
{
    int ID { get; }
    int Progress { get; }

    /// <summary>Where the player last saw this racer.</summary>
    int LastSeenProgress { get; set; }

    /// <summary>The chest that was reached, 1 to 3; 0 for none.</summary>
    int Rank { get; }
    Race.VisualName Visual { get; }
    string NameText { get; }
    void OnReachLimit(int rank, int target);
}

/// <summary>The player, whose way is paved with coins.</summary>
public sealed class PlayerRacer(RecurringEventEntity eventEntity, RaceUserEntity record) : IRacer
{
    public RaceUserEntity Record => record;
    public int ID => 0;
    public int Progress => eventEntity.Progress;
    public int LastSeenProgress
    {
        get => record.LastSeenProgress;
        set => record.LastSeenProgress = value;
    }
    public int Rank => record.SavedRank;
    public Race.VisualName Visual => Race.VisualName.User;
    public string NameText => Localizer.Text("key_you");

    public void OnReachLimit(int rank, int target) => record.SavedRank = rank;
}

/// <summary>A rival. It moves by what the player has lately gained, by luck, and until it tires.</summary>
public sealed class BotRacer(RaceBotEntityItem record, RaceBotConfigItem config) : IRacer
{
    public RaceBotEntityItem Record => record;
    public int ID => record.ID;
    public int Progress => record.Progress;
    public int LastSeenProgress
    {
        get => record.LastSeenProgress;
        set => record.LastSeenProgress = value;
    }
    public int Rank => record.Rank;
    public Race.VisualName Visual => record.VisualName;
    public string NameText => record.NameText ?? "";

    /// <summary>Back to the start.</summary>
    public void ResetParameters() =>
        (record.Progress, record.LastSeenProgress, record.SavedBotLimitPercentageForSprint, record.Rank, record.RankSaved) = (
            0,
            0,
            0,
            0,
            false
        );

    /// <summary>Draws how far the rival will come in the next sprint, and how fast.</summary>
    /// <param name="usersLastRank">The player's, in the last sprint.</param>
    /// <param name="r">The pace that goes with that rank: above 1 the rival gets faster than it was.</param>
    /// <param name="k">The pace that is added with every sprint.</param>
    public void AdjustDifficulty(int usersLastRank, float r, float k)
    {
        var (limits, (oldMin, oldMax)) = (config.BotLimitMultiplierRange, (record.Randomizer[0], record.Randomizer[1]));
        record.SavedBotLimitPercentageForSprint = Rng.Range(limits[0], limits[1]);
        var (newMin, newMax) = (MathF.Round(r * k * oldMin, 3), MathF.Round(r * k * oldMax, 3));
        record.Randomizer = [newMin, newMax];
        RaceTesterLog.Note(ID, "Adjust Difficulty", () =>
            [
                $"-Bot Limit Range: [{limits[0]}][{limits[1]}]",
                $"-Saved Bot Limit: {record.SavedBotLimitPercentageForSprint}",
                $"-r: {r}, User Latest Rank: {usersLastRank}",
                "-Min Range: r x k x old_randomizer_min => new_randomizer_min",
                $"-Min Range: {r} x {k} x {oldMin} => {newMin}",
                $"-Min Range: {r * k * oldMin} => {newMin}",
                "-Max Range: r x k x old_randomizer_max => new_randomizer_max",
                $"-Max Range: {r} x {k} x {oldMax} => {newMax}",
                $"-Max Range: {r * k * oldMax} => {newMax}",
                $"-Saved Randomizer Range: [{newMin}][{newMax}]",
            ]
        );
    }

    public void ChangeBot(Race.VisualName look)
    {
        RaceTesterLog.Note(ID, "Change Visual", () => [$"{record.VisualName} => {look}"]);
        record.VisualName = look;
    }

    /// <summary>One interval.</summary>
    public void UpdateBot(int playerCurrency, int linearAddition, int target)
    {
        var limit = LimitOf(target);
        if (record.RankSaved || record.Progress >= limit)
        {
            RaceTesterLog.Note(ID, "Update Bot ReachedLimit", () => ["-Reach Limit Pass"]);
            return;
        }
        var (before, a) = (record.Progress, GetRandomizerValue());
        var step = (int)MathF.Floor(a * (playerCurrency + linearAddition));
        record.Progress = Math.Min(limit, before + step);
        if (before + step >= limit)
            RaceTesterLog.Note(ID, "Update Bot On Limit", () =>
                [
                    "-(old_progress >= bot_limit) => result",
                    $"-({before + step} >= {limit}) => true",
                    "-Max(bot_limit, old_progress) => new_progress",
                    $"-Max({limit}, {before + step}) => {record.Progress}",
                ]
            );
        else
            RaceTesterLog.Note(ID, "Update Bot Normal", () =>
                [
                    "-(old_progress >= bot_limit) => result",
                    $"-({before} >= {limit}) => false",
                    "-old_progress + (a x (player_currency + linear_addition)) => new_progress",
                    $"-{before} + ({a} x ({playerCurrency} + {linearAddition})) => {before + step}",
                    $"-{before} + {step} => {before + step}",
                ]
            );
    }

    public void OnReachLimit(int rank, int target) => (record.Rank, record.RankSaved, record.Progress) = (rank, true, target);

    /// <summary>The last chest is not for rivals: this one gets a cramp just before it.</summary>
    public void FixReachError(int target)
    {
        var (oldLimit, oldProgress, oldLastSeen) = (LimitOf(target), record.Progress, record.LastSeenProgress);
        record.SavedBotLimitPercentageForSprint = Rng.Range(0.85f, 0.95f);
        record.Progress = LimitOf(target);
        record.LastSeenProgress = Math.Min(record.LastSeenProgress, record.Progress);
        RaceTesterLog.Note(ID, "Update Bot On Fail", () =>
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

    private int LimitOf(int target) => (int)MathF.Floor(record.SavedBotLimitPercentageForSprint * target);

    private float GetRandomizerValue()
    {
        var luck = config.Randomizer;
        var (slowest, fastest) = (ApplyThreshold(record.Randomizer[0]), ApplyThreshold(record.Randomizer[1]));
        var (value, roll) = (Rng.Range(slowest, fastest), Rng.Value);
        var isZero = roll < luck.BecomeZeroPossibility;
        var a = isZero ? 0 : value;
        RaceTesterLog.Note(ID, "Get Randomizer Value", () =>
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
