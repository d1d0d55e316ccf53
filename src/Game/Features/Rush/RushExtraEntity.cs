namespace RibbonRoom;

/// <summary>Where the van stood when the player last looked at the map.</summary>
public class RushExtraEntity
{
    /// <summary>The miles into the step that was the current one then.</summary>
    public int LastSeenProgress;
}
