// Content that arrives later, and another host for it.
public sealed partial class DebugOptions
{
    /// <summary>
    /// Constants keep options of one group together, since a differing string would name another
    /// group.
    /// </summary>
    private const string Labels = "35-Adressables",
        OtherHost = "42 - Addressable QA Environment";

    [Option(Labels)]
    public string AddressableLabel { get; set; } = "";

    /// <summary>How the usual address begins; empty for all of it.</summary>
    [Option(OtherHost)]
    public string AddressableProdBaseUrl { get; set; } = "";

    /// <summary>
    /// Has to be filled in before EnableAddressableQaEnvironment is run, which refuses an empty
    /// value.
    /// </summary>
    [Option(OtherHost)]
    public string AdressableQaBaseUrl { get; set; } = "";

    [Option(Labels)]
    public void PrintAddressableLabels() => DownloadCheats.LogLabels();

    [Option(Labels)]
    public void CheckAddressableSize() => DownloadCheats.LogSize(AddressableLabel);

    [Option("41 - Addressable Test")]
    public void TryDownloadAddressables() => DownloadCheats.TestDownloads();

    [Option(OtherHost)]
    public void EnableAddressableQaEnvironment()
    {
        // AddressableProdBaseUrl is not tested, because empty is a valid choice there. The
        // exception leaves before ContentHost is called, so nothing has changed by then.
        if (AdressableQaBaseUrl == "")
            throw new CheatRefusedException("AdressableQaBaseUrl is empty");
        ContentHost.Replace(AddressableProdBaseUrl, AdressableQaBaseUrl);
        LogManager.LogToAll("Addressable QA Environment will be active in the next session.");
    }

    [Option(OtherHost)]
    public void DisableAddressableQaEnvironment()
    {
        // Needs no input and can be run whatever the two address properties hold; they are not
        // cleared.
        ContentHost.Restore();
        LogManager.LogToAll("Addressable QA Environment will be deactivated in the next session.");
    }
}
