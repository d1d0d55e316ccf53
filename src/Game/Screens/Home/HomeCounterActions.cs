namespace RibbonRoom;

/// <summary>What a tap on one of the home screen's counters opens.</summary>
public static class HomeCounterActions
{
    /// <summary>Home sells no energy as long as her first refill is still to be given to her.</summary>
    public static void OnEnergyCounterClicked()
    {
        if (!TopBarController.IsReadOnly && !Lessons.IsPending(TutorialStepId.FreeRefill))
            EnergyPopup.Open();
    }

    public static void OnGemCounterClicked()
    {
        if (!PopupManager.IsPopupActive<ShopPopup>())
            ShopPopup.Open(new(IsOpenedByPlayer: true));
    }

    public static void OnCoinCounterClicked()
    {
        if (!TopBarController.IsReadOnly)
            EarnCoinsPopup.Open();
    }
}
