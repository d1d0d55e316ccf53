/*
 * Opens the bundles popup when the home icon is clicked, and shows the time left until midnight
 * UTC on it.
 */
namespace RibbonRoom;

public sealed class DailyBundlesHomeIcon : BaseHomeIcon
{
    public CountdownText CountdownText = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<DailyBundlesPopup>(popup => popup.Initialize());
    }

    protected override void UpdateEveryFrame() => CountdownText.ShowTimeLeft(DateUtils.GetMillisecondsToMidnight(useUTC: true));
}
