namespace RibbonRoom;

/// <summary>The feature that starts and ends the seasons.</summary>
public interface ISeasonOwner
{
    /// <summary>Null between two seasons, and for players who can't join the season yet.</summary>
    Season? CurrentSeason { get; }
}
