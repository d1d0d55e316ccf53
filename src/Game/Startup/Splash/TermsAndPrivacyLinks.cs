namespace RibbonRoom;

/// <summary>If the build has no URL for the terms or the privacy policy, the name is plain text.</summary>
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

    // Does not use buttons, because other nodes block them while the game starts.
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
