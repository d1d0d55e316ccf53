/*
 * Sets the bar, ring, badges and toast going once at the start, then recomputes the countdown from
 * game time on each update.
 */
namespace Workbench;

/// <summary>Animates the widgets of its view, as a screen would.</summary>
public sealed class WidgetsExample : Component
{
    public Label? TitleText;
    public ProgressBar Bar = null!;
    public ProgressRing ProgressRing = null!;
    public FeatureCountdownView Countdown = null!;
    public NotificationBadge CountBadge = null!;
    public NotificationBadge ExclamationBadge = null!;
    public WarningText Toast = null!;

    protected override void OnStart()
    {
        Bar.Initialize(20, 3);
        // The callback rewrites the bar's text as the animation proceeds, so the number keeps pace
        // with the fill.
        Bar.AnimateToValue(14, new() { OnAnimationUpdated = Bar.UpdateProgressText });
        ProgressRing.Initialize(10, 2);
        ProgressRing.SetValue(7, animate: true);
        CountBadge.SetBadgeText(3);
        CountBadge.ShowHoppingBadge(showsText: true);
        ExclamationBadge.ShowHoppingBadge(showsText: false);
        Toast.Show(Toast.Node.WorldPosition, Localizer.GetText("key_warning_boardfull"), new());
    }

    /// <summary>
    /// In milliseconds: 3,725,000 is 1 h 2 min 5 s, so after 5 s of game time 1:02:00 remains.
    /// </summary>
    protected override void Update() => Countdown.UpdateZeroPaddedCountdownText(3_725_000 - (long)(Time.GameSeconds * 1000));
}
