namespace RibbonRoom;

/// <summary>The season's icon at home: the phase in progress as a ring, and what waits to be claimed.</summary>
public sealed class SeasonPassButtonController : BaseHomeIcon
{
    public Picture CenterImage = null!;
    public CircleFillHandler ProgressBar = null!;
    public CountdownBackgroundController Countdown = null!;

    private (Sprite Look, int Points, int Unclaimed, bool IsFinished)? _shown;

    private static ActiveSeason Season => MasterController.Instance.ActiveSeason;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => SeasonPassHandler.Current?.SeasonPassClicked();
    }

    protected override void UpdateTick()
    {
        if (Season is not { Available: true, ActiveSeasonJsonData: { } rules, SeasonPassItemEntity: { } record })
            return;
        Countdown.SetCountdownOnly2TimeScope(Season.RemainingTime);
        var state = (
            Season.ActiveSeasonContent!.GetIcon(record),
            record.GetAllPoints(),
            record.CountUnclaimedRewards(rules),
            record.IsFinished
        );
        if (state == _shown)
            return;
        _shown = state;
        Show(rules, record, state.Item3);
    }

    private void Show(SeasonPassJsonData rules, SeasonPassItemEntity record, int unclaimed)
    {
        var look = Season.ActiveSeasonContent!;
        int points = record.GetAllPoints();
        bool isWaiting = record.IsFinished || unclaimed > 0,
            isFull = rules.IsAllPhasesCompleted(points);
        CenterImage.Sprite = look.GetIcon(record);
        ProgressBar.Initialize(
            isFull ? 1 : rules.GetPhaseData(rules.FindPhaseFromPoints(points))!.TotalPoint,
            isFull ? 1 : rules.FindPhasePoints(points),
            look.ProgressBackgroundColor,
            look.CenterColor,
            isWaiting ? look.ProgressColorClaim : look.ProgressColor
        );
        // While it hops, the badge would go on counting after the season has ended.
        NotificationBadge?.StopNotification();
        ArrangeNotification(isWaiting, $"{unclaimed}", isText: !record.IsFinished);
        ArrangeClaim(isWaiting, record.IsFinished ? Texts.Get("key_finished") : GetClaimText());
    }
}
