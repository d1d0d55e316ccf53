namespace RibbonRoom;

public enum MergeHintState
{
    DeActive,
    WaitMergeHint,
    Active,
    Revert,
}

/// <summary>Two items on the board that the game suggests to merge.</summary>
public readonly record struct MergeHint(ItemControllerBase FirstItem, ItemControllerBase SecondItem)
{
    public bool IsAnyItemInJelly => FirstItem.Entity.IsJelly || SecondItem.Entity.IsJelly;
}
