namespace VevazAzovaz.Downloads;

/// <summary>Whether the content that a start needs is there.</summary>
public enum AddressableStatus
{
    None,
    Invalid,
    Valid,
}

/// <summary>Answers for downloadable content. All of it ships with the desktop game, so everything is always here.</summary>
public sealed partial class AddressableDownloader
{
    public AddressableStatus AddressableDownloadStatus => AddressableStatus.Valid;

    public bool IsLoadRequiredAddressablesAreLoaded() => true;
}
