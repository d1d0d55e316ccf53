namespace VevazAzovaz.Popups;

/// <summary>Leads to the terms, the privacy policy and the deletion of the player's data on the server.</summary>
public sealed class TermsPrivacyPopup : BasePopup
{
    public Node DeleteAccountButton = null!;

    public override Action? CloseAction => ClosePopupClick;

    public override string GetName() => "terms_privacy";

    public override void ClosePopupClick() => PopupManager.DismissPopupPreventAutoPopup(this);

    public void OnTermsServicesClicked() => PopupManager.ShowTermsOfServices();

    public void OnPrivacyPolicyClicked() => PopupManager.ShowPrivacyPolicy();

    public void OnDeleteAccountClicked()
    {
        if (!Device.IsOnline)
        {
            ShopHandler.Warn(DeleteAccountButton, "key_no_internet");
            return;
        }
        ClosePopupClick();
        PopupManager.ShowDeleteAccountPopup();
    }
}
