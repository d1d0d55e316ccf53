namespace RibbonRoom;

/// <summary>What a tap on one of the home screen's counters opens.</summary>
public static class MetaButtonUIManager
{
    /// <summary>Home sells no energy as long as her first refill is still to be given to her.</summary>
    public static void OnClickEnergyBackground()
    {
        if (!BaseCollectableController.IsLiftedForBrowsing && !Lessons.IsPending(TutorialIndex.FreeRefill))
            EnergyPopup.Open();
    }

    public static void OnClickGemBackground()
    {
        if (!PopupManager.IsPopupActive<ShopPopup>())
            ShopPopup.Open(new(IsUserClick: true));
    }

    public static void OnClickCoinBackground()
    {
        if (!BaseCollectableController.IsLiftedForBrowsing)
            EarnCoinsPopup.Open();
    }
}
