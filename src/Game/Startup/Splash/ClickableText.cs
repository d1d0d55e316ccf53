namespace RibbonRoom;

/// <summary>The terms line. Its words lead to the pages that this installation has addresses for; the others are just words.</summary>
public sealed class ClickableText : Component
{
    public Label Text = null!;

    protected override void OnStart()
    {
        var text = Localizer.Text("key_accept_terms");
        foreach (var link in new[] { "termsofservice", "privacypolicy" })
            text = text.Replace($"<link={link}>", AddressOf(link) == "" ? "<link=>" : $"<link={link}><u>");
        Text.Text = text.Replace("</link>", "</u></link>");
    }

    // Other things block the pointer while the game starts.
    protected override void Update()
    {
        if (Pointer.WentDown && Text.LinkAt(Camera.ToWorld(Pointer.Position)) is { } link && AddressOf(link) is { Length: > 0 } address)
            Device.OpenAddress(address);
    }

    private static string AddressOf(string link) =>
        link switch
        {
            "termsofservice" => BuildConfig.Instance.TermsOfServiceUrl,
            "privacypolicy" => BuildConfig.Instance.PrivacyPolicyUrl,
            _ => "",
        };
}
