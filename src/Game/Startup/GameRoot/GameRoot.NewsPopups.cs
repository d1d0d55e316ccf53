/*
 * Offers at most one popup per call, checking the balance notice first, then the lost account
 * link, then the redesign intro. It returns null when none is due.
 */
namespace RibbonRoom;

// Opens popups that do not belong to a feature, such as news about the game.
public sealed partial class GameRoot : IAutoPopupHandler
{
    public PopupRequest? GetDuePopupRequest()
    {
        if (BalanceGroupChange.IsNoticeDue)
            return PopupRequest.Create<NoticePopup>(PopupPriority.RequestedByPlayer, InitializeNewBalanceValuesNotice);
        if (AccountLinkController.ShouldShowLostAccountLinkMessage)
            return PopupRequest.Create<LinkAccountPopup>(PopupPriority.News, popup => popup.Initialize()) with { OrderWithinPriority = -2 };
        if (SaveStore.PlayerSave?.ShouldShowScreenRedesignIntroPopup() == true)
            return PopupRequest.Create<ScreenRedesignIntroPopup>(PopupPriority.News, popup => popup.Initialize()) with
            {
                OrderWithinPriority = -1,
            };
        return null;
    }

    private void InitializeNewBalanceValuesNotice(NoticePopup popup)
    {
        // Cleared only when the popup is initialized, not when it is requested, so the notice
        // remains due if the request is never carried out.
        BalanceGroupChange.IsNoticeDue = false;
        popup.Initialize("notice_balance_rollout_title", "notice_balance_rollout_desc", "rollout_notice");
    }
}
