namespace RibbonRoom;

/// <summary>The tile-smashing search.</summary>
public class GuessWhoConfigItem : RecurringEventWithExtras
{
    public GuessWhoExtraConfigItem? GuessWho;
}

/// <summary>The grids of the search and how hammers drop.</summary>
public class GuessWhoExtraConfigItem
{
    public int UseChapter;
    public GuessWhoTileAreaConfigItem[] BoardSteps = [];

    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> SpawnerList = [];
    public EnergyDropChance[] HammerProbability = [];

    [RequiredContent("what is left over is worth nothing")]
    public RecurringConversionData? ConversionData;
}

/// <summary>One grid: its columns and rows, and what it hides.</summary>
public class GuessWhoTileAreaConfigItem
{
    public int[] BoardDimension = [];
    public GuessWhoTileItem[] Items = [];
}

/// <summary>One hidden thing.</summary>
public class GuessWhoTileItem
{
    public int ID;
    public int[] LeftTopPosition = [];

    /// <summary>In quarter turns.</summary>
    public int Rotation;
}
