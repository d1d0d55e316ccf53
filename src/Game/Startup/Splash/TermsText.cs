namespace RibbonRoom;

/// <summary>The terms line. Its words lead to the pages that this installation has addresses for; the others are just words.</summary>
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

    // Other things block the pointer while the game starts.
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
