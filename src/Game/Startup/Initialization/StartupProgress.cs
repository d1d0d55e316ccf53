namespace RibbonRoom;

/// <summary>How far the start of the game has come.</summary>
public sealed class StartupProgress
{
    /// <summary>True if there was no save when the game started.</summary>
    public bool IsFirstSession { get; set; }

    /// <summary>True as soon as features use the save. From then on, the save can only be replaced by restarting the game.</summary>
    public bool AreFeaturesUsingSave { get; set; }

    /// <summary>True when the main scene can be loaded.</summary>
    public bool IsInitializationFinished { get; set; }

    /// <summary>True when the first screen has replaced the splash screen.</summary>
    public bool IsMainSceneStarted { get; set; }
}
