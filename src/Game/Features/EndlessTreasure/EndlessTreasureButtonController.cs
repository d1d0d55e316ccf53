namespace RibbonRoom;

/// <summary>The trail's icon at home, which counts down to the next one.</summary>
public sealed class EndlessTreasureButtonController : BaseHomeIcon
{
    public Label Countdown = null!;

    private long _shownSecond = -1;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () =>
            PopupManager.Open<EndlessTreasureUIController>(popup => popup.Initialize(), EndlessTreasureOfferHandler.Current?.PopupView);
    }

    protected override void UpdateTick()
    {
        if (EndlessTreasureOfferHandler.Current is not { } trail)
            return;
        long remaining = Math.Max(0, trail.CycleEnd - DateUtils.CurrentMillisecond());
        if (remaining / 1000 == _shownSecond)
            return;
        _shownSecond = remaining / 1000;
        Countdown.Text = TimeTexts.GetCountdownText(remaining);
        ShowExclamationMark(trail.HasFreePackage());
    }
}
