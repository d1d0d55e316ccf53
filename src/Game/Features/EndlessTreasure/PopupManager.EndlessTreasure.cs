/*
 * Brings up the popup of the treasure trail in three ways: queued to open automatically, queued
 * with a step that was just paid for, or shown at once on request. All three go through
 * OpenEndless and carry IsEndlessOpen as their condition. Only the automatic way first checks for
 * a request that is already there, and calls SetShown on the trail just before opening.
 */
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

    /// <summary>After a step was paid for while the trail was closed: the player sees herself take it.</summary>
    public static void EnqueueEndlessTriggered(EndlessTreasureOfferData taken)
    {
        var request = PopupRequestFactory.CreateEnqueuePopupRequestForceTriggered(
            PopupType.EndlessTreasure,
            () => OpenEndless(false, taken),
            IsEndlessOpen
        );
        request.ComesByItself = false;
        Enqueue(request);
    }

    public static void ShowInstantEndlessClick(bool isUserClick) =>
        ShowNow(PopupType.EndlessTreasure, () => OpenEndless(isUserClick), IsEndlessOpen);

    private static bool IsEndlessOpen() =>
        EndlessTreasureOfferHandler.Current is { IsActive: true } && !IsPopupActive<EndlessTreasureUIController>();

    /// <summary>
    /// Current is dereferenced unchecked here, which relies on the IsEndlessOpen condition that
    /// each caller passes along.
    /// </summary>
    private static void OpenEndless(bool isUserClick, EndlessTreasureOfferData? taken = null) =>
        Factory.Show<EndlessTreasureUIController>(
            isUserClick,
            popup => popup.Initialize(taken),
            template: EndlessTreasureOfferHandler.Current!.IsDaduvActive ? "FashionTreasurePopup" : "EndlessTreasurePopup"
        );
}
