namespace RibbonRoom;

/// <summary>The starter pack's icon on the home screen.</summary>
public sealed class StarterPackButtonController : BaseHomeIcon
{
    public CountdownText ClockText = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize());

        // A hidden icon is parked out of the tree, where nothing ticks.
        Watch().Forget();
    }

    private async Task Watch()
    {
        var offers = IAPController.Instance!.IAPPackageManager;
        // It goes once, but comes back where only a wrong clock had ended it.
        while (true)
        {
            await Async.Until(() => CurrentGame.Player is { IsInitialized: true } && offers.StarterPackActive(), Life);
            SetShown(true);
            await Async.Until(() => !Tick(offers), Life);
            SetShown(false);
        }
    }

    private bool Tick(IAPPackageManager offers)
    {
        long remaining = offers.GetStarterPackRemainingTime();
        ClockText.Show(remaining);
        return remaining > 0;
    }
}
