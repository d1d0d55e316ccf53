namespace RibbonRoom;

/// <summary>Shows a legal text from its URL. If no URL is configured in this build, shows the text that is included in the game.</summary>
public sealed class LegalTextPopup : BasePopup
{
    private const string TextStartTag = "<pre>",
        TextEndTag = "</pre>";

    public Label StatusText = null!;
    public Label PageText = null!;

    public override string GetNameForAnalytics() => "webview";

    public void Initialize(string url, string titleKey, string builtInTextKey)
    {
        TitleText!.Text = Localizer.GetText(titleKey);
        if (url == "")
            PageText.Text = Localizer.GetText(builtInTextKey);
        else
            LoadPage(url).FireAndForget();
    }

    private async Task LoadPage(string url)
    {
        StatusText.Text = Localizer.GetText("key_loading");
        var response = await Http.Send(new HttpRequest(url), DestroyToken);
        var page = response.IsSuccess ? response.Text : "";
        var start = page.IndexOf(TextStartTag, StringComparison.Ordinal);
        var end = page.LastIndexOf(TextEndTag, StringComparison.Ordinal);
        var hasText = start >= 0 && end > start;
        StatusText.Text = hasText ? "" : Localizer.GetText("key_page_error");
        PageText.Text = hasText ? page[(start + TextStartTag.Length)..end] : "";
    }
}
