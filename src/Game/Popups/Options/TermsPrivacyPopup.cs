namespace VevazAzovaz.Popups;

/// <summary>Leads to the terms, the privacy policy and the deletion of the player's data on the server.</summary>
public sealed class TermsPrivacyPopup : BasePopup
{
    public override Action? CloseAction => ClosePopupClick;

    public override string GetName() => "terms_privacy";

    public override void ClosePopupClick() => PopupManager.DismissPopupPreventAutoPopup(this);

    public void OnTermsServicesClicked() => PopupManager.ShowTermsOfServices();

    public void OnPrivacyPolicyClicked() => PopupManager.ShowPrivacyPolicy();

    public void OnDeleteAccountClicked()
    {
        ClosePopupClick();
        PopupManager.ShowDeleteAccountPopup();
    }
}
