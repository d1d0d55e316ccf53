namespace RibbonRoom;

/// <summary>The starter pack's icon on the home screen.</summary>
public sealed class StarterPackHomeIcon : BaseHomeIcon
{
    public CountdownText ClockText = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize());

        // A hidden icon is parked out of the tree, where nothing ticks.
        UpdateVisibilityContinuously().FireAndForget();
    }

    private async Task UpdateVisibilityContinuously()
    {
        var offers = IAPController.Instance!.ShopOfferManager;
        // It goes once, but comes back where only a wrong clock had ended it.
        while (true)
        {
            await Async.WaitUntil(() => CurrentGame.Player is { IsInitialized: true } && offers.IsStarterPackActive(), DestroyToken);
            SetVisible(true);
            long remaining = UpdateCountdown(offers);
            while (remaining > 0)
            {
                await Async.WaitForNextFrame(DestroyToken);
                remaining = UpdateCountdown(offers);
            }
            SetVisible(false);
        }
    }

    private long UpdateCountdown(ShopOfferManager offers)
    {
        long remaining = offers.UpdateStarterPackRemainingMs();
        ClockText.ShowTimeLeft(remaining);
        return remaining;
    }
}
