namespace RibbonRoom;

public static partial class ReportEvents
{
    public record struct SeasonPointsGained(int Amount, string Reason, BoardEntity BoardEntity, BoardTaskItem? BoardTaskItem = null)
        : IEvent;

    /// <param name="PhaseNumber">The number of the phase.</param>
    /// <param name="IsPaid">On the side of the pass.</param>
    /// <param name="Season">As the season stood: by the time this is sent another may have begun.</param>
    /// <param name="IsAfterSeason">The season took it for the player when it ended.</param>
    public record struct SeasonPassRewardClaimed(int PhaseNumber, bool IsPaid, (int Points, int ID) Season, bool IsAfterSeason = false)
        : IEvent;
}
