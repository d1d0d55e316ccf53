namespace RibbonRoom;

// Requests the popups that belong to no feature, such as news about the game. They open before the popups of all features.
public sealed partial class MasterController : IPopupHandler
{
    /// <summary>True if the player must still be told about new balance values.</summary>
    private bool _isNewBalanceNoticeDue;

    public PopupRequest? GetDuePopupRequest()
    {
        if (_isNewBalanceNoticeDue)
            return PopupRequest.Create<NoticePopup>(PopupPriority.RequestedByPlayer, InitializeNewBalanceNotice);
        if (AccountController.IsLostLinkMessageDue)
            return PopupRequest.Create<LinkAccountPopup>(PopupPriority.News, popup => popup.Initialize()) with { OrderWithinPriority = -2 };
        if (_boardEntity?.ShouldShowRedesignPopup() == true)
            return PopupRequest.Create<RedesignPopup>(PopupPriority.News, popup => popup.Initialize()) with { OrderWithinPriority = -1 };
        return null;
    }

    private void InitializeNewBalanceNotice(NoticePopup popup)
    {
        _isNewBalanceNoticeDue = false;
        popup.Initialize("notice_balance_rollout_title", "notice_balance_rollout_desc", "rollout_notice");
    }
}
