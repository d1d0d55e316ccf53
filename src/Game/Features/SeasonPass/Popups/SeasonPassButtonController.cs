/*
 * Keeps the season's home icon up to date by polling. Each UpdateTick moves the countdown, then
 * compares a snapshot of the season's state with the last one drawn, and calls Show only if they
 * differ. Without a current season the tick does nothing, and the icon keeps its last look.
 */
namespace RibbonRoom;

/// <summary>The season's icon at home: the phase in progress as a ring, and what waits to be claimed.</summary>
public sealed class SeasonPassButtonController : BaseHomeIcon
{
    public Picture CenterImage = null!;
    public CircleFillHandler ProgressBar = null!;
    public CountdownBackgroundController Countdown = null!;

    /// <summary>
    /// What was last drawn, or null before the first drawing, which makes the first tick with a
    /// season call Show. A value that newly affects Show must join this tuple, or its changes stay
    /// unseen.
    /// </summary>
    private (Season Season, int Points, int Presents, bool IsOver, bool IsPaidSuper)? _shown;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Looks the handler up at each click, so a click without a current one does nothing.
        ButtonComponent!.Clicked += () => SeasonPassHandler.Current?.SeasonPassClicked();
    }

    protected override void UpdateTick()
    {
        if (CurrentGame.Season is not { } season)
            return;
        // Stands before the comparison because the remaining time is not in the snapshot and would
        // otherwise stop moving.
        Countdown.SetCountdownOnly2TimeScope(season.RemainingTime);
        var state = (season, season.Record.Point, season.PresentCount, season.IsOver, season.Record.IsPaidSuper);
        if (state == _shown)
            return;
        _shown = state;
        Show(season, season.PresentCount, season.IsOver);
    }

    private void Show(Season season, int presents, bool isOver)
    {
        var (look, rules, points) = (season.Look, season.Rules, season.Record.Point);
        bool isWaiting = isOver || presents > 0,
            isFull = rules.IsAllPhasesCompleted(points);
        CenterImage.Sprite = season.Icon;
        // With all phases completed the ring gets 1 of 1 and is full, without asking for the data
        // of a phase in progress. Otherwise 30 points in a phase of 120 fill a quarter.
        ProgressBar.Initialize(
            isFull ? 1 : rules.GetPhaseData(season.Phase)!.TotalPoint,
            isFull ? 1 : rules.FindPhasePoints(points),
            look.ProgressBackgroundColor,
            look.CenterColor,
            isWaiting ? look.ProgressColorClaim : look.ProgressColor
        );
        // While it hops, the badge would go on counting after the season has ended.
        NotificationBadge?.StopNotification();
        ArrangeNotification(isWaiting, $"{presents}", isText: !isOver);
        ArrangeClaim(isWaiting, isOver ? LocalizedTexts.Get("key_finished") : GetClaimText());
    }
}
