namespace RibbonRoom;

/// <summary>
/// The line of text about the terms. Its words link to the pages for which this build has URLs; the others are plain text.
/// </summary>
public sealed class TermsText : Component
{
    public Label Text = null!;

    protected override void OnStart()
    {
        var text = Localizer.GetText("key_accept_terms");
        foreach (var link in new[] { "termsofservice", "privacypolicy" })
            text = text.Replace($"<link={link}>", GetUrl(link) == "" ? "<link=>" : $"<link={link}><u>");
        Text.Text = text.Replace("</link>", "</u></link>");
    }

    // Checks clicks itself, because other nodes block the pointer while the game starts.
    protected override void Update()
    {
        if (!Pointer.WasPressedThisFrame)
            return;
        var link = Text.FindLinkAt(Camera.ScreenToWorld(Pointer.Position));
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
