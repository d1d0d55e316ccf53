namespace RibbonRoom;

public static class HomeCounterClickHandlers
{
    /// <summary>Opens the energy popup, except while the tutorial of the free energy refill is pending.</summary>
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
