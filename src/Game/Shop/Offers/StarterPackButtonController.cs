namespace VevazAzovaz.Shop;

/// <summary>The starter pack's icon on the home screen.</summary>
public sealed class StarterPackButtonController : BaseHomeIcon, IEventReceiver<MetaEvent.DayChanged>
{
    public Label ClockText = null!;

    private long _shownSecond = -1;

    public void OnEvent(MetaEvent.DayChanged e)
    {
        if (e.DayChange == DateAndTimeHandler.DayChange.Future && IsButtonComponentEnabled())
            PopupManager.EnqueueStarterPack(false);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.ShowInstantStarterPackClick(true);

        // A hidden icon is parked out of the tree, where nothing ticks.
        Watch().Forget();
    }

    private async Task Watch()
    {
        var offers = IAPController.Instance!.IAPPackageManager;
        await Async.Until(() => Live.Player is { IsInitialized: true } && offers.StarterPackActive(), Life);
        SetShown(true);
        await Async.Until(() => !Tick(offers), Life);
        SetShown(false);
    }

    private bool Tick(IAPPackageManager offers)
    {
        long remaining = offers.GetStarterPackRemainingTime();
        if (remaining / 1000 != _shownSecond)
        {
            _shownSecond = remaining / 1000;
            ClockText.Text = DateUtils.GetCountdownText(remaining, true);
            PopupManager.EnqueueStarterPack(true);
        }

        return remaining > 0;
    }
}
