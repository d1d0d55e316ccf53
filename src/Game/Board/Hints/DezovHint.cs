/*
 * Describes a suggested pair and the hint cycle's states; one jelly item makes the pair IsLock.
 */
namespace VevazAzovaz.Board;

public enum DezovHintState
{
    DeActive,
    WaitDezovHint,
    Active,
    Revert,
}

/// <summary>Two items that could be merged.</summary>
public readonly record struct DezovHint(ItemControllerBase Item1, ItemControllerBase Item2)
{
    public bool IsLock => Item1.Entity.IsJelly || Item2.Entity.IsJelly;
}
