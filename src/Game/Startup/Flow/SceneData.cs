namespace RibbonRoom;

/// <summary>The parameters for loading a scene.</summary>
public sealed class SceneData
{
    public int SceneIndex;

    /// <summary>The board week of an event scene, 1 or more; otherwise 0 or -1.</summary>
    public int EventIndex;

    public int PreviousSceneIndex;

    public int PreviousEventIndex;

    public int LoadingPercent;
}
