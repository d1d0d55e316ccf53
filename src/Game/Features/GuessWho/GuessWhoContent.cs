namespace RibbonRoom;

/// <summary>What the case is made of.</summary>
public class GuessWhoContent : RecurringEventContentBase
{
    public Sprite? HammerSprite;

    /// <summary>The things behind the walls, from number 1. Each is drawn as large as the tiles that it lies under.</summary>
    public List<GuessWhoHiddenItem> Things = [];

    /// <summary>The clues of each case, one for each wall.</summary>
    public List<List<Sprite>> Chapters = [];

    /// <summary>Chapters and clues begin anew when there are no more.</summary>
    public Sprite? GetEvidenceSprite(int chapter, int step)
    {
        if (Chapters == null || Chapters.Count == 0)
            return null;
        var clues = Chapters[(Math.Max(1, chapter) - 1) % Chapters.Count];
        if (clues == null || clues.Count == 0)
            return null;
        return clues[(step - 1) % clues.Count];
    }
}

/// <summary>One kind of hidden thing, and how many tiles it covers before it is turned.</summary>
public class GuessWhoHiddenItem
{
    public Sprite? Sprite;
    public int Columns = 1;
    public int Rows = 1;
}
