namespace RibbonRoom;

/// <summary>
/// The line of text about the terms of service and the privacy policy. If the build has no URL for one of them, its name is plain text.
/// </summary>
public sealed class TermsAndPrivacyLinks : Component
{
    public Label Text = null!;

    protected override void OnStart()
    {
        var text = Localizer.GetText("key_accept_terms");
        foreach (var link in new[] { "termsofservice", "privacypolicy" })
            text = text.Replace($"<link={link}>", GetUrl(link) == "" ? "<link=>" : $"<link={link}><u>");
        Text.Text = text.Replace("</link>", "</u></link>");
    }

    // Checks for clicks on the links directly instead of using buttons, because other nodes block buttons while the game starts.
    protected override void Update()
    {
        if (!Pointer.WasPressedThisFrame)
            return;
        var link = Text.FindLinkIdAt(Camera.ScreenToWorld(Pointer.Position));
        var url = link == null ? "" : GetUrl(link);
        if (url != "")
            Device.OpenUrl(url);
    }

    private static string GetUrl(string linkName) =>
        linkName switch
        {
            "termsofservice" => BuildConfig.Instance.TermsOfServiceUrl,
            "privacypolicy" => BuildConfig.Instance.PrivacyPolicyUrl,
            _ => "",
        };
}
