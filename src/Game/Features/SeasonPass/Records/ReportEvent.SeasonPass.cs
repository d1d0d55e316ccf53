namespace RibbonRoom;

public static partial class ReportEvent
{
    public record struct SeasonPointGet(int Amount, string Trigger, BoardEntity BoardEntity, BoardTaskItem? BoardTaskItem = null) : IEvent;

    /// <param name="PassRank">The number of the phase.</param>
    /// <param name="IsPaid">On the side of the pass.</param>
    /// <param name="Season">As the season stood: by the time this is sent another may have begun.</param>
    /// <param name="IsAfterSeason">The season took it for the player when it ended.</param>
    public record struct SeasonPassClaimClicked(int PassRank, bool IsPaid, (int Points, int ID) Season, bool IsAfterSeason = false)
        : IEvent;
}
