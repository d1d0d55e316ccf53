namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    /// <summary>Opens by itself once a run, while the next step is free.</summary>
    public static void EnqueueEndless()
    {
        if (!HasPopupRequest(PopupType.EndlessTreasure))
            EnqueueAuto(PopupType.EndlessTreasure, () => OpenEndless(false), IsEndlessOpen);
    }

    public static void ShowInstantEndlessClick(bool isUserClick) =>
        ShowNow(PopupType.EndlessTreasure, () => OpenEndless(isUserClick), IsEndlessOpen);

    private static bool IsEndlessOpen() =>
        EndlessTreasureOfferHandler.Current is { IsActive: true } && !IsPopupActive<EndlessTreasureUIController>();

    private static void OpenEndless(bool isUserClick) =>
        Factory.Show<EndlessTreasureUIController>(
            isUserClick,
            popup => popup.Initialize(),
            template: EndlessTreasureOfferHandler.Current!.IsDaduvActive ? "FashionTreasurePopup" : "EndlessTreasurePopup"
        );
}
