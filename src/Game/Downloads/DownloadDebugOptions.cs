public sealed partial class DebugOptions
{
    private const string ContentPacksMenuGroup = "35-Adressables",
        ContentHostMenuGroup = "42 - Addressable QA Environment";

    /// <summary>
    /// Only CheckAddressableSize reads this, at the moment it is run, so the label has to be
    /// entered first; an empty one is passed on unchecked.
    /// </summary>
    [Option(ContentPacksMenuGroup)]
    public string AddressableLabel { get; set; } = "";

    /// <summary>
    /// The start of the default download URL, which is replaced by <see cref="AdressableQaBaseUrl"/>. If it is empty, the whole URL is
    /// replaced.
    /// </summary>
    [Option(ContentHostMenuGroup)]
    public string AddressableProdBaseUrl { get; set; } = "";

    [Option(ContentHostMenuGroup)]
    public string AdressableQaBaseUrl { get; set; } = "";

    [Option(ContentPacksMenuGroup)]
    public void PrintAddressableLabels() => DownloadCheats.LogLabels();

    [Option(ContentPacksMenuGroup)]
    public void CheckAddressableSize() => DownloadCheats.LogSize(AddressableLabel);

    [Option("41 - Addressable Test")]
    public void TryDownloadAddressables() => DownloadCheats.TestDownloads();

    [Option(ContentHostMenuGroup)]
    public void EnableAddressableQaEnvironment()
    {
        // Tested before ContentPackUrl is touched, so a refused call leaves the download URL as it
        // was.
        if (AdressableQaBaseUrl == "")
            throw new CheatRefusedException("AdressableQaBaseUrl is empty");
        // With a default URL of "A/packs", a prod start of "A" and a QA start of "B", the result
        // is "B/packs".
        ContentPackUrl.ReplaceDefaultUrl(AddressableProdBaseUrl, AdressableQaBaseUrl);
        // The message promises the change for the next session, so a tester has to restart the
        // game to see it.
        LogManager.LogAlways("Addressable QA Environment will be active in the next session.");
    }

    [Option(ContentHostMenuGroup)]
    public void DisableAddressableQaEnvironment()
    {
        // Reads neither URL property, so both keep their text and the QA host can be enabled again
        // without retyping.
        ContentPackUrl.RestoreDefaultUrl();
        LogManager.LogAlways("Addressable QA Environment will be deactivated in the next session.");
    }
}
