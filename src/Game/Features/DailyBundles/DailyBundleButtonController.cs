namespace RibbonRoom;

/// <summary>The bundles' icon at home, which counts down to the next ones.</summary>
public sealed class DailyBundleButtonController : BaseHomeIcon
{
    public Label ClockText = null!;

    private long _shownSecond = -1;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.Open<SegmentedDailyOfferPopup>(popup => popup.Initialize());
    }

    protected override void UpdateTick()
    {
        long remaining = DateUtils.GetRemainingTimeToMidnight(useUTC: true);
        if (remaining / 1000 == _shownSecond)
            return;
        _shownSecond = remaining / 1000;
        ClockText.Text = TimeTexts.GetCountdownText(remaining);
    }
}
