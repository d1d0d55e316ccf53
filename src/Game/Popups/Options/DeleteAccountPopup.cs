namespace VevazAzovaz.Popups;

/// <summary>Deletes what the server keeps of the player. The game on this machine goes on as it is.</summary>
public sealed class DeleteAccountPopup : BasePopup
{
    public Label DescriptionText = null!;
    public Label CancelText = null!;
    public Button DeleteMyAccountButton = null!;
    public Node TickIcon = null!;
    public Node NotificationIcon = null!;

    public override string GetName() => "delete_account";

    public override void ClosePopupClick() => PopupManager.DismissPopupPreventAutoPopup(this);

    public void DeleteClicked()
    {
        if (Device.IsOnline)
            Delete().Forget();
        else
            ShopHandler.Warn(DescriptionText.Node, "key_no_internet");
    }

    private async Task Delete()
    {
        DeleteMyAccountButton.Interactable = false;
        var isDeleted = await MasterController.Instance.ClearCloudData();
        if (IsDestroyed)
            return;
        DeleteMyAccountButton.Interactable = true;
        if (isDeleted)
            ShowDone();
        else
            ShopHandler.Warn(DescriptionText.Node, "key_default_error");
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
