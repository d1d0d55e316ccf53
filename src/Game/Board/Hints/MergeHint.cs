namespace RibbonRoom;

public enum MergeHintState
{
    DeActive,
    WaitMergeHint,
    Active,
    Revert,
}

/// <summary>Two items that could be merged.</summary>
public readonly record struct MergeHint(ItemControllerBase Item1, ItemControllerBase Item2)
{
    public bool HasJelly => Item1.Entity.IsJelly || Item2.Entity.IsJelly;
}
