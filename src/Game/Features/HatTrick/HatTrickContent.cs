namespace RibbonRoom;

public class HatTrickContent : RecurringEventContentBase
{
    public Sprite? StickSprite;

    /// <summary>
    /// The shelves of each level, from top to bottom. Each shelf lists its hats. A hat is saved by its index among all hats of the level,
    /// in this order.
    /// </summary>
    public List<List<string>> Levels = [];

    public HatTrickAnimationData AnimationData = new();

    /// <summary>Returns the shelves of a level. Levels beyond the end of the list use the shelves of the last one.</summary>
    public List<List<HatTrickHatSkin>> GetHatSkinsByShelf(int eventLevel)
    {
        var shelves = Levels[Math.Clamp(eventLevel, 1, Levels.Count) - 1];
        return shelves.ConvertAll(shelf => shelf.Split(' ').Select(Enum.Parse<HatTrickHatSkin>).ToList());
    }

    public List<HatTrickHatSkin> GetHatSkinsOfEventLevel(int eventLevel) => [.. GetHatSkinsByShelf(eventLevel).SelectMany(shelf => shelf)];
}

/// <summary>The looks of the hats. Each is a skin of the figure "hat".</summary>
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
