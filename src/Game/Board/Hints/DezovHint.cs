namespace VevazAzovaz.Board;

public enum DezovHintState
{
    DeActive,
    WaitDezovHint,
    Active,
    Revert,
}

/// <summary>Two items that could be merged.</summary>
public readonly record struct DezovHint(ItemController Item1, ItemController Item2)
{
    public bool IsLock => Item1.Entity.IsJelly || Item2.Entity.IsJelly;
}
