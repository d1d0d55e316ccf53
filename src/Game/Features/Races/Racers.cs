namespace VevazAzovaz.RecurringEvents.RaceEvent;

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
    bool IsUser => ID == 0;

    void OnReachLimit(int rank, int target);
}

/// <summary>The player, whose way is paved with coins.</summary>
public sealed class RaceUserRunTime(RecurringEventEntity eventEntity, RaceUserEntity record) : IRacer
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
public sealed class RaceBotRunTime(RaceBotEntityItem record, VeskRaceBotConfigItem config) : IRacer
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

    /// <summary>Draws how far the rival will come in the next sprint, and how fast.</summary>
    /// <param name="pace">Above 1 the rival gets faster than it was.</param>
    public void Prepare(float pace)
    {
        (record.Progress, record.LastSeenProgress, record.Rank, record.RankSaved) = (0, 0, 0, false);
        record.SavedBotLimitPercentageForSprint = Rng.Range(config.BotLimitMultiplierRange[0], config.BotLimitMultiplierRange[1]);
        var before = record.Randomizer;
        record.Randomizer = [.. before.Select(end => MathF.Round(pace * end, 3))];
        RaceTester.Note(
            ID,
            "Adjust Difficulty",
            $"-Bot Limit Range: [{config.BotLimitMultiplierRange[0]}][{config.BotLimitMultiplierRange[1]}]",
            $"-Saved Bot Limit: {record.SavedBotLimitPercentageForSprint}",
            $"-Min Range: r x k x {before[0]} = {pace} x {before[0]} => {record.Randomizer[0]}",
            $"-Max Range: r x k x {before[1]} = {pace} x {before[1]} => {record.Randomizer[1]}"
        );
    }

    /// <summary>One interval.</summary>
    public void UpdateBot(int playerGain, int target)
    {
        var limit = (int)MathF.Floor(record.SavedBotLimitPercentageForSprint * target);
        if (record.RankSaved || record.Progress >= limit)
        {
            RaceTester.Note(ID, "Update Bot On Limit", $"-({record.Progress} >= {limit}) => true");
            return;
        }
        var (before, factor) = (record.Progress, GetRandomizerValue());
        record.Progress = Math.Min(limit, before + (int)MathF.Floor(factor * playerGain));
        RaceTester.Note(
            ID,
            "Update Bot Normal",
            $"-({before} >= {limit}) => false",
            "-old_progress + (a x (player_currency + linear_addition)) => new_progress",
            $"-{before} + ({factor} x {playerGain}) => {record.Progress}"
        );
    }

    public void OnReachLimit(int rank, int target)
    {
        (record.Rank, record.RankSaved, record.Progress) = (rank, true, target);
        RaceTester.Note(ID, "Update Bot ReachedLimit", $"-Rank: {rank}");
    }

    /// <summary>The last chest is not for rivals: this one gets a cramp just before it.</summary>
    public void FixReachError(int target)
    {
        var before = record.Progress;
        record.SavedBotLimitPercentageForSprint = Rng.Range(0.85f, 0.95f);
        record.Progress = (int)MathF.Floor(record.SavedBotLimitPercentageForSprint * target);
        record.LastSeenProgress = Math.Min(record.LastSeenProgress, record.Progress);
        RaceTester.Note(ID, "Update Bot On Fail", $"-old_progress => {before}", $"-new_progress => {record.Progress}");
    }

    private float GetRandomizerValue()
    {
        var luck = config.Randomizer;
        var (slowest, fastest) = (WithinThreshold(record.Randomizer[0]), WithinThreshold(record.Randomizer[1]));
        var (value, roll) = (Rng.Range(slowest, fastest), Rng.Value);
        var isZero = roll < luck.BecomeZeroPossibility;
        RaceTester.Note(
            ID,
            "Get Randomizer Value",
            $"-Threshold in range: [{luck.ThresholdRange[0]}][{luck.ThresholdRange[1]}]",
            $"-Random Randomizer: {value} in range [{slowest}][{fastest}]",
            $"-random_become_zero < become_zero_possibility: {roll * 100} < {luck.BecomeZeroPossibility * 100} => {isZero}",
            $"-Randomizer Value (a) => {(isZero ? 0 : value)}"
        );
        return isZero ? 0 : value;

        float WithinThreshold(float end) => Math.Min(luck.ThresholdRange[1], Math.Max(end, luck.ThresholdRange[0]));
    }
}
