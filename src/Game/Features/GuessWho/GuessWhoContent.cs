namespace RibbonRoom;

public class GuessWhoContent : RecurringEventContentBase
{
    public Sprite? HammerSprite;

    /// <summary>
    /// The kinds of items that are hidden behind the walls. Their ids are counted from 1. Each item is drawn as large as the tiles that
    /// cover it.
    /// </summary>
    public List<GuessWhoHiddenItemKind> Things = [];

    /// <summary>The pictures of the clues. Each chapter of the story has a list with one clue for each wall.</summary>
    public List<List<Sprite>> Chapters = [];

    /// <summary>Returns the clue of a wall. Chapters and clues repeat if there are not enough.</summary>
    public Sprite? GetEvidenceSprite(int chapter, int wallNumber)
    {
        if (Chapters == null || Chapters.Count == 0)
            return null;
        var clues = Chapters[(Math.Max(1, chapter) - 1) % Chapters.Count];
        if (clues == null || clues.Count == 0)
            return null;
        return clues[(wallNumber - 1) % clues.Count];
    }
}

/// <summary>A kind of hidden item, and the number of tiles that it covers without rotation.</summary>
public class GuessWhoHiddenItemKind
{
    public Sprite? Sprite;
    public int Columns = 1;
    public int Rows = 1;
}
