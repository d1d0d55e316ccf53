namespace RibbonRoom;

/// <summary>The progress that the studio's popup has shown so far. The saved progress of the event may be ahead of it.</summary>
public class ArtStudioShownProgressEntity
{
    /// <summary>The number of claimed steps that the player has not seen yet.</summary>
    public int FinishableStepCount;

    /// <summary>The step that the popup showed last, counted from 1; 0 if the popup was never opened.</summary>
    public int LastStep;
    public int LastProgress;
}
