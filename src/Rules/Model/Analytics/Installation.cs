namespace RibbonRoom;

/// <summary>This installation of the game: when and with which version the player started, and whether the player is a tester.</summary>
public static class Installation
{
    private static readonly PerGame<AnalyticsSaveData?> LoadedAnalyticsSaveData = new(static () => null);

    public static AnalyticsSaveData? AnalyticsSaveData
    {
        get => LoadedAnalyticsSaveData.Value;
        set => LoadedAnalyticsSaveData.Value = value;
    }

    /// <summary>True in builds in which gems cost real money.</summary>
    public static bool TakesRealMoney { get; set; }

    /// <summary>True if the game runs in developer mode, which makes every player a tester.</summary>
    public static bool IsTesterInDeveloperMode => App.IsDeveloperMode && !TakesRealMoney;

    public static bool IsTester() =>
        RemoteConfigEngine.GetInstance() is not null && (IsTesterInDeveloperMode || AnalyticsSaveData is { IsTester: true });

    public static int GetPlayDayCount()
    {
        if (AnalyticsSaveData is null)
            LogManager.LogWarning("PlayDayCount value not found. Default used.");
        return AnalyticsSaveData?.PlayDayCount ?? 1;
    }

    public static string GetInstallVersion() => GetInstallVersion(CurrentGame.Player);

    public static string GetInstallVersion(PlayerSave? player) =>
        new[] { player?.InstallVersion, AnalyticsSaveData?.FirstAppOpenVersion }.FirstOrDefault(v => Version.TryParse(v, out _))
        ?? App.Version;

    public static long GetInstallTimeMs() => GetInstallTimeMs(CurrentGame.Player);

    public static long GetInstallTimeMs(PlayerSave? player) =>
        player is { InstallDate: > 0 } ? player.InstallDate
        : AnalyticsSaveData is { FirstSessionStart: > 0 } ? AnalyticsSaveData.FirstSessionStart
        : DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>The time that the server has reported last, or 0 if it is not known yet.</summary>
    public static long LastKnownServerTimeMs => AnalyticsSaveData?.GetLastKnownServerTimeMs() ?? 0;
}
