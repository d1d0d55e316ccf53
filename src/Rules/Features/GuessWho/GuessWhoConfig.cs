namespace RibbonRoom;

public class GuessWhoConfig : RecurringEventConfigBase
{
    public GuessWhoWallsAndHammersConfig? GuessWho;
}

/// <summary>The config of the Guess Who event: its walls of tiles, and how the player gets the hammers that break the tiles.</summary>
public class GuessWhoWallsAndHammersConfig
{
    public int UseChapter;
    public GuessWhoWallConfig[] BoardSteps = [];

    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> SpawnerList = [];
    public EventItemDropChance[] HammerProbability = [];

    [RequiredContent("players get nothing for the event currency that is left at the end")]
    public RemainingCurrencyConversionData? ConversionData;
}

/// <summary>A wall: its number of columns and rows, and the items behind it.</summary>
public class GuessWhoWallConfig
{
    public int[] BoardDimension = [];
    public GuessWhoHiddenItemPlacement[] Items = [];
}

public class GuessWhoHiddenItemPlacement
{
    public int ID;
    public int[] LeftTopPosition = [];

    /// <summary>The clockwise rotation of the hidden item in quarter turns.</summary>
    public int Rotation;
}
