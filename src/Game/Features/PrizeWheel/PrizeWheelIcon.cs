namespace RibbonRoom;

/// <summary>The wheel's icon on the home screen. It counts down to midnight while no spin is free.</summary>
public sealed class PrizeWheelIcon : BaseHomeIcon
{
    public CountdownText Countdown = null!;

    private bool? _isSpinShownAsFree;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<PrizeWheelPopup>(popup => popup.Initialize());
    }

    protected override void UpdateEveryFrame()
    {
        Countdown.ShowTimeLeft(DateUtils.GetMillisecondsToMidnight(useUTC: false));
        SetExclamationMarkVisible(PrizeWheelHandler.Current?.NextSpinIndex == 0);
        var isFree = PrizeWheelHandler.Current?.IsNextSpinFree == true;
        if (_isSpinShownAsFree == isFree)
            return;
        _isSpinShownAsFree = isFree;
        ShowClaimTextOrCountdown(isFree, LocalizedTexts.Get("key_free"));
    }
}
