namespace VevazAzovaz.TimedFeatures;

/// <summary>The wheel's icon at home, which counts down to midnight once the day's free spin has been had.</summary>
public sealed class DailyJackpotButtonController : BaseHomeIcon
{
    public DailyCountdown Countdown = null!;

    private bool? _isShownAsFree;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.Open<DailyJackpot>(popup => popup.Initialize());
    }

    protected override void UpdateTick()
    {
        Countdown.Show(DateUtils.GetRemaniningTimeToMidnight(useUTC: false));
        var isFree = DailyJackpotHandler.Current?.SpinLevel == 0;
        if (_isShownAsFree == isFree)
            return;
        _isShownAsFree = isFree;
        ArrangeClaim(isFree, Texts.Get("key_free"));
        ArrangeNotification(isFree, "", isText: false);
    }
}
