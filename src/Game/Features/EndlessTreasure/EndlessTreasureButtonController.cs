/*
 * Refreshes the countdown and exclamation mark from the current handler at each tick, and opens
 * the trail's popup on a click.
 */
namespace RibbonRoom;

/// <summary>The trail's icon at home, which counts down to the next one.</summary>
public sealed class EndlessTreasureButtonController : BaseHomeIcon
{
    public CountdownText Countdown = null!;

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
        // Once the cycle's end has passed the difference is negative, so it is held at 0.
        Countdown.Show(Math.Max(0, trail.CycleEnd - DateUtils.CurrentMillisecond()));
        ShowExclamationMark(trail.HasFreePackage());
    }
}
