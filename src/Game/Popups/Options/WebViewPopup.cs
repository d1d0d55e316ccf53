namespace RibbonRoom;

/// <summary>A page of small print: fetched from its address or, in a build that names none, the one that comes with the game.</summary>
public sealed class WebViewPopup : BasePopup
{
    private const string Opening = "<pre>",
        Closing = "</pre>";

    public Label Status = null!;
    public Label ResponseUI = null!;

    public override string GetName() => "webview";

    public void Initialize(string address, string titleKey, string shippedTextKey)
    {
        TitleText!.Text = Localizer.Text(titleKey);
        if (address == "")
            ResponseUI.Text = Localizer.Text(shippedTextKey);
        else
            Load(address).Forget();
    }

    private async Task Load(string address)
    {
        Status.Text = Localizer.Text("key_loading");
        var response = await Http.Send(new HttpRequest(address), Life);
        var page = response.IsSuccess ? response.Text : "";
        var (start, end) = (page.IndexOf(Opening, StringComparison.Ordinal), page.LastIndexOf(Closing, StringComparison.Ordinal));
        var hasText = start >= 0 && end > start;
        Status.Text = hasText ? "" : Localizer.Text("key_page_error");
        ResponseUI.Text = hasText ? page[(start + Opening.Length)..end] : "";
    }
}
