namespace VevazAzovaz.RemoteConfig;

/// <summary>The tile-smashing search.</summary>
public class VeskGuessWhoConfigItem : RecurringEventWithExtras
{
    public VeskGuessWhoExtraConfigItem? GuessWho;
}

/// <summary>The grids of the search and how hammers drop.</summary>
public class VeskGuessWhoExtraConfigItem
{
    public int UseChapter;
    public VeskGuessWhoTileAreaConfigItem[] BoardSteps = [];
    public List<int> SpawnerList = [];
    public EnergyDropChance[] HammerProbability = [];
    public RecurringConversionData? ConversionData;
}

/// <summary>One grid: its columns and rows, and what it hides.</summary>
public class VeskGuessWhoTileAreaConfigItem
{
    public int[] BoardDimension = [];
    public VeskGuessWhoTileItem[] Items = [];
}

/// <summary>One hidden thing.</summary>
public class VeskGuessWhoTileItem
{
    public int ID;
    public int[] LeftTopPosition = [];

    /// <summary>In quarter turns.</summary>
    public int Rotation;
}
