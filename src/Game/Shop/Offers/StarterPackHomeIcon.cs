namespace RibbonRoom;

public sealed class StarterPackHomeIcon : BaseHomeIcon
{
    public CountdownText CountdownText = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize());

        // The visibility is updated in an asynchronous loop, because a hidden icon gets no updates from the engine.
        UpdateVisibilityContinuously().FireAndForget();
    }

    private async Task UpdateVisibilityContinuously()
    {
        var offers = IAPController.Instance!.ShopOfferManager;
        // The loop never ends, because the offer becomes active again if a wrong system clock is corrected.
        while (true)
        {
            await Async.WaitUntil(() => CurrentGame.Player is { IsInitialized: true } && offers.IsStarterPackActive(), DestroyToken);
            SetVisible(true);
            // The wait condition also updates the countdown text in each frame. A loop that waits for one frame at a time would allocate
            // memory in every frame.
            await Async.WaitUntil(() => UpdateCountdownAndGetRemainingMs(offers) <= 0, DestroyToken);
            SetVisible(false);
        }
    }

    private long UpdateCountdownAndGetRemainingMs(ShopOfferManager offers)
    {
        long remaining = offers.UpdateAndGetStarterPackRemainingMs();
        CountdownText.ShowTimeLeft(remaining);
        return remaining;
    }
}
