/*
 * Runs the account deletion behind BackendWaitIndicator and, once it succeeds, turns this same
 * popup into a confirmation. After a failure the popup stays as it was, with the warning at the
 * description, and the button can be pressed again.
 */
namespace RibbonRoom;

/// <summary>Deletes what the town or a server keeps of the player. The game on this machine goes on as it is.</summary>
public sealed class DeleteAccountPopup : BasePopup
{
    public Label DescriptionText = null!;
    public Label CancelText = null!;
    public Button DeleteMyAccountButton = null!;
    public Node TickIcon = null!;
    public Node NotificationIcon = null!;

    private static AccountController Account => MasterController.Instance.AccountController;

    public override string GetName() => "delete_account";

    public void DeleteClicked() => Delete().Forget();

    private async Task Delete()
    {
        var isDone = await BackendWaitIndicator.For(DescriptionText.Node, Account.DeleteAccount);
        if (isDone && !IsDestroyed)
            ShowDone();
        // Tested apart from isDone and from the popup's own life, so a restart that is due also
        // happens after a failed answer or a closed popup.
        if (Account.IsRestartDue)
            await AccountController.RestartSoon();
    }

    private void ShowDone()
    {
        DescriptionText.Text = Localizer.Text("key_purchasesuccess_completed");
        CancelText.Text = Localizer.Text("key_done_button");
        DeleteMyAccountButton.Node.SetActive(false);
        NotificationIcon.SetActive(false);
        TickIcon.SetActive(true);
        TickIcon.SetScale(0);
        TickIcon.ScaleTo(1, 0.35f).With(Ease.OutBack);
    }
}
