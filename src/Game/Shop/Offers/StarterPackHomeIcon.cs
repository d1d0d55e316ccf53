namespace RibbonRoom;

public sealed class StarterPackHomeIcon : BaseHomeIcon
{
    public CountdownText CountdownText = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize());

        // A loop is used because a hidden icon is not in the active tree and gets no updates.
        UpdateVisibilityContinuously().FireAndForget();
    }

    private async Task UpdateVisibilityContinuously()
    {
        var offers = IAPController.Instance!.ShopOfferManager;
        // The loop never ends, because an offer that ended only through a wrong system clock can return.
        while (true)
        {
            await Async.WaitUntil(() => CurrentGame.Player is { IsInitialized: true } && offers.IsStarterPackActive(), DestroyToken);
            SetVisible(true);
            // The condition also updates the countdown, because a separate wait for each frame would allocate memory every time.
            await Async.WaitUntil(() => ShowAndGetRemainingMs(offers) <= 0, DestroyToken);
            SetVisible(false);
        }
    }

    private long ShowAndGetRemainingMs(ShopOfferManager offers)
    {
        long remaining = offers.UpdateStarterPackRemainingMs();
        CountdownText.ShowTimeLeft(remaining);
        return remaining;
    }
}
