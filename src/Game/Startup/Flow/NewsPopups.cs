/*
 * Offers one popup per call, checking in a fixed order: the balance notice, the lost account link
 * message, then the screen redesign intro. Each request carries a callback that fills its popup,
 * and the balance notice is marked as done in that callback.
 */
namespace RibbonRoom;

/// <summary>Opens popups that do not belong to a feature, such as news about the game.</summary>
public sealed class NewsPopups(SaveStore saveStore, BalanceGroupChange balanceGroupChange, AccountLinkController accountLink)
    : IAutoPopupHandler
{
    public PopupRequest? GetDuePopupRequest()
    {
        if (balanceGroupChange.IsNoticeDue)
            return PopupRequest.Create<NoticePopup>(PopupPriority.RequestedByPlayer, InitializeNewBalanceValuesNotice);
        if (accountLink.ShouldShowLostAccountLinkMessage)
            return PopupRequest.Create<LinkAccountPopup>(PopupPriority.News, popup => popup.Initialize()) with { OrderWithinPriority = -2 };
        // With no player save the comparison yields false, so the intro is not offered.
        if (saveStore.PlayerSave?.ShouldShowScreenRedesignIntroPopup() == true)
            return PopupRequest.Create<ScreenRedesignIntroPopup>(PopupPriority.News, popup => popup.Initialize()) with
            {
                OrderWithinPriority = -1,
            };
        return null;
    }

    private void InitializeNewBalanceValuesNotice(NoticePopup popup)
    {
        // Cleared only when the popup is initialized, so a request that never gets that far leaves
        // the notice due.
        balanceGroupChange.IsNoticeDue = false;
        popup.Initialize("notice_balance_rollout_title", "notice_balance_rollout_desc", "rollout_notice");
    }
}
