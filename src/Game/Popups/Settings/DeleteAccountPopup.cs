/*
 * A click on delete sends the request through BackendRequestRunner, which blocks the input, shows
 * the spinner and reports a failure at the description. On success the same popup turns into a
 * confirmation.
 */
namespace RibbonRoom;

/// <summary>Deletes the player's data on the server. The save on this device stays.</summary>
public sealed class DeleteAccountPopup : BasePopup
{
    public Label DescriptionText = null!;
    public Label CancelText = null!;
    public Button DeleteMyAccountButton = null!;
    public Node CheckMarkIcon = null!;
    public Node WarningIcon = null!;

    private static AccountLinkController AccountController => GameRoot.Instance.AccountLinkController;

    public override string GetNameForAnalytics() => "delete_account";

    public void OnDeleteClicked() => DeleteAccount().FireAndForget();

    private async Task DeleteAccount()
    {
        var isDone = await BackendRequestRunner.TryRunRequest(DescriptionText.Node, AccountController.DeleteAccount);
        // The popup may have been destroyed during the wait, and then its labels and icons must
        // not be touched.
        if (isDone && !IsDestroyed)
            ShowAccountDeleted();
        // Checked after failure and success alike, and even if the popup is gone, since the
        // restart does not need it.
        if (AccountController.IsGameRestartDue)
            await AccountLinkController.RestartGameAfterDelay();
    }

    private void ShowAccountDeleted()
    {
        DescriptionText.Text = Localizer.GetText("key_purchasesuccess_completed");
        CancelText.Text = Localizer.GetText("key_done_button");
        DeleteMyAccountButton.Node.SetActive(false);
        WarningIcon.SetActive(false);
        CheckMarkIcon.SetActive(true);
        // Starts from nothing so that the tween to 1 is visible; OutBack overshoots slightly
        // before it settles.
        CheckMarkIcon.SetScale(0);
        CheckMarkIcon.ScaleTo(1, 0.35f).SetEase(Ease.OutBack);
    }
}
