namespace RibbonRoom;

/// <summary>
/// The progress that the popup of the studio has shown so far. The event's saved progress may be ahead of it, because a claim grants the
/// rewards of all completed steps at once.
/// </summary>
public class ArtStudioShownProgressEntity
{
    /// <summary>The number of claimed steps whose renovation the player has not seen yet.</summary>
    public int FinishableStepCount;

    /// <summary>The current step when the popup was last open, counted from 1; 0 if it was never open.</summary>
    public int LastStep;
    public int LastProgress;
}
