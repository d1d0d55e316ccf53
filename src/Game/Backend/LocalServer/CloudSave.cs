namespace RibbonRoom;

/// <summary>The game that a player shares between devices through a linked account.</summary>
public sealed class CloudSave
{
    public string board = "";
    public int level;
    public int xp;
    public int meta_level;
    public int meta_task_max;

    public static CloudSave FromRequest(ApiModels.DataSaveRequest request) =>
        new()
        {
            board = request.board,
            level = request.level,
            xp = request.xp,
            meta_level = request.meta_level,
            meta_task_max = request.meta_task_max,
        };

    /// <summary>The game goes by the same rule (<see cref="BoardEntity.ShouldBeReplacedBy"/>), or two devices would never settle.</summary>
    public bool IsAheadOf(CloudSave other)
    {
        if (level != other.level)
            return level > other.level;
        return xp == other.xp && (meta_level, meta_task_max).CompareTo((other.meta_level, other.meta_task_max)) > 0;
    }
}
