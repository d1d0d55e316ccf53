/*
 * Holds the device's IDs, session values, ad revenue and tester status, and queues them for saving
 * under SaveKeys.Analytics. The constructor with a DeviceIdsEntity sets up a new installation,
 * while the one without parameters leaves the lists and IDs null until they are filled in.
 * Changing a field does not store it, so Save has to follow; SaveCountryIfChanged calls it itself,
 * but SaveTesterStatus and StartSessionAndGetPreviousStartMs leave it to their callers.
 */
namespace RibbonRoom;

/// <summary>The saved data of the device and its sessions, stored separately from the player's save.</summary>
public partial class InstallationSave
{
    public const string UnknownCountry = "A1";

    public DeviceIdsEntity IdentifierEntity = null!;
    public SessionFpsEntity? FpsEntity;
    public long FirstSessionStart;
    public string? Platform;
    public bool AndroidTrackingEnabled;
    public bool IsTester;
    public long SessionStart;
    public int SessionInterstitialImpression;
    public int SessionRewardedImpression;
    public bool IsFirstSession;
    public List<long> RetentionSentDayList = null!;
    public string FirstAppOpenVersion = null!;
    public int AdTotalRevenueIndex;
    public long LastServerTime;
    public double IntersitialRevenueUsd;
    public double RewardedRevenueUsd;
    public long PurchaseRevenueUsd;
    public List<int>? Segments;
    public List<int> SentRevenueLimits = null!;
    public PlayerCountryEntity? RemoteConfigEntity;
    public List<PackageAutoPopupEntity> PackageDetails = null!;
    public int AbRewardedRandom;

    /// <summary>The number of sessions, including the current one.</summary>
    public int SessionCount;
    /// <summary>
    /// Starts at 1 because the first day counts as a play day, and CountSession adds only later
    /// days.
    /// </summary>
    public int PlayDayCount = 1;

    /// <summary>The average length of a session in seconds. <see cref="AvgDailyPlaytime"/> is in seconds too.</summary>
    public long AvgSessionLength;
    public long AvgDailyPlaytime;

    /// <summary>The latest start time of any session. It prevents days from being counted twice if the clock was set back.</summary>
    public long TimeBoundaryForMetricUpdate;
    public int PreviousSessionEnergy;
    public List<string> SentDay0EventKeys = null!;

    /// <summary>
    /// The key under which saves store this value. Under another key, the value in existing saves
    /// would no longer be found.
    /// </summary>
    [JsonProperty("VeskNamespaceEntity")]
    public ExperimentNamespacesEntity NamespaceEntity = null!;

    public InstallationSave() { }

    public InstallationSave(DeviceIdsEntity identifierEntity)
    {
        IdentifierEntity = identifierEntity;
        FirstSessionStart = DateUtils.GetCurrentUnixMilliseconds();
        Platform = GeneralUtils.GetPlatformName();
        IsTester = Installation.IsTesterInDeveloperMode;
        IsFirstSession = true;
        FirstAppOpenVersion = App.Version;
        RetentionSentDayList = [];
        SentRevenueLimits = [];
        PackageDetails = [];
        SentDay0EventKeys = [];
        AbRewardedRandom = Rng.PickInRange(0, 3);
        AddMissingExperimentNamespaces();
    }

    public void SaveTesterStatus(bool isTester) => IsTester = isTester;

    /// <summary>
    /// Does nothing if there is no writer instance.
    /// </summary>
    public void Save() => QueuedSaveWriter.Instance?.QueueSave(SaveKeys.Analytics, this);

    /// <summary>
    /// Keeps namespaces that are already present, so repeated calls are harmless to saved values.
    /// </summary>
    public void AddMissingExperimentNamespaces() => NamespaceEntity ??= new ExperimentNamespacesEntity();

    /// <summary>
    /// The offset for testers is in seconds and the server time in milliseconds. The L suffix makes
    /// the multiplication run in 64 bits, as an int product would overflow at an offset of about 25
    /// days.
    /// </summary>
    public long GetLastKnownServerTimeMs() => LastServerTime + DateUtils.TesterServerTimeOffsetSeconds * 1000L;

    public int GetTotalAdRevenueCents() => GeneralUtils.UsdToCents(IntersitialRevenueUsd + RewardedRevenueUsd);

    /// <summary>
    /// A blank country does not erase a known one: if "DE" is saved, a blank value becomes "DE" and
    /// nothing is written. If nothing is saved yet, UnknownCountry is stored instead.
    /// </summary>
    public void SaveCountryIfChanged(string? country)
    {
        var savedCountry = RemoteConfigEntity?.Country;
        if (string.IsNullOrWhiteSpace(country))
            country = string.IsNullOrWhiteSpace(savedCountry) ? UnknownCountry : savedCountry;
        if (savedCountry == country)
            return;
        (RemoteConfigEntity ??= new()).Country = country;
        Save();
    }

    /// <summary>
    /// Reports need a player, a config with Disable set to false, and a player level no higher than
    /// config.Level. With a limit of 10, a player at level 10 still sends reports and one at level
    /// 11 does not.
    /// </summary>
    public bool AreBoardActionReportsDisabled(PlayerSave? playerSave) =>
        playerSave == null
        || RemoteFeatures.CollectedItemReports.Value is not { Disable: false } config
        || config.Level < playerSave.User.Level;
}
