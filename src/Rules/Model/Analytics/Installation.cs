namespace RibbonRoom;

/// <summary>This installation of the game: when and with which version the player started, and whether the player is a tester.</summary>
public static class Installation
{
    private static readonly PerGame<InstallationSave?> LoadedData = new(static () => null);
    private static readonly PerGame<bool> GameTakesRealMoney = new(static () => false);

    public static InstallationSave? SavedData
    {
        get => LoadedData.Value;
        set => LoadedData.Value = value;
    }

    /// <summary>The id of this computer, by which services recognize the player.</summary>
    public static string DeviceId =>
        SavedData?.IdentifierEntity?.DeviceID is { } savedId && !string.IsNullOrWhiteSpace(savedId) ? savedId : Device.Id;

    /// <summary>True in builds in which gems cost real money.</summary>
    public static bool TakesRealMoney
    {
        get => GameTakesRealMoney.Value;
        set => GameTakesRealMoney.Value = value;
    }

    /// <summary>True if the game runs in developer mode, which makes every player a tester.</summary>
    public static bool IsTesterInDeveloperMode => App.IsDeveloperMode && !TakesRealMoney;

    public static bool IsTester() =>
        RemoteConfigEngine.GetInstance() is not null && (IsTesterInDeveloperMode || SavedData is { IsTester: true });

    public static int GetPlayDayCount()
    {
        if (SavedData is null)
            LogManager.LogWarning("PlayDayCount value not found. Default used.");
        return SavedData?.PlayDayCount ?? 1;
    }

    public static string GetInstallVersion() => GetInstallVersion(CurrentGame.Player);

    public static string GetInstallVersion(PlayerSave? player) =>
        new[] { player?.InstallVersion, SavedData?.FirstAppOpenVersion }.FirstOrDefault(v => Version.TryParse(v, out _)) ?? App.Version;

    public static long GetInstallTimeMs() => GetInstallTimeMs(CurrentGame.Player);

    public static long GetInstallTimeMs(PlayerSave? player) =>
        player is { InstallDate: > 0 } ? player.InstallDate
        : SavedData is { FirstSessionStart: > 0 } ? SavedData.FirstSessionStart
        : DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>The time that the server has reported last, or 0 if it is not known yet.</summary>
    public static long LastKnownServerTimeMs => SavedData?.GetLastKnownServerTimeMs() ?? 0;
}
