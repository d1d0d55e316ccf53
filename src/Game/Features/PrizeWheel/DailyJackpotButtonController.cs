namespace VevazAzovaz.TimedFeatures;

/// <summary>The wheel's icon at home, which counts down to midnight.</summary>
public sealed class DailyJackpotButtonController : BaseHomeIcon
{
    public DailyCountdown Countdown = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.ShowDailyJackpotClick(isUserClick: true);
    }

    protected override void UpdateTick()
    {
        Countdown.Show(DateUtils.GetRemaniningTimeToMidnight(useUTC: false));
        ArrangeNotification(DailyJackpotHandler.Current?.SpinLevel == 0, "", isText: false);
    }
}
