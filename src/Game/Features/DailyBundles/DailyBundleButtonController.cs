namespace RibbonRoom;

/// <summary>The bundles' icon at home, which counts down to the next ones.</summary>
public sealed class DailyBundleButtonController : BaseHomeIcon
{
    public CountdownText ClockText = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.Open<SegmentedDailyOfferPopup>(popup => popup.Initialize());
    }

    protected override void UpdateTick() => ClockText.Show(DateUtils.GetRemainingTimeToMidnight(useUTC: true));
}
