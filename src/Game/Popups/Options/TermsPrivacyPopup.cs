/*
 * Opens the two legal texts in WebViewPopup, giving it an address, a title key and the key of the
 * text to show when the address is empty. It also leads to DeleteAccountPopup.
 */
namespace RibbonRoom;

/// <summary>Leads to the terms, the privacy policy and the deletion of the player's data on the server.</summary>
public sealed class TermsPrivacyPopup : BasePopup
{
    public Button DeleteAccountButton = null!;

    public override string GetName() => "terms_privacy";

    public void OnTermsServicesClicked() =>
        PopupManager.Open<WebViewPopup>(popup =>
            popup.Initialize(BuildConfig.Instance.TermsOfServiceUrl, "key_terms_of_service", "key_terms_text")
        );

    public void OnPrivacyPolicyClicked() =>
        PopupManager.Open<WebViewPopup>(popup =>
            popup.Initialize(BuildConfig.Instance.PrivacyPolicyUrl, "key_privacy_policy", "key_privacy_text")
        );

    public void OnDeleteAccountClicked()
    {
        // Asked before this popup closes, because the warning is placed at its button. Without a
        // connection the player stays here.
        if (!BackendWaitIndicator.HasLine(DeleteAccountButton.Node))
            return;
        ClosePopupClick();
        PopupManager.Open<DeleteAccountPopup>();
    }
}
