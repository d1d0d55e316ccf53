namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    /// <summary>Each trail opens by itself once, while the next step is free.</summary>
    public static void EnqueueEndless()
    {
        if (!HasPopupRequest(PopupType.EndlessTreasure))
            EnqueueAuto(PopupType.EndlessTreasure, Introduce, IsEndlessOpen);

        static void Introduce()
        {
            EndlessTreasureOfferHandler.Current!.SetShown();
            OpenEndless(false);
        }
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
