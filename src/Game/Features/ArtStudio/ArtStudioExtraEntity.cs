namespace RibbonRoom;

/// <summary>What the studio's popup has shown so far. The common record is often further: it pays at once.</summary>
public class ArtStudioExtraEntity
{
    /// <summary>The steps that are paid, and whose renovation the player has not seen yet.</summary>
    public int FinishableStepCount;

    /// <summary>The step that the popup last showed as the current one, from 1; 0 before it was ever open.</summary>
    public int LastStep;
    public int LastProgress;
}
