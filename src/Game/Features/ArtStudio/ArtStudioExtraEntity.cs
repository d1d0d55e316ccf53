namespace RibbonRoom;

/// <summary>
/// What the popup of the studio has shown so far. The event's own progress may be ahead, because a claim grants all rewards at once.
/// </summary>
public class ArtStudioExtraEntity
{
    /// <summary>The number of claimed steps whose renovation the player has not seen yet.</summary>
    public int FinishableStepCount;

    /// <summary>The step that the popup last showed as the current one, from 1; 0 before it was ever open.</summary>
    public int LastStep;
    public int LastProgress;
}
