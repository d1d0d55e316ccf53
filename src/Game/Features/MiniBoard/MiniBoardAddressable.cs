namespace VevazAzovaz.RecurringEvents;

/// <summary>What an event on a small board is made of.</summary>
public class MiniBoardAddressable : RecurringEventAddressableBase
{
    /// <summary>Stands for what spawners and tasks bring.</summary>
    public Sprite? MiniBoardItemSprite;

    /// <summary>What covers a boxed item.</summary>
    public Sprite? BoxSprite;
    public BoardCellData Cells = new();

    /// <summary>The key of each room; the last one serves all that follow.</summary>
    public List<Sprite> ItemProgressBarKeySprites = [];

    public Sprite? GetItemProgressBarKeySprite(int boardIndex) =>
        boardIndex < 0 ? null : ItemProgressBarKeySprites.ElementAtOrDefault(Math.Min(boardIndex, ItemProgressBarKeySprites.Count - 1));
}
