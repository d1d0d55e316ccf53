namespace RibbonRoom;

/// <summary>The progress that the studio's popup has shown so far. The saved progress of the event may be ahead of it.</summary>
public class ArtStudioShownProgressEntity
{
    /// <summary>The number of claimed steps that the player has not seen yet.</summary>
    public int FinishableStepCount;

    /// <summary>The step at the last visit of the popup, counted from 1; 0 if it was never open.</summary>
    public int LastStep;
    public int LastProgress;
}
