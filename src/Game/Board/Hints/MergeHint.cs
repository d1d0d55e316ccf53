namespace RibbonRoom;

public enum MergeHintState
{
    DeActive,
    WaitMergeHint,
    Active,
    Revert,
}

/// <summary>Two items that could be merged.</summary>
public readonly record struct MergeHint(ItemControllerBase FirstItem, ItemControllerBase SecondItem)
{
    public bool IsOneItemInJelly => FirstItem.Entity.IsJelly || SecondItem.Entity.IsJelly;
}
