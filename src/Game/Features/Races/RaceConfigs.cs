namespace VevazAzovaz.RemoteConfig;

/// <summary>The pool race.</summary>
public class VeskPoolRaceConfigItem : RecurringEventWithExtras
{
    public VeskRaceBotConfig? BotConfig;
}

/// <summary>The air race.</summary>
public class VeskAirRaceConfigItem : RecurringEventWithExtras
{
    public VeskRaceBotConfig? BotConfig;
}

/// <summary>How the rivals of a race keep pace with the player.</summary>
public class VeskRaceBotConfig
{
    public long UpdateIntervalMs;
    public float[] RankedBasedValues = [];
    public float Amplifier;
    public int LinearAddition;
    public List<VeskRaceBotConfigItem> VeskRaceBotConfigItem = [];
}

/// <summary>The temper of one rival.</summary>
public class VeskRaceBotConfigItem
{
    public VeskRaceBotMultiplierRandomizer Randomizer = new();
    public float[] BotLimitMultiplierRange = [];
}

/// <summary>The random factor of a rival's steps.</summary>
public class VeskRaceBotMultiplierRandomizer
{
    public float[] Range = [];
    public float[] ThresholdRange = [];
    public float BecomeZeroPossibility;
}
