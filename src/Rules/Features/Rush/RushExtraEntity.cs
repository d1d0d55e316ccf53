namespace RibbonRoom;

/// <summary>The van's position when the player last opened the map.</summary>
public class RushExtraEntity
{
    /// <summary>The miles within the step that was current when the player last opened the map.</summary>
    public int LastSeenProgress;
}
