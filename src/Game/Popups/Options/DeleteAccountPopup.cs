namespace VevazAzovaz.Popups;

/// <summary>Deletes what the town or a server keeps of the player. The game on this machine goes on as it is.</summary>
public sealed class DeleteAccountPopup : BasePopup
{
    public Label DescriptionText = null!;
    public Label CancelText = null!;
    public Button DeleteMyAccountButton = null!;
    public Node TickIcon = null!;
    public Node NotificationIcon = null!;

    private static AuthenticationEntity Account => MasterController.Instance.CorvaneAuthController.AuthenticationEntity!;

    public override string GetName() => "delete_account";

    public override void ClosePopupClick() => PopupManager.DismissPopupPreventAutoPopup(this);

    public void DeleteClicked() => Delete().Forget();

    private async Task Delete()
    {
        var wasLinked = !Account.IsAnonymous();
        if (!await BackendWait.For(DescriptionText.Node, UnlinkAndDeleteData))
            return;
        if (!IsDestroyed)
            ShowDone();
        if (wasLinked)
            await CorvaneAuthController.RestartSoon();
    }

    // Once unlinked the record no longer knows which account the shared game belongs to.
    private static async Task<bool> UnlinkAndDeleteData()
    {
        var master = MasterController.Instance;
        var (kind, id) = (Account.AuthType, Account.GetPlatformUserID(Account.AuthType));
        return (kind == AuthType.PASSWORD || await master.CorvaneAuthController.UnlinkPlatform()) && await master.ClearCloudData(kind, id);
    }

    private void ShowDone()
    {
        DescriptionText.Text = Localizer.Text("key_deleteaccount_done");
        CancelText.Text = Localizer.Text("key_done_button");
        DeleteMyAccountButton.Node.SetActive(false);
        NotificationIcon.SetActive(false);
        TickIcon.SetActive(true);
        TickIcon.SetScale(0);
        TickIcon.ScaleTo(1, 0.35f).With(Ease.OutBack);
    }
}
