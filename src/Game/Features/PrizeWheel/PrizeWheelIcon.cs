namespace RibbonRoom;

/// <summary>The wheel's icon at home, which counts down to midnight while no spin is free.</summary>
public sealed class PrizeWheelIcon : BaseHomeIcon
{
    public CountdownText Countdown = null!;

    private bool? _isShownAsFree;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.Open<PrizeWheelPopup>(popup => popup.Initialize());
    }

    protected override void UpdateTick()
    {
        Countdown.Show(DateUtils.GetRemainingTimeToMidnight(useUTC: false));
        ShowExclamationMark(PrizeWheelHandler.Current?.SpinLevel == 0);
        var isFree = PrizeWheelHandler.Current?.HasFreeSpin == true;
        if (_isShownAsFree == isFree)
            return;
        _isShownAsFree = isFree;
        ArrangeClaim(isFree, LocalizedTexts.Get("key_free"));
    }
}
