/*
 * Holds a cell's cloud state and the item beneath it as plain saved fields, owned by a board
 * position through its Cell field. BoardPositionEntity resets LockedItemLevel and LockedItemSetID
 * to 0 as a pair when an item is removed or replaced.
 */
namespace RibbonRoom;

/// <summary>The saved state of a cell: whether it is still covered by a cloud, and what lies beneath.</summary>
public partial class BoardCellEntity
{
    public bool IsLocked;
    public int UnlockLevel;
    public Coordinate BoardIndex;
    public int LockedItemLevel;
    public int LockedItemSetID;
    public bool IsItemLocked;
    public bool IsItemBoxed;

    public BoardCellEntity() { }

    /// <summary>
    /// Creates an uncovered cell: IsLocked stays false, and UnlockLevel becomes -1, not the 0 that
    /// the parameterless constructor leaves.
    /// </summary>
    public BoardCellEntity(Coordinate boardIndex) => (BoardIndex, UnlockLevel) = (boardIndex, -1);

    public BoardCellEntity(
        int unlockLevel,
        Coordinate boardIndex,
        int lockedItemLevel,
        int lockedItemSetID,
        bool isItemLocked,
        bool isItemBoxed
    )
    {
        IsLocked = true;
        UnlockLevel = unlockLevel;
        BoardIndex = boardIndex;
        LockedItemLevel = lockedItemLevel;
        LockedItemSetID = lockedItemSetID;
        IsItemLocked = isItemLocked;
        IsItemBoxed = isItemBoxed;
    }

    public override string ToString() =>
        $"CellEntityUnlockLevel: {UnlockLevel} BoardIndex: {BoardIndex} LockedItemLevel: {LockedItemLevel} "
        + $"LockedItemSetID: {LockedItemSetID} IsItemLocked: {IsItemLocked} ";
}
