namespace RibbonRoom;

/// <summary>The parameters for loading a scene.</summary>
public sealed class SceneData
{
    public int SceneIndex;

    /// <summary>
    /// The index of the board week (a timed event with its own board) whose scene is loaded. 0 or -1 for all other scenes.
    /// </summary>
    public int BoardWeekId;

    public bool IsEventBoardLoaded => BoardWeekId > 0;

    public int PreviousSceneIndex;

    public int PreviousBoardWeekId;

    public int SceneLoadingPercent;
}
