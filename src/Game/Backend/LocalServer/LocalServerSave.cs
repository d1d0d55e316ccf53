namespace RibbonRoom;

/// <summary>The save that a player shares between devices through a linked account.</summary>
public sealed class LocalServerSave
{
    public string board = "";
    public int level;
    public int xp;
    public int meta_level;
    public int meta_task_max;

    public static LocalServerSave FromRequest(BackendApiModels.SaveUploadRequest request) =>
        new()
        {
            board = request.board,
            level = request.level,
            xp = request.xp,
            meta_level = request.meta_level,
            meta_task_max = request.meta_task_max,
        };

    /// <summary>
    /// True if the player has progressed further in this save. The game must use the same rule
    /// (<see cref="PlayerSave.ShouldBeReplacedByServerSave"/>), otherwise two devices would keep replacing each other's save.
    /// </summary>
    public bool HasMoreProgressThan(LocalServerSave other)
    {
        if (level != other.level)
            return level > other.level;
        return xp == other.xp && (meta_level, meta_task_max).CompareTo((other.meta_level, other.meta_task_max)) > 0;
    }
}
