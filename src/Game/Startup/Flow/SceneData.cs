namespace RibbonRoom;

/// <summary>What a scene load carries.</summary>
public sealed class SceneData
{
    public int SceneIndex;

    /// <summary>The board week of an event scene, 1 or more; otherwise 0 or -1.</summary>
    public int EventIndex;

    public int PreviousSceneIndex;

    /// <summary>The event index of the scene that was left.</summary>
    public int PreviousEventIndex;

    /// <summary>In percent.</summary>
    public int LoadingPercent;
}
