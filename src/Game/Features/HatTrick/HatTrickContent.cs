namespace RibbonRoom;

/// <summary>What the show is made of.</summary>
public class HatTrickContent : RecurringEventContentBase
{
    public Sprite? StickSprite;

    /// <summary>For each level its shelves, from the top; each names its hats. Counted through, they are a hat's number in the saved record.</summary>
    public List<List<string>> Levels = [];

    public HatTrickAnimationData AnimationData = new();

    /// <summary>The shelves of a level. One past the end has the last level's hats.</summary>
    public List<List<HatTrickHatSkin>> GetShelves(int level)
    {
        var shelves = Levels[Math.Clamp(level, 1, Levels.Count) - 1];
        return shelves.ConvertAll(shelf => shelf.Split(' ').Select(Enum.Parse<HatTrickHatSkin>).ToList());
    }

    public List<HatTrickHatSkin> GetHats(int level) => [.. GetShelves(level).SelectMany(shelf => shelf)];
}

/// <summary>The looks of hats. Each is a skin of the figure "hat".</summary>
public enum HatTrickHatSkin
{
    FEATHER_BLUE = 1,
    FEATHER_ORANGE,
    FLOWER_BLUE,
    FLOWER_PURPLE,
    GLASSES_BLUE,
    GLASSES_GREEN,
    GLASSES_PINK,
    HEART_BLUE,
    HEART_GREEN,
    HEART_PINK,
    RIBBON_BLUE,
    RIBBON_ORANGE,
    RIBBON_PINK,
    RIBBON_PURPLE,
    RIBBON_RED,
    WITCH_BLUE,
    WITCH_PINK,
    WITCH_RED,
}
