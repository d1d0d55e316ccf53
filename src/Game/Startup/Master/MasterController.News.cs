/*
 * Offers at most one of the game's own popups per call, found by checks in a fixed sequence.
 */
namespace RibbonRoom;

// What the game itself has to tell of, before all features.
public sealed partial class MasterController : IPopupHandler
{
    /// <summary>The player has come under another balance.</summary>
    private bool _isRolloutNoticeDue;

    /// <summary>
    /// The first condition that holds wins, and the others wait for a later call. Null means that
    /// nothing is due.
    /// </summary>
    public PopupRequest? GetPopup() =>
        _isRolloutNoticeDue ? PopupRequest.For<NoticePopup>(PopupPriority.Hers, TellOfRollout)
        : AccountController.IsLossUntold
            ? PopupRequest.For<SaveLoadProgressPopup>(PopupPriority.News, popup => popup.Initialize()) with
            {
                Order = -2,
            }
        : _boardEntity?.IsValidToShownNewUIPopup440() == true
            ? PopupRequest.For<NewUIPopup>(PopupPriority.News, popup => popup.Initialize()) with
            {
                Order = -1,
            }
        : null;

    private void TellOfRollout(NoticePopup popup)
    {
        // Cleared when the popup is set up, not when it is requested, so a request that never
        // opens leaves the notice due.
        _isRolloutNoticeDue = false;
        popup.Initialize("notice_balance_rollout_title", "notice_balance_rollout_desc", "rollout_notice");
    }
}
