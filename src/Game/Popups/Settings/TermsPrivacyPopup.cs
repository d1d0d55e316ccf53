namespace RibbonRoom;

/// <summary>Opens the terms of service, the privacy policy, or the deletion of the player's data on the server.</summary>
public sealed class TermsPrivacyPopup : BasePopup
{
    public Button DeleteAccountButton = null!;

    public override string GetNameForAnalytics() => "terms_privacy";

    public void OnTermsOfServiceClicked() =>
        PopupManager.Open<LegalTextPopup>(popup =>
            popup.Initialize(BuildConfig.Instance.TermsOfServiceUrl, "key_terms_of_service", "key_terms_text")
        );

    public void OnPrivacyPolicyClicked() =>
        PopupManager.Open<LegalTextPopup>(popup =>
            popup.Initialize(BuildConfig.Instance.PrivacyPolicyUrl, "key_privacy_policy", "key_privacy_text")
        );

    public void OnDeleteAccountClicked()
    {
        if (!BackendRequestRunner.CheckConnectionOrWarn(DeleteAccountButton.Node))
            return;
        OnCloseClicked();
        PopupManager.Open<DeleteAccountPopup>();
    }
}
