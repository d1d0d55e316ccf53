namespace RibbonRoom;

public static class HomeCounterClickHandlers
{
    /// <summary>Opens the energy popup, unless the player has yet to complete the tutorial about the free energy refill.</summary>
    public static void OnEnergyCounterClicked()
    {
        if (!TopBarController.AreTopBarButtonsDisabled && !Tutorials.IsStepPending(TutorialStepId.FreeRefill))
            EnergyPopup.Open();
    }

    public static void OnGemCounterClicked()
    {
        if (!PopupManager.IsPopupActive<ShopPopup>())
            ShopPopup.Open(new(IsOpenedByPlayer: true));
    }

    public static void OnCoinCounterClicked()
    {
        if (!TopBarController.AreTopBarButtonsDisabled)
            EarnCoinsPopup.Open();
    }
}
