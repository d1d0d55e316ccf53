/*
 * Holds the settings that races share and checks whether a race can start with them.
 * FindConfigErrors tests the rivals' settings and then the given sprints, and yields a message for
 * each problem, so an empty result lets the race start. It runs lazily, so nothing is checked
 * until the caller enumerates it.
 */
namespace RibbonRoom;

/// <summary>The configuration that all races have in common.</summary>
public abstract class RaceConfig : RecurringEventConfigBase
{
    public RaceBotConfig? BotConfig;

    /// <summary>Returns the configuration errors that prevent the race from starting.</summary>
    public IEnumerable<string> FindConfigErrors(IEnumerable<RecurringEventStepData> sprints)
    {
        // A missing BotConfig or list of rivals fails this pattern too. The rivals are examined
        // one by one only if it matches.
        if (BotConfig is not { UpdateIntervalMs: > 0, RankedBasedValues.Length: >= 3, RaceBotConfigItem: { Count: >= 4 } rivals })
            yield return "BotConfig needs an UpdateIntervalMs, at least 3 RankedBasedValues and at least 4 rivals";
        else if (!rivals.TrueForAll(rival => rival.IsComplete))
            yield return "each rival needs two numbers in Range, ThresholdRange and BotLimitMultiplierRange";
        foreach (var sprint in sprints.Where(sprint => sprint.NeededPoint < 1 || sprint.SupRewards is not { Count: >= 2 }))
            yield return $"sprint {sprint.Id} needs a NeededPoint of at least 1, and two SupRewards for the second and third place";
    }
}

public class PoolRaceConfig : RaceConfig;

public class AirRaceConfig : RaceConfig;

/// <summary>The settings that make the rivals keep pace with the player.</summary>
public class RaceBotConfig
{
    public long UpdateIntervalMs;
    public float[] RankedBasedValues = [];
    public float Amplifier;
    public int LinearAddition;

    /// <summary>
    /// The JSON key differs from the field's name, so renaming the field doesn't affect loading.
    /// </summary>
    [JsonProperty("VeskRaceBotConfigItem")]
    public List<RaceBotConfigItem> RaceBotConfigItem = [];
}

public class RaceBotConfigItem
{
    public RaceBotSpeedRandomizer Randomizer = new();
    public float[] BotLimitMultiplierRange = [];

    /// <summary>
    /// An array left at its empty default makes the rival incomplete, which blocks the race.
    /// </summary>
    internal bool IsComplete => Randomizer is { Range.Length: 2, ThresholdRange.Length: 2 } && BotLimitMultiplierRange.Length == 2;
}

public class RaceBotSpeedRandomizer
{
    public float[] Range = [];
    public float[] ThresholdRange = [];
    public float BecomeZeroPossibility;
}
