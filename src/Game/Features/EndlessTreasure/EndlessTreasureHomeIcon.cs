/*
 * Shows the time left in the current cycle and marks the icon while the current step is free; a
 * click opens the popup.
 */
namespace RibbonRoom;

public sealed class EndlessTreasureHomeIcon : BaseHomeIcon
{
    public CountdownText Countdown = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        // The view name is read at each click, because the layout can change with the cycle.
        Button!.Clicked += () =>
            PopupManager.Open<EndlessTreasurePopup>(popup => popup.Initialize(), EndlessTreasureHandler.Current?.PopupViewName);
    }

    protected override void UpdateEveryFrame()
    {
        if (EndlessTreasureHandler.Current is not { } trail)
            return;
        Countdown.ShowTimeLeft(Math.Max(0, trail.TrailEndTimeMs - DateUtils.GetCurrentUnixMilliseconds()));
        SetExclamationMarkVisible(trail.IsCurrentStepFree());
    }
}
