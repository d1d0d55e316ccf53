// The debug options for downloaded content and its host.
public sealed partial class DebugOptions
{
    private const string ContentLabelsGroup = "35-Adressables",
        ContentHostGroup = "42 - Addressable QA Environment";

    [Option(ContentLabelsGroup)]
    public string AddressableLabel { get; set; } = "";

    /// <summary>The start of the default URL, which is replaced. If it is empty, the whole URL is replaced.</summary>
    [Option(ContentHostGroup)]
    public string AddressableProdBaseUrl { get; set; } = "";

    [Option(ContentHostGroup)]
    public string AdressableQaBaseUrl { get; set; } = "";

    [Option(ContentLabelsGroup)]
    public void PrintAddressableLabels() => DownloadCheats.LogLabels();

    [Option(ContentLabelsGroup)]
    public void CheckAddressableSize() => DownloadCheats.LogSize(AddressableLabel);

    [Option("41 - Addressable Test")]
    public void TryDownloadAddressables() => DownloadCheats.TestDownloads();

    [Option(ContentHostGroup)]
    public void EnableAddressableQaEnvironment()
    {
        if (AdressableQaBaseUrl == "")
            throw new CheatRefusedException("AdressableQaBaseUrl is empty");
        ContentHost.ReplaceDefaultUrl(AddressableProdBaseUrl, AdressableQaBaseUrl);
        LogManager.LogAlways("Addressable QA Environment will be active in the next session.");
    }

    [Option(ContentHostGroup)]
    public void DisableAddressableQaEnvironment()
    {
        ContentHost.RestoreDefaultUrl();
        LogManager.LogAlways("Addressable QA Environment will be deactivated in the next session.");
    }
}
