/*
 * Holds a shared game's board with the progress numbers by which Merge chooses between two saves.
 */
namespace RibbonRoom.Backend;

/// <summary>The game that a player shares between devices through a linked account.</summary>
public sealed class TownSave
{
    public string board = "";
    public int level;
    public int xp;
    public int meta_level;
    public int meta_task_max;

    public static TownSave Of(ApiModels.DataSaveRequest request) =>
        new()
        {
            board = request.board,
            level = request.level,
            xp = request.xp,
            meta_level = request.meta_level,
            meta_task_max = request.meta_task_max,
        };

    /// <summary>
    /// Compares field by field, level first: level 12 with 0 XP beats level 11 with 900. Equal
    /// progress gives false, so Merge then stores the newly sent game.
    /// </summary>
    public bool IsFurtherThan(TownSave other) =>
        (level, xp, meta_level, meta_task_max).CompareTo((other.level, other.xp, other.meta_level, other.meta_task_max)) > 0;
}
