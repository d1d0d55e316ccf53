namespace RibbonRoom;

// What a season hands over at its end is reported like claims of the player, one by one.
public sealed partial class SeasonPassHandler : IEventReceiver<ReportEvent.SeasonPassClaimFinish>
{
    private const float SecondsBetweenReports = 0.1f;

    public void OnEvent(ReportEvent.SeasonPassClaimFinish e) => SendClaimEventsAfterSeason(e.PassRanksFree, e.PassRanksPaid).Forget();

    private static async Task SendClaimEventsAfterSeason(List<int> freeClaimed, List<int> paidClaimed)
    {
        var season = PlayerValues.SeasonNow;
        foreach (var (phase, isPaid) in freeClaimed.Select(phase => (phase, false)).Concat(paidClaimed.Select(phase => (phase, true))))
        {
            EventBus<ReportEvent.SeasonPassClaimClicked>.Raise(new(phase, isPaid, season, IsAfterSeason: true));
            await Async.RealDelay(SecondsBetweenReports);
        }
    }
}
