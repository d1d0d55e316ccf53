namespace RibbonRoom;

// What the game itself has to tell of, before all features.
public sealed partial class MasterController : IPopupHandler
{
    /// <summary>The player has come under another balance.</summary>
    private bool _isRolloutNoticeDue;

    public PopupRequest? GetDuePopup() =>
        _isRolloutNoticeDue ? PopupRequest.Create<NoticePopup>(PopupPriority.Hers, InitializeRolloutNotice)
        : AccountController.IsLinkLossMessageDue
            ? PopupRequest.Create<LinkAccountPopup>(PopupPriority.News, popup => popup.Initialize()) with
            {
                OrderWithinPriority = -2,
            }
        : _boardEntity?.ShouldShowNewUIPopup440() == true
            ? PopupRequest.Create<RedesignPopup>(PopupPriority.News, popup => popup.Initialize()) with
            {
                OrderWithinPriority = -1,
            }
        : null;

    private void InitializeRolloutNotice(NoticePopup popup)
    {
        _isRolloutNoticeDue = false;
        popup.Initialize("notice_balance_rollout_title", "notice_balance_rollout_desc", "rollout_notice");
    }
}
